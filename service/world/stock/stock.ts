import { addMonths, startOfDay, subDays } from "date-fns";
import { GoodsTypeId, PharmacyType } from "../../../src/data/goods/goods-types";
import { add, multiply, splitPieces, subtract } from "../../../src/data/goods/quantities";
import { InventoryApiErrorCode } from "../../../src/inventory/data/inventory-codes";
import { ServiceError } from "../../http";
import { newId } from "../../ids";
import { type ExampleGoods, exampleGoods, goodsIdIn } from "../goods/example-goods";
import { Catalogue, type Goods, isStocked, nameOf } from "../goods/goods";
import { Suppliers } from "../goods/suppliers";
import { People } from "../people/people";
import type { World } from "../world";
import { Pharmacies } from "./pharmacies";
import { minus, plus, type Quantity, repacked, split } from "./quantity";

// All quantities in this file are in pieces. `piecesOf` and `countsOf` in goods.ts convert them.

export const stockRules = {
  /** Goods that are out of stock can still be charged, but not handed out. */
  disableNoStockGoods: 0,
  disableExpiredGoods: 1,
  goodsPurchaseCycleDays: 7,
  stockWarnGoodsTurnoverDays: 15,
  stockWarnGoodsWillExpiredMonth: 6,
};

export interface StoreRoom {
  clinicId: string;
  pharmacyNo: number;
}

export interface Batch extends StoreRoom, Quantity {
  batchId: string;
  goodsId: string;
  batchNo: string;
  productionDate?: Date | undefined;
  expiryDate?: Date | undefined;
  packageCostPrice: number;
  /** whether it was bought by the piece, so that the cost of a package depends on what is in it */
  isPricedByPiece?: boolean;
  supplierId?: string | undefined;
  received: Date;
}

const stockPrefix = "stock-";

/** The id of a batch's entry in the stock, which differs from the batch's own id. */
export const stockIdOf = (batchId: unknown) => (batchId ? `${stockPrefix}${batchId}` : undefined);

/** The batch id of a stock entry. An invalid id is changed so that it matches no batch. */
export const batchIdOf = (stockId: unknown) => {
  const name = stockId ? String(stockId) : undefined;
  return name?.startsWith(stockPrefix) ? name.slice(stockPrefix.length) : name && `unknown ${name}`;
};

export type Delivery = Omit<Batch, "batchId" | "goodsId" | "received" | keyof StoreRoom>;

export interface Demand extends Quantity {
  goods: Goods;
  /** the only pharmacy to take from; undefined means the one in the call */
  pharmacyNo?: number | undefined;
  /** takes from this batch alone, expired or not */
  batchId?: string | undefined;
  /** quantities that are already reserved for it, by batch id, in addition to the owner's locks */
  held?: ReadonlyMap<string, number>;
}

/** A quantity taken from one batch. */
export interface Cut extends Quantity {
  batch: Batch;
}

interface Lock extends Cut {
  /** the document for which the stock is reserved */
  owner: string;
}

export interface Plan {
  cuts: Cut[];
  missing: number;
}

export interface StockLevel {
  total: number;
  locked: number;
  /** neither reserved nor expired */
  sellable: number;
}

/** The stock of all clinics, batch by batch. */
export class Stock {
  /** by goods id, because there may be thousands of goods */
  private readonly batches = new Map<string, Batch[]>();
  private locks: Lock[] = [];
  private readonly documents: ((goodsId: string) => Quantity[])[] = [];
  private readonly outgoing: (Cut & { at: Date })[] = [];

  constructor(private readonly world: World) {
    this.receiveExamples();
  }

  /** The batches of a goods that aren't empty, the first to expire first. Missing members of `room` mean no limit. */
  batchesOf(goodsId: string, room: Partial<StoreRoom> = {}): Batch[] {
    return this.everyBatchOf(goodsId, room).filter(({ pieces }) => pieces > 0);
  }

  private keep(batch: Batch): void {
    const others = this.batches.get(batch.goodsId);
    if (others) others.push(batch);
    else this.batches.set(batch.goodsId, [batch]);
  }

