/*
 * Sets up the routes for stock checks: listing, submitting, showing, reviewing and revoking them,
 * and working on their drafts. Reads find orders through the clinic of the session and leave the
 * form of the reply to the records, while changes are handed to the store of checks together with
 * the counter who makes them. The approval routes at the end are a second way to the same checks,
 * shown as an approval with one task.
 */
import { area, body, ok, page, type ServiceContext } from "../../http";
import { total } from "../../money";
import { FullChecks } from "../../world/stock/full-checks";
import { StockCheckDrafts, StockChecks } from "../../world/stock/stock-checks";
import type { World } from "../../world/world";
import { requireStockKeeper } from "../goods/suppliers";
import { counter, coworkRow } from "./full-checks";
import { orderDraftCalls } from "./order-drafts";
import { isAskedFor, isInRoom } from "./order-lists";
import { okAsPermitted, StockCheckRecords } from "./stock-check-records";

const root = "/goods/stocks/check/orders";

/** Stock checks. */
export function stockChecks(world: World) {
  const checks = world.store(StockChecks);
  const drafts = world.store(StockCheckDrafts);
  const records = world.store(StockCheckRecords);

  // Requires the stock keeper's permission before the lookup, so the detail and the approval route
  // needn't do so themselves.
  const orderOf = (c: ServiceContext) => {
    requireStockKeeper(c);
    return checks.find(c.var.session.clinic, c.req.param("id"));
  };

  // The draft routes come first because "draft" would also match the :id of the routes below.
  return area()
    .route(`${root}/draft`, orderDraftCalls(drafts, records))
    .get(root, (c) => {
      requireStockKeeper(c);
      const { clinic } = c.var.session;
      const orders = checks.of(clinic).filter((order) => isAskedFor(c, order, order.counted));
      // refused and revoked checks haven't changed the stock
      const changes = orders
        .filter((order) => checks.isValid(order))
        .map((order) => records.changes(order, order.counted));
      const running = world.store(FullChecks).of(clinic.clinicId);
      // The count and the totals cover every order that matches the filters, while the rows are a
      // single page of them.
      return okAsPermitted(c, {
        count: orders.length,
        rows: page(c, orders).items.map((order) => records.row(order)),
        stat: {
          count: total(changes.map(({ countChange }) => countChange)),
          costAmount: total(changes.map(({ costAmount }) => costAmount)),
          saleAmount: total(changes.map(({ saleAmount }) => saleAmount)),
        },
        coworkTasks: running
          .filter(({ pharmacyNo }) => isInRoom(c, pharmacyNo))
          .map((check) => coworkRow(records, check)),
      });
    })
    .post(root, async (c) => {
      checks.submit(counter(c), await body(c));
      return ok(c);
    })
    .get(`${root}/:id`, (c) => okAsPermitted(c, records.detail(orderOf(c))))
    .put(`${root}/:id/review`, async (c) => {
      // Both 1 and "1" approve. Any other value, also a missing one, refuses the check.
      const { pass, comment } = await body(c);
      checks.review(counter(c), c.req.param("id"), Number(pass) === 1, comment);
      return ok(c);
    })
    .put(`${root}/:id/revoke`, (c) => {
      checks.revoke(counter(c), c.req.param("id"));
      return ok(c);
    })
    .put(`${root}/:id/edit`, (c) => {
      checks.requireEditable(counter(c), c.req.param("id"));
      return ok(c);
    })

    .get("/goods/approval-instances/:id", (c) => ok(c, records.approval(orderOf(c))))
    .put("/goods/approval-tasks/:id/:verdict{agree|reject}", async (c) => {
      // Here the verdict is part of the path and the remark is called comments, unlike in the
      // review route. The task's id can be passed on as the check's id because the approval uses
      // one id for both.
      const { id, verdict } = c.req.param();
      return ok(c, records.approval(checks.review(counter(c), id, verdict === "agree", (await body(c)).comments)));
    });
}
