import { isWithin } from "../../dates";
import { area, body, ok, page, type ServiceContext } from "../../http";
import { total } from "../../money";
import { FullChecks } from "../../world/stock/full-checks";
import { readScope, StockCheckDrafts, StockChecks } from "../../world/stock/stock-checks";
import { StockCounts } from "../../world/stock/stock-counts";
import type { World } from "../../world/world";
import { requireStockKeeper } from "../goods/suppliers";
import { counter, coworkRow } from "./full-checks";
import { draftCalls, isInRoom } from "./order-drafts";
import { okAsPermitted, StockCheckRecords } from "./stock-check-records";

const root = "/goods/stocks/check/orders";

/** What was counted in the store rooms. */
export function stockChecks(world: World) {
  const checks = world.store(StockChecks);
  const drafts = world.store(StockCheckDrafts);
  const counts = world.store(StockCounts);
  const records = world.store(StockCheckRecords);

  const orderOf = (c: ServiceContext) => {
    requireStockKeeper(c);
    return checks.find(c.var.session.clinic, c.req.param("id"));
  };

  return (
    area()
      .route(`${root}/draft`, draftCalls(drafts, records))
      .get(root, (c) => {
        requireStockKeeper(c);
        const { clinic } = c.var.session;
        const { begDate, endDate, status, withGoodsId } = c.req.query();
        const orders = checks
          .of(clinic)
          .filter(
            (order) =>
              isInRoom(c, order.pharmacyNo) &&
              isWithin(order.created, begDate, endDate) &&
              (!status || order.status === Number(status)) &&
              (!withGoodsId || order.counted.some(({ goodsId }) => goodsId === withGoodsId)),
          );
        // what was refused or revoked has gained and lost nothing
        const changes = orders
          .filter((order) => checks.isValid(order))
          .map((order) => records.changes(order, order.counted));
        const running = world.store(FullChecks).of(clinic.clinicId);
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
        const request = await body(c);
        const order = checks.submit(counter(c), request);
        if (drafts.of(order.clinicId).some(({ id }) => id === request.draftId))
          drafts.remove(order.clinicId, request.draftId);
        return okAsPermitted(c, records.row(order));
      })
      .get(`${root}/:id`, (c) => okAsPermitted(c, records.detail(orderOf(c))))
      .put(`${root}/:id/review`, async (c) => {
        const { pass, comment } = await body(c);
        return okAsPermitted(c, records.row(checks.review(counter(c), c.req.param("id"), Number(pass) === 1, comment)));
      })
      .put(`${root}/:id/revoke`, (c) => okAsPermitted(c, records.row(checks.revoke(counter(c), c.req.param("id")))))
      .put(`${root}/:id/edit`, (c) =>
        ok(c, { draftId: checks.reopen(counter(c), c.req.param("id"), (order) => records.asRequest(order)) }),
      )

      // what the books say of some lines, or of all that should be found in a scope
      .post("/goods/stocks/check/books", async (c) => {
        const { clinicId, chainId } = counter(c).clinic;
        const { pharmacyNo, list, stockCheckScope } = await body(c);
        const room = counts.room(clinicId, pharmacyNo);
        const lines = Array.isArray(list)
          ? list.filter((line) => counts.batchesOf(room, line).length > 0).map((line) => counts.inBooks(room, line))
          : counts.expected(room, chainId, readScope(stockCheckScope) ?? {});
        return ok(c, { list: lines.map((count) => records.line(room, count)) });
      })

      .get("/goods/approval-instances/:id", (c) => ok(c, records.approval(orderOf(c))))
      .put("/goods/approval-tasks/:id/:verdict{agree|reject}", async (c) => {
        const { id, verdict } = c.req.param();
        return ok(c, records.approval(checks.review(counter(c), id, verdict === "agree", (await body(c)).comments)));
      })
  );
}