  /** The batches that the clinic can hand out or send itself. Those of a virtual pharmacy only count if it is named. */
  atHand(batches: readonly Batch[], { pharmacyNo }: Partial<StoreRoom>): Batch[] {
    const pharmacies = this.world.store(Pharmacies);
    const isOwn = (batch: Batch) => pharmacies.of(batch.clinicId).some(({ no }) => no === batch.pharmacyNo);
    return batches.filter((batch) => pharmacyNo !== undefined || isOwn(batch));
  }

  /** The same, with empty batches. */
  everyBatchOf(goodsId: string, room: Partial<StoreRoom> = {}): Batch[] {
    return (this.batches.get(goodsId) ?? [])
      .filter((batch) => isIn(batch, room))
      .sort((a, b) => expiryOf(a) - expiryOf(b));
  }

  /** The total quantities of some batches. Stock reserved for `owner` counts as available. */
  levelOf(batches: readonly Batch[], owner?: string): StockLevel {
    const sum = (some: readonly Batch[]) => ({
      total: add(...some.map(({ pieces }) => pieces)),
      locked: add(...some.map((batch) => this.lockedIn(batch, (lock) => lock.owner !== owner))),
    });
    const usable = sum(batches.filter((batch) => !this.isExpired(batch)));
    return { ...sum(batches), sellable: subtract(usable.total, usable.locked) };
  }

  receive(room: StoreRoom, goods: Goods, delivery: Delivery): Batch {
    const batch = { batchId: newId(), goodsId: goods.id, received: this.world.now(), ...room, ...delivery };
    this.keep(batch);
    this.world.store(Catalogue).followCost(goods, delivery.packageCostPrice);
    return batch;
  }

  /**
   * Chooses batches for several demands: first those reserved for `owner`, then those that expire first. Services need
   * no stock and are never missing.
   */
  plan(room: Partial<StoreRoom>, demands: readonly Demand[], owner?: string): Plan[] {
    const taken = new Map<Batch, number>();
    return demands.map(({ goods, pieces, loose, pharmacyNo, batchId, held }) => {
      const cuts: Cut[] = [];
      let missing: Quantity = isStocked(goods) ? { pieces, loose } : { pieces: 0 };
      const heldIn = (batch: Batch) =>
        add(
          this.lockedIn(batch, (lock) => lock.owner === owner),
          held?.get(batch.batchId),
        );
      const place = pharmacyNo === undefined ? room : { ...room, pharmacyNo };
      const batches = this.atHand(this.batchesOf(goods.id, place), place)
        .filter((batch) => (batchId ? batch.batchId === batchId : !this.isExpired(batch)))
        .sort((a, b) => Number(heldIn(b) > 0) - Number(heldIn(a) > 0));
      for (const batch of batches) {
        const lockedForOthers = Math.max(0, subtract(this.lockedIn(batch), heldIn(batch)));
        const cut = Math.min(add(batch.pieces, -lockedForOthers, -(taken.get(batch) ?? 0)), missing.pieces);
        if (cut <= 0) continue;
        taken.set(batch, add(taken.get(batch), cut));
        const [part, rest] = split(missing, cut, goods.pieceNum);
        cuts.push({ batch, ...part });
        missing = rest;
      }
      return { cuts, missing: missing.pieces };
    });
  }

  /** Reserves stock for the demands, as far as there is enough. Replaces the owner's earlier reservation. */
  lock(owner: string, room: Partial<StoreRoom>, demands: readonly Demand[]): Plan[] {
    this.unlock(owner);
    const plans = this.plan(room, demands);
    this.locks.push(...plans.flatMap(({ cuts }) => cuts.map((cut) => ({ owner, ...cut }))));
    return plans;
  }

  unlock(owner: string): void {
    this.locks = this.locks.filter((lock) => lock.owner !== owner);
  }

  /**
   * Takes goods out of the stock, or refuses and takes nothing if one of them is missing. Returns the batches used for
   * each demand.
   */
  take(room: Partial<StoreRoom>, demands: readonly Demand[], owner?: string): Cut[][] {
    const taken = this.withdraw(room, demands, owner);
    for (const cut of taken.flat()) this.countAsUsed(cut);
    return taken;
  }

