import { exampleClinics } from "@service/world/people/example-people";
import { clock } from "@testing/afternoon";
import { signInAs, signOut } from "@testing/sign-in";
import { resetHost } from "@testing/toolkit";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { AppState } from "@/base-business/app-state";
import { clinicSharedPreferences } from "@/base-business/preferences";
import { DataPermission } from "@/data/settings/data-permission";
import { OnlinePropertyConfigProvider } from "@/data/settings/online-property-config-provider";
import { userCenter } from "@/user-center/user-center";
import { IncomeTrendStatType, trendPoints } from "../data/income-trend";
import { OrderCloudAgent } from "../data/order-cloud-agent";
import { StatDailyRevenue } from "../data/revenue-records";
import { StatisticsAgent } from "../data/statistics-agent";
import { OrderCloudPageBloc } from "../order-cloud/order-cloud-page-bloc";
import { StatisticsPageBloc } from "./statistics-page-bloc";
import { KEmployeeBaseSummary, StatisticsSummaryPageBloc } from "./statistics-summary-page-bloc";
import { loadSummaryFigures, summaryCards } from "./summary-figures";

beforeEach(resetHost);
afterEach(async () => {
  vi.restoreAllMocks();
  await signOut();
});

test("another clinic changes income and trend, another range the trend alone", async () => {
  await signInAs("manager", "headOffice");
  const summary = vi.spyOn(StatisticsAgent, "getStatSummaryData");
  const trend = vi.spyOn(StatisticsAgent, "getRevenuesStatDetail");
  const bloc = new StatisticsPageBloc();
  const settled = async () => {
    await Promise.resolve();
    await vi.waitFor(
      () => expect([bloc.currentState.loading, bloc.trend.currentState.loading]).toEqual([false, false]),
      5000,
    );
  };
  const calls = () => [summary.mock.calls.length, trend.mock.calls.length];
  const income = () => bloc.currentState.report!.statSummaryData!.totalAmount!;
  await settled();
  expect(calls()).toEqual([1, 1]);
  const ofChain = income();

  bloc.trend.requestUpdateIncomeTrendLabelType(IncomeTrendStatType.monthTrend);
  await settled();
  expect(bloc.trend.currentState.report).toHaveLength(12);
  expect(calls()).toEqual([1, 2]);

  bloc.requestUpdateSelectClinic({ id: exampleClinics.lakeside.clinicId, name: "湖滨诊所" });
  await settled();
  expect(income()).toBeLessThan(ofChain);
  expect(calls()).toEqual([2, 3]);

  trend.mockRejectedValueOnce(new Error("断网"));
  bloc.trend.requestUpdateIncomeTrendLabelType(IncomeTrendStatType.recentMonth);
  await settled();
  expect(bloc.trend.currentState.loadError).toEqual(new Error("断网"));
  expect(bloc.trend.currentState.report).toHaveLength(12);

  bloc.requestReload();
  await settled();
  expect(bloc.trend.currentState.loadError).toBeFalsy();
  bloc.dispose();
});

test("long daily ranges have a bar for each week, the last one as long as it has lasted", () => {
  const rows = Array.from({ length: 9 }, (_, day) => ({ date: new Date(2026, 0, day + 1), value: 0.1 }));
  const days = rows.map((row) => ({ ...row, dateTime: () => row.date }));
  expect(trendPoints(IncomeTrendStatType.recentHalfYear, days)).toEqual([
    { startDay: new Date(2026, 0, 1), total: 0.7, days: 7, avg: expect.closeTo(0.1) },
    { startDay: new Date(2026, 0, 8), total: 0.2, days: 2, avg: 0.1 },
  ]);
});

test("days that the service leaves out have brought in nothing, and a row without a day has no bar", () => {
  const row = (day: number | undefined, value?: number) =>
    Object.assign(new StatDailyRevenue(), { date: day && new Date(2026, 0, day), value });
  const rows = [row(9, 5), row(undefined, 9), row(1, 2), row(3)];
  const totals = (type: IncomeTrendStatType) => trendPoints(type, rows).map(({ total, days }) => [total, days]);
  expect(totals(IncomeTrendStatType.recent3Month)).toEqual([
    [2, 7],
    [5, 2],
  ]);
  expect(totals(IncomeTrendStatType.recentMonth).map(([total]) => total)).toEqual([2, 0, 0, 0, 0, 0, 0, 0, 5]);
  expect(totals(IncomeTrendStatType.monthTrend)).toHaveLength(3);
});

