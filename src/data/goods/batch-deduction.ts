import type { GoodsInfo } from "./goods-info";
import type { PharmacyType } from "./goods-types";

// Asks from which batches a quantity would be taken if it were dispensed now. All records are plain JSON.

/** A quantity that is already reserved in a batch; it is taken first. */
export interface PretendBatchCutItem {
  batchId?: string;
  pieceCount?: number;
  packageCount?: number;
}

/** A wanted quantity of a goods, in packages or pieces. A negative quantity is treated as positive. */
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

/** The answer for one goods. */
export interface GoodsBatchesPretendCutItem {
  /** the batches in stock, in the order in which they would be used; read them as `GoodsBatchInfo` */
  batchList?: object[];
  goods?: Partial<GoodsInfo>;
  packageCount?: number;
  pieceCount?: number;
  shortagePackageCount?: number;
  shortagePieceCount?: number;
}

/** The quantity that one lock reserves in one batch. A lock over several batches has a record for each. */
export interface SimpleGoodsLockInfo {
  lockId?: string;
  /** the quantity of the whole lock, the same in all its records */
  lockingPieceCount?: number;
  lockingPackageCount?: number;
  /** what is reserved in this batch, in pieces */
  lockLeftTotalPieceCount?: number;
  batchId?: string;
  clinicId?: string;
  pharmacyType?: PharmacyType;
  pharmacyNo?: number;
}
