import { InventoryApiErrorCode } from "../../../src/inventory/data/inventory-codes";
import { ServiceError } from "../../http";
import { nameOf } from "../goods/goods";
import type { World } from "../world";
import { Pharmacies } from "./pharmacies";
import { Stock } from "./stock";
import { batchRequests, type StockOutLine, StockOutLines } from "./stock-out-lines";

/** The side that sends or receives goods. */
export interface TransferSide {
  clinicId: string;
  /** undefined: goods are taken from any store room, and received in the one for their type */
  pharmacyNo?: number | undefined;
}

/** A quantity from one batch. The batch isn't chosen until the issuing side agrees. */
export interface TransferLine extends StockOutLine {
  /** the price of a package for the receiving side; undefined means its cost on the issuing side */
  price?: number | undefined;
}

/** Reads the lines from a client, reserves their goods and moves them. */
export class TransferLines {
  private readonly stock: Stock;
  private readonly outLines: StockOutLines;

  constructor(private readonly world: World) {
    this.stock = world.store(Stock);
    this.outLines = world.store(StockOutLines);
  }

  read(chainId: string, list: unknown, takesPrices: boolean): TransferLine[] {
    const requests = batchRequests(list, "stockId");
    if (requests.length === 0) throw new ServiceError(400, "请添加调拨药品");
    return this.outLines.read(chainId, requests).map((line, index) => {
      const goods = this.outLines.goodsOf(line);
      if (goods.v2DisableStatus)
        throw new ServiceError(400, `${nameOf(goods)}已停用`, InventoryApiErrorCode.goodsDisabled);
      const price = takesPrices ? (requests[index]!.outPackageCostPrice ?? undefined) : undefined;
      if (price !== undefined && !(Number.isFinite(price) && price >= 0))
        throw new ServiceError(400, `${nameOf(goods)}调拨成本有误`);
      return { ...line, price };
    });
  }

  /**
   * Warns if the issuing side doesn't have enough. The user can still submit the order, because the issuing side
   * decides.
   */
  warnOfShortage(from: TransferSide, lines: readonly TransferLine[]): void {
    if (this.outLines.plan(from, lines).some(({ missing }) => missing > 0))
      throw new ServiceError(400, "调出方库存不足，是否仍要提交？", InventoryApiErrorCode.saved);
  }

  /** The lines with their batches. Refuses lines that aren't in stock. */
  settle(from: TransferSide, lines: readonly TransferLine[], mayBeExpired: boolean): TransferLine[] {
    this.outLines.requireStock(from, lines, mayBeExpired);
    const plans = this.outLines.plan(from, lines);
    return lines.flatMap((line, index) =>
      plans[index]!.cuts.map(({ batch, ...quantity }) => ({ ...line, batchId: batch.batchId, ...quantity })),
    );
  }

  lock(orderId: string, from: TransferSide, lines: readonly TransferLine[]): void {
    this.stock.lock(orderId, from, this.outLines.demands(lines));
  }

  /** Moves the goods. They keep their batch numbers and dates. */
  move(orderId: string, from: TransferSide, to: TransferSide, lines: readonly TransferLine[]): void {
    const taken = this.stock.withdraw(from, this.outLines.demands(lines), orderId);
    lines.forEach((line, index) => {
      const goods = this.outLines.goodsOf(line);
      const { clinicId, pharmacyNo = this.world.store(Pharmacies).homeOf(clinicId, goods.typeId).no } = to;
      for (const cut of taken[index]!) this.stock.shelve({ clinicId, pharmacyNo }, cut, line.price);
    });
  }
}
