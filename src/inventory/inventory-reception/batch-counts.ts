import type { GoodsInfo } from "@/data/goods/goods-info";
import { piecesOf } from "@/inventory/orders/take-out/take-out-rules";
import { InventoryReceptionOrderDetailBatch } from "./data/reception-orders";

/** A batch whose count is being typed. Packages and pieces stay as they are typed. */
export class BatchEntry extends InventoryReceptionOrderDetailBatch {
  /** the pieces that it can give */
  limit = 0;
  selected = false;
}

export const exceedsLimit = (goods: GoodsInfo, entry: BatchEntry): boolean => piecesOf(goods, entry) > entry.limit;
