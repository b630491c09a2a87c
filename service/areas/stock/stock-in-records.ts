/*
 * Builds the replies for stock-in orders and for their drafts: list rows, details, the answer to a
 * new order and the totals of a list. Orders carry lines with pieces already worked out, whereas a
 * draft is a saved request whose members may be missing, so the two take separate paths. Both
 * compute their cost with the same helper, which keeps a draft's amount comparable with that of
 * the order it becomes. Names of people, suppliers and clinics are looked up from the stored ids
 * for each reply.
 */
import Big from "big.js";
import { InventoryInAndOutType } from "../../../src/inventory/inventory-in/data/stock-in-codes";
import type { Json } from "../../http";
import { toCent, total } from "../../money";
import { Catalogue, countsOf } from "../../world/goods/goods";
import type { OrderDraft } from "../../world/stock/order-drafts";
import { stockIdOf } from "../../world/stock/stock";
import { type StockInLine, StockInLines } from "../../world/stock/stock-in-lines";
import type { StockInOrder } from "../../world/stock/stock-in-orders";
import { GoodsRecords } from "../goods/goods-records";
import { OrderRecords } from "./order-records";

/**
 * Decimal arithmetic keeps products exact: 3 times 0.1 gives 0.3, not 0.30000000000000004. A count
 * or price that is missing or not a number counts as 0, so a half-filled draft line costs nothing
 * instead of turning the total into NaN.
 */
const costOf = ({ useCount, useUnitCostPrice }: Json): number =>
  new Big(Number(useCount) || 0).times(Number(useUnitCostPrice) || 0).toNumber();

/** Stock-in orders and drafts in the forms in which the client's records expect them. */
export class StockInRecords extends OrderRecords {
  row(order: StockInOrder): Json {
    // The lines and logs are taken out so that they don't swell the list. The ids of creator and
    // clinic go out too, and the clinic returns as toOrganId.
    const { lines, logs, createdUserId, created, supplierId, clinicId, pharmacyNo, ...members } = order;
    return {
      ...members,
      ...this.sums(order),
      createdUser: this.person(createdUserId),
      createdDate: created,
      lastModifiedDate: order.lastModified,
      supplierId,
      supplier: this.supplier(supplierId)?.name,
      toOrganId: clinicId,
      toOrgan: this.organ(clinicId),
      pharmacy: this.pharmacy(clinicId, pharmacyNo),
    };
  }

  /** the reply after an order was created */
  made(order: StockInOrder): Json {
    // Gives bare ids where a row has looked-up people, clinics and suppliers.
    const { id, chainId, orderNo, supplierId, clinicId: toOrganId, status, comment, createdUserId } = order;
    const dates = { createdDate: order.created, lastModifiedDate: order.lastModified };
    return {
      id,
      chainId,
      orderNo,
      supplierId,
      toOrganId,
      status,
      comment,
      createdUserId,
      ...dates,
      ...this.sums(order),
    };
  }

  detail(order: StockInOrder, withReturnLeft: boolean, withStockId: boolean): Json {
    // Each of the two flags adds one member to every line: how much can still be returned, or the
    // id of the stock that the line's batch belongs to.
    return {
      ...this.row(order),
      list: order.lines.map((line) => ({
        ...this.line(order, line, withReturnLeft),
        ...(withStockId && { stock: { id: stockIdOf(line.batchId) } }),
      })),
      inspectUser: order.inspectBy && this.person(order.inspectBy),
      logs: this.logs(order),
    };
  }

