/*
 * Turns requisitions and their drafts into the records that are sent to the client. Both are
 * reduced to items of goods, batch and pieces, which `costed` joins with the catalogue and prices.
 * `sums`, `detail` and `draft` build on these entries, so goods missing from the catalogue drop
 * out of all of them alike. Costs are always worked out but only handed over if the caller passes
 * `withCosts`, so callers have to settle that permission first.
 */
import { add } from "../../../src/data/goods/quantities";
import { InventoryReceptionOrderStatus } from "../../../src/inventory/inventory-reception/data/reception-codes";
import type { Json } from "../../http";
import { toCent, total } from "../../money";
import { Catalogue, countsOf, type Goods, piecesIn } from "../../world/goods/goods";
import { People } from "../../world/people/people";
import type { OrderDraft } from "../../world/stock/order-drafts";
import {
  leftToReturn,
  piecesOfGoods,
  type RequisitionItem,
  RequisitionItems,
} from "../../world/stock/requisition-items";
import type { Requisition, RequisitionContent } from "../../world/stock/requisitions";
import { type Batch, Stock } from "../../world/stock/stock";
import { batchRequests } from "../../world/stock/stock-out-lines";
import { GoodsRecords } from "../goods/goods-records";
import { OrderRecords } from "./order-records";

/** Requisitions and drafts in the forms in which the client's records expect them. */
export class RequisitionRecords extends OrderRecords {
  row(order: Requisition, withCosts: boolean): Json {
    const { id, orderNo, type, status, clinicId, from, to, remark, createdUserId, created, lastModified } = order;
    return {
      id,
      orderNo,
      type,
      status,
      ...this.parties(clinicId, from?.pharmacyNo, to?.pharmacyNo, order),
      ...this.sums([order], withCosts),
      receptSourceOrderNo: order.source?.orderNo,
      comment: [{ content: remark }],
      createdBy: this.person(createdUserId),
      created,
      lastModified,
    };
  }

  /** One line for each goods. */
  detail(order: Requisition, withCosts: boolean): Json {
    const costed = this.costed(order);
    // Items are grouped by comparing goods objects, not ids. This needs the catalogue to return
    // the same object for the same id; with copies, one goods would be split into several lines.
    // The lines keep the order in which the goods first appear.
    const list = [...new Set(costed.map(({ goods }) => goods))].map((goods) => {
      const own = costed.filter((entry) => entry.goods === goods);
      // What was applied for comes from `asked`, whereas the count of the line itself comes from
      // `items`, so the two can differ.
      const asked = countsOf(goods, piecesOfGoods(order.asked, goods.id));
      const batchs = own.map(({ item, cost }) => {
        const batch = this.batchOf(item, order.clinicId);
        const packageCostPrice = withCosts ? batch?.packageCostPrice : undefined;
        return {
          id: item.id,
          ...batchRecord(batch),
          packageCostPrice,
          ...countsOf(goods, item.pieces),
          totalCostPrice: withCosts ? cost : undefined,
        };
      });
      const stockIoBatchDetailList = own.flatMap(({ item }) => {
        // Only items with a settled batch that have no source themselves tell how much can still
        // be returned.
        if (!item.origin || item.source) return [];
        const { packageCount, pieceCount } = countsOf(goods, leftToReturn(item));
        return { batchId: item.batchId, returnLeftPackageCount: packageCount, returnLeftPieceCount: pieceCount };
      });
      // A line can cover several items, so it gets an id made of the order and the goods, which is
      // unique within the order and the same at each call.
      return {
        id: `${order.id}-${goods.id}`,
        ...this.line(order.clinicId, goods, piecesOfGoods(order.items, goods.id)),
        applicationPackageCount: asked.packageCount,
        applicationPieceCount: asked.pieceCount,
        batchs,
        stockIoBatchDetailList,
      };
    });
    return { ...this.row(order, withCosts), list, logs: this.logs(order) };
  }

  /** The totals of several orders. Returns are subtracted, unless there are only returns. */
  stat(orders: readonly Requisition[], withCosts: boolean) {
    const returns = orders.filter(({ source }) => source);
    const handedOut = orders.filter(({ source }) => !source);
    const [out, back] = [handedOut, returns].map((some) => this.sums(some, withCosts));
    // With 10 packages handed out and 3 returned the result is 7. If the list holds only returns,
    // the 3 is shown as it is, not as -3.
    const net = (given = 0, returned = 0) => (handedOut.length > 0 ? toCent(given - returned) : returned);
    // `net` would turn hidden amounts into 0 through its defaults, so the amount is left out here
    // when costs may not be seen.
    return { count: net(out!.count, back!.count), amount: withCosts ? net(out!.amount, back!.amount) : undefined };
  }

  sums(orders: readonly RequisitionContent[], withCosts: boolean) {
    const entries = orders.flatMap((order) => this.costed(order));
    // Goods that occur in several orders count as one kind. The count is in packages: 25 pieces of
    // goods with 10 to a package add 2.5.
    return {
      kindCount: new Set(entries.map(({ goods }) => goods)).size,
      count: toCent(add(...entries.map(({ goods, item }) => item.pieces / goods.pieceNum))),
      amount: withCosts ? total(entries.map(({ cost }) => cost)) : undefined,
    };
  }

