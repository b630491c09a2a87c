/*
 * Checks what the takings and doctor reports contain for different roles, and how pay modes become
 * shares. The report tests sign in, let a real bloc load yesterday's report and compare its parts
 * with each other instead of with fixed amounts. The shares are tested on plain data without a
 * bloc.
 */
import { signInAs, signOut } from "@testing/sign-in";
import { resetHost } from "@testing/toolkit";
import { subDays } from "date-fns";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { DataPermission } from "@/data/settings/data-permission";
import { OnlinePropertyConfigProvider } from "@/data/settings/online-property-config-provider";
import { sharesOf, sumOf } from "../data/shares";
import { StatFilter } from "../filter/stat-filter";
import type { ReportBloc } from "../report/report-bloc";
import { PerformanceStatChargeViewBloc, PerformanceStatDoctorViewBloc } from "./performance-blocs";

beforeEach(resetHost);
// The permission stub is undone here too, so that it can't reach a later test.
afterEach(async () => {
  vi.restoreAllMocks();
  await signOut();
});

/**
 * The bloc starts loading in its constructor, so waiting is enough. A failed load leaves the
 * report undefined, and the wait then fails the test.
 */
async function ofYesterday<R>(Report: new (filters: StatFilter) => ReportBloc<R>): Promise<R> {
  const bloc = new Report(new StatFilter({ date: subDays(new Date(), 1) }));
  await vi.waitFor(() => expect(bloc.currentState.report).toBeDefined());
  bloc.dispose();
  return bloc.currentState.report!;
}

test("a cashier sees all that she has taken, unless the clinic keeps its accounts from her", async () => {
  await signInAs("cashier");
  const { takings, statSummaryDetail } = await ofYesterday(PerformanceStatChargeViewBloc);
  expect(takings!.amount).toBe(sumOf(statSummaryDetail!.payModes));
  expect(statSummaryDetail!.feeTypes!.map(({ name }) => name)).toContain("挂号费");

  // The whole report is compared, so a single figure sent along with the refusal would fail the
  // test.
  await signInAs("manager", "lakeside");
  expect(await ofYesterday(PerformanceStatChargeViewBloc)).toEqual({ isBarred: true });
});

test("a doctor who may not see his income from treatments sees his registration fees alone", async () => {
  await signInAs("doctor");
  // Shows that there is more than one fee type without the limit. Otherwise the last expectation
  // could hold merely for lack of treatments.
  expect((await ofYesterday(PerformanceStatDoctorViewBloc)).feeTypes.length).toBeGreaterThan(1);
  const permission = Object.assign(new DataPermission(), { dashboard: { doctorOutpatientFee: 0 } });
  vi.spyOn(OnlinePropertyConfigProvider.instance, "getClinicDataPermission").mockResolvedValue(permission);
  const { feeTypes, registrationFee } = await ofYesterday(PerformanceStatDoctorViewBloc);
  expect(feeTypes).toEqual([{ name: "挂号费", value: registrationFee }]);
});

// The total is 30 + 10 + 60 = 100, which gives 0.3 and 0.1. The nameless mode is listed as "-";
// the 60 under that same name count in the total but get no entry. A mode without a value has the
// share 0, not the NaN of 0 / 0.
test.each([
  [
    [{ name: "现金", value: 30 }, { value: 10 }, { name: "-", value: 60 }],
    [
      ["现金", 0.3],
      ["-", 0.1],
    ],
  ],
  [[{ name: "现金" }], [["现金", 0]]],
])("pay modes %j have the shares %j", (payModes, shares) => {
  expect(sharesOf(payModes).map(({ name, percent }) => [name, percent])).toEqual(shares);
});
