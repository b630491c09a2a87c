/*
 * Runs the list's bloc as a signed-in cashier and looks at both ends: the rows it shows and the
 * period it asks the service for. The spy on `getChargeInvoiceList` only records the requests, and
 * the calls still go through. Each test assigns the shared `bloc` through `open`, and the cleanup
 * disposes the last one.
 */
import { failOnLeaks } from "@testing/leaks";
import { signInAs, signOut } from "@testing/sign-in";
import { resetHost } from "@testing/toolkit";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { DefaultFiltersWithRecent } from "@/base-ui/widgets/filter/time-filters";
import { TimeUtils } from "@/common-base-module/time-utils";
import { ChargeAgent } from "../data/charge-agent";
import { ChargeListViewTabId } from "../data/charge-codes";
import { DirectChargeDraftManager } from "../data/retail-drafts";
import { type ChargeListOptions, ChargeListViewBloc } from "./charge-list-view-bloc";

failOnLeaks();

let bloc: ChargeListViewBloc;
const query = vi.spyOn(ChargeAgent, "getChargeInvoiceList");

beforeEach(async () => {
  resetHost();
  await signInAs("cashier");
});
afterEach(async () => {
  vi.useRealTimers();
  bloc.dispose();
  query.mockClear();
  await signOut();
});

const loaded = () => vi.waitFor(() => expect(bloc.innerState.list.loading).toBe(false));
const open = async (options: ChargeListOptions) => {
  bloc = new ChargeListViewBloc(options);
  await Promise.resolve();
  await loaded();
};
const names = () => bloc.currentState.rows.map(({ patient }) => patient?.name);
/**
 * Gives the first and last day of the latest request, or two undefined values if it had no period.
 */
const askedDays = () => {
  const { start, end } = query.mock.lastCall![0]!.timeRange ?? {};
  return [start, end].map((day) => day && TimeUtils.formatDate(day));
};

test("the bills of three days, which are others the next morning; a sale begun here stands above them", async () => {
  await open({ tab: ChargeListViewTabId.tabNormal });
  expect(names()).toContain("何美玲");
  // These days are worked out before the clock moves, so they can be compared with those of the
  // next morning.
  const days = [TimeUtils.beforeYesterday(), new Date()].map((day) => TimeUtils.formatDate(day));
  expect(askedDays()).toEqual(days);
  // The clock jumps ahead by 86,400,000 ms, which is one day. Only `Date` is faked, so real timers
  // keep running for everything that waits.
  vi.useFakeTimers({ now: Date.now() + 86_400_000, toFake: ["Date"] });
  await bloc.innerState.list.reload();
  expect(askedDays()).toEqual([TimeUtils.beforeYesterday(), new Date()].map((day) => TimeUtils.formatDate(day)));
  expect(askedDays()).not.toEqual(days);

  const sale = DirectChargeDraftManager.createDraft();
  sale.patient!.name = "王芳";
  await DirectChargeDraftManager.instance.saveDraft(sale);
  // Saving a draft makes the bloc read the drafts again on its own, and nothing returns that
  // promise, so the test has to wait for the row.
  await vi.waitFor(() => expect(names()[0]).toBe("王芳"));
  await DirectChargeDraftManager.instance.removeDraft(sale.localDraftId!);
  await vi.waitFor(() => expect(names()).not.toContain("王芳"));

  const filters = new DefaultFiltersWithRecent();
  // The period has to be in the first group, because the bloc reads the first item of that group
  // from the selection.
  filters.check(filters.filters[0]!.filters.find(({ title }) => title === "昨天")!);
  await bloc.requestChangeFilter(filters.getSelection());
  // The clock is still a day ahead, so "yesterday" is the real today, both here and in the bloc.
  const yesterday = TimeUtils.formatDate(TimeUtils.yesterday());
  expect(askedDays()).toEqual([yesterday, yesterday]);
});

test("debts are listed however old they are; a search begins with the sheets of all days", async () => {
  await open({ tab: ChargeListViewTabId.tabOwe });
  expect(names()).toEqual(["徐静怡"]);
  // The cleanup only knows the bloc that was opened last, so this one has to be disposed before
  // `open` replaces it.
  bloc.dispose();

  await open({ searchContent: "" });
  expect(names().length).toBeGreaterThan(10);
  await bloc.requestSearchPatient("徐静怡");
  expect(new Set(names())).toEqual(new Set(["徐静怡"]));
  // The set above hides duplicates; this line makes sure that the search finds several sheets of
  // the patient and not just the one debt.
  expect(names().length).toBeGreaterThan(1);
});
