import { JsonMapper } from "@/common-base-module/json-mapper";
import { TimeUtils } from "@/common-base-module/time-utils";
import type { GoodsBatchInfo } from "@/data/goods/goods-batch-info";
import type { GoodsInfo } from "@/data/goods/goods-info";
import { subtract } from "@/data/goods/quantities";
import { isSameBatch } from "@/inventory/orders/data/same-batch";
import {
  availablePieces,
  type Counts,
  inUnits,
  piecesOf,
  piecesOfAll,
} from "@/inventory/orders/take-out/take-out-rules";
import { InventoryTransBatch, InventoryTransMedicineDetail } from "../data/transfer-orders";

/** A copy of the line with other batches. Without any, the goods isn't transferred. */
export const withBatches = (
  line: InventoryTransMedicineDetail,
  batchs: InventoryTransBatch[],
): InventoryTransMedicineDetail => JsonMapper.deserialize(InventoryTransMedicineDetail, { ...line, batchs });

export const hasQuantity = ({ packageCount, pieceCount }: Counts): boolean => !!(packageCount || pieceCount);

/** The id by which transfers refer to a batch: that of its entry in the stock. */
export const stockIdOf = ({ stockId, batchId }: GoodsBatchInfo): string => String(stockId ?? batchId ?? "");

/** A row of an order, with the marks of its batch as they are now. The service may leave them out in orders. */
function recognised(row: InventoryTransBatch, stocks: readonly GoodsBatchInfo[]): InventoryTransBatch {
  const stock = stocks.find((stock) => isSameBatch(stockIdOf(stock), row.stockId));
  if (!stock) return row;
  const { batchNo, expiryDate } = stock;
  return Object.assign(row, { stockId: stockIdOf(stock), batchNo, expiryDate });
}

/** The available pieces in a batch; without `stockId` in all batches together. */
export function piecesIn(goods: GoodsInfo, stocks: readonly GoodsBatchInfo[], stockId: string | undefined): number {
  if (!stockId) return availablePieces(goods, stocks);
  const parts = stocks.filter((stock) => stockIdOf(stock) === stockId);
  return availablePieces(goods, parts, parts[0]?.batchId);
}

/** A row that takes goods from a batch, at its cost. */
export function rowOf(
  stock: GoodsBatchInfo | undefined,
  { packageCount, pieceCount }: Counts = {},
): InventoryTransBatch {
  const { batchNo, expiryDate, packageCostPrice: outPackageCostPrice } = stock ?? {};
  return Object.assign(new InventoryTransBatch(), {
    stockId: stock && stockIdOf(stock),
    batchNo,
    expiryDate,
    outPackageCostPrice,
    packageCount: packageCount || undefined,
    pieceCount: pieceCount || undefined,
  });
}

const isUsable = ({ expiryDate }: GoodsBatchInfo) => !TimeUtils.isExpired(expiryDate);

/** The batch to suggest for another row. Expired ones are only suggested if there are no others. */
export function nextBatch(
  stocks: readonly GoodsBatchInfo[],
  rows: readonly InventoryTransBatch[],
): GoodsBatchInfo | undefined {
  const unused = stocks.filter((stock) => !rows.some(({ stockId }) => stockId === stockIdOf(stock)));
  return unused.find(isUsable) ?? unused[0];
}

/**
 * The initial rows of the editor. A quantity without a batch is divided between the batches that expire first. If they
 * don't have enough, the rest is added to the last row, where the user notices it.
 */
export function firstRows(
  goods: GoodsInfo,
  rows: readonly InventoryTransBatch[],
  stocks: readonly GoodsBatchInfo[],
): InventoryTransBatch[] {
  if (rows.length > 0 && rows.every(({ stockId }) => stockId)) return rows.map((row) => recognised(row, stocks));
  const usable = stocks.filter(isUsable);
  let left = piecesOfAll(goods, rows);
  if (left <= 0 || usable.length === 0)
    return [Object.assign(rowOf(nextBatch(stocks, []), inUnits(goods, left)), { id: rows[0]?.id })];
  const spread = usable.flatMap((stock) => {
    const pieces = stock === usable.at(-1) ? left : Math.min(left, piecesIn(goods, stocks, stockIdOf(stock)));
    left = subtract(left, pieces);
    return pieces > 0 ? [rowOf(stock, inUnits(goods, pieces))] : [];
  });
  // rows that are already on the service keep their ids
  return spread.map((row, index) => Object.assign(row, { id: rows[index]?.id }));
}

export const exceedsStock = (goods: GoodsInfo, row: InventoryTransBatch, stocks: readonly GoodsBatchInfo[]): boolean =>
  piecesOf(goods, row) > piecesIn(goods, stocks, row.stockId);