  /** The same for goods that aren't consumed, but moved to another store room or returned to the supplier. */
  withdraw(room: Partial<StoreRoom>, demands: readonly Demand[], owner?: string): Cut[][] {
    const plans = this.plan(room, demands, owner);
    const short = demands.filter((_, index) => plans[index]!.missing > 0).map(({ goods }) => nameOf(goods));
    if (short.length > 0) {
      const message = `${[...new Set(short)].join("、")}库存不足`;
      throw new ServiceError(400, message, InventoryApiErrorCode.goodsStockNotEnough);
    }
    for (const cut of plans.flatMap(({ cuts }) => cuts)) {
      this.release(cut, owner);
      Object.assign(cut.batch, minus(cut.batch, cut));
    }
    return plans.map(({ cuts }) => cuts);
  }

  /** Puts withdrawn goods into another store room. Unlike a delivery, this doesn't change prices. */
  shelve(room: StoreRoom, { batch, pieces, loose }: Cut, packageCostPrice = batch.packageCostPrice): Batch {
    const arrived = { ...batch, ...room, batchId: newId(), pieces, loose, packageCostPrice };
    this.keep(arrived);
    return arrived;
  }

  /** Returns withdrawn goods to their batch. */
  restore(cut: Cut): void {
    Object.assign(cut.batch, plus(cut.batch, cut));
  }

  /** Returns pieces to their batches, beginning with the last one used. Returns the quantities that are still out. */
  putBack(cuts: readonly Cut[], pieces = add(...cuts.map((cut) => cut.pieces))): Cut[] {
    let left = pieces;
    return [...cuts]
      .reverse()
      .map((cut) => {
        const [back, rest] = split(cut, Math.min(cut.pieces, left), this.pieceNumOf(cut.batch));
        left = subtract(left, back.pieces);
        this.restore({ batch: cut.batch, ...back });
        this.countAsUsed({ batch: cut.batch, ...minus({ pieces: 0 }, back) });
        return { ...cut, ...rest };
      })
      .reverse()
      .filter((cut) => cut.pieces > 0);
  }

  /**
   * Corrects a batch after a stock check. This doesn't count as consumption. Reservations for missing pieces are
   * removed.
   */
  correct(batch: Batch, pieces: number): void {
    batch.pieces = add(batch.pieces, pieces);
    batch.loose = splitPieces(batch.pieces, this.pieceNumOf(batch)).pieceCount;
    this.dropExcessLocks(batch);
  }

  private dropExcessLocks(batch: Batch): void {
    for (const lock of this.locks.filter((lock) => lock.batch === batch).reverse()) {
      const excess = Math.max(0, subtract(this.lockedIn(batch), batch.pieces));
      Object.assign(lock, split(lock, Math.min(lock.pieces, excess), this.pieceNumOf(batch))[1]);
    }
  }

  /**
   * Converts the stock when the number of pieces in a package is corrected, as if it had been right from the beginning:
   * packages keep their number, and what was bought or taken by the piece was as many pieces.
   */
  repack(goodsId: string, from: number, to: number): void {
    const batches = this.batches.get(goodsId) ?? [];
    const locks = this.locks.filter(({ batch }) => batch.goodsId === goodsId);
    const used = this.outgoing.filter(({ batch }) => batch.goodsId === goodsId);
    const recorded = this.documents.flatMap((quantitiesOf) => quantitiesOf(goodsId));
    for (const quantity of new Set([...batches, ...locks, ...used, ...recorded])) {
      quantity.pieces = repacked(quantity, from, to);
    }
    for (const batch of batches) {
      if (batch.isPricedByPiece) batch.packageCostPrice = multiply(batch.packageCostPrice, to) / from;
      // more may have been taken out by the piece than there was
      batch.pieces = Math.max(0, batch.pieces);
      this.dropExcessLocks(batch);
    }
  }

  /** Registers quantities in documents that `repack` has to convert too. */
  repackAlso(quantitiesOf: (goodsId: string) => Quantity[]): void {
    this.documents.push(quantitiesOf);
  }

