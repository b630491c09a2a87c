import { addDays, differenceInCalendarDays, subMonths } from "date-fns";
import { TimeUtils } from "@/common-base-module/time-utils";
import { add } from "@/data/goods/quantities";
import type { StatDailyRevenue } from "./revenue-records";

/** Values below `monthTrend` show single days, the others months. */
export enum IncomeTrendStatType {
  recentMonth = 0,
  recent3Month = 1,
  recentHalfYear = 2,
  monthTrend = 3,
}

/** The periods that can be chosen for an income trend. */
export const incomeTrendLabelDataList = [
  { type: IncomeTrendStatType.recentMonth, title: "近1月" },
  { type: IncomeTrendStatType.recent3Month, title: "近3月" },
  { type: IncomeTrendStatType.recentHalfYear, title: "近半年" },
  { type: IncomeTrendStatType.monthTrend, title: "月趋势" },
];

/** A bar of the trend. */
export interface TrendPoint {
  startDay: Date;
  /** the income of its days */
  total: number;
  days: number;
  avg: number;
}

const monthsBack: Record<IncomeTrendStatType, number> = {
  [IncomeTrendStatType.recentMonth]: 1,
  [IncomeTrendStatType.recent3Month]: 3,
  [IncomeTrendStatType.recentHalfYear]: 6,
  [IncomeTrendStatType.monthTrend]: 12,
};

/** The period up to today: a number of months to the day, or the last twelve calendar months. */
export function trendQuery(type: IncomeTrendStatType) {
  const endDate = new Date();
  return type < IncomeTrendStatType.monthTrend
    ? { beginDate: addDays(subMonths(endDate, monthsBack[type]), 1), endDate, groupBy: "day" as const }
    : { beginDate: TimeUtils.getRecentMonthsFirstDay(monthsBack[type] - 1), endDate, groupBy: "month" as const };
}

/**
 * The bars: one for each day or month, or one for each week in long periods, so that they can be tapped. Days that the
 * service leaves out had no income.
 */
export function trendPoints(type: IncomeTrendStatType, rows: readonly StatDailyRevenue[]): TrendPoint[] {
  const { recent3Month, recentHalfYear, monthTrend } = IncomeTrendStatType;
  const dated = rows
    .map((row) => ({ startDay: row.dateTime(), total: row.value ?? 0 }))
    .filter((row): row is { startDay: Date; total: number } => !!row.startDay)
    .sort((one, other) => one.startDay.getTime() - other.startDay.getTime());
  if (type === monthTrend || dated.length === 0) return dated.map((row) => ({ ...row, days: 1, avg: row.total }));
  const first = dated[0]!.startDay;
  const dayOf = (date: Date) => differenceInCalendarDays(date, first);
  const dayCount = dayOf(dated.at(-1)!.startDay) + 1;
  const daysInPoint = type === recent3Month || type === recentHalfYear ? 7 : 1;
  return Array.from({ length: Math.ceil(dayCount / daysInPoint) }, (_, index) => {
    const covered = dated.filter(({ startDay }) => Math.floor(dayOf(startDay) / daysInPoint) === index);
    const total = add(...covered.map((row) => row.total));
    const days = Math.min(daysInPoint, dayCount - index * daysInPoint);
    return { startDay: addDays(first, index * daysInPoint), total, days, avg: total / days };
  });
}
