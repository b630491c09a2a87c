import { RangePicker } from "@/base-ui/pickers/range-picker";
import { Range } from "@/base-ui/utils/collections";
import { TimeUtils } from "@/common-base-module/time-utils";
import { CommonFilterId, FilterItem, Filters, TimeFilterItem } from "./filters";

/** Filters for a single day. The days are worked out when the filters are created. */
export class DefaultFilters extends Filters {
  constructor(title = "全部时间", maxDate?: Date) {
    const { all, timeYesterday, timeBeforeYesterday, time } = CommonFilterId;
    const asked = (fields: Partial<TimeFilterItem>) => Object.assign(new TimeFilterItem(), { exclusive: true }, fields);
    super([
      {
        filters: [
          asked({ id: all, title, isDefault: true, select: true }),
          { id: timeYesterday, title: "昨天", exclusive: true, date: TimeUtils.yesterday() },
          { id: timeBeforeYesterday, title: "前天", exclusive: true, date: TimeUtils.beforeYesterday() },
          asked({ id: time, title: "指定时间", maxDate }),
        ],
      },
    ]);
  }
}

/** Shows the year only if it isn't the current one. */
export function shortDate(date: Date): string {
  return TimeUtils.formatDate(date, date.getFullYear() === new Date().getFullYear() ? "MM-dd" : "yyyy-MM-dd");
}

/** All periods end today at the latest, because the lists show what has already happened. */
const periods: Record<number, [title: string, first: () => Date, last: () => Date]> = {
  [CommonFilterId.timeToday]: ["今天", TimeUtils.getTodayStart, TimeUtils.getTodayEnd],
  [CommonFilterId.timeYesterday]: ["昨天", TimeUtils.yesterday, TimeUtils.yesterday],
  [CommonFilterId.recentThreeDays]: ["最近三天", TimeUtils.beforeYesterday, () => new Date()],
  [CommonFilterId.timeThisWeek]: ["本周", () => TimeUtils.getThisWeekFirstDay(), TimeUtils.getTodayEnd],
  [CommonFilterId.timeThisMonth]: ["本月", () => TimeUtils.getThisMonthFirstDay(), TimeUtils.getTodayEnd],
  [CommonFilterId.timeThisYear]: ["今年", TimeUtils.getThisYearFirstDay, TimeUtils.getTodayEnd],
};

/** Items for the periods with these ids, and one for a period that the user picks. */
function periodItems(ids: CommonFilterId[], defaultId: CommonFilterId): FilterItem[] {
  const presets = ids.map((id) => {
    const [title, first, last] = periods[id]!;
    const isDefault = id === defaultId;
    const timeRange = () => new Range(first(), last());
    return FilterItem.from({ id, title, exclusive: true, isDefault, select: isDefault, timeRange });
  });
  return [
    ...presets,
    FilterItem.from({
      id: CommonFilterId.asyncFilter,
      title: "自定义时间",
      exclusive: true,
      asyncChange: pickPeriod,
    }),
  ];
}

async function pickPeriod(item: FilterItem): Promise<FilterItem | undefined> {
  const range = await RangePicker.show(item.timeRange, new Range(undefined, TimeUtils.getTodayEnd()));
  if (!range) return undefined;
  item.title = `${shortDate(range.start!)} ~ ${shortDate(range.end!)}`;
  item.timeRange = range;
  return item;
}

/** The periods by which a cashier searches for sheets. */
export class DefaultFiltersWithRecent extends Filters {
  constructor() {
    const { recentThreeDays, timeToday, timeYesterday, timeThisWeek, timeThisMonth } = CommonFilterId;
    const ids = [recentThreeDays, timeToday, timeYesterday, timeThisWeek, timeThisMonth];
    super([{ filters: periodItems(ids, recentThreeDays) }]);
  }
}

/** The items of a time group, for lists with few new rows a day. */
export function TimeFilterGroupConfig(defaultId = CommonFilterId.timeThisMonth): FilterItem[] {
  const { timeToday, timeYesterday, timeThisWeek, timeThisMonth, timeThisYear } = CommonFilterId;
  return periodItems([timeToday, timeYesterday, timeThisWeek, timeThisMonth, timeThisYear], defaultId);
}
