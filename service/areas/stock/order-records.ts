import { add, multiply, subtract } from "../../../src/data/goods/quantities";
import type { Json } from "../../http";
import { total } from "../../money";
import type { Goods } from "../../world/goods/goods";
import { Suppliers } from "../../world/goods/suppliers";
import { People } from "../../world/people/people";
import type { BookedOrder } from "../../world/stock/order-book";
import { Pharmacies } from "../../world/stock/pharmacies";
import { type Cut, Stock, type StoreRoom } from "../../world/stock/stock";
import type { World } from "../../world/world";

/** The parts that all kinds of stock orders have in common, in the forms in which the client's records expect them. */
export abstract class OrderRecords {
  constructor(protected readonly world: World) {}

  protected logs({ logs }: BookedOrder): Json[] {
    return logs.map(({ creatorId, ...log }) => ({ ...log, creator: this.person(creatorId) }));
  }

  protected supplier(id: unknown) {
    return this.world.store(Suppliers).suppliers.find((supplier) => supplier.id === id);
  }

  protected person(id: string) {
    return { id, name: this.world.store(People).employee(id)?.name };
  }

  protected pharmacy(clinicId: string, pharmacyNo: unknown) {
    return this.world
      .store(Pharmacies)
      .stockedBy(clinicId)
      .find(({ no }) => no === Number(pharmacyNo));
  }

  /** What a quantity costs that comes from these batches. What isn't in stock costs as much as the last batch. */
  protected costOf(goods: Goods, pieces: number, cuts: readonly Cut[], room: Partial<StoreRoom>): number {
    const last = this.world.store(Stock).everyBatchOf(goods.id, room).at(-1);
    const missing = subtract(pieces, add(...cuts.map((cut) => cut.pieces)));
    const all = last ? [...cuts, { batch: last, pieces: missing }] : cuts;
    return total(all.map((cut) => multiply(cut.pieces, cut.batch.packageCostPrice) / goods.pieceNum));
  }

  protected organ(id: string) {
    const clinic = this.world.store(People).clinic(id);
    return clinic && { id, name: clinic.name, shortName: clinic.shortName, nodeType: clinic.nodeType };
  }
}
