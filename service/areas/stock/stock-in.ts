/*
 * Sets up the routes for orders that bring goods in from suppliers or send them back. Each order
 * route first requires a stock keeper, then passes the session and the request to the store of
 * orders, and the records shape what is shown. An id in the path of an order may also belong to a
 * draft, so showing and saving look for a draft first. A draft disappears once an order has been
 * submitted from it.
 */
import { InventoryInDetailStatus } from "../../../src/inventory/inventory-in/data/stock-in-codes";
import { area, body, found, ok, page, type ServiceContext } from "../../http";
import { People } from "../../world/people/people";
import { StockInLines } from "../../world/stock/stock-in-lines";
import { StockInDrafts, type StockInOrder, StockInOrders } from "../../world/stock/stock-in-orders";
import type { World } from "../../world/world";
import { chainClinicId } from "../clinic/chain-scope";
import { requireStockKeeper } from "../goods/suppliers";
import { draftCalls } from "./order-drafts";
import { isAskedFor } from "./order-lists";
import { StockInRecords } from "./stock-in-records";

const root = "/goods/stocks/in";

/** Orders for goods that are received from suppliers or returned to them. */
export function stockIn(world: World) {
  const orders = world.store(StockInOrders);
  const drafts = world.store(StockInDrafts);
  const records = world.store(StockInRecords);

  // Serves both lists, which differ in the isWanted condition alone. A filter that the query
  // leaves out lets every order through.
  const list = (c: ServiceContext, isWanted: (order: StockInOrder) => boolean) => {
    requireStockKeeper(c);
    const { clinic } = c.var.session;
    const { type, supplierId, clinicId } = c.req.query();
    const matching = orders
      .of(clinic)
      .filter(
        (order) =>
          isWanted(order) &&
          isAskedFor(c, order, order.lines) &&
          (!type || order.type === Number(type)) &&
          (!clinicId || order.clinicId === clinicId) &&
          (!supplierId || order.supplierId === supplierId),
      );
    // The totals leave out orders whose status is numerically above pass, although these still
    // appear in the rows and in the count. This relies on the order of the status values.
    const inForce = matching.filter(({ status }) => status <= InventoryInDetailStatus.pass);
    return ok(c, {
      count: matching.length,
      rows: page(c, matching).items.map((order) => records.row(order)),
      stat: records.stat(inForce),
      todoCount: orders.todoCount(clinic),
    });
  };
  // An order qualifies for a return if it is a delivery and at least one of its lines has
  // something returnable.
  const hasLeftToReturn = (order: StockInOrder) =>
    orders.isDelivery(order) && order.lines.some((line) => world.store(StockInLines).returnable(line) > 0);
  // Makes the handler for one stage of a decision. The stage is handed to decide along with the
  // body, so review and confirm share everything except the status they expect the order to be
  // waiting in.
  const verdict = (waiting: InventoryInDetailStatus) => async (c: ServiceContext) => {
    requireStockKeeper(c);
    orders.decide(c.var.session, c.req.param("id")!, waiting, await body(c));
    return ok(c);
  };

  /** The draft that a request names. The page of an order can also open drafts. */
  const draftOf = (c: ServiceContext) =>
    drafts.of(c.var.session.clinic.clinicId).find(({ id }) => id === c.req.param("id"));

  const receiverOf = (c: ServiceContext, clinicId: unknown) =>
    found(world.store(People).clinic(chainClinicId(world, c, clinicId)), "诊所不存在");

  return area()
    .get(`${root}/orders`, (c) => list(c, () => true))
    .get(`${root}/orders-for-stock-out`, (c) => list(c, hasLeftToReturn))
    .post(`${root}/orders`, async (c) => {
      requireStockKeeper(c);
      const request = await body(c);
      const { session } = c.var;
      const { clinicId } = session.clinic;
      // This is also true if the request names no draft. With forceSubmit the id is then dropped,
      // and the order goes in as if there had been no draft.
      const isGone = !drafts.of(clinicId).some(({ id }) => id === request.inOrderDraftId);
      const inOrderDraftId = isGone && request.forceSubmit ? undefined : request.inOrderDraftId;
      // if a colleague has submitted the draft in the meantime, it is only submitted again if the user insists
      if (inOrderDraftId) drafts.find(clinicId, inOrderDraftId);
      const order = orders.submit(session, receiverOf(c, request.clinicId), request);
      // The removal comes after the submission, so the draft is still there if submitting throws.
      if (inOrderDraftId) drafts.remove(clinicId, inOrderDraftId);
      return ok(c, records.made(order));
    })
    .get(`${root}/orders/:id`, (c) => {
      requireStockKeeper(c);
      const draft = draftOf(c);
      if (draft) return ok(c, records.draftDetail(draft));
      const order = orders.find(c.var.session.clinic, c.req.param("id"));
      // The flags must be exactly "1"; "true" or an empty value leaves them off.
      const { withReturnLeft, withStockId } = c.req.query();
      return ok(c, records.detail(order, withReturnLeft === "1", withStockId === "1"));
    })
    .put(`${root}/orders/:id`, async (c) => {
      requireStockKeeper(c);
      const draft = draftOf(c);
      if (draft) {
        // Members of the body win over the saved ones. The merge is shallow, so a list in the body
        // replaces the saved list as a whole rather than line by line.
        const request = { ...draft.request, ...(await body(c)) };
        orders.submit(c.var.session, receiverOf(c, request.clinicId), request);
        drafts.remove(draft.clinicId, draft.id);
        return ok(c);
      }
      orders.change(c.var.session, c.req.param("id"), await body(c));
      return ok(c);
    })
    .put(`${root}/orders/:id/review`, verdict(InventoryInDetailStatus.waitAgree))
    .put(`${root}/orders/:id/confirm`, verdict(InventoryInDetailStatus.waitConfirm))
    .put(`${root}/orders/:id/revoke`, (c) => {
      requireStockKeeper(c);
      orders.revoke(c.var.session, c.req.param("id"));
      return ok(c);
    })
    .put(`${root}/orders/:id/orderinfo`, async (c) => {
      requireStockKeeper(c);
      // Picks out two members, so that nothing else in the body can change the order by this
      // route.
      const { supplierId, outOrderNo } = await body(c);
      orders.change(c.var.session, c.req.param("id"), { supplierId, outOrderNo });
      return ok(c);
    })
    .put(`${root}/orders/:id/:lineId`, async (c) => {
      // This pattern would also match paths such as review or confirm, so it has to stay below
      // those routes.
      requireStockKeeper(c);
      const { id, lineId } = c.req.param();
      orders.changeLine(c.var.session, id, lineId, await body(c));
      return ok(c);
    })
    .route(`${root}/draft`, draftCalls(drafts, records));
}
