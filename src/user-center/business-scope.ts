import { JsonProperty } from "@/common-base-module/json-mapper";

/** A node in the tree of business scopes. */
export class BusinessScopeList {
  scene?: string;
  id?: string;
  parentId?: string;
  name?: string;
  displayName?: string;
  @JsonProperty({ type: Array, clazz: () => BusinessScopeList })
  children?: BusinessScopeList[];
  /** The names from the root to this node; the goods pages set it. */
  _displayName?: string;
}

export class BusinessScopeDict {
  @JsonProperty({ type: Array, clazz: BusinessScopeList })
  organBusinessScopeList?: BusinessScopeList[];
  @JsonProperty({ type: Array, clazz: BusinessScopeList })
  goodsBusinessScopeList?: BusinessScopeList[];
  @JsonProperty({ type: Array, clazz: BusinessScopeList })
  supplierBusinessScopeList?: BusinessScopeList[];
}

/** An entry of the clinic's dictionary for goods. */
export class ClinicDictionaryInfo extends BusinessScopeDict {}
