/*
 * Turns the goods lines of deliveries and returns into checked lines whose quantities are pieces,
 * whatever unit they were bought in. For a delivery, read converts each entry with lineOf and
 * judges it with faultsOf. For a return, readReturn copies the delivered lines, and giveBack later
 * takes the pieces out of the stock. Both compare the wanted pieces with what returnable still
 * allows. giveBack adds to `returned` on the delivered lines it is given, so the caller has to
 * pass the stored lines, not copies.
 */
import Big from "big.js";
import { add, multiply, subtract } from "../../../src/data/goods/quantities";
import { InventoryApiErrorCode, InventoryConst } from "../../../src/inventory/data/inventory-codes";
import { fromDay } from "../../dates";
import { type Json, ServiceError } from "../../http";
import { newId } from "../../ids";
import {
  Catalogue,
  type Goods,
  isCountedInPieces,
  isHerb,
  isStocked,
  nameOf,
  piecesIn,
  piecesOf,
} from "../goods/goods";
import type { World } from "../world";
import { faulty } from "./order-book";
import type { Quantity } from "./quantity";
import { type Cut, Stock, type StoreRoom } from "./stock";

export interface StockInLine extends Quantity {
  /**
   * Unique within an order, since the lines of a return and later changes find the line by it.
   */
  id: string;
  goodsId: string;
  /** once it is booked; for returns the batch to return */
  batchId?: string | undefined;
  batchNo: string;
  productionDate?: Date | undefined;
  expiryDate?: Date | undefined;
  useUnit: string;
  /** the quantity in `useUnit`, to which the price also refers */
  useCount: number;
  useUnitCostPrice: number;
  /** pieces that went back to the supplier */
  returned: number;
  /** for returns: the line of the delivery */
  stockInId?: string | undefined;
  traceableCodeList?: unknown;
  extendData?: unknown;
}

type ReturnLine = Pick<StockInLine, "goodsId" | "batchId" | "pieces" | "loose" | "stockInId">;

/** Whether the quantity is in kilograms, in which herbs can be bought although their stock is in grams. */
const isKilogram = (goods: Goods, unit: string) => unit === "Kg" && isHerb(goods) && goods.pieceUnit === "g";

/**
 * How many pieces one unit holds. A kilogram is 1000, because those herbs are kept in grams.
 */
const perUnit = (goods: Goods, unit: string) =>
  isKilogram(goods, unit) ? 1000 : piecesOf(goods, { unit, unitCount: 1 });

export const isByPiece = (goods: Goods, { useUnit }: Pick<StockInLine, "useUnit">) => isCountedInPieces(goods, useUnit);

/**
 * Converts the price of one `useUnit` into that of a package: with 12 pieces in a package, 2 for a
 * piece becomes 2 × 12 / 1 = 24. Multiplying first keeps the result exact where the division alone
 * would be rounded, as for 10 × 3 / 3. The price must be a valid number, or Big throws.
 */
export const packagePriceOf = (goods: Goods, { useUnit, useUnitCostPrice }: StockInLine) =>
  new Big(useUnitCostPrice).times(goods.pieceNum).div(perUnit(goods, useUnit)).toNumber();

/** Reads the lines from a client, and reports all their problems together. */
export class StockInLines {
  private readonly catalogue: Catalogue;
  private readonly stock: Stock;

  constructor(world: World) {
    this.catalogue = world.store(Catalogue);
    this.stock = world.store(Stock);
  }

  goodsOf({ goodsId }: Pick<StockInLine, "goodsId">): Goods {
    const goods = this.catalogue.find(goodsId);
    if (!goods) throw new ServiceError(400, "商品已被删除", InventoryApiErrorCode.goodsDeleted);
    return goods;
  }

  read(chainId: string, list: unknown, isForced = false): StockInLine[] {
    if (!Array.isArray(list) || list.length === 0) throw new ServiceError(400, "请添加入库商品");
    const lines: StockInLine[] = [];
    const errorList: { name: string; msgs: string[] }[] = [];
    for (const request of list as Json[]) {
      const goods = this.catalogue.find(String(request?.goodsId));
      // Goods of another chain are treated like unknown ones. This ends the reading at once,
      // without the problems gathered so far, because the line can't be converted without its
      // goods.
      if (goods?.chainId !== chainId || !isStocked(goods))
        throw new ServiceError(400, "商品不存在或已被删除", InventoryApiErrorCode.goodsDeleted);
      const line = lineOf(goods, request);
      // ids must be unique, because returns to the supplier refer to the line by its id
      if (lines.some(({ id }) => id === line.id)) line.id = newId();
      const msgs = faultsOf(goods, line, request);
      if (msgs.length > 0) errorList.push({ name: nameOf(goods), msgs });
      lines.push(line);
    }
    // Faulty lines are refused even if `isForced` is set. That flag lets through expired goods and
    // nothing else.
    if (errorList.length > 0) throw faulty("商品信息有误", errorList);
    const expired = lines.filter((line) => this.stock.isExpired(line));
    if (expired.length > 0 && !isForced) {
      const names = new Set(expired.map((line) => nameOf(this.goodsOf(line))));
      throw faulty(
        "商品已过有效期",
        [...names].map((name) => ({ name, msgs: ["已过有效期"] })),
      );
    }
    return lines;
  }

