import { InventoryApiErrorCode } from "../../../src/inventory/data/inventory-codes";
import { type Json, ServiceError } from "../../http";
import { newId } from "../../ids";
import { Catalogue, type Goods, isStocked, nameOf, piecesIn } from "../goods/goods";
import type { World } from "../world";
import type { Quantity } from "./quantity";
import { batchIdOf, type Cut, type Demand, Stock, type StoreRoom } from "./stock";
import { StockInLines } from "./stock-in-lines";

export interface StockOutLine extends Quantity {
  id: string;
  goodsId: string;
  /** undefined: from the batches that expire first */
  batchId?: string | undefined;
  /** for returns: the line of the delivery */
  stockInId?: string | undefined;
  /** where the goods came from, once the order is booked */
  cuts?: Cut[] | undefined;
}

/** The batches of all lines, each with the id of its goods, for orders that send one line for each goods. */
export const batchRequests = (list: unknown, batchKey: "batchId" | "stockId" = "batchId"): Json[] =>
  (Array.isArray(list) ? list : []).flatMap((line) =>
    (Array.isArray(line?.batchs) ? line.batchs : []).map((batch: Json) => ({
      ...batch,
      goodsId: line.goodsId,
      batchId: batchKey === "stockId" ? batchIdOf(batch?.stockId) : batch?.batchId,
    })),
  );

/** All quantities of a goods in some lines. */
export const quantitiesOf = (lines: readonly StockOutLine[], goodsId: string) =>
  lines.filter((line) => line.goodsId === goodsId).flatMap((line) => [line, ...(line.cuts ?? [])]);

/** Reads the lines that a client sends, and takes their goods out of the stock. */
export class StockOutLines {
  private readonly stock: Stock;

  constructor(private readonly world: World) {
    this.stock = world.store(Stock);
  }

  read(chainId: string, list: unknown): StockOutLine[] {
    if (!Array.isArray(list) || list.length === 0) throw new ServiceError(400, "请添加出库商品");
    return (list as Json[]).map((request) => {
      const goods = this.world.store(Catalogue).find(String(request?.goodsId));
      if (goods?.chainId !== chainId || !isStocked(goods))
        throw new ServiceError(400, "商品不存在或已被删除", InventoryApiErrorCode.goodsDeleted);
      const batchId = request.batchId ? String(request.batchId) : undefined;
      return { id: newId(), goodsId: goods.id, batchId, ...asked(goods, request) };
    });
  }

  /** The lines with the new quantities in `list`. */
  recount(lines: readonly StockOutLine[], list: unknown): StockOutLine[] {
    return lines.map((line) => {
      const request = Array.isArray(list) && list.find((request) => request?.id === line.id);
      if (!request) throw new ServiceError(400, "不能增删出库商品");
      return { ...line, ...asked(this.goodsOf(line), request) };
    });
  }

  /** Refuses lines that aren't in stock. */
  requireStock(room: Partial<StoreRoom>, lines: readonly StockOutLine[], mayBeExpired: boolean): void {
    const plans = this.plan(room, lines);
    const namesOf = (some: readonly StockOutLine[]) =>
      [...new Set(some.map((line) => nameOf(this.goodsOf(line))))].join("、");
    const short = lines.filter((_, index) => plans[index]!.missing > 0);
    if (short.length > 0)
      throw new ServiceError(400, `${namesOf(short)}库存不足`, InventoryApiErrorCode.goodsStockNotEnough);
    const expired = lines.filter((_, index) => plans[index]!.cuts.some(({ batch }) => this.stock.isExpired(batch)));
    if (expired.length > 0 && !mayBeExpired)
      throw new ServiceError(400, `${namesOf(expired)}已过有效期，是否仍要出库？`, InventoryApiErrorCode.saved);
  }

  /** The batches that the lines would be taken from. */
  plan(room: Partial<StoreRoom>, lines: readonly StockOutLine[]) {
    return this.namedBatchesFirst(lines, (demands) => this.stock.plan(room, demands));
  }

  take(room: Partial<StoreRoom>, lines: readonly StockOutLine[]): Cut[][] {
    return this.namedBatchesFirst(lines, (demands) => this.stock.take(room, demands));
  }

  demands(lines: readonly StockOutLine[]): Demand[] {
    return lines.map((line) => ({ ...line, goods: this.goodsOf(line) }));
  }

  goodsOf(line: StockOutLine): Goods {
    return this.world.store(StockInLines).goodsOf(line);
  }

  /**
   * Handles lines with a chosen batch first, so that no other line uses up that batch. Returns the results in the
   * original order.
   */
  private namedBatchesFirst<T>(lines: readonly StockOutLine[], meet: (demands: Demand[]) => T[]): T[] {
    const inTurn = [...lines].sort((a, b) => Number(!a.batchId) - Number(!b.batchId));
    const results = meet(this.demands(inTurn));
    return lines.map((line) => results[inTurn.indexOf(line)]!);
  }
}

function asked(goods: Goods, request: Json): Quantity {
  const counts = [request.packageCount, request.pieceCount].map((count) => Number(count ?? 0));
  const pieces = counts.every((count) => Number.isFinite(count) && count >= 0) ? piecesIn(goods, request) : 0;
  if (pieces <= 0) throw new ServiceError(400, `${nameOf(goods)}出库数量有误`);
  return { pieces, loose: counts[1] };
}
