/*
 * Tests the settlement statements from the month arithmetic through the paged list to the PDF
 * address. The list test drives the bloc by the same requests as the page and waits for its
 * states. The last test fetches files directly from the development service.
 */
import { signInAs, signOut } from "@testing/sign-in";
import { developmentService, resetHost } from "@testing/toolkit";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { TimeUtils } from "@/common-base-module/time-utils";
import { SettlementAgent } from "./data/settlement-agent";
import { monthFilters, pastMonth } from "./settlement-months";
import { ShebaoSettlementListBloc } from "./shebao-settlement-list-bloc";

beforeEach(resetHost);
afterEach(signOut);

// The last day of a month and January are the hard cases. One month back from 31 March has to give
// February, which ends on the 29th in 2024, and one back from January has to change the year.
test.each([
  ["2024-03-31", "2024年02月", "2024-02-01", "2024-02-29"],
  ["2026-01-15", "2025年12月", "2025-12-01", "2025-12-31"],
])("on %s the month before is %s", (today, ...expected) => {
  // With a time of day the string is read as local time; a bare date would be read as UTC.
  const { title, info } = pastMonth(1, new Date(`${today}T12:00`));
  expect([title, TimeUtils.formatDate(info.beginDate), TimeUtils.formatDate(info.endDate)]).toEqual(expected);
});

test("a month's statements come ten at a time, and another month begins anew", async () => {
  await signInAs("manager", "lakeside");
  const bloc = new ShebaoSettlementListBloc();
  // hasMore is compared too, because months 2 and 3 both show ten rows and differ only in whether
  // more follow.
  const shows = (count: number, more: boolean) =>
    vi.waitFor(() => {
      const { loading, settlementList, hasMore } = bloc.currentState;
      expect([loading, settlementList.length, hasMore]).toEqual([false, count, more]);
    });
  const choose = (monthsBack: number) => {
    const months = monthFilters();
    months.check(months.getFilterItemById(monthsBack)!);
    bloc.requestChangeFilter(months.filters[0]!);
  };
  await shows(10, true);
  bloc.requestLoadMore();
  await shows(12, false);
  choose(2);
  await shows(10, true);
  choose(3);
  await shows(10, false);
  choose(12);
  await shows(0, false);
  bloc.dispose();
});

test("a statement's file opens by its signed address alone, which only its clinic gets", async () => {
  await signInAs("manager", "lakeside");
  const [first, second] = await SettlementAgent.getStatements(pastMonth(1).info);
  const url = await SettlementAgent.getStatementPdfUrl(first!.id!);
  const service = await developmentService();
  const open = (address: string) => service.fetch(new Request(address));
  expect(await (await open(url)).text()).toMatch(/^%PDF/);
  // One address has lost its query, the other names the second statement under the query made for
  // the first.
  for (const forged of [url.split("?")[0]!, url.replace(first!.id!, second!.id!)])
    expect((await open(forged)).status).toBe(403);

  // For a manager of another clinic, the same id is answered as if there were no such statement.
  await signOut();
  await signInAs("manager", "riverside");
  await expect(SettlementAgent.getStatementPdfUrl(first!.id!)).rejects.toThrow("清算单不存在");
});
