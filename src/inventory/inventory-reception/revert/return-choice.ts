import type { GoodsInfo } from "@/data/goods/goods-info";
import { add } from "@/data/goods/quantities";
import { isSameBatch } from "@/inventory/orders/data/same-batch";
import type { OrderLine } from "@/inventory/orders/data/sent-order";
import { inUnits, piecesOf, piecesOfAll } from "@/inventory/orders/take-out/take-out-rules";
import { BatchEntry, exceedsLimit } from "../batch-counts";
import { InventoryReceptionOrderType } from "../data/reception-codes";
import type { InventoryReceptionOrderDetail, InventoryReceptionOrderLine } from "../data/reception-orders";
import type { LineRequest, PostInventoryReceptionDetail } from "../data/reception-requests";
import { type Here, speaksFor } from "../reception-rules";

/** A goods that can be returned. At first, all of it is selected for return. */
export interface ReturnLine {
  line: InventoryReceptionOrderLine;
  goods: GoodsInfo;
  entries: BatchEntry[];
  /** the pieces that can still be returned */
  left: number;
}

/** The goods of a requisition to return, with the quantity of each batch. */
export class ReturnChoice {
  readonly lines: ReturnLine[];
  /** in the order in which they were chosen */
  readonly selectMedicine = new Set<ReturnLine>();
  comment: string | undefined;

  constructor(private readonly order: InventoryReceptionOrderDetail) {
    this.lines = (order.list ?? []).flatMap((line) => (line.goods ? returnLine(line, line.goods) : []));
  }

  /** Takes over what is left by now: a colleague may have returned some of the goods. The entered quantities stay. */
  limitTo(order: InventoryReceptionOrderDetail): void {
    const current = new ReturnChoice(order).lines.flatMap(({ entries }) => entries);
    for (const line of this.lines) {
      for (const entry of line.entries) entry.limit = current.find(({ id }) => id === entry.id)?.limit ?? 0;
      line.left = leftIn(line.entries);
    }
  }

  get returnable(): ReturnLine[] {
    return this.lines.filter(({ left }) => left > 0);
  }

  modifySelectMedicines(line: ReturnLine): void {
    if (!this.selectMedicine.delete(line)) this.selectMedicine.add(line);
  }

  modifySelectAllMedicines(status: boolean): void {
    if (!status) this.selectMedicine.clear();
    else for (const line of this.returnable) this.selectMedicine.add(line);
  }

  /** The reason why the return can't be created yet, if there is one. */
  get fault(): string | undefined {
    const chosen = [...this.selectMedicine];
    if (chosen.some(({ goods, entries }) => entries.some((entry) => exceedsLimit(goods, entry))))
      return "退回数量不能超过可退数量";
    return this.list.every(({ batchs }) => batchs.length > 0) ? undefined : "请填写退回数量";
  }

  request(here: Here): PostInventoryReceptionDetail {
    const { id, inPharmacy, outPharmacy } = this.order;
    const { receiveReIn, receiveReOut } = InventoryReceptionOrderType;
    return {
      type: speaksFor(this.order, inPharmacy, here) ? receiveReIn : receiveReOut,
      receptSourceOrderId: id,
      outPharmacyNo: inPharmacy?.no,
      inPharmacyNo: outPharmacy?.no,
      currentPharmacyNo: here?.no,
      comment: this.comment,
      list: this.list,
    };
  }

  /** The returned quantities, by batch. */
  get returned(): OrderLine[] {
    return [...this.selectMedicine].flatMap(({ goods, entries }) =>
      entries.map(({ packageCount, pieceCount }) => ({ goods, packageCount, pieceCount })),
    );
  }

  private get list(): LineRequest[] {
    return [...this.selectMedicine].map(({ line, goods, entries }) => {
      const returned = entries.filter((entry) => piecesOf(goods, entry) > 0);
      return {
        goodsId: goods.id,
        packageCostPrice: line.packageCostPrice,
        ...inUnits(goods, piecesOfAll(goods, returned)),
        batchs: returned.map(({ id, batchId, packageCount, pieceCount }) => ({
          receptSourceId: id,
          goodsId: goods.id,
          batchId,
          packageCount,
          pieceCount,
        })),
      };
    });
  }
}

const leftIn = (entries: readonly BatchEntry[]): number => add(...entries.map(({ limit }) => limit));

/**
 * The quantities of a line that can be returned. If possible they come from the stock's movements, otherwise from the
 * line's batches.
 */
function returnLine(line: InventoryReceptionOrderLine, goods: GoodsInfo): ReturnLine {
  const entries = (line.batchs ?? []).flatMap((batch) => {
    const moved = line.stockIoBatchDetailList?.find(({ batchId }) => isSameBatch(batchId, batch.batchId)) ?? batch;
    const limit = piecesOf(goods, {
      packageCount: moved.returnLeftPackageCount,
      pieceCount: moved.returnLeftPieceCount,
    });
    return limit > 0 ? Object.assign(new BatchEntry(), batch, { limit }, inUnits(goods, limit)) : [];
  });
  return { line, goods, entries, left: leftIn(entries) };
}
