/*
 * Checks the rules of `Filters` without any drawing: what a tap chooses and clears, how picked
 * values travel from a panel's copy to the page's filters and are forgotten again, and which days
 * a time item stands for. The clock is fixed, so that relative days have known results. Within a
 * test the steps share one list, and later expectations depend on earlier taps.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { Range } from "@/base-ui/utils/collections";
import { CommonFilterId, type FilterItem, Filters } from "./filters";
import { DefaultFilters, DefaultFiltersWithRecent } from "./time-filters";

// Months count from 0, so this is the afternoon of 5 March 2025, a Wednesday.
beforeEach(() => void vi.useFakeTimers({ now: new Date(2025, 2, 5, 15, 30) }));
afterEach(() => void vi.useRealTimers());

/**
 * Keeps the groups apart, with one inner list of chosen titles for each.
 */
const titles = (filters: Filters) => filters.filters.map((group) => group.getCurrentItems().map((item) => item.title));
const range = new Range(new Date(2025, 2, 1), new Date(2025, 2, 4));

/**
 * Covers the rules with two groups: the first has single choice and a period that disables the two
 * other items, the second has an exclusive default beside items that can be combined.
 */
const makeList = () =>
  Filters.createFilters([
    {
      id: "day",
      filters: [
        { id: 1, title: "今日待办", exclusive: true, isDefault: true, select: true, disableWhenSelects: [200000] },
        { id: 2, title: "已过期", exclusive: true, disableWhenSelects: [200000] },
        { id: 200000, title: "选择时间", exclusive: true },
      ],
    },
    {
      id: "type",
      filters: [
        { id: 10, title: "全部", exclusive: true, isDefault: true, select: true },
        { id: 11, title: "饮片", info: "a" },
        { id: 12, title: "颗粒" },
      ],
    },
  ]);

test("taps follow the rules of single and multiple choice", () => {
  const list = makeList();
  // Taps add up across calls, because they all act on the same list.
  const tapped = (...ids: (number | string)[]) => {
    for (const id of ids) list.check(list.getFilterItemById(id)!);
    return titles(list);
  };
  // A second tap on an exclusive item doesn't clear it.
  expect(tapped(2, 2)).toEqual([["已过期"], ["全部"]]);
  // The text "11" finds the item with the number 11. Choosing it clears the exclusive default,
  // while 12 joins it.
  expect(tapped("11", 12)).toEqual([["已过期"], ["饮片", "颗粒"]]);
  expect(tapped(11)).toEqual([["已过期"], ["颗粒"]]);
  // when the last choice of a group is removed, its default is chosen again
  expect(tapped(12)).toEqual([["已过期"], ["全部"]]);
  // Item 2 is disabled while 200000 is chosen, so the second tap has no effect.
  expect(tapped(200000, 2)).toEqual([["选择时间"], ["全部"]]);
});

test("a selection passes picked values to the page's filters, which drop them with the next choice", () => {
  const list = makeList();
  const panel = list.copy();
  const period = panel.getFilterItemById(200000)!;
  // Does what a picker does: the value is written into a copy, and the item takes it over.
  period.takeValue(Object.assign(period.copy(), { title: "03-01 ~ 03-04", timeRange: range }));
  panel.check(period);
  panel.check(panel.getFilterItemById(11)!);
  expect(titles(list)).toEqual([["今日待办"], ["全部"]]);

  const selection = panel.getSelection();
  expect(selection.filters[0]!.filters[0]!.timeRange).toEqual(range);
  list.fillSelectAttrs(selection);
  // Applying the same selection again mustn't overwrite the remembered first title, which the last
  // reset below needs.
  list.fillSelectAttrs(selection);
  expect(list.getEnableTitleNames()).toEqual(["03-01 ~ 03-04", "饮片"]);
  expect(list.getCurrentItems().map((item) => item.info)).toEqual([undefined, "a"]);

  // a panel for one group resets only that group
  list.fillSelectAttrs(list.getDefaultFilter(list.filters[1]));
  expect(titles(list)).toEqual([["03-01 ~ 03-04"], ["全部"]]);
  list.fillSelectAttrs(list.getDefaultFilter());
  expect(titles(list)).toEqual([["今日待办"], ["全部"]]);
  // Clearing the item brings back its first title and removes the period.
  expect(list.getFilterItemById(200000)).toMatchObject({ title: "选择时间", timeRange: undefined });
  expect(list.isFiltered).toBe(false);
});

test("a single chosen day counts as a period", () => {
  const filters = new DefaultFilters();
  expect(filters.getTimeRanges()).toBeUndefined();
  const choose = (id: CommonFilterId) => filters.check(filters.getFilterItemById(id)!);
  choose(CommonFilterId.timeYesterday);
  // The day before the fixed 5 March.
  expect(filters.getTimeRanges()?.start?.getDate()).toBe(4);
  choose(CommonFilterId.time);
  // The item for a picked day is chosen but has no date yet, so the period exists with both ends
  // empty. With nothing chosen, as in the next line, there is no period at all.
  expect(filters.getTimeRanges()).toEqual(new Range(undefined, undefined));
  expect(new Filters().getTimeRanges()).toBeUndefined();
});

test("preset periods are right even when the list stays open past midnight", () => {
  const days = ({ timeRange }: FilterItem) => [timeRange!.start!.getDate(), timeRange!.end!.getDate()];
  const filters = new DefaultFiltersWithRecent();
  const selection = filters.getSelection();
  const chosen = selection.filters[0]!.filters[0]!;
  // Three days including today: 3, 4 and 5 March.
  expect(days(chosen)).toEqual([3, 5]);
  filters.fillSelectAttrs(selection);
  // The selection was applied before this change of day. Both its item and the page's must move on
  // to 4 to 6 March, which works because copies keep the function and not its result.
  vi.setSystemTime(new Date(2025, 2, 6, 8));
  expect(days(chosen)).toEqual([4, 6]);
  expect(days(filters.getCurrentItems()[0]!)).toEqual([4, 6]);
  // The week starts on Monday, 3 March, and the period ends with the current day.
  expect(days(filters.getFilterItemById(CommonFilterId.timeThisWeek)!)).toEqual([3, 6]);
});
