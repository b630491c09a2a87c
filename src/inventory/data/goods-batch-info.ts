import { fromJsonToDate, JsonProperty } from "@/common-base-module/json-mapper";

/** The stock of one batch of one goods. */
export class GoodsBatchInfo {
  goodsId?: string;
  batchId?: string;
  /** as printed on the goods */
  batchNo?: string;
  @JsonProperty({ fromJson: fromJsonToDate })
  expiryDate?: Date;
  @JsonProperty({ fromJson: fromJsonToDate })
  productionDate?: Date;
  pharmacyNo?: number;
  pharmacyName?: string;
  supplier?: string;
  packageCostPrice?: number;
  pieceNum?: number;
  packageUnit?: string;
  pieceUnit?: string;
  packageCount?: number;
  pieceCount?: number;
  /** held back by unfinished documents */
  lockingPackageCount?: number;
  lockingPieceCount?: number;
  /** can be sold */
  stockPackageCount?: number;
  stockPieceCount?: number;
}

/** One page of batches. */
export class GetGoodsInventoryBatchInfoRsp {
  @JsonProperty({ type: Array, clazz: GoodsBatchInfo })
  rows?: GoodsBatchInfo[];
  total?: number;
  offset?: number;
  limit?: number;
}
