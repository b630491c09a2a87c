import { fromJsonToDate, JsonProperty } from "@/common-base-module/json-mapper";
import type { PharmacyType } from "@/data/goods/goods-types";
import type { SupplierItemStatus } from "@/data/goods/stock-codes";

export interface ExtendInfo {
  restrictGoodsTypeIds?: number[];
}

export class SupplierItem {
  id?: string;
  /** The supplier's id in replies that don't have `id`. */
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
  /** the type of the pharmacies to which it delivers */
  pharmacyType?: PharmacyType;
  /** if set, it only delivers these types of goods */
  extendInfo?: ExtendInfo;
}
