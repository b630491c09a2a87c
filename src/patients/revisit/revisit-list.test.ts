/*
 * Tests the follow-up list through its bloc, without rendering a view. Each test runs signed in as
 * a doctor, opens a bloc and compares the patient names in its rows. The bloc is kept in a shared
 * variable so that the cleanup can dispose of it.
 */
import { failOnLeaks } from "@testing/leaks";
import { signInAs, signOut } from "@testing/sign-in";
import { resetHost } from "@testing/toolkit";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { RangePicker } from "@/base-ui/pickers/range-picker";
import { Range } from "@/base-ui/utils/collections";
import { CommonFilterId } from "@/base-ui/widgets/filter/filters";
import { RevisitAgent } from "@/data/revisit/revisit-agent";
import { ModifyRevisitStatus, RevisitTab, RevisitType } from "@/data/revisit/revisit-codes";
import { baseAsyncChange, revisitFilters } from "./revisit-filters";
import { type RevisitListOptions, RevisitListViewBloc } from "./revisit-list-view-bloc";

failOnLeaks();

let bloc: RevisitListViewBloc;
/**
 * The spy has no replacement behaviour, so calls still reach the real method and are merely
 * recorded. It is installed once for both tests, which is why the cleanup clears its calls.
 */
const query = vi.spyOn(RevisitAgent, "getRevisitRecordList");

beforeEach(async () => {
  resetHost();
  await signInAs("doctor");
});
afterEach(async () => {
  // Disposed of before the sign-out. The `?.` covers a set-up that failed before a bloc was made.
  bloc?.dispose();
  query.mockClear();
  await signOut();
});

const open = async (options: RevisitListOptions) => {
  bloc = new RevisitListViewBloc(options);
  // Lets the bloc begin its work first. Otherwise the wait below could find `loading` still false
  // and end before the first page was asked for.
  await Promise.resolve();
  await vi.waitFor(() => expect(bloc.currentState.list.loading).toBe(false));
};
const names = () => bloc.currentState.list.rows.map(({ patient }) => patient?.name);

test("today's follow-ups come first; a part or some days can be chosen, and one that is stopped leaves the list", async () => {
  await open({ tab: RevisitTab.waiting });
  expect(names()).toHaveLength(2);
  expect(names()).toContain("孙国强");

  const filters = revisitFilters(RevisitTab.waiting);
  filters.check(filters.getFilterItemById(RevisitType.overdue)!);
  await bloc.requestModifyFilters(filters.getSelection());
  expect(names()).toEqual(["吴桂芳"]);

  const days = filters.getFilterItemById(CommonFilterId.asyncFilter)!;
  const today = new Date();
  // The picker first answers undefined, as if no days were picked, and the change must then yield
  // undefined as well. The second answer is a range from today to today.
  const pick = vi.spyOn(RangePicker, "show").mockResolvedValueOnce(undefined);
  expect(await baseAsyncChange(days.copy())).toBeUndefined();
  pick.mockResolvedValueOnce(new Range(today, today));
  days.takeValue((await baseAsyncChange(days.copy()))!);
  const day = today.format("yyyy-MM-dd");
  expect(days.title).toBe(`${day} ~ ${day}`);
  filters.check(days);
  // The overdue type was checked before, so a single remaining id shows that checking the days
  // unchecked it.
  expect(filters.collectSelectIds()).toEqual(new Set([CommonFilterId.asyncFilter]));
  await bloc.requestModifyFilters(filters.getSelection());
  expect(names()).toHaveLength(2);

  const { id } = bloc.currentState.list.rows.find(({ patient }) => patient?.name === "孙国强")!;
  await RevisitAgent.modifyRevisitRecordDetail({ id: id!, status: ModifyRevisitStatus.cancel });
  // Nothing restarts the list here. The row has to go because the bloc follows the status changes,
  // which takes a moment.
  await vi.waitFor(() => expect(names()).not.toContain("孙国强"));
});

test("a search looks through the whole tab, and asks for nothing without a keyword", async () => {
  await open({ tab: RevisitTab.waiting, searchContent: "" });
  expect(query).not.toHaveBeenCalled();
  await bloc.requestSearchPatient("吴桂芳");
  expect(names()).toEqual(["吴桂芳"]);
  await bloc.requestSearchPatient("");
  expect(names()).toEqual([]);
  // Opening with "" and clearing the keyword add no request, so the search for one name is the
  // single call: 0 + 1 + 0.
  expect(query).toHaveBeenCalledTimes(1);
});
