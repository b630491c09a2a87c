/*
 * Drives the blocs behind the summary without rendering their views. A typical test signs in,
 * creates a bloc, passes it a selection built by choosing, and reads the finished report through
 * loaded. StatisticsAgent is real except where a test spies on it to fail, delay or record a
 * request. Blocs are disposed at the end of their test, and the hooks reset the host, the spies
 * and the sign-in. The last test needs none of this, as it checks a pure function.
 */
import { exampleClinics, examplePeople } from "@service/world/people/example-people";
import { signInAs, signOut } from "@testing/sign-in";
import { resetHost } from "@testing/toolkit";
import { subDays } from "date-fns";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { CommonFilterId, type Filters } from "@/base-ui/widgets/filter/filters";
import { MsgCategory } from "@/data/notifications/message-codes";
import { NotificationDataManager } from "@/data/notifications/notification-data-manager";
import { sumOf } from "../data/shares";
import { StatisticsAgent } from "../data/statistics-agent";
import { StatFilter, StatFilterEnumID } from "../filter/stat-filter";
import type { ReportBloc } from "../report/report-bloc";
import { departmentIncome } from "./department-income";
import { StatOperationViewBloc, StatPerformanceRevenueViewBloc } from "./summary-blocs";

beforeEach(resetHost);
// A spy that stayed on StatisticsAgent would change the answers in the tests after it.
afterEach(async () => {
  vi.restoreAllMocks();
  await signOut();
});

/**
 * Waits until the bloc has stopped loading and returns its report. The awaited microtask gives a
 * request made just before a chance to set the loading flag; otherwise the first check could pass
 * on the earlier state and return the earlier report.
 */
async function loaded<R>(bloc: ReportBloc<R>): Promise<R> {
  await Promise.resolve();
  await vi.waitFor(() => expect(bloc.currentState.loading).toBe(false));
  return bloc.currentState.report!;
}

/**
 * Checks the given ids on a copy, so the bloc's own filters stay as they are until the selection
 * is passed to requestUpdateFilter. The ids must exist in the panel.
 */
function choosing({ filters }: { filters: Filters }, ...ids: number[]): Filters {
  const panel = filters.copy();
  for (const id of ids) panel.check(panel.getFilterItemById(id)!);
  return panel.getSelection();
}

test("leaving registration fees out is remembered for that report alone, its period is not", async () => {
  await signInAs("manager", "riverside");
  const first = new StatOperationViewBloc();
  first.requestUpdateFilter(choosing(first, CommonFilterId.timeYesterday, StatFilterEnumID.excludingRegistrationID));
  expect((await loaded(first)).statSummaryData.feeTypes!.map(({ name }) => name)).not.toContain("挂号费");

  // Both are created after the first bloc has stored its choice, so they show what a newly opened
  // report starts with.
  const [second, other] = [new StatOperationViewBloc(), new StatPerformanceRevenueViewBloc()];
  const { isIncludeReg, beginDate } = second.currentState.paramOptions;
  // The first bloc had chosen yesterday. A start date of today therefore proves that only the fee
  // option was carried over.
  expect([isIncludeReg, beginDate.toDateString()]).toEqual([false, new Date().toDateString()]);
  expect(other.currentState.paramOptions.isIncludeReg).toBe(true);
  for (const bloc of [first, second, other]) bloc.dispose();
});

test("a day's message and the summary that it opens tell the same, also when the clinic's rules fail to come", async () => {
  await signInAs("manager", "headOffice");
  // The rules only explain the figures, so the report has to arrive even if this request is
  // rejected.
  vi.spyOn(StatisticsAgent, "getStatConfigSelect").mockRejectedValue(new Error("断网"));
  const messages = await NotificationDataManager.getNewMsgList({ category: MsgCategory.categoryStatIncome });
  const bloc = new StatOperationViewBloc({ date: subDays(new Date(), 1) });
  const { totalAmount } = (await loaded(bloc)).statSummaryData;
  // Rules out that both sides agree merely because they are empty or zero. An amount above 1000
  // also shows that the message has no thousands separator, as toFixed writes none.
  expect(totalAmount).toBeGreaterThan(1000);
  expect(messages!.messageList![0]!.messageBody!.data!.keyIndicators![0]!.value).toBe(`¥${totalAmount!.toFixed(2)}`);
  bloc.dispose();
});

test("what was entered for a doctor counts once, for him or not, wherever it is listed", async () => {
  await signInAs("manager", "riverside");
  const bloc = new StatPerformanceRevenueViewBloc();
  // Returns the report's total together with the part of it that comes from rows marked isWriter.
  // With a total of 100, of which 30 was entered for doctors, the four calls below give 100 and 0,
  // 100 and 30, a total of 70, and 30 and 30.
  const counting = async (...ids: number[]) => {
    bloc.requestUpdateFilter(choosing(bloc, CommonFilterId.timeThisYear, ...ids));
    const { data = [], summary } = (await loaded(bloc)).achievement;
    const entered = sumOf(data.filter(({ isWriter }) => isWriter).map(({ amount: value = 0 }) => ({ value })));
    return { amount: summary!.amount!, entered };
  };
  const usual = await counting();
  const { amount, entered } = await counting(StatFilterEnumID.includeWriterID);
  // Listing the entered rows must not raise the total, since their amounts are already in it.
  expect([usual.entered, amount]).toEqual([0, usual.amount]);
  // Compared approximately, because subtracting decimal amounts can leave a rounding error.
  expect((await counting(StatFilterEnumID.excludeIncludeWriterID)).amount).toBeCloseTo(amount - entered);
  expect(await counting(StatFilterEnumID.includeWriterEmployeeID)).toEqual({ amount: entered, entered });
  bloc.dispose();
});

