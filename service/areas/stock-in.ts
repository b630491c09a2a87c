/*
 * Serves the calls for stock-in orders and their drafts. A handler takes the session and request,
 * lets the `StockInOrders` or `StockInDrafts` store find or change the entry, and passes the
 * result through `StockInRecords` to get the form that is sent back. Handlers that write call
 * `requireStockKeeper` before they touch a store. Drafts and orders meet in the call that submits
 * an order, which uses up the draft it was made from.
 */
import { InventoryInDetailStatus } from "../../src/inventory/inventory-in/data/stock-in-codes";
import { isWithin } from "../dates";
import { area, body, found, ok, page, type ServiceContext } from "../http";
import { People } from "../world/people";
import { StockInDrafts } from "../world/stock-in-drafts";
import { StockInOrders } from "../world/stock-in-orders";
import type { World } from "../world/world";
import { chainClinicId } from "./chain-scope";
import { allPharmacies } from "./goods-records";
import { StockInRecords } from "./stock-in-records";
import { requireStockKeeper } from "./suppliers";

const root = "/goods/stocks/in";

/** Goods that come from suppliers, and go back to them. */
export function stockIn(world: World) {
  const orders = world.store(StockInOrders);
  const drafts = world.store(StockInDrafts);
  const records = world.store(StockInRecords);

  // Both sides are compared as numbers, since the query holds text. An entry whose room is
  // undefined becomes NaN, which equals nothing, so it is listed only when no particular room is
  // asked for.
  const isInRoom = (c: ServiceContext, pharmacyNo: unknown) => {
    const wanted = c.req.query("pharmacyNo");
    return !wanted || Number(wanted) === allPharmacies || Number(wanted) === Number(pharmacyNo);
  };
  // Builds the handlers for review and confirm, which differ only in the status that they hand to
  // `decide`.
  const verdict = (waiting: InventoryInDetailStatus) => async (c: ServiceContext) => {
    requireStockKeeper(c);
    return ok(c, records.row(orders.decide(c.var.session, c.req.param("id")!, waiting, await body(c))));
  };

  return area()
    .get(`${root}/orders`, (c) => {
      const { clinic } = c.var.session;
      const { begDate, endDate, status, type, supplierId, withGoodsId } = c.req.query();
      const all = orders.of(clinic);
      const matching = all.filter(
        (order) =>
          isInRoom(c, order.pharmacyNo) &&
          isWithin(order.created, begDate, endDate) &&
          (!status || order.status === Number(status)) &&
          (!type || order.type === Number(type)) &&
          (!supplierId || order.supplierId === supplierId) &&
          (!withGoodsId || order.lines.some(({ goodsId }) => goodsId === withGoodsId)),
      );
      return ok(c, {
        count: matching.length,
        rows: page(c, matching).items.map((order) => records.row(order)),
        stat: records.stat(matching),
        todoCount: all.filter((order) => orders.isWaitingFor(clinic, order)).length,
      });
    })
    .post(`${root}/orders`, async (c) => {
      requireStockKeeper(c);
      const request = await body(c);
      const { session } = c.var;
      const { clinicId } = session.clinic;
      const { inOrderDraftId } = request;
      // a draft that a colleague has submitted meanwhile must not be booked twice
      if (inOrderDraftId) drafts.find(clinicId, inOrderDraftId);
      const receiver = found(world.store(People).clinic(chainClinicId(world, c, request.clinicId)), "诊所不存在");
      const order = orders.submit(session, receiver, request);
      // Removed only after the order was submitted, so a submission that throws leaves the draft
      // in place. Nothing is awaited between the lookup of the draft and this line, so no other
      // request can submit the same draft in between. Keep it that way when changing these steps.
      if (inOrderDraftId) drafts.remove(clinicId, inOrderDraftId);
      return ok(c, records.row(order));
    })
    .get(`${root}/orders/:id`, (c) => {
      const order = orders.find(c.var.session.clinic, c.req.param("id"));
      return ok(c, records.detail(order, c.req.query("withReturnLeft") === "1"));
    })
    .put(`${root}/orders/:id`, async (c) => {
      requireStockKeeper(c);
      return ok(c, records.row(orders.change(c.var.session, c.req.param("id"), await body(c))));
    })
    .put(`${root}/orders/:id/review`, verdict(InventoryInDetailStatus.waitAgree))
    .put(`${root}/orders/:id/confirm`, verdict(InventoryInDetailStatus.waitConfirm))
    .put(`${root}/orders/:id/revoke`, (c) => {
      requireStockKeeper(c);
      return ok(c, records.row(orders.revoke(c.var.session, c.req.param("id"))));
    })
    .put(`${root}/orders/:id/orderinfo`, async (c) => {
      requireStockKeeper(c);
      // Only these two fields are passed on, so other fields in the body can't change the order
      // through this call. A field that the body lacks is still passed, as undefined.
      const { supplierId, outOrderNo } = await body(c);
      return ok(c, records.row(orders.change(c.var.session, c.req.param("id"), { supplierId, outOrderNo })));
    })
    .put(`${root}/orders/:id/:lineId`, async (c) => {
      // The pattern of this path also fits `review`, `confirm`, `revoke` and `orderinfo` in the
      // place of a line id. Those routes are therefore registered before it and have to stay
      // there.
      requireStockKeeper(c);
      const { id, lineId } = c.req.param();
      return ok(c, records.row(orders.changeLine(c.var.session, id, lineId, await body(c))));
    })

    .get(`${root}/draft`, (c) => {
      // Drafts aren't paged, so `total` is the number of rows after the filter for the room.
      const all = drafts.of(c.var.session.clinic.clinicId).filter(({ request }) => isInRoom(c, request.pharmacyNo));
      return ok(c, { rows: all.map((draft) => records.draftRow(draft)), total: all.length });
    })
    .post(`${root}/draft`, async (c) => {
      requireStockKeeper(c);
      return ok(c, records.draft(drafts.add(c.var.session, await body(c))));
    })
    .get(`${root}/draft/:id`, (c) =>
      ok(c, records.draft(drafts.find(c.var.session.clinic.clinicId, c.req.param("id")))),
    )
    .put(`${root}/draft/:id`, async (c) => {
      requireStockKeeper(c);
      const { clinicId } = c.var.session.clinic;
      return ok(c, records.draft(drafts.change(clinicId, c.req.param("id"), await body(c))));
    })
    .delete(`${root}/draft/:id`, (c) => {
      requireStockKeeper(c);
      return ok(c, records.draft(drafts.remove(c.var.session.clinic.clinicId, c.req.param("id"))));
    });
}