  /** The average daily consumption over the last 30 days. */
  dailyUse(goodsId: string, room: Partial<StoreRoom>): number {
    const since = subDays(this.world.now(), 30);
    const moves = this.outgoing.filter(
      ({ batch, at }) => batch.goodsId === goodsId && at >= since && isIn(batch, room),
    );
    return add(...moves.map(({ pieces }) => pieces)) / 30;
  }

  /** The expiry date is the last day on which a batch can be used. */
  isExpired({ expiryDate }: Pick<Batch, "expiryDate">): boolean {
    return !!expiryDate && expiryDate < startOfDay(this.world.now());
  }

  private lockedIn(batch: Batch, counts: (lock: Lock) => boolean = () => true): number {
    return add(...this.locks.filter((lock) => lock.batch === batch && counts(lock)).map(({ pieces }) => pieces));
  }

  private release(cut: Cut, owner: string | undefined): void {
    let left = cut.pieces;
    for (const lock of this.locks) {
      if (lock.owner !== owner || lock.batch !== cut.batch) continue;
      const [released, rest] = split(lock, Math.min(lock.pieces, left), this.pieceNumOf(cut.batch));
      Object.assign(lock, rest);
      left = subtract(left, released.pieces);
    }
  }

  private countAsUsed(cut: Cut): void {
    this.outgoing.push({ ...cut, at: this.world.now() });
  }

  private pieceNumOf({ goodsId }: Batch): number {
    return this.world.store(Catalogue).find(goodsId)?.pieceNum ?? 1;
  }

  private receiveExamples(): void {
    const catalogue = this.world.store(Catalogue);
    const pharmacies = this.world.store(Pharmacies);
    const now = this.world.now();
    for (const { clinicId, chainId } of this.world.store(People).clinics) {
      const supplier = this.world.store(Suppliers).of(chainId)[0];
      for (const [key, { stock = [], cost = 0, sold = 0 }] of Object.entries<ExampleGoods>(exampleGoods)) {
        const goods = catalogue.find(goodsIdIn(chainId, key));
        if (!goods) continue;
        const home = pharmacies.homeOf(clinicId, goods.typeId).no;
        const rooms = pharmacies.of(clinicId);
        stock.forEach(([count, months], index) => {
          // both pharmacies hand out patent medicines
          const isShared = index > 0 && goods.typeId === GoodsTypeId.medicineChinesePatent;
          const pharmacyNo = isShared ? rooms.at(-1)!.no : home;
          const productionDate = addMonths(now, months - 24);
          const batch = this.receive({ clinicId, pharmacyNo }, goods, {
            batchNo: `${productionDate.getFullYear() % 100}${String(productionDate.getMonth() + 1).padStart(2, "0")}0${index + 1}`,
            productionDate,
            expiryDate: addMonths(now, months),
            packageCostPrice: cost,
            supplierId: supplier?.id,
            pieces: multiply(count, goods.pieceNum),
          });
          if (index === 0) this.outgoing.push({ batch, pieces: multiply(sold, goods.pieceNum), at: subDays(now, 15) });
        });
        for (const { no: pharmacyNo, type } of pharmacies.stockedBy(clinicId)) {
          if (type !== PharmacyType.virtual || !preparedElsewhere.includes(key)) continue;
          const delivery = { batchNo: "2406A", expiryDate: addMonths(now, 30), packageCostPrice: cost, pieces: 1500 };
          this.receive({ clinicId, pharmacyNo }, goods, { ...delivery, supplierId: supplier?.id });
        }
      }
    }
  }
}

/** the herbs that the virtual pharmacy has */
const preparedElsewhere = ["astragalus", "angelica", "poria"];

const isIn = (batch: Batch, { clinicId, pharmacyNo }: Partial<StoreRoom>) =>
  (!clinicId || batch.clinicId === clinicId) && (pharmacyNo === undefined || batch.pharmacyNo === pharmacyNo);

const expiryOf = ({ expiryDate }: Batch) => expiryDate?.getTime() ?? Number.POSITIVE_INFINITY;
