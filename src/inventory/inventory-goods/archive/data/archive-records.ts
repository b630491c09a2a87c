import { JsonProperty } from "@/common-base-module/json-mapper";
import { GoodsInfo } from "@/data/goods/goods-info";
import type { GoodsInfoV2DisableStatus, GoodsTypeId } from "@/data/goods/goods-types";

/** A division that the clinic has made of a goods type. */
export interface GoodsSecondaryClassificationCustomTypesItem {
  id?: string;
  innerFlag?: number;
  name?: string;
  sort?: number;
  typeId?: GoodsTypeId;
}

/** Why the service asks before it saves: the packages of a goods in stock would change. */
export class MedicineSpecChangeDetail {
  /** that have stock of it */
  clinics?: { name?: string; shortName?: string }[];
  @JsonProperty({ type: GoodsInfo })
  oldInfo?: GoodsInfo;
  @JsonProperty({ type: GoodsInfo })
  newInfo?: GoodsInfo;
}

/** One page of the clinics of a chain, with what each has of a goods. */
export interface GetGoodsDistributionRsp {
  id?: string;
  goodsDispName?: string;
  disable?: number;
  v2DisableStatus?: GoodsInfoV2DisableStatus;
  dismounting?: number;
  packageUnit?: string;
  pieceUnit?: string;
  count?: number;
  limit?: number;
  offset?: number;
  rows?: { clinicId?: string; clinicName?: string; packageCount?: number; pieceCount?: number }[];
}
