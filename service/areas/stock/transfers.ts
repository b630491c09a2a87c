/*
 * Serves the calls for transfers: drafts, the filtered list with its totals, a single order, and
 * the steps from submitting to receiving or revoking. Handlers for orders check for a stock
 * keeper, leave changes and their rules to TransferOrders, and shape what is read with
 * TransferRecords. The permission to see costs works in both directions: it decides what the
 * records show and is also handed to the steps that change an order.
 */
import { awaitsIssuer, InventoryTransStatusType } from "../../../src/inventory/inventory-trans/data/transfer-codes";
import { isWithin } from "../../dates";
import { area, body, type Json, ok, page, type ServiceContext } from "../../http";
import type { Session } from "../../world/people/sessions";
import { modeOf, TransferDrafts, type TransferOrder, TransferOrders } from "../../world/stock/transfer-orders";
import type { World } from "../../world/world";
import { requireStockKeeper } from "../goods/suppliers";
import { permissionsOf } from "../people/data-permissions";
import { orderDraftCalls } from "./order-drafts";
import { isInRoom } from "./order-lists";
import { TransferRecords } from "./transfer-records";

const root = "/goods/stocks/trans/orders";
const { waitConfirm, refuse, withDraw } = InventoryTransStatusType;

const seesCosts = (c: ServiceContext) => permissionsOf(c.var.session.member).inventory.isCanSeeTransGoodsPrice === 1;

function isAskedFor(c: ServiceContext, order: TransferOrder): boolean {
  // transType is the one filter with a default: without it only transfers of mode 0 are listed.
  const { transType = 0, begDate, endDate, status, fromOrganId, toOrganId, withGoodsId } = c.req.query();
  // Within one clinic both sides are its own, and one of them in the requested room is enough. If
  // the clinic is on neither side, the room doesn't restrict the result.
  const ownSides = [order.from, order.to].filter(({ clinicId }) => clinicId === c.var.session.clinic.clinicId);
  // Statuses that wait for the issuer are treated as waitConfirm, so that one value finds them
  // all. Goods are looked up in asked, which also finds those that the issuer doesn't send.
  return (
    modeOf(order) === Number(transType) &&
    (ownSides.length === 0 || ownSides.some(({ pharmacyNo }) => isInRoom(c, pharmacyNo))) &&
    isWithin(order.created, begDate, endDate) &&
    (!status || (awaitsIssuer(order.status) ? waitConfirm : order.status) === Number(status)) &&
    (!fromOrganId || order.from.clinicId === fromOrganId) &&
    (!toOrganId || order.to.clinicId === toOrganId) &&
    (!withGoodsId || order.asked.some(({ goodsId }) => goodsId === withGoodsId))
  );
}

/** Transfers of goods between clinics or store rooms. */
export function transfers(world: World) {
  const orders = world.store(TransferOrders);
  const records = world.store(TransferRecords);

  const step =
    (run: (session: Session, id: string, request: Json, seesCosts: boolean) => TransferOrder) =>
    async (c: ServiceContext) => {
      requireStockKeeper(c);
      // The methods bound below receive these four arguments by position, so their parameters must
      // keep this order.
      run(c.var.session, c.req.param("id") ?? "", await body(c), seesCosts(c));
      return ok(c);
    };

  // The draft calls hand over the request's context, but records.draft wants a boolean, hence the
  // small wrappers instead of records itself.
  return area()
    .route(
      `${root}/draft`,
      orderDraftCalls(world.store(TransferDrafts), {
        draftRow: (draft) => records.draftRow(draft),
        draft: (draft, c) => records.draft(draft, seesCosts(c)),
      }),
    )
    .get(root, (c) => {
      requireStockKeeper(c);
      const { clinic } = c.var.session;
      const matching = orders.of(clinic).filter((order) => isAskedFor(c, order));
      // Refused and withdrawn orders stay in the rows and the count but don't enter the totals.
      const inForce = matching.filter(({ status }) => status !== refuse && status !== withDraw);
      const rows = page(c, matching).items.map((order) => records.row(order, seesCosts(c)));
      // kindCount is blanked after the spread, because sums counts a goods once per order and the
      // number would be too high for a list.
      return ok(c, {
        count: matching.length,
        rows,
        stat: { ...records.sums(inForce, seesCosts(c)), kindCount: undefined },
        ...orders.todoCounts(clinic),
      });
    })
    .get(`${root}/:id`, (c) => {
      requireStockKeeper(c);
      return ok(c, records.detail(orders.find(c.var.session.clinic, c.req.param("id")), seesCosts(c)));
    })
    .post(
      root,
      step((session, _, request, seesCosts) => orders.submit(session, request, seesCosts)),
    )
    .put(`${root}/out-confirm/:id`, step(orders.confirmOut.bind(orders)))
    .put(`${root}/review/:id`, step(orders.review.bind(orders)))
    .put(`${root}/in-confirm/:id`, step(orders.confirmIn.bind(orders)))
    .put(`${root}/revoke/:id`, step(orders.revoke.bind(orders)));
}
