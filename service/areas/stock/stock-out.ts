/*
 * Serves the calls for stock-out orders: drafts, the filtered list with its totals, a single
 * order, and the steps from submitting to revoking. Reads take orders of the session's clinic from
 * StockOutOrders and shape them with StockOutRecords, which gets told whether the member may see
 * costs. Changes to orders run through one wrapper and answer without the order, so a client has
 * to fetch it again to see its new state. Whether an order's state allows a step is left to
 * StockOutOrders.
 */
import {
  InventoryOutStatus,
  InventoryOutType,
  transferModeOf,
} from "../../../src/inventory/inventory-out/data/stock-out-codes";
import { area, body, found, type Json, ok, page, type ServiceContext } from "../../http";
import { People } from "../../world/people/people";
import type { Session } from "../../world/people/sessions";
import { StockOutDrafts, type StockOutOrder, StockOutOrders } from "../../world/stock/stock-out-orders";
import type { World } from "../../world/world";
import { chainClinicId } from "../clinic/chain-scope";
import { requireStockKeeper } from "../goods/suppliers";
import { permissionsOf } from "../people/data-permissions";
import { orderDraftCalls } from "./order-drafts";
import { isAskedFor } from "./order-lists";
import { StockOutRecords } from "./stock-out-records";

const root = "/goods/stocks/out/orders";

/** Corrections are listed together with the type of order that they correct. */
const corrected: Partial<Record<InventoryOutType, InventoryOutType>> = {
  [InventoryOutType.fixLossOutOrder]: InventoryOutType.frmLoss,
  [InventoryOutType.FIX_PRODUCTION_OUT_ORDER]: InventoryOutType.produce,
};

/** Orders for goods that leave the stock without being sold or moved, for example because they are broken. */
export function stockOut(world: World) {
  const orders = world.store(StockOutOrders);
  const records = world.store(StockOutRecords);

  // Only the value 1 shows costs; any other value, or none, hides them.
  const seesCosts = (c: ServiceContext) => permissionsOf(c.var.session.member).inventory.isCanSeeDamageGoodsPrice === 1;
  // Makes a handler from a call to the orders. The check for a stock keeper has to stay ahead of
  // run, which changes data, and an error thrown by run prevents the ok answer.
  const step =
    (run: (session: Session, id: string, request: Json, c: ServiceContext) => StockOutOrder) =>
    async (c: ServiceContext) => {
      requireStockKeeper(c);
      run(c.var.session, c.req.param("id") ?? "", await body(c), c);
      return ok(c);
    };

  // Both PUT on the order itself and PUT on its confirm path end in orders.confirm, but only the
  // former passes a list, an empty one if the request has none.
  return area()
    .route(`${root}/draft`, orderDraftCalls(world.store(StockOutDrafts), records))
    .get(root, (c) => {
      requireStockKeeper(c);
      const { clinic } = c.var.session;
      const { type, transferMode } = c.req.query();
      // A filter that isn't given lets all orders pass. The type is compared after corrections are
      // mapped, so asking for frmLoss also brings the orders of type fixLossOutOrder.
      const matching = orders
        .of(clinic)
        .filter(
          (order) =>
            isAskedFor(c, order, order.lines) &&
            (!type || (corrected[order.type] ?? order.type) === Number(type)) &&
            (!transferMode || transferModeOf(order.type) === Number(transferMode)),
        );
      // Relies on the numeric order of the status codes: orders up to pass enter the totals, those
      // with higher codes don't. The value given to a new code therefore decides whether its
      // orders are counted.
      const inForce = matching.filter(({ status }) => status <= InventoryOutStatus.pass);
      return ok(c, {
        count: matching.length,
        rows: page(c, matching).items.map((order) => records.row(order, seesCosts(c))),
        stat: { ...records.sums(inForce, seesCosts(c)), kindCount: undefined },
        todoCount: orders.todoCount(clinic),
      });
    })
    .get(`${root}/:id`, (c) => {
      requireStockKeeper(c);
      return ok(c, records.detail(orders.find(c.var.session.clinic, c.req.param("id")), seesCosts(c)));
    })
    .post(
      root,
      step((session, _, request, c) => {
        // The requested id goes through chainClinicId first, and submit then gets the clinic
        // itself rather than its id.
        const giver = world.store(People).clinic(chainClinicId(world, c, request.fromOrganId));
        return orders.submit(session, found(giver, "诊所不存在"), request);
      }),
    )
    .post(
      `${root}/revert`,
      step((session, _, request) => orders.submitReturn(session, request)),
    )
    .put(
      `${root}/:id`,
      step((session, id, request) => orders.confirm(session, id, request, request.list ?? [])),
    )
    .put(
      `${root}/:id/confirm`,
      step((session, id, request) => orders.confirm(session, id, request)),
    )
    .put(
      `${root}/:id/cancel`,
      step((session, id, request) => orders.cancel(session, id, request)),
    )
    .put(
      `${root}/:id/review`,
      step((session, id, request) => orders.review(session, id, request)),
    )
    .put(
      `${root}/:id/revoke`,
      step((session, id) => orders.revoke(session, id)),
    );
}
