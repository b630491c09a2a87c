/*
 * Turns transfers and their drafts into the JSON records for lists and detail views. contentOf
 * brings a draft into the shape that an order already has, and after that both are treated alike.
 * The figures are built goods by goods: goodsOf names the goods that were asked for, and counted
 * finds their quantity and cost from the lines to be sent, for sums as well as for list.
 * Quantities stay in pieces until they are output, whereas prices are per package. Prices that a
 * line doesn't carry are read from the stock at the time of the call.
 */
import { add, multiply, subtract } from "../../../src/data/goods/quantities";
import {
  InventoryTransMode,
  InventoryTransStatusType,
} from "../../../src/inventory/inventory-trans/data/transfer-codes";
import type { Json } from "../../http";
import { toCent, total } from "../../money";
import { Catalogue, countsOf, type Goods, piecesIn } from "../../world/goods/goods";
import { People } from "../../world/people/people";
import type { OrderDraft } from "../../world/stock/order-drafts";
import { Stock, stockIdOf } from "../../world/stock/stock";
import { batchRequests } from "../../world/stock/stock-out-lines";
import type { TransferLine, TransferSide } from "../../world/stock/transfer-lines";
import { modeOf, type TransferOrder, typeOf } from "../../world/stock/transfer-orders";
import { allPharmacies, GoodsRecords } from "../goods/goods-records";
import { OrderRecords } from "./order-records";

/** In a draft, one of the two sides may be missing. */
type Content = Pick<TransferOrder, "id" | "clinicId" | "asked" | "lines"> & Partial<Pick<TransferOrder, "from" | "to">>;

/** Transfers and their drafts in the forms in which the client's records expect them. */
export class TransferRecords extends OrderRecords {
  row(order: TransferOrder, withCosts: boolean): Json {
    const { id, orderNo, type, status } = order;
    return {
      id,
      orderNo,
      type,
      status,
      transType: modeOf(order),
      ...this.parties(order),
      ...this.sums([order], withCosts),
      comment: [{ content: order.remark }],
      createdUser: this.person(order.createdUserId),
      createdDate: order.created,
      lastModifiedDate: order.lastModified,
    };
  }

  detail(order: TransferOrder, withCosts: boolean): Json {
    return { ...this.row(order, withCosts), list: this.list(order, withCosts), logs: this.logs(order) };
  }

  /**
   * Goods are counted per order, so one that occurs in two orders adds 2 to kindCount. The number
   * is only meaningful for a single order.
   */
  sums(orders: readonly Content[], withCosts: boolean) {
    const lines = orders.flatMap((order) => this.goodsOf(order).map((goods) => this.counted(order, goods)));
    return {
      kindCount: lines.length,
      count: toCent(add(...lines.map(({ packages }) => packages))),
      amount: withCosts ? total(lines.map(({ cost }) => cost)) : undefined,
    };
  }

  /**
   * The amount is left out here; draft adds it where costs may be seen.
   */
  draftRow(draft: OrderDraft): Json {
    const { id, clinicId, request } = draft;
    const content = this.contentOf(draft);
    return {
      id,
      type: typeOf(clinicId, request),
      status: InventoryTransStatusType.onlineDraft,
      transType: request.transType,
      ...this.parties(content),
      ...this.sums([content], false),
      comment: request.comment,
      createdUser: this.person(draft.createdUserId),
      lastModifiedDate: draft.lastModified,
    };
  }

  draft(draft: OrderDraft, withCosts: boolean): Json {
    const content = this.contentOf(draft);
    // The second sums has to follow draftRow, whose own sums were made without costs, so that its
    // amount replaces the undefined one.
    return { ...this.draftRow(draft), ...this.sums([content], withCosts), list: this.list(content, withCosts) };
  }

  /**
   * The content of a draft. Drafts aren't checked when they are saved, so anything of other chains is left out here.
   */
  private contentOf({ id, clinicId, request }: OrderDraft): Content {
    const people = this.world.store(People);
    const chainId = people.clinic(clinicId)?.chainId;
    // For a transfer within one clinic organId is ignored: both sides are the draft's clinic and
    // differ only in pharmacyNo. Otherwise an unknown clinic or one of another chain gives
    // undefined, and that side is missing from the record.
    const side = (organId: string, pharmacyNo: number | undefined) => {
      const organ = people.clinic(request.transType === InventoryTransMode.inStoreTransfer ? clinicId : organId);
      return organ && organ.chainId === chainId ? { clinicId: organ.clinicId, pharmacyNo } : undefined;
    };
    // A line's price may be undefined, in which case counted looks for one.
    const lines = batchRequests(request.list, "stockId").flatMap((batch): TransferLine[] => {
      const goods = this.world.store(Catalogue).find(batch.goodsId);
      if (!goods || goods.chainId !== chainId) return [];
      return [
        {
          id,
          goodsId: goods.id,
          batchId: batch.batchId,
          pieces: piecesIn(goods, batch),
          price: batch.outPackageCostPrice,
        },
      ];
    });
    const from = side(request.fromOrganId, request.transOutPharmacyNo);
    // Nothing has been sent yet in a draft, so the same lines stand for what is asked and for what
    // is sent.
    return { id, clinicId, from, to: side(request.toOrganId, request.transInPharmacyNo), asked: lines, lines };
  }