test("an employee finds the figures of the last time, also when the new ones fail to come", async () => {
  await signInAs("doctor");
  const bills = vi.spyOn(StatisticsAgent, "getChargeGoodsAchievementTransaction");
  const first = new StatisticsSummaryPageBloc();
  await vi.waitFor(
    () => expect(first.currentState.figures?.doctorStatSummaryDetail?.totalCount).toBeGreaterThan(0),
    5000,
  );
  const { figures } = first.currentState;
  expect(figures!.disposingStatSummaryDetail).toBeUndefined();
  const { beginDate, endDate } = bills.mock.calls[0]![0];
  expect(endDate!.getTime() - beginDate!.getTime()).toBeGreaterThan(23 * 3_600_000);
  first.dispose();

  vi.spyOn(StatisticsAgent, "getWorkbenchRegistrationExpense").mockRejectedValue(new Error("断网"));
  const second = new StatisticsSummaryPageBloc();
  await vi.waitFor(() => expect(second.currentState.loadError).toEqual(new Error("断网")));
  expect(second.currentState.figures).toEqual(JSON.parse(JSON.stringify(figures)));
  second.dispose();

  clinicSharedPreferences.setString(KEmployeeBaseSummary, "{");
  const third = new StatisticsSummaryPageBloc();
  await vi.waitFor(() => expect(third.currentState.loadError).toBeDefined());
  expect(third.currentState.figures).toBeUndefined();
  third.dispose();
});

test("whoever comes back to an open report in the morning sees the new day's figures", async () => {
  await signInAs("manager", "headOffice");
  const income = vi.spyOn(StatisticsAgent, "getStatSummaryData");
  const sales = vi.spyOn(OrderCloudAgent, "getOrderSummary");
  const blocs = [new StatisticsPageBloc(), new StatisticsSummaryPageBloc(), new OrderCloudPageBloc()];
  const days = () => [...income.mock.calls.map(([day]) => day), ...sales.mock.calls.map(([query]) => query.beginDate)];
  const evening = new Date().getDate();
  await vi.waitFor(() => expect(days().map((day) => day!.getDate())).toEqual([evening, evening, evening]));

  income.mockClear();
  sales.mockClear();
  clock.lead += 18 * 3_600_000;
  try {
    AppState.returnObserver.next();
    const morning = new Date().getDate();
    expect(morning).not.toBe(evening);
    await vi.waitFor(() => expect(days().map((day) => day!.getDate())).toEqual([morning, morning, morning]));
  } finally {
    clock.lead -= 18 * 3_600_000;
    for (const bloc of blocs) bloc.dispose();
  }
});

test("a doctor from whom the clinic hides the fees isn't shown what he billed", async () => {
  await signInAs("doctor");
  const { clinic, employee } = userCenter;
  const titles = async () =>
    summaryCards(await loadSummaryFigures(clinic!, employee!.id!), clinic).map(({ title }) => title);
  expect(await titles()).toEqual(["我的门诊", "我的开单"]);
  const permission = Object.assign(new DataPermission(), { dashboard: { doctorOutpatientFee: 0 } });
  vi.spyOn(OnlinePropertyConfigProvider.instance, "getClinicDataPermission").mockResolvedValue(permission);
  expect(await titles()).toEqual(["我的门诊"]);
});

test.each([
  ["manager", "headOffice", ["门店收入"]],
  ["shopkeeper", "drugstore", ["门店收入", "我的收银", "我的开单", "我的发药"]],
  ["cashier", "riverside", ["我的收银", "我的开单"]],
  ["nurse", "riverside", ["我的执行"]],
] as const)("the day of the %s in %s has the cards %j", async (person, place, titles) => {
  await signInAs(person, place);
  const { clinic, employee } = userCenter;
  const figures = await loadSummaryFigures(clinic!, employee!.id!);
  expect(summaryCards(figures, clinic).map(({ title }) => title)).toEqual(titles);
});
