/*
 * Checks by taps in a browser document what the search bars report and what they keep. A bar
 * writes a new selection back into the `Filters` object it was given, so the tests look at that
 * object as well as at the callback's arguments.
 */
import { draw } from "@testing/draw";
import { quiet, tap } from "@testing/user";
import { expect, test, vi } from "vitest";
import { KIVNavigator } from "../../navigator/kiv-navigator";
import { CommonFilterId, Filters } from "../filter/filters";
import { DefaultFilters } from "../filter/time-filters";
import { KivSearchBarWithFilter } from "./kiv-search-bar-with-filter";
import { SearchBarWithFilter } from "./search-bar-with-filter";

test("a field that can't be edited shows the page's text, and reports it when tapped", async () => {
  const onChange = vi.fn();
  const show = (value?: string) =>
    draw(<SearchBarWithFilter editable={false} placeholder="药品名称" value={value} onChange={onChange} />);
  const tapField = async (label: string) => {
    // The label is the text on display: the value, or the placeholder when there is no value.
    document.querySelector<HTMLElement>(`[data-label=${label}]`)!.click();
    await quiet();
  };
  show("甘草");
  await tapField("甘草");
  show();
  expect(document.querySelector("input")!.value).toBe("");
  await tapField("药品名称");
  // A tap on the empty field reports "", not the placeholder.
  expect(onChange.mock.calls).toEqual([["甘草"], [""]]);
  // The focus stays on the body, because a tap on this field must not start editing.
  expect(document.activeElement).toBe(document.body);
});

test("a day can be chosen with one tap, also one that has to be picked", async () => {
  const filters = new DefaultFilters("今天");
  const chosen: unknown[] = [];
  const onFilterChange = (selection: Filters) => chosen.push(selection.filters[0]!.filters[0]!.id);
  draw(
    <KIVNavigator
      initialRoute={{ page: <KivSearchBarWithFilter filters={filters} onFilterChange={onFilterChange} /> }}
    />,
  );
  await tap("昨天");
  await tap("指定时间");
  await tap("取消");
  // Cancelling the picker must leave yesterday chosen. The bar lets the user pick on a copy of the
  // filters, which it drops when no value comes back.
  expect(filters.getTimeRanges()!.start!.getDate()).toBe(new Date(Date.now() - 86_400_000).getDate());
  await tap("指定时间");
  await tap("确定");
  // The picked day arrives only after the dialog has answered, hence the wait.
  await vi.waitFor(() => expect(filters.getFilterItemById(CommonFilterId.time)!.date).toBeDefined());
  await tap("今天");
  // Four taps on time buttons give three reports, as the cancelled one counts for nothing.
  expect(chosen).toEqual([CommonFilterId.timeYesterday, CommonFilterId.time, CommonFilterId.all]);
  // Choosing another time also removes the picked date and gives the button its plain title back.
  expect(filters.getFilterItemById(CommonFilterId.time)).toMatchObject({ title: "指定时间", date: undefined });
});

test("one tap clears both the day and what was chosen in the panel", async () => {
  const status = {
    filters: [
      { id: 1, title: "全部", exclusive: true, isDefault: true },
      { id: 2, title: "待发", exclusive: true, select: true },
    ],
  };
  // The bar shows only the first group as buttons, so the status group stands for a choice made in
  // the panel.
  const filters = new Filters([...new DefaultFilters("今天").filters, status]);
  const onFilterChange = vi.fn<(selection: Filters) => void>();
  draw(<KivSearchBarWithFilter filters={filters} onFilterChange={onFilterChange} />);
  await tap("昨天");
  await tap("清除");
  // Each group returns to its own default: the time to today, the status from 2 to 1.
  expect([...onFilterChange.mock.lastCall![0].collectSelectIds()]).toEqual([CommonFilterId.all, 1]);
  await expect.poll(() => document.body.textContent).not.toContain("清除");
});
