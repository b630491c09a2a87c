import { JsonProperty } from "@/common-base-module/json-mapper";

/** A way in which patients come to the clinic; some have ways of their own below them. */
export class RegistrationVisitSource {
  id?: string;
  name?: string;
  level?: number;
  parentId?: string;
  /** what kind of people or things brings the patient, if any */
  relatedType?: number;
  @JsonProperty({ type: Array, clazz: () => RegistrationVisitSource })
  children?: RegistrationVisitSource[];

  get hasSubType(): boolean {
    return !!this.children?.length;
  }
}

export class GetPatientOrdersVisitSourceListRsp {
  @JsonProperty({ type: Array, clazz: RegistrationVisitSource })
  rows?: RegistrationVisitSource[];
}

/** How one patient came, and through whom. */
export interface VisitSourceBaseInfo {
  visitSourceId?: string;
  visitSourceName?: string;
  visitSourceFrom?: string;
  visitSourceFromName?: string;
  relatedType?: number;
}