  /** Reads the lines of a return to the supplier. */
  readReturn(received: readonly StockInLine[], list: unknown): StockInLine[] {
    if (!Array.isArray(list) || list.length === 0) throw new ServiceError(400, "请选择退货商品");
    const lines = (list as Json[]).map((request): StockInLine => {
      const source = received.find(({ id }) => id === request?.stockInId);
      if (!source) throw new ServiceError(400, "退货商品不在入库单中");
      const goods = this.goodsOf(source);
      const pieces = piecesIn(goods, request);
      // Written as a negation so that NaN is refused as well.
      if (!(pieces > 0)) throw new ServiceError(400, "退货数量必须大于0");
      // Back into the unit of the delivery, to which the copied price refers: 24 pieces at 12 to a
      // unit are 2.
      const useCount = pieces / perUnit(goods, source.useUnit);
      const loose = isByPiece(goods, source) ? pieces : 0;
      return { ...source, id: newId(), stockInId: source.id, useCount, pieces, loose, returned: 0 };
    });
    // Needs the whole list, because several lines can return goods from the same delivered line.
    this.requireReturnable(received, lines);
    return lines;
  }

  /** Takes returned goods out of the stock. Returns the batches used for each line. */
  giveBack(room: Partial<StoreRoom>, received: readonly StockInLine[], lines: readonly ReturnLine[]): Cut[][] {
    // Checked again, because a return can wait for approval while its goods are sold or returned
    // by another order.
    this.requireReturnable(received, lines);
    const demands = lines.map((line) => ({ ...line, goods: this.goodsOf(line) }));
    // The stock goes first: if it throws, `returned` hasn't been raised for goods that are still
    // there.
    const cuts = this.stock.withdraw(room, demands);
    for (const { stockInId, pieces } of lines) {
      const source = received.find(({ id }) => id === stockInId);
      if (source) source.returned = add(source.returned, pieces);
    }
    return cuts;
  }

  private requireReturnable(received: readonly StockInLine[], lines: readonly ReturnLine[]): void {
    for (const source of received) {
      // Adds up what all lines want from this source. With 8 pieces left, lines of 5 and 4 are
      // refused together although either would fit alone.
      const wanted = add(...lines.filter(({ stockInId }) => stockInId === source.id).map(({ pieces }) => pieces));
      if (wanted <= this.returnable(source)) continue;
      const message = `${nameOf(this.goodsOf(source))}可退数量不足`;
      throw new ServiceError(400, message, InventoryApiErrorCode.goodsStockRevertNotEnough);
    }
  }

  /** The pieces of a line that can be returned: still in stock, not reserved and not yet returned. */
  returnable(line: StockInLine): number {
    const batches = this.stock.batchesOf(line.goodsId).filter(({ batchId }) => batchId === line.batchId);
    const { total, locked } = this.stock.levelOf(batches);
    // With 100 pieces delivered, 20 returned, 70 in stock and 5 of those reserved, the smaller of
    // 80 and 65 can go back. The result isn't below 0 even if more is reserved than in stock.
    return Math.max(0, Math.min(subtract(line.pieces, line.returned), subtract(total, locked)));
  }

  /** The same in the unit for returns: pieces for herbs, otherwise the line's unit. Open packages can't be returned. */
  returnLeft(line: StockInLine): number {
    const goods = this.goodsOf(line);
    const pieces = isHerb(goods) ? 1 : perUnit(goods, line.useUnit);
    // Rounds down to whole units: 30 pieces at 12 to a unit give 2. Single pieces aren't rounded.
    return pieces === 1 ? this.returnable(line) : Math.floor(this.returnable(line) / pieces);
  }
}

/**
 * Converts without refusing anything: a quantity that isn't a number gives 0 pieces here, and
 * faultsOf reports it from `useCount`. For herbs kept in grams, 2 Kg become 2000 pieces.
 */
function lineOf(goods: Goods, request: Json): StockInLine {
  const useUnit = String(request.useUnit ?? goods.packageUnit ?? goods.pieceUnit ?? "");
  const useCount = Number(request.useCount);
  const pieces = Number.isFinite(useCount) ? multiply(useCount, perUnit(goods, useUnit)) : 0;
  return {
    id: typeof request.id === "string" && request.id ? request.id : newId(),
    goodsId: goods.id,
    batchNo: String(request.batchNo ?? "").trim(),
    productionDate: fromDay(request.productionDate ?? undefined),
    expiryDate: fromDay(request.expiryDate ?? undefined),
    useUnit,
    useCount,
    useUnitCostPrice: Number(request.useUnitCostPrice ?? 0),
    pieces,
    loose: isByPiece(goods, { useUnit }) ? pieces : 0,
    returned: 0,
    traceableCodeList: request.traceableCodeList,
    extendData: request.extendData,
  };
}

function faultsOf(goods: Goods, line: StockInLine, request: Json): string[] {
  const { useUnit, useCount, useUnitCostPrice, productionDate, expiryDate } = line;
  // The number tests are negated comparisons, so NaN counts as a fault. The dates need the request
  // too: one that was sent but couldn't be read is missing from the line, just like one that
  // wasn't sent.
  const faults: [boolean, string][] = [
    [useUnit !== goods.packageUnit && useUnit !== goods.pieceUnit && !isKilogram(goods, useUnit), "单位有误"],
    [!(useCount > 0 && useCount <= InventoryConst.maxStockItemNum), "入库数量有误"],
    [!(useUnitCostPrice >= 0 && Number.isFinite(useUnitCostPrice)), "进价有误"],
    [!!request.productionDate && !productionDate, "生产日期有误"],
    [!!request.expiryDate && !expiryDate, "有效期有误"],
    [!!productionDate && !!expiryDate && productionDate > expiryDate, "生产日期晚于有效期"],
  ];
  return faults.filter(([isFault]) => isFault).map(([, message]) => message);
}
