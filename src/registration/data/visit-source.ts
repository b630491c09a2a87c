import { JsonProperty } from "@/common-base-module/json-mapper";

/** A way in which patients find the clinic. It can have sub-entries. */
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
