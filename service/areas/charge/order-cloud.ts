/*
 * Reports on what the clinics' online shops sold. Each order route starts at `ordersOf`, which
 * checks the report right, narrows the shops by the query and loads their orders for the requested
 * period. The summary works on all of these orders, while the product ranking and the trend take
 * them through `keptOrdersOf`, without the refunded ones.
 */
import { differenceInCalendarDays } from "date-fns";
import { toDay } from "../../dates";
import { area, ok, type ServiceContext } from "../../http";
import { toCent, total } from "../../money";
import { type OnlineOrder, OnlineShops } from "../../world/clinic/online-shops";
import { groupedBy } from "../../world/statistics/earnings";
import type { World } from "../../world/world";
import { requireReport } from "../statistics/report-rights";
import { reportedClinics } from "../statistics/report-scope";
import { periodOf, trendOf } from "../statistics/trends";

const amountOf = (orders: readonly OnlineOrder[]) => total(orders.map(({ amount }) => amount));

/** The clinics' online shops, and what they have sold. */
export function orderCloud(world: World) {
  const store = world.store(OnlineShops);

  // A filter that is absent from the query lets all shops of the reported clinics through. The
  // type arrives as text and is compared as a number; the mall id is compared as text.
  const ordersOf = (c: ServiceContext): OnlineOrder[] => {
    requireReport(world, c, "onlineOrders");
    const { ecTypeId, mallId } = c.req.query();
    const shops = store
      .of(reportedClinics(world, c).map(({ clinicId }) => clinicId))
      .filter(({ ecType, ecMallId }) => (!ecTypeId || ecType === Number(ecTypeId)) && (!mallId || ecMallId === mallId));
    const { first, last } = periodOf(c);
    return store.orders(shops, first, last);
  };
  const keptOrdersOf = (c: ServiceContext) => ordersOf(c).filter(({ isRefunded }) => !isRefunded);

  return area()
    .get("/order-cloud/ec-auth-bind/list", (c) => {
      // Shops are fetched clinic by clinic, so that each row can carry the id and name of the
      // clinic it belongs to.
      const rows = reportedClinics(world, c).flatMap(({ clinicId: bindClinicId, name: bindClinicName }) =>
        store.of([bindClinicId]).map(({ ecMallId, ecType, mallName }) => ({
          ecMallId,
          ecType,
          mallName,
          bindClinicId,
          bindClinicName,
          status: 1,
        })),
      );
      return ok(c, { rows, offset: 0, limit: 100, total: rows.length });
    })
    .get("/order-cloud/order/summary", (c) => {
      const orders = ordersOf(c);
      // Refunded orders also stay in `orders`, so the order figures below include them and the
      // refund figures show their share.
      const refunds = orders.filter(({ isRefunded }) => isRefunded);
      const { first, last } = periodOf(c);
      // The first and last day both count: from the 1st to the 7th the difference is 6, plus 1
      // makes 7 days, so 14 orders average 2. The minimum of 1 prevents a division by zero or a
      // negative number when the period ends before it begins.
      const aDay = (sum: number) => toCent(sum / Math.max(1, differenceInCalendarDays(last, first) + 1));
      return ok(c, {
        orderNumber: orders.length,
        averagePerDayOrderNumber: aDay(orders.length),
        orderAmount: amountOf(orders),
        averagePerDayOrderAmount: aDay(amountOf(orders)),
        refundOrderNumber: refunds.length,
        averagePerDayRefundOrderNumber: aDay(refunds.length),
        refundOrderAmount: amountOf(refunds),
        averagePerDayRefundOrderAmount: aDay(amountOf(refunds)),
      });
    })
    .get("/order-cloud/order/product-top", (c) => {
      // Products are told apart by name alone, so equal names from different shops share a row.
      const rows = [...groupedBy(keptOrdersOf(c), ({ name }) => name)].map(([name, orders]) => ({
        name,
        count: total(orders.map(({ count }) => count)),
        amount: amountOf(orders),
      }));
      // Ranks by amount, not by count, and keeps ten rows at most.
      return ok(c, rows.sort((one, other) => other.amount - one.amount).slice(0, 10));
    })
    .get("/order-cloud/order/actual-price-trend", (c) => {
      const points = trendOf(c, keptOrdersOf(c), ({ day }) => toDay(day));
      return ok(
        c,
        points.map(({ date, value }) => ({ date, amount: value })),
      );
    });
}
