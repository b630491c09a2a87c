import { addDays, addMonths, startOfMonth } from "date-fns";
import { fromDay, toDay } from "../../dates";
import { type ServiceContext, ServiceError } from "../../http";
import { total } from "../../money";
import { groupedBy } from "../../world/statistics/earnings";

const mostPoints = 1000;

/** The requested period, including its first and last day. */
export function periodOf(c: ServiceContext): { first: Date; last: Date } {
  const first = fromDay(c.req.query("beginDate"));
  const last = fromDay(c.req.query("endDate"));
  if (!first || !last) throw new ServiceError(400, "请选择时间段");
  return { first, last };
}

/** The amount for every day of the period, or every month if `groupBy` says so, including those without any. */
export function trendOf<T extends { amount: number }>(
  c: ServiceContext,
  items: readonly T[],
  dayOf: (item: T) => string,
): { date: string; value: number }[] {
  const { first, last } = periodOf(c);
  const isMonthly = c.req.query("groupBy") === "month";
  const groups = groupedBy(items, (item) => (isMonthly ? `${dayOf(item).slice(0, 7)}-01` : dayOf(item)));
  const next = isMonthly ? addMonths : addDays;
  const points = [];
  for (
    let day = isMonthly ? startOfMonth(first) : first;
    day <= last && points.length < mostPoints;
    day = next(day, 1)
  ) {
    const date = toDay(day);
    points.push({ date, value: total((groups.get(date) ?? []).map(({ amount }) => amount)) });
  }
  return points;
}