  /** The totals of several orders. Returns are subtracted. */
  stat(orders: readonly StockInOrder[]): Json {
    // Returns are summed as positive figures here and subtracted afterwards. With 10 packages
    // received for 100 and 2 returned for 20, the net count is 8 and the net amount 80, and both
    // sides are also reported separately.
    const sumOf = (some: readonly StockInOrder[]) => {
      const sums = some.map((order) => this.sums(order));
      return { amount: total(sums.map(({ amount }) => amount)), count: total(sums.map(({ sum }) => sum)) };
    };
    const isReturn = ({ type }: StockInOrder) => type === InventoryInAndOutType.returnGoodsForDelivery;
    const back = sumOf(orders.filter(isReturn));
    const received = sumOf(orders.filter((order) => !isReturn(order)));
    return {
      count: toCent(received.count - back.count),
      amount: toCent(received.amount - back.amount),
      inCount: received.count,
      inAmount: received.amount,
      returnOutInCount: back.count,
      returnOutInAmount: back.amount,
    };
  }

  draftRow({ id, clinicId, createdUserId, created, lastModified, request }: OrderDraft): Json {
    const list: Json[] = request.list ?? [];
    // A draft that names no receiver is meant for the clinic that saved it.
    const receiverId = request.toOrganId ?? clinicId;
    return {
      id,
      status: -30,
      kindCount: new Set(list.map(({ goodsId }) => goodsId)).size,
      amount: total(list.map(costOf)),
      createdUser: this.person(createdUserId),
      createdDate: created,
      lastModifiedDate: lastModified,
      supplier: this.supplier(request.supplierId)?.name,
      toOrgan: this.organ(receiverId),
      pharmacy: this.pharmacy(receiverId, request.pharmacyNo),
    };
  }

  draft(draft: OrderDraft): Json {
    const { id, clinicId, lastModified, request } = draft;
    const catalogue = this.world.store(Catalogue);
    const records = this.world.store(GoodsRecords);
    // Later members replace earlier ones. The row overrides the raw request, the draft's own id
    // and clinic override whatever the request held under these names, and the supplier's full
    // record replaces the bare name from the row.
    return {
      ...request,
      ...this.draftRow(draft),
      id,
      clinicId,
      toOrganId: request.toOrganId ?? clinicId,
      lastModified,
      supplier: this.supplier(request.supplierId),
      inspectUser: request.inspectBy && this.person(request.inspectBy),
      list: (request.list ?? []).map((line: Json) => {
        // A line whose goods aren't in the catalogue stays in the list without them.
        const goods = catalogue.find(line.goodsId);
        return { ...line, goods: goods && records.goods(clinicId, goods, request.pharmacyNo) };
      }),
    };
  }

  draftDetail(draft: OrderDraft): Json {
    // Reduces the supplier to its name again, as in the row of an order.
    const { supplier, ...members } = this.draft(draft);
    return { ...members, supplier: supplier?.name, lastModifiedDate: draft.lastModified };
  }

  private line(order: StockInOrder, line: StockInLine, withReturnLeft: boolean): Json {
    // The piece count is taken out of the members and comes back through countsOf, divided into
    // packages and single pieces.
    const { pieces, loose, returned, ...members } = line;
    const lines = this.world.store(StockInLines);
    const goods = lines.goodsOf(line);
    return {
      ...members,
      goods: this.world.store(GoodsRecords).goods(order.clinicId, goods, order.pharmacyNo),
      pieceNum: goods.pieceNum,
      useTotalCostPrice: toCent(costOf(line)),
      ...countsOf(goods, pieces),
      ...(withReturnLeft && { returnLeft: lines.returnLeft(line) }),
    };
  }

  private sums({ lines }: StockInOrder) {
    const catalogue = this.world.store(Catalogue);
    // The sum is in packages, so 25 pieces of goods with 20 in a box add 1.25. Goods that the
    // catalogue doesn't know are counted as one piece per package.
    const packages = lines.map(({ goodsId, pieces }) => pieces / (catalogue.find(goodsId)?.pieceNum ?? 1));
    return {
      kindCount: new Set(lines.map(({ goodsId }) => goodsId)).size,
      sum: toCent(packages.reduce((sum, count) => sum + count, 0)),
      amount: total(lines.map(costOf)),
    };
  }
}
