import { fromJsonToDate, JsonProperty } from "@/common-base-module/json-mapper";
import type { PharmacyType } from "@/data/goods/goods-types";
import type { SupplierItemStatus } from "./inventory-codes";

export interface ExtendInfo {
  restrictGoodsTypeIds?: number[];
}

export class SupplierItem {
  id?: string;
  /** Some replies name the supplier only here. */
  supplierId?: string;
  name?: string;
  status?: SupplierItemStatus;
  license?: string;
  contact?: string;
  mobile?: string;
  mark?: string;
  chainId?: string;
  createdBy?: string;
  @JsonProperty({ fromJson: fromJsonToDate })
  created?: Date;
  /** of the pharmacies that it delivers to */
  pharmacyType?: PharmacyType;
  /** the only goods types that it delivers */
  extendInfo?: ExtendInfo;
}