  draftRow(draft: OrderDraft): Json {
    const { id, clinicId, request, createdUserId, lastModified } = draft;
    const { outPharmacy, inPharmacy } = this.parties(clinicId, request.outPharmacyNo, request.inPharmacyNo, request);
    // Only the number of kinds is needed, so the sums are asked for without costs.
    return {
      id,
      type: request.type,
      status: InventoryReceptionOrderStatus.onlineDraft,
      outPharmacy,
      inPharmacy,
      kindCount: this.sums([{ items: this.draftItems(draft) }], false).kindCount,
      comment: [{ content: request.comment }],
      createdBy: this.person(createdUserId),
      lastModified,
    };
  }

  /** One line for each goods, with its chosen batches. */
  draft(draft: OrderDraft): Json {
    // Used here to pair the items with their goods. The costs that come along aren't put in the
    // record.
    const all = this.costed({ items: this.draftItems(draft) });
    const list = [...new Set(all.map(({ goods }) => goods))].map((goods) => {
      const own = all.filter((entry) => entry.goods === goods);
      const batchs = own.map(({ item }) => ({
        ...batchRecord(this.batchOf(item, draft.clinicId)),
        ...countsOf(goods, item.pieces),
      }));
      return { ...this.line(draft.clinicId, goods, add(...own.map(({ item }) => item.pieces))), batchs };
    });
    const { clinicId, request } = draft;
    const parties = this.parties(clinicId, request.outPharmacyNo, request.inPharmacyNo, request);
    // The row holds just the two store rooms, so `parties` is spread over it to add the clinic,
    // the department and the person who picks up the goods.
    return { ...this.draftRow(draft), ...parties, comment: [{ content: request.comment }], list };
  }

  /** The lines of a draft. Drafts aren't checked when they are saved, so goods of other chains are left out here. */
  private draftItems({ clinicId, request }: OrderDraft): RequisitionItem[] {
    const chainId = this.world.store(People).clinic(clinicId)?.chainId;
    return batchRequests(request.list).flatMap((line, index) => {
      const goods = this.world.store(Catalogue).find(line.goodsId);
      if (!goods || goods.chainId !== chainId) return [];
      // The id is the position in the list before goods were left out, so gaps are possible: if
      // the second of three lines is dropped, the ids are 0 and 2.
      return { id: String(index), goodsId: goods.id, batchId: line.batchId, pieces: piecesIn(goods, line) };
    });
  }

  private parties(clinicId: string, outNo: unknown, inNo: unknown, picker: Partial<RequisitionContent>): Json {
    const { receiveDepartmentId, toUserId = "" } = picker;
    // The department has to belong to the clinic. If it isn't found, the person who picks up the
    // goods is left out too, even if `toUserId` is set.
    const department = this.world
      .store(People)
      .departments.find((own) => own.id === receiveDepartmentId && own.clinicId === clinicId);
    return {
      organ: this.organ(clinicId),
      outPharmacy: this.pharmacy(clinicId, outNo),
      inPharmacy: this.pharmacy(clinicId, inNo),
      ...(department && {
        receiveDepartmentId,
        receiveDepartment: { id: department.id, name: department.name },
        ...(toUserId && { toUserId, toUser: this.person(toUserId) }),
      }),
    };
  }

  /** The cost of each item. If its batches aren't settled yet, they are chosen as they would be now. */
  private costed({ from, items }: RequisitionContent): { item: RequisitionItem; goods: Goods; cost: number }[] {
    const catalogue = this.world.store(Catalogue);
    // Unknown goods have to go before the cuts are chosen, because cuts and items are matched by
    // their index below. `cutsOf` must give one entry for each item, in the same order.
    const known = items.filter(({ goodsId }) => catalogue.find(goodsId));
    const cuts = this.world.store(RequisitionItems).cutsOf(from ?? {}, known);
    return known.map((item, index) => {
      const goods = catalogue.find(item.goodsId)!;
      // For 25 pieces with 10 to a package, a cut of 20 pieces at 8 a package costs 16. The 5
      // missing pieces are priced by the last batch, at 10 a package for example, which adds 5 and
      // makes 21.
      return { item, goods, cost: this.costOf(goods, item.pieces, cuts[index]!, from ?? {}) };
    });
  }

  private line(clinicId: string, goods: Goods, pieces: number): Json {
    const record = this.world.store(GoodsRecords).goods(clinicId, goods);
    return { goodsId: goods.id, goods: record, ...countsOf(goods, pieces) };
  }

  private batchOf({ origin, goodsId, batchId }: RequisitionItem, clinicId: string): Batch | undefined {
    const batches = this.world.store(Stock).everyBatchOf(goodsId, { clinicId });
    // A settled batch takes precedence over the search by id. The result is undefined if neither
    // gives one, and `batchRecord` then leaves its fields undefined.
    return origin ?? batches.find((batch) => batch.batchId === batchId);
  }
}

const batchRecord = (batch: Batch | undefined) => ({
  batchId: batch?.batchId,
  batchNo: batch?.batchNo,
  expiryDate: batch?.expiryDate,
});
