/*
 * Serves the calls for requisitions, from the draft through submission, review and the two
 * confirmations to revoking. `list` builds the handlers for both lists, and `step` builds those
 * that move an order on and answer with its detail. The `Requisitions` store carries out the
 * changes, and `RequisitionRecords` forms the answers. `seesCosts` is worked out for each request
 * and passed along wherever a record can contain prices. Reading requires a stock keeper, moving
 * an order on requires one of the `stockMovers` rights.
 */
import { InventoryReceptionOrderStatus } from "../../../src/inventory/inventory-reception/data/reception-codes";
import { isWithin } from "../../dates";
import { area, body, type Json, ok, type ServiceContext } from "../../http";
import { requireOneOf, stockMovers } from "../../rights";
import type { Member } from "../../world/people/people";
import { canBeReturned, type Requisition, RequisitionDrafts, Requisitions } from "../../world/stock/requisitions";
import type { World } from "../../world/world";
import { allPharmacies } from "../goods/goods-records";
import { requireStockKeeper } from "../goods/suppliers";
import { permissionsOf } from "../people/data-permissions";
import { orderDraftCalls } from "./order-drafts";
import { RequisitionRecords } from "./requisition-records";

const root = "/goods/stocks/reception/orders";
const { waitAudit, waitOutConfirm, waitInConfirmed, refused, revoke } = InventoryReceptionOrderStatus;

function matches(order: Requisition, query: Json, ownClinicId: string): boolean {
  const { begDate, endDate, pharmacyNo = allPharmacies, type, withGoodsId, toUserId, receiveDepartmentId = "" } = query;
  const departments = String(receiveDepartmentId).split(",");
  // each clinic numbers its store rooms itself, so only the rooms of the own clinic are compared
  const rooms = order.clinicId === ownClinicId ? [order.from?.pharmacyNo, order.to?.pharmacyNo] : [];
  // People and departments are paired by position. With `toUserId` "7,9" and `receiveDepartmentId`
  // "3,", person 7 matches only in department 3, while person 9 matches in any department because
  // the second place is empty.
  const isPicker = (id: string, index: number) =>
    id === order.toUserId && (!departments[index] || departments[index] === order.receiveDepartmentId);
  // Orders of other clinics have no rooms to compare, so they pass the first test only if all
  // rooms are asked for. Types arrive as a list separated by commas and are compared as text.
  return (
    (Number(pharmacyNo) === allPharmacies || rooms.includes(Number(pharmacyNo))) &&
    isWithin(order.created, begDate, endDate) &&
    (!type || String(type).split(",").includes(String(order.type))) &&
    (!withGoodsId || order.items.some(({ goodsId }) => goodsId === withGoodsId)) &&
    (!toUserId || String(toUserId).split(",").some(isPicker))
  );
}

/** Requisitions, which move goods between the store rooms of one clinic. */
export function requisitions(world: World) {
  const orders = world.store(Requisitions);
  const records = world.store(RequisitionRecords);
  const drafts = world.store(RequisitionDrafts);

  const seesCosts = (c: ServiceContext) => permissionsOf(c.var.session.member).inventory.isCanSeeObtainGoodsPrice === 1;

  const list = (isListed: (order: Requisition, clinicId: string) => boolean) => async (c: ServiceContext) => {
    requireStockKeeper(c);
    const query = await body(c);
    const { clinic } = c.var.session;
    const matching = orders
      .of(clinic)
      .filter((order) => isListed(order, clinic.clinicId) && matches(order, query, clinic.clinicId));
    // Refused and revoked orders stay in the rows and in `count`, but their goods don't enter the
    // totals.
    const inForce = matching.filter(({ status }) => status !== refused && status !== revoke);
    // Taken from all orders of the clinic, so the three numbers of waiting orders depend neither
    // on the query nor on which list is shown.
    const waiting = orders.of(clinic).filter((order) => orders.isWaitingFor(clinic, order));
    const todo = (wanted: number) => waiting.filter(({ status }) => status === wanted).length;
    // Paging comes from the body here. An offset of 40 with a limit of 20 shows the orders 41 to
    // 60; a limit that is missing, 0 or not a number becomes 20.
    const offset = Number(query.offset) || 0;
    const shown = matching.slice(offset, offset + (Number(query.limit) || 20));
    return ok(c, {
      count: matching.length,
      rows: shown.map((order) => records.row(order, seesCosts(c))),
      stat: records.stat(inForce, seesCosts(c)),
      inTodoCount: todo(waitInConfirmed),
      outTodoCount: todo(waitOutConfirm),
      reviewTodoCount: todo(waitAudit),
    });
  };

  // The path for submitting has no id, so `run` gets an empty one there and ignores it. Methods of
  // `orders` have to be bound before they are passed in, as they would lose their `this`
  // otherwise.
  const step = (run: (member: Member, id: string, request: Json) => Requisition) => async (c: ServiceContext) => {
    requireOneOf(c, stockMovers);
    return ok(c, records.detail(run(c.var.session.member, c.req.param("id") ?? "", await body(c)), seesCosts(c)));
  };

  // The drafts are mounted before the path with `:id`, which would also fit a GET of `draft` and
  // take that word for the id of an order.
  return area()
    .route(`${root}/draft`, orderDraftCalls(drafts, records, { code: 200 }))
    .post(
      `${root}/list`,
      list(() => true),
    )
    .post(
      `${root}/orders-for-stock-out`,
      // a head office sees the orders of all its clinics, but can only return its own
      list((order, clinicId) => order.clinicId === clinicId && canBeReturned(order)),
    )
    .get(`${root}/:id`, (c) => {
      requireStockKeeper(c);
      return ok(c, records.detail(orders.find(c.var.session.clinic, c.req.param("id")), seesCosts(c)));
    })
    .post(
      root,
      step((member, _, request) => orders.submit(member, request)),
    )
    .put(`${root}/review/:id`, async (c) => {
      // Written out instead of using `step`, because a review is answered without the detail of
      // the order.
      requireOneOf(c, stockMovers);
      orders.review(c.var.session.member, c.req.param("id"), await body(c));
      return ok(c);
    })
    .put(`${root}/out-confirm/:id`, step(orders.confirmOut.bind(orders)))
    .put(`${root}/in-confirm/:id`, step(orders.confirmIn.bind(orders)))
    .put(`${root}/revoke/:id`, step(orders.revoke.bind(orders)));
}
