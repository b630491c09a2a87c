import type { GoodsInfo } from "@/data/goods/goods-info";
import { add, type PackagesAndPieces, splitPieces } from "@/data/goods/quantities";
import { type Counts, piecesOf } from "@/inventory/orders/take-out/take-out-rules";
import { InventoryReceptionOrderDetailBatch } from "./data/reception-orders";

/** A batch whose count is being typed. Packages and pieces stay as they are typed. */
export class BatchEntry extends InventoryReceptionOrderDetailBatch {
  /** the pieces that it can give */
  limit = 0;
  selected = false;
}

export const inUnits = (goods: GoodsInfo, pieces: number): PackagesAndPieces =>
  goods.isChineseMedicine ? { packageCount: 0, pieceCount: pieces } : splitPieces(pieces, goods.pieceNum);

export const piecesOfAll = (goods: GoodsInfo, batches: readonly Counts[]): number =>
  add(...batches.map((batch) => piecesOf(goods, batch)));

export const exceedsLimit = (goods: GoodsInfo, entry: BatchEntry): boolean => piecesOf(goods, entry) > entry.limit;
