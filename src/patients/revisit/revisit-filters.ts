/*
 * Builds the filters for a tab of follow-ups from a fixed table of groups and a period chosen in a
 * range picker. The groups name the period's id in `disableWhenSelects`, which ties the two
 * together.
 */
import { RangePicker } from "@/base-ui/pickers/range-picker";
import { Range } from "@/base-ui/utils/collections";
import { CommonFilterId, type FilterItem, Filters } from "@/base-ui/widgets/filter/filters";
import { TimeUtils } from "@/common-base-module/time-utils";
import { RevisitTab, RevisitType } from "@/data/revisit/revisit-codes";

const { asyncFilter } = CommonFilterId;

/** The days to choose from. Follow-ups are often planned for the distant future. */
const pickableDays = () => new Range(new Date(1900, 0, 1), new Date(2040, 11, 31));

/**
 * Without a chosen range this returns undefined and leaves the item as it was. Otherwise it
 * changes the given item itself and returns it, with both days joined by " ~ " as its title.
 */
export async function baseAsyncChange(item: FilterItem): Promise<FilterItem | undefined> {
  const range = await RangePicker.show(item.timeRange, pickableDays());
  if (!range) return undefined;
  item.title = [range.start, range.end].map((day) => TimeUtils.formatDate(day, "yyyy-MM-dd")).join(" ~ ");
  item.timeRange = range;
  return item;
}

const parts: Record<RevisitTab, [id: RevisitType, title: string][]> = {
  [RevisitTab.waiting]: [
    [RevisitType.wait, "今日待办"],
    [RevisitType.overdue, "已过期"],
    [RevisitType.leave, "剩余待办"],
  ],
  [RevisitTab.done]: [
    [RevisitType.wait, "今日已办"],
    [RevisitType.leave, "剩余已办"],
  ],
  [RevisitTab.notifiedToMe]: [],
};

/** The filters of a tab: its groups of follow-ups and a period. */
export function revisitFilters(tab: RevisitTab): Filters {
  // Only the first group of a tab starts selected: for `waiting` that is index 0, 今日待办.
  const items = parts[tab].map(([id, title], index) => ({
    id,
    title,
    exclusive: true,
    isDefault: index === 0,
    select: index === 0,
    alwaysShow: index === 0,
    disableWhenSelects: [asyncFilter],
  }));
  const days = {
    id: asyncFilter,
    title: "选择时间",
    defaultTitle: "选择时间",
    exclusive: true,
    asyncChange: baseAsyncChange,
  };
  // `notifiedToMe` has no groups, so the empty list is left out and the period stands alone.
  return Filters.createFilters([...(items.length > 0 ? [{ filters: items }] : []), { filters: [days] }]);
}
