import type { GoodsInfo } from "@/data/goods/goods-info";
import { piecesOf } from "@/inventory/orders/take-out/take-out-rules";
import { InventoryReceptionOrderDetailBatch } from "./data/reception-orders";

/** A batch with an entered quantity. Packages and pieces aren't converted while the user types. */
export class BatchEntry extends InventoryReceptionOrderDetailBatch {
  /** the available pieces */
  limit = 0;
  selected = false;
}

export const exceedsLimit = (goods: GoodsInfo, entry: BatchEntry): boolean => piecesOf(goods, entry) > entry.limit;