  private parties({ from, to }: Content): Json {
    return {
      ...(from && { fromOrgan: this.organ(from.clinicId), outPharmacy: this.pharmacy(from.clinicId, from.pharmacyNo) }),
      ...(to && { toOrgan: this.organ(to.clinicId), inPharmacy: this.pharmacy(to.clinicId, to.pharmacyNo) }),
    };
  }

  /** All requested goods, including those that the issuing side doesn't send. */
  private goodsOf({ asked }: Content): Goods[] {
    // The set keeps the order in which goods first occur, and goods that the catalogue doesn't
    // find vanish through the empty array.
    return [...new Set(asked.map(({ goodsId }) => goodsId))].flatMap(
      (id) => this.world.store(Catalogue).find(id) ?? [],
    );
  }

  /**
   * The quantity and cost of a goods. If no batch is chosen, the average cost of the batches in stock counts, or the
   * cost of the last one if it is sold out.
   */
  private counted({ from, lines }: Content, goods: Goods) {
    // Sold-out batches are included, so that a chosen batch is still found after its last piece
    // has gone. Without an issuing side there are no batches to take a price from.
    const batches = from ? this.world.store(Stock).everyBatchOf(goods.id, from) : [];
    const inStock = batches.filter(({ pieces }) => pieces > 0);
    // The average isn't weighted by quantity: batches at 9 and 11 give 10 however many pieces each
    // one has.
    const costs = (inStock.length > 0 ? inStock : batches.slice(-1)).map(({ packageCostPrice }) => packageCostPrice);
    const parts = lines
      .filter(({ goodsId }) => goodsId === goods.id)
      .map(({ batchId, pieces, price }) => {
        const batch = batches.find((batch) => batch.batchId === batchId);
        // The line's own price comes first, then that of its batch, then the average. A price of 0
        // counts as given, as ?? passes over only null and undefined. The 1 avoids a division by
        // zero when there are no batches.
        return { batch, pieces, price: price ?? batch?.packageCostPrice ?? add(...costs) / (costs.length || 1) };
      });
    const pieces = add(...parts.map((part) => part.pieces));
    // Pieces times the price per package must be divided by pieceNum: 30 pieces at 9.8 with 20 to
    // the package cost 14.7.
    const cost = total(parts.map((part) => multiply(part.pieces, part.price) / goods.pieceNum));
    return { parts, pieces, packages: pieces / goods.pieceNum, cost };
  }

  private list(content: Content, withCosts: boolean): Json[] {
    const { id, clinicId, from, to, asked } = content;
    const stock = this.world.store(Stock);
    return this.goodsOf(content).map((goods) => {
      // What is left after locked pieces are taken off, at least 0: of 35 packages with 30 locked,
      // 5 are free. A missing side gives undefined.
      const free = (side: TransferSide | undefined) => {
        const level = side && stock.levelOf(stock.atHand(stock.batchesOf(goods.id, side), side), id);
        return level && countsOf(goods, Math.max(0, subtract(level.total, level.locked)));
      };
      const { parts, pieces, cost } = this.counted(content, goods);
      // Summed from asked, not from lines, since the issuing side may send another quantity than
      // was requested.
      const application = countsOf(goods, add(...asked.map((line) => (line.goodsId === goods.id ? line.pieces : 0))));
      // A part for which no batch is found gets an id ending in "any".
      return {
        goodsId: goods.id,
        goods: this.world.store(GoodsRecords).goods(clinicId, goods, allPharmacies),
        ...countsOf(goods, pieces),
        applicationPackageCount: application.packageCount,
        applicationPieceCount: application.pieceCount,
        fromOrganStock: free(from),
        toOrganStock: free(to),
        outTotalCostPrice: withCosts ? cost : undefined,
        batchs: parts.map(({ batch, pieces, price }) => ({
          id: `${goods.id}-${batch?.batchId ?? "any"}`,
          stockId: stockIdOf(batch?.batchId),
          ...countsOf(goods, pieces),
          outPackageCostPrice: withCosts ? price : undefined,
        })),
      };
    });
  }
}
