/*
 * Turns booked stock-out orders and saved drafts into the JSON records that the routes answer
 * with. Both meet in one shape: an order has it already, while a draft is first brought into it by
 * contentOf. From there they take the same path, through parties for the giving and receiving side
 * and through costed for the goods and costs, which sums adds up and list spreads over the lines.
 * No result is kept between calls, so the cost of an order without recorded cuts follows the stock
 * at the time of the call.
 */
import { InventoryOutStatus } from "../../../src/inventory/inventory-out/data/stock-out-codes";
import type { Json } from "../../http";
import { toCent, total } from "../../money";
import { Catalogue, countsOf, type Goods, piecesIn } from "../../world/goods/goods";
import { People } from "../../world/people/people";
import type { OrderDraft } from "../../world/stock/order-drafts";
import { type Batch, batchIdOf, Stock, stockIdOf } from "../../world/stock/stock";
import { type StockOutLine, StockOutLines } from "../../world/stock/stock-out-lines";
import type { StockOutOrder } from "../../world/stock/stock-out-orders";
import { allPharmacies, GoodsRecords } from "../goods/goods-records";
import { OrderRecords } from "./order-records";

type Content = Pick<StockOutOrder, "clinicId" | "pharmacyNo" | "toOrganId" | "toUserId" | "lines">;

/** Stock-out orders and drafts in the forms in which the client's records expect them. */
export class StockOutRecords extends OrderRecords {
  /**
   * withCosts only decides whether sums fills in the amount; the rest of the row doesn't depend on
   * it.
   */
  row(order: StockOutOrder, withCosts: boolean): Json {
    const { id, orderNo, type, status, remark, createdUserId, created, lastModified, supplierId } = order;
    return {
      id,
      orderNo,
      type,
      status,
      ...this.parties(order),
      ...this.sums([order], withCosts),
      supplier: this.supplier(supplierId)?.name,
      comment: [{ content: remark }],
      createdUser: this.person(createdUserId),
      createdDate: created,
      lastModifiedDate: lastModified,
    };
  }

  detail(order: StockOutOrder, withCosts: boolean): Json {
    const list = this.list(order, withCosts).map((line) => ({ ...line, orderId: order.id }));
    return { ...this.row(order, withCosts), list, logs: this.logs(order) };
  }

  /**
   * A goods that occurs in several orders counts once in kindCount, as the set spans all their
   * lines. Pieces are divided by pieceNum to give packages: 30 pieces of a goods with 20 to the
   * package add 1.5. Rounding comes after the adding, so fractions of single lines aren't lost.
   * Without withCosts the amount is undefined and so drops out of the JSON text.
   */
  sums(orders: readonly Content[], withCosts: boolean) {
    const lines = orders.flatMap((order) => this.costed(order));
    return {
      kindCount: new Set(lines.map(({ goods }) => goods.id)).size,
      count: toCent(lines.reduce((sum, { goods, pieces }) => sum + pieces / goods.pieceNum, 0)),
      amount: withCosts ? total(lines.map(({ cost }) => cost)) : undefined,
    };
  }

  /**
   * Takes no flag for costs and passes false to sums, so a draft's row has no amount whoever asks
   * for it.
   */
  draftRow(draft: OrderDraft): Json {
    const content = this.contentOf(draft);
    return {
      id: draft.id,
      type: draft.request.type,
      status: InventoryOutStatus.onlineDraft,
      ...this.parties(content),
      ...this.sums([content], false),
      comment: draft.request.comment,
      createdUser: this.person(draft.createdUserId),
      lastModifiedDate: draft.lastModified,
    };
  }

  draft(draft: OrderDraft): Json {
    const { inOrderId } = draft.request;
    return { ...this.draftRow(draft), inOrderId, list: this.list(this.contentOf(draft), false) };
  }

