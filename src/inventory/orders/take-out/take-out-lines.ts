import type { GoodsBatchInfo } from "@/data/goods/goods-batch-info";
import type { GoodsInfo } from "@/data/goods/goods-info";
import { add, multiply } from "@/data/goods/quantities";
import type { TakenOut } from "@/inventory/orders/take-out/take-out-dialog";
import { isSameBatch } from "../data/same-batch";
import { InventoryOutBatch, InventoryOutSheetList, type TakeOutOrder } from "../data/take-out-order";

export const pickingUserRow = "pickingUser";
export const lineRow = (index: number): string => `line${index}`;

/**
 * Replaces the line `old`, or adds a new one, and returns its index. Two lines with the same goods and batch are
 * combined.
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
  // in a submitted order, lines aren't combined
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
    // if the batch hasn't changed, neither has its entry in the stock
    stockId: stockId ?? (old && isSameBatch(old.batchId, batchId) ? old.stockId : undefined),
    // removed, because they belong to the line before the change
    batchs: undefined,
    stock: batch && Object.assign(new InventoryOutBatch(), { batchId, batchNo, expiryDate }),
    packageCostPrice: batch?.packageCostPrice ?? old?.packageCostPrice ?? goods.packageCostPrice,
  });
  // who may not see costs doesn't know them, and must not change them to 0
  const { packageCostPrice } = line;
  line.totalCost = packageCostPrice === undefined ? undefined : multiply(line.outCountWithPackage, packageCostPrice);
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
