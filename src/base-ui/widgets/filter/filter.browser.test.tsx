/*
 * Plays through the filter panels in a real browser, from the tap that opens one to the list or
 * callback that receives the answer. The first test covers two groups with single and multiple
 * choice, leaving and resetting; the second covers a custom period. The steps of a test build on
 * each other, so their order matters, and `vi.waitFor` bridges the time until a closing panel has
 * delivered its answer.
 */
import { Text, View } from "@host";
import { draw } from "@testing/draw";
import { goBack, tap, tapAt } from "@testing/user";
import { useState } from "react";
import { expect, test, vi } from "vitest";
import { page } from "vitest/browser";
import { environment } from "@/base-business/environment";
import { KIVApiNetwork } from "@/net/kiv-api-network";
import { KIVNavigator } from "../../navigator/kiv-navigator";
import { SearchBarWithDropDownFilter } from "../search/search-bar-with-drop-down-filter";
import { Filters } from "./filters";
import { StatisticsTimeFilterView } from "./statistics-time-filter-view";
import { TimeFilterGroupConfig } from "./time-filters";

/**
 * Each combination of day and kind occurs once at most, so the names shown tell which filters
 * apply.
 */
const visits = [
  { day: "今天", kind: "初诊", name: "贺晓东" },
  { day: "今天", kind: "复诊", name: "林淑芬" },
  { day: "明天", kind: "初诊", name: "欧阳志远" },
  { day: "明天", kind: "复诊", name: "许念" },
  { day: "明天", kind: "急诊", name: "孟晴" },
];

const rows = () => [...document.querySelectorAll("[data-label=row]")].map((row) => row.textContent);

/**
 * Keeps the last selection in its state and filters the visits by the `info` of the chosen items.
 */
function VisitList({ filters, onFilterChange }: { filters: Filters; onFilterChange: () => void }) {
  const [selection, select] = useState(filters.getSelection());
  // Relies on the order of the groups: days first, then kinds. The item for all kinds has no
  // `info`, so `kinds` is empty while it is chosen, and `isShown` then lets every kind pass.
  const [day, kinds] = selection.filters.map((group) => group.filters.flatMap((item) => item.info ?? []));
  const isShown = (visit: (typeof visits)[0]) =>
    day!.includes(visit.day) && (kinds!.length === 0 || kinds!.includes(visit.kind));
  return (
    <View>
      <SearchBarWithDropDownFilter
        filters={filters}
        onFilterChange={(selection) => {
          onFilterChange();
          select(selection);
        }}
      />
      {visits.filter(isShown).map(({ name }) => (
        <Text key={name} accessibilityLabel="row">
          {name}
        </Text>
      ))}
    </View>
  );
}

test("a list is filtered by two groups and one of them is reset; leaving the panel changes nothing", async () => {
  const filters = Filters.createFilters([
    {
      id: "day",
      filters: [
        { id: 1, title: "今天", exclusive: true, isDefault: true, select: true, info: "今天" },
        { id: 2, title: "明天", exclusive: true, info: "明天" },
      ],
    },
    {
      id: "kind",
      filters: [
        { id: 10, title: "全部就诊", exclusive: true, isDefault: true, select: true },
        { id: 11, title: "初诊", info: "初诊", statPoint: { key: "first" } },
        { id: 12, title: "复诊", info: "复诊" },
        { id: 13, title: "急诊", info: "急诊" },
      ],
    },
  ]);
  const onFilterChange = vi.fn();
  vi.spyOn(environment, "mallHostname", "get").mockReturnValue("mall.example");
  // Replaces the network call, so that the reports can be counted and none is sent.
  const report = vi.spyOn(KIVApiNetwork, "post").mockResolvedValue(undefined);
  draw(<KIVNavigator initialRoute={{ page: <VisitList filters={filters} onFilterChange={onFilterChange} /> }} />);

  await tap("今天");
  // Both days are exclusive, so this tap submits without a confirm button.
  await tap("明天");
  await vi.waitFor(() => expect(rows()).toEqual(["欧阳志远", "许念", "孟晴"]));
  await tap("全部就诊");
  await tap("初诊");
  await tap("急诊");
  // Still all three visits of the day, because the panel changes its own copy until the user
  // confirms.
  expect(rows()).toHaveLength(3);
  await tap("确定");
  await vi.waitFor(() => expect(rows()).toEqual(["欧阳志远", "孟晴"]));
  // Two kinds were chosen, but just one of them has a `statPoint`.
  expect(report.mock.calls.map(([, options]) => options!.body)).toMatchObject([{ key: "first", business: "" }]);

  // Leaves once by a tap outside the panel and once by going back, each time with an unconfirmed
  // choice.
  for (const leave of [() => tapAt(200, 700), goBack]) {
    await tap("初诊,急诊");
    await tap("复诊");
    await leave();
    await vi.waitFor(() => expect(KIVNavigator.getAllRoutes()).toHaveLength(1));
  }
  // One call for the day and one for the kinds; the two abandoned panels add none.
  expect(onFilterChange).toHaveBeenCalledTimes(2);
  expect(rows()).toEqual(["欧阳志远", "孟晴"]);

  await tap("初诊,急诊");
  await tap("重置");
  await vi.waitFor(() => expect(rows()).toEqual(["欧阳志远", "许念", "孟晴"]));
  // The reset affects the kinds, while the chosen day stays.
  await expect.element(page.getByText("明天", { exact: true })).toBeVisible();
  expect(report).toHaveBeenCalledTimes(1);
});

test("a custom period needs both days, and choosing a preset one replaces it", async () => {
  const filters = Filters.createFilters([{ id: "time", filters: TimeFilterGroupConfig() }]);
  const onChange = vi.fn<(selection: Filters) => void>();
  draw(<KIVNavigator initialRoute={{ page: <StatisticsTimeFilterView filters={filters} onChange={onChange} /> }} />);
  await tap("本月");
  await tap("开始时间");
  // The first tab has set just the start, to today, so confirming must fail.
  await tap("确定");
  await expect.element(page.getByText("请选择完整时间段")).toBeVisible();
  // Fills in today as the end too, without a turn of the wheels.
  await tap("结束时间");
  await tap("确定");
  await vi.waitFor(() => expect(onChange).toHaveBeenCalledOnce());
  // A selection contains just the chosen items, so the custom period is the first one here.
  const { title, timeRange } = onChange.mock.lastCall![0].filters[0]!.filters[0]!;
  expect(title).toMatch(/^\d{4}-\d\d-\d\d - \d{4}-\d\d-\d\d$/);
  expect(timeRange?.start && timeRange.end).toBeTruthy();

  await tap(title!);
  await tap("本周");
  // The hint is back in place of the day, which shows that the preset has dropped the custom
  // period.
  await expect.element(page.getByText("开始时间")).toBeVisible();
  await tap("确定");
  await vi.waitFor(() => expect(onChange.mock.lastCall![0].getEnableTitleNames()).toEqual(["本周"]));
});