  /**
   * The content of a draft. Drafts aren't checked when they are saved, so anything of other chains is left out here.
   */
  private contentOf({ clinicId, request }: OrderDraft): Content {
    const people = this.world.store(People);
    const chainId = people.clinic(clinicId)?.chainId;
    const giver = people.clinic(request.fromOrganId);
    // The saved list may be missing or no array, which gives a draft without lines. The index is
    // counted before lines are dropped, so the ids are positions in the saved list: if the second
    // of three lines is left out, "0" and "2" remain.
    const lines = (Array.isArray(request.list) ? request.list : []).flatMap((line: Json, index: number) => {
      const goods = this.world.store(Catalogue).find(line?.goodsId);
      if (!goods || goods.chainId !== chainId) return [];
      // The default is evaluated only if batchId is undefined, so a batchId in the line wins over
      // its stockId.
      const { batchId = batchIdOf(line.stockId), stockInId } = line;
      return [{ id: String(index), goodsId: goods.id, batchId, stockInId, pieces: piecesIn(goods, line) }];
    });
    const { pharmacyNo, toOrganId, toUserId } = request;
    // A giver that is unknown or of another chain is replaced by the clinic to which the draft
    // belongs, so clinicId is filled in either way.
    return {
      clinicId: giver && giver.chainId === chainId ? giver.clinicId : clinicId,
      pharmacyNo,
      toOrganId,
      toUserId,
      lines,
    };
  }

  private parties({ clinicId, pharmacyNo, toOrganId, toUserId }: Content): Json {
    // The department must belong to the giving clinic. Otherwise, or without a user, both toOrgan
    // and toUser are left out, as spreading undefined adds nothing.
    const department = this.world
      .store(People)
      .departments.find((own) => own.id === toOrganId && own.clinicId === clinicId);
    return {
      fromOrgan: this.organ(clinicId),
      pharmacy: this.pharmacy(clinicId, pharmacyNo),
      ...(department &&
        toUserId && { toOrgan: { id: department.id, name: department.name }, toUser: this.person(toUserId) }),
    };
  }

  /** The cost of each line. If the order isn't booked yet, its batches are chosen as they would be now. */
  private costed({ clinicId, pharmacyNo, lines }: Content): (StockOutLine & { goods: Goods; cost: number })[] {
    // Lines with unknown goods must go before planning, because the plans are matched to the lines
    // by index below.
    const known = lines.filter(({ goodsId }) => this.world.store(Catalogue).find(goodsId));
    const outLines = this.world.store(StockOutLines);
    const room = { clinicId, pharmacyNo };
    const plans = outLines.plan(room, known);
    return known.map((line, index) => {
      const goods = outLines.goodsOf(line);
      // Cuts recorded on the line win over the plan. The plan only serves the cost and isn't put
      // on the line, so list shows no batchs for a line without cuts of its own.
      return { ...line, goods, cost: this.costOf(goods, line.pieces, line.cuts ?? plans[index]!.cuts, room) };
    });
  }

  private list(content: Content, withCosts: boolean): Json[] {
    // The default is for the goods records only; costed gets the content as it is, with its own
    // pharmacyNo.
    const { clinicId, pharmacyNo = allPharmacies } = content;
    const batchRecord = ({ batchId, batchNo, expiryDate, packageCostPrice }: Batch) => ({
      batchId,
      batchNo,
      expiryDate,
      ...(withCosts && { packageCostPrice }),
    });
    // loose and cuts are taken out here to keep them from the client. Whatever remains in line is
    // spread into the record, so a field newly added to StockOutLine would appear there too.
    return this.costed(content).map(({ goods, cost, pieces, loose, cuts, ...line }) => {
      const batches = this.world.store(Stock).everyBatchOf(goods.id, { clinicId });
      const named = batches.find(({ batchId }) => batchId === line.batchId);
      // The price per package is worked back from the line's cost: 49 for 100 pieces at 20 to the
      // package gives 9.8.
      return {
        ...line,
        goods: this.world.store(GoodsRecords).goods(clinicId, goods, pharmacyNo),
        pieceNum: goods.pieceNum,
        ...countsOf(goods, pieces),
        stockId: stockIdOf(named?.batchId),
        batchNo: named?.batchNo,
        stock: named && batchRecord(named),
        batchs: cuts?.map((cut) => ({ ...batchRecord(cut.batch), ...countsOf(goods, cut.pieces) })),
        ...(withCosts && { totalCost: cost, packageCostPrice: (cost * goods.pieceNum) / pieces }),
      };
    });
  }
}
