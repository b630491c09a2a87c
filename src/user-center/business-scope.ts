import { JsonProperty } from "@/common-base-module/json-mapper";

/** A node of a tree of business scopes. */
export class BusinessScopeList {
  scene?: string;
  id?: string;
  parentId?: string;
  name?: string;
  displayName?: string;
  @JsonProperty({ type: Array, clazz: () => BusinessScopeList })
  children?: BusinessScopeList[];
  /** The goods pages write the whole path here. */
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

/** The clinic's goods dictionary. */
export class ClinicDictionaryInfo extends BusinessScopeDict {}
