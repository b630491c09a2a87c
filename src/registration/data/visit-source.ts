import { JsonProperty } from "@/common-base-module/json-mapper";

/** A way in which patients come to the clinic; some have ways of their own below them. */
export class RegistrationVisitSource {
  id?: string;
  name?: string;
  level?: number;
  parentId?: string;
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
