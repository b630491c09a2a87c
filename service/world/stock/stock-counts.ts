import { add, multiply, subtract } from "../../../src/data/goods/quantities";
import { InventoryApiErrorCode, InventoryConst } from "../../../src/inventory/data/inventory-codes";
import { type CheckScope, isInScope } from "../../../src/inventory/inventory-check/data/check-codes";
import { found, type Json, ServiceError } from "../../http";
import { Catalogue, type Goods, isStocked, nameOf, piecesIn } from "../goods/goods";
import type { World } from "../world";
import { faulty } from "./order-book";
import { Pharmacies } from "./pharmacies";
import { type Quantity, quantityIn } from "./quantity";
import { type Batch, Stock, type StoreRoom } from "./stock";

/** One line of a stock check; all quantities are pieces. */
export interface Count {
  goodsId: string;
  /** undefined means all batches of the goods in the room together */
  batchId?: string | undefined;
  /** the recorded stock when it was counted */
  before: number;
  /** undefined if it wasn't counted */
  after?: number | undefined;
  /** the counted trace codes, as the client sent them */
  traceableCodeList?: unknown;
  /** the sum of all corrections of these batches by earlier checks */
  corrected: number;
  /** what the pieces cost that were found or were missing, once they are booked */
  cost?: number;
}

export const isCounted = ({ after }: Count) => after !== undefined;

/** Whether two lines count some of the same pieces. */
export const overlap = (a: Count, b: Count) =>
  a.goodsId === b.goodsId && (!a.batchId || !b.batchId || a.batchId === b.batchId);

/** Everything that lines tell about a goods, for `repackAlso`. */
export const quantitiesIn = (counts: readonly Count[], goodsId: string): Quantity[] =>
  counts
    .filter((count) => count.goodsId === goodsId)
    .flatMap((count) => [
      quantityIn(count, "before"),
      quantityIn(count, "corrected"),
      ...(isCounted(count) ? [quantityIn(count, "after")] : []),
    ]);

const isGiven = (value: unknown) => value !== undefined && value !== null;

/** Reads counts, compares them with the recorded stock and books them. */
export class StockCounts {
  private readonly corrections = new Map<Batch, Quantity>();
  private readonly stock: Stock;
  private readonly catalogue: Catalogue;

  constructor(private readonly world: World) {
    this.stock = world.store(Stock);
    this.catalogue = world.store(Catalogue);
    this.stock.repackAlso((goodsId) =>
      [...this.corrections].flatMap(([batch, quantity]) => (batch.goodsId === goodsId ? quantity : [])),
    );
  }

  /** The store room with this number, or the clinic's first one. */
  room(clinicId: string, pharmacyNo: unknown): StoreRoom {
    const rooms = this.world.store(Pharmacies).stockedBy(clinicId);
    const room = isGiven(pharmacyNo) ? rooms.find(({ no }) => no === Number(pharmacyNo)) : rooms[0];
    return { clinicId, pharmacyNo: found(room, "库房不存在").no };
  }

  goodsOf({ goodsId }: Pick<Count, "goodsId">): Goods {
    const goods = this.catalogue.find(goodsId);
    if (!goods) throw new ServiceError(404, "商品不存在", InventoryApiErrorCode.goodsDeleted);
    return goods;
  }

  /** The batches of a line, the first to expire first. */
  batchesOf(room: StoreRoom, { goodsId, batchId }: Pick<Count, "goodsId" | "batchId">): Batch[] {
    return this.stock.everyBatchOf(goodsId, room).filter((batch) => !batchId || batch.batchId === batchId);
  }

  /** A line with the recorded stock of now. */
  inBooks(room: StoreRoom, { goodsId, batchId }: Pick<Count, "goodsId" | "batchId">): Count {
    const batches = this.batchesOf(room, { goodsId, batchId });
    return {
      goodsId,
      batchId,
      before: add(...batches.map(({ pieces }) => pieces)),
      corrected: add(...batches.map((batch) => this.corrections.get(batch)?.pieces)),
    };
  }

  /** A line for each batch in the scope that should be in stock. */
  expected(room: StoreRoom, chainId: string, scope: CheckScope): Count[] {
    return this.catalogue
      .search(chainId, {})
      .filter((goods) => isStocked(goods) && isInScope(goods, scope))
      .flatMap(({ id }) => this.stock.batchesOf(id, room))
      .map((batch) => this.inBooks(room, batch));
  }

  /** The lines from a client, with the recorded stock that it knew. */
  read(room: StoreRoom, list: unknown): Count[] {
    const counts = (Array.isArray(list) ? list : []).map((entry: Json) => this.readLine(room, entry ?? {}));
    const twice = counts.find((count, index) => counts.slice(0, index).some((other) => overlap(count, other)));
    if (twice) throw new ServiceError(400, `${nameOf(this.goodsOf(twice))}重复盘点`);
    return counts;
  }

  /** Refuses counts if the recorded stock has changed since then. */
  requireCurrent(room: StoreRoom, counts: readonly Count[]): void {
    const outdated = counts.filter((count) => count.before !== this.inBooks(room, count).before);
    if (outdated.length === 0) return;
    const names = new Set(outdated.map((count) => nameOf(this.goodsOf(count))));
    throw faulty(
      "部分商品的账面库存已变化",
      [...names].map((name) => ({ name, msgs: ["请重新核对"] })),
    );
  }

  /**
   * Books the difference that was found, not the count, so that later deliveries and sales are kept. Corrections by
   * another check in the meantime aren't made again.
   */
  book(room: StoreRoom, count: Count): void {
    const { corrected } = this.inBooks(room, count);
    count.before = add(count.before, corrected, -count.corrected);
    count.corrected = corrected;
    const batches = this.batchesOf(room, count);
    let left = subtract(count.after, count.before);
    const { pieceNum } = this.goodsOf(count);
    count.cost = 0;
    // additional pieces go to the batch that expires last, missing ones are taken from those that expire first
    for (const batch of left > 0 ? batches.slice(-1) : batches) {
      const change = Math.max(left, -batch.pieces);
      this.stock.correct(batch, change);
      this.corrections.set(batch, { pieces: add(this.corrections.get(batch)?.pieces, change) });
      count.cost = add(count.cost, multiply(change, batch.packageCostPrice) / (pieceNum || 1));
      left = subtract(left, change);
    }
  }

  private readLine(room: StoreRoom, entry: Json): Count {
    const line = { goodsId: String(entry.goodsId), batchId: entry.batchId ? String(entry.batchId) : undefined };
    const goods = this.goodsOf(line);
    if (this.batchesOf(room, line).length === 0) throw new ServiceError(400, `${nameOf(goods)}未进行过入库，无法盘点`);
    const typed = [entry.packageCount, entry.pieceCount].filter(isGiven);
    if (!typed.every((count) => typeof count === "number" && count >= 0 && count <= InventoryConst.maxStockItemNum))
      throw new ServiceError(400, `${nameOf(goods)}的盘点数量不正确`);
    return {
      ...this.inBooks(room, line),
      before: piecesIn(goods, { packageCount: entry.beforePackageCount, pieceCount: entry.beforePieceCount }),
      after: typed.length > 0 ? piecesIn(goods, entry) : undefined,
      traceableCodeList: entry.traceableCodeList,
    };
  }
}