test("the summary opens with the period and the clinic that were chosen in the statistics", async () => {
  await signInAs("manager", "headOffice");
  // The spy has no replacement, so requests still go through and are only recorded.
  const trend = vi.spyOn(StatisticsAgent, "getRevenuesStatDetail");
  const period = new StatFilter().getFilterItemById(CommonFilterId.timeYesterday)!;
  const bloc = new StatOperationViewBloc({ period, clinic: { id: exampleClinics.lakeside.clinicId, name: "湖滨" } });
  const { totalAmount } = (await loaded(bloc)).statSummaryData;
  const yesterday = subDays(new Date(), 1);
  const income = (id: string) => StatisticsAgent.getStatSummaryData(yesterday, yesterday, id);
  expect(totalAmount).toBe((await income(exampleClinics.lakeside.clinicId))!.totalAmount);
  // Would fail if the chosen clinic were ignored, since the total would then equal the wider one.
  expect(totalAmount).toBeLessThan((await income(""))!.totalAmount!);
  // The comparison is with a list of one, so a second request, for instance one for another clinic
  // sent before the right one, would fail too.
  expect(trend.mock.calls.map(([{ clinicId }]) => clinicId)).toEqual([exampleClinics.lakeside.clinicId]);
  bloc.dispose();
});

test("an employee whom the chosen clinic doesn't have is dropped from the filter", async () => {
  await signInAs("manager", "headOffice");
  const bloc = new StatPerformanceRevenueViewBloc();
  const panel = choosing(bloc, CommonFilterId.timeThisYear, StatFilterEnumID.achievementEmployeeID);
  const { id, name } = examplePeople.doctor;
  panel.getFilterItemById(StatFilterEnumID.achievementEmployeeID)!.info = { id, name };
  bloc.filters.fillSelectAttrs(panel);
  bloc.requestUpdateFilter(panel);
  // A function, because the bloc's state is replaced while the test goes on and has to be read
  // anew each time.
  const chosen = () => bloc.currentState.paramOptions.employee?.name;
  expect([(await loaded(bloc)).achievement.data!.length, chosen()]).toEqual([1, name]);

  const { lakeside, riverside } = exampleClinics;
  bloc.requestUpdateSelectClinic({ id: riverside.clinicId, name: "滨江诊所" });
  // This clinic has the doctor, so changing to it keeps him and his single row.
  expect([(await loaded(bloc)).achievement.data!.length, chosen()]).toEqual([1, name]);
  bloc.requestUpdateSelectClinic({ id: lakeside.clinicId, name: "湖滨诊所" });
  // If he were still in the request, a clinic without him would have nothing to report.
  expect((await loaded(bloc)).achievement.summary!.amount).toBeGreaterThan(0);
  // He has to disappear in both places: from the parameters of the request and from the item in
  // the filter panel.
  expect([chosen(), bloc.filters.getFilterItemById(StatFilterEnumID.achievementEmployeeID)!.info]).toEqual([
    undefined,
    undefined,
  ]);
  bloc.dispose();
});

test("a slow answer for an earlier period doesn't replace the later one", async () => {
  await signInAs("manager", "riverside");
  let answer = (_summary: object) => {};
  // The promise's executor runs at once, so answer is already the real resolve function here. Only
  // the first call gets this pending promise; later ones reach the real method.
  vi.spyOn(StatisticsAgent, "getStatSummaryData").mockReturnValueOnce(new Promise((resolve) => (answer = resolve)));
  const bloc = new StatOperationViewBloc();
  bloc.requestUpdateFilter(choosing(bloc, CommonFilterId.timeYesterday));
  const report = await loaded(bloc);
  answer({ totalAmount: 1 });
  // A timer runs after the pending promise callbacks, so the late answer has had its chance to do
  // damage before the check.
  await new Promise((resolve) => setTimeout(resolve));
  // Compares by identity, so a new report with equal content would fail as well.
  expect(bloc.currentState.report).toBe(report);
  bloc.dispose();
});

test("income without a department is one row, and departments without income stay off the card", () => {
  const [a, b, undetermined] = [
    { name: "A", value: 100 },
    { name: "B", value: 0 },
    { name: "未确定科室", value: 50 },
  ];
  // The total is 100 + 30 + 20 + 0 = 150. The entries without a name and with an empty one merge
  // into 30 + 20 = 50. B has no income and appears only in the full list, which leaves two rows
  // for the card, within its limit of five.
  expect(departmentIncome([a, { value: 30 }, { name: "", value: 20 }, b])).toEqual({
    totalFee: 150,
    inCard: [a, undetermined],
    isShowMore: false,
    all: [a, b, undetermined],
  });
  // Six departments with income are one more than the card holds.
  expect(departmentIncome([..."ABCDEF"].map((name) => ({ name, value: 1 }))).isShowMore).toBe(true);
});
