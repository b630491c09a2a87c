import type { GoodsInfo } from "./goods-info";
import type { PharmacyType } from "./goods-types";

// From which batches a quantity would come if it were taken out now. All plain JSON.

/** What is held back already on a batch, which is then taken from first. */
export interface PretendBatchCutItem {
  batchId?: string;
  pieceCount?: number;
  packageCount?: number;
}

/** A goods with the quantity wanted, in packages or in pieces. A negative one counts as the same quantity. */
export interface CutGoodsItem {
  goodsId?: string;
  packageCount?: number;
  pieceCount?: number;
  batchList?: PretendBatchCutItem[];
}

export interface GoodsStocksBatchesReq {
  /** absent: the whole chain */
  clinicId?: string;
  goodsList?: CutGoodsItem[];
  pharmacyNo?: number;
}

/** The answer for one goods of the request. */
export interface GoodsBatchesPretendCutItem {
  /** the batches with stock, in the order in which they are taken; `GoodsBatchInfo` reads them */
  batchList?: object[];
  goods?: Partial<GoodsInfo>;
  packageCount?: number;
  pieceCount?: number;
  shortagePackageCount?: number;
  shortagePieceCount?: number;
}

/** What one lock holds back of one batch. A lock that spans several batches has a record for each. */
export interface SimpleGoodsLockInfo {
  lockId?: string;
  /** as first asked for: the same in all records of the lock */
  lockingPieceCount?: number;
  lockingPackageCount?: number;
  /** held on this batch, in pieces */
  lockLeftTotalPieceCount?: number;
  batchId?: string;
  clinicId?: string;
  pharmacyType?: PharmacyType;
  pharmacyNo?: number;
}
