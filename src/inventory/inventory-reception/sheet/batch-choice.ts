import type { GoodsBatchInfo } from "@/data/goods/goods-batch-info";
import type { GoodsInfo } from "@/data/goods/goods-info";
import { isSameBatch } from "@/inventory/orders/data/same-batch";
import {
  availablePieces,
  inUnits,
  piecesOf,
  piecesOfAll,
  piecesText,
} from "@/inventory/orders/take-out/take-out-rules";
import { BatchEntry, exceedsLimit } from "../batch-counts";
import { InventoryReceptionOrderDetailBatch, type InventoryReceptionOrderLine } from "../data/reception-orders";

/**
 * The batches from which a line is handed out. The user can choose some, or leave it to the service, which takes those
 * that expire first.
 */
export class BatchChoice {
  /** The first entry means that no batch is chosen. */
  readonly batches: BatchEntry[];
  /** the requested pieces */
  readonly asked: number;

  constructor(
    readonly goods: GoodsInfo,
    private readonly line: InventoryReceptionOrderLine,
    stock: readonly GoodsBatchInfo[],
  ) {
    this.asked = piecesOf(goods, {
      packageCount: line.applicationPackageCount,
      pieceCount: line.applicationPieceCount,
    });
    const entry = (from: readonly GoodsBatchInfo[], batch?: GoodsBatchInfo) => {
      const { batchNo, inDate, expiryDate, packageCostPrice, stockPackageCount, stockPieceCount } = batch ?? {};
      const batchId = batch?.batchId === undefined ? undefined : String(batch.batchId);
      const chosen = line.batchs?.find((chosen) => isSameBatch(chosen.batchId, batchId));
      return Object.assign(new BatchEntry(), {
        batchId,
        batchNo,
        inDate,
        expiryDate,
        packageCostPrice,
        stockPackageCount,
        stockPieceCount,
        returnLeftPackageCount: stockPackageCount,
        returnLeftPieceCount: stockPieceCount,
        pieceNum: goods.pieceNum,
        limit: availablePieces(goods, from),
        selected: !!chosen,
        packageCount: chosen?.packageCount || undefined,
        pieceCount: chosen?.pieceCount || undefined,
      });
    };
    this.batches = [entry(stock), ...stock.map((batch) => entry([batch], batch)).filter(({ limit }) => limit > 0)];
  }

  get chosen(): BatchEntry[] {
    return this.batches.filter(({ selected }) => selected);
  }

  get pieces(): number {
    return piecesOfAll(this.goods, this.chosen);
  }

  /** The reason why the choice isn't possible, if there is one. */
  get fault(): string | undefined {
    if (this.chosen.some((entry) => exceedsLimit(this.goods, entry))) return "库存不足";
    if (this.pieces > this.asked) return `不能超过申请数量${piecesText(this.goods, this.asked)}`;
    return this.pieces > 0 ? undefined : "请选择批次并填写数量";
  }

  /** Converts an entry to the form of the order, in which it is sent to the service. */
  toOrderBatch({ limit, selected: _, ...batch }: BatchEntry): InventoryReceptionOrderDetailBatch {
    const { id, applicationPackageCount, applicationPieceCount } = this.line;
    const { stockPackageCount, stockPieceCount } = batch;
    const stock = batch.batchId
      ? { packageCount: stockPackageCount, pieceCount: stockPieceCount }
      : inUnits(this.goods, limit);
    return Object.assign(new InventoryReceptionOrderDetailBatch(), batch, {
      ...(batch.batchId ? { parentId: id } : { id }),
      applicationPackageCount,
      applicationPieceCount,
      stockPackageCount: stock.packageCount,
      stockPieceCount: stock.pieceCount,
    });
  }

  /** Selects a batch or removes it. The user enters the quantity himself. */
  toggle(entry: BatchEntry): void {
    for (const other of this.batches) if (other !== entry && !(other.batchId && entry.batchId)) other.selected = false;
    entry.selected = !entry.selected;
  }
}
