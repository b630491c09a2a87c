import type { GoodsInfo } from "@/data/goods/goods-info";
import { add, multiply } from "@/data/goods/quantities";
import type { GoodsBatchInfo } from "@/inventory/data/goods-batch-info";
import type { TakenOut } from "@/inventory/orders/take-out/take-out-dialog";
import { isSameBatch } from "../data/same-batch";
import { InventoryOutBatch, InventoryOutSheetList, type TakeOutOrder } from "../data/take-out-order";

export const pickingUserRow = "pickingUser";
export const lineRow = (index: number): string => `line${index}`;

/**
 * Puts a line in place of `old`, or at the end, and answers its index. What is taken twice from the same batch becomes
 * one line.
 */
export function putLine(
  order: TakeOutOrder,
  goods: GoodsInfo,
  { packageCount, pieceCount, batch }: TakenOut,
  old?: InventoryOutSheetList,
): number {
  const list = order.list ?? [];
  const { stockId, batchNo, expiryDate }: Partial<GoodsBatchInfo> = batch ?? {};
  const batchId = batch?.batchId === undefined ? undefined : String(batch.batchId);
  // the lines of an order that is submitted stay as they are
  const twin = order.id
    ? undefined
    : list.find((line) => line !== old && line.goodsId === goods.id && isSameBatch(line.batchId, batchId));
  const line = Object.assign(new InventoryOutSheetList(), old, {
    goods,
    goodsId: goods.id,
    packageCount: add(packageCount, twin?.packageCount),
    pieceCount: add(pieceCount, twin?.pieceCount),
    batchId,
    batchNo,
    // a line that keeps its batch keeps its entry in the stock
    stockId: stockId ?? (old && isSameBatch(old.batchId, batchId) ? old.stockId : undefined),
    // where the line came from before it was edited
    batchs: undefined,
    stock: batch && Object.assign(new InventoryOutBatch(), { batchId, batchNo, expiryDate }),
    packageCostPrice: batch?.packageCostPrice ?? old?.packageCostPrice ?? goods.packageCostPrice,
  });
  line.totalCost = multiply(line.outCountWithPackage, line.packageCostPrice);
  const place = old ?? twin;
  order.list = (place ? list.map((other) => (other === place ? line : other)) : [...list, line]).filter(
    (other) => other !== twin,
  );
  order.countSummary();
  return order.list.indexOf(line);
}

export function removeLine(order: TakeOutOrder, line: InventoryOutSheetList | undefined): void {
  order.list = order.list?.filter((other) => other !== line);
  order.countSummary();
}
