/*
 * Runs the report queries on example data and checks them mainly against each other: one period's
 * income must have the same total however it is grouped, and parts must add up to their whole. A
 * test signs in before its first query because the figures depend on the user, and some switch
 * users halfway to compare what each may see. Periods are counted back from the current day, so
 * the example data has to contain recent visits and payments.
 */
import { examplePatients } from "@service/world/patients/example-patients";
import { exampleClinics, examplePeople } from "@service/world/people/example-people";
import { signInAs, signOut } from "@testing/sign-in";
import { resetHost } from "@testing/toolkit";
import { subDays } from "date-fns";
import { afterEach, beforeEach, expect, test } from "vitest";
import { EmployeeTypeEnum } from "./stat-codes";
import { StatisticsAgent } from "./statistics-agent";

beforeEach(resetHost);
afterEach(signOut);

/**
 * Rounds to cents because added fractions drift: 0.1 + 0.2 gives 0.30000000000000004, which
 * `toEqual` wouldn't accept as 0.3. `value` goes before `amount`, even if it is 0; a row with
 * neither counts as 0.
 */
const sum = (rows: readonly { value?: number; amount?: number }[] = []) =>
  Number(rows.reduce((total, { value, amount }) => total + (value ?? amount ?? 0), 0).toFixed(2));

test("the income of a period has the same total by fee, payment method, employee and day", async () => {
  await signInAs("manager", "headOffice");
  const endDate = new Date();
  const beginDate = subDays(endDate, 40);
  const summary = await StatisticsAgent.getStatSummaryData(beginDate, endDate, "");
  const { totalAmount, feeTypes, payModes } = summary!;
  const billed = await StatisticsAgent.queryStatAchievementChargeAll({ beginDate, endDate, clinicId: "" });
  const byDay = await StatisticsAgent.getRevenuesStatDetail({ clinicId: "", beginDate, endDate, groupBy: "day" });
  const byMonth = await StatisticsAgent.getRevenuesStatDetail({ clinicId: "", beginDate, endDate, groupBy: "month" });

  expect(totalAmount).toBeGreaterThan(0);
  expect([feeTypes, payModes, billed!.data, byDay, byMonth].map(sum)).toEqual(Array(5).fill(totalAmount));
  // Both ends of the period count, so going back 40 days gives 41 rows. A day without income needs
  // its row too.
  expect(byDay).toHaveLength(41);
  // A month's row bears the first of the month, even if the period begins later in that month.
  expect(byMonth.every(({ date }) => date!.getDate() === 1)).toBe(true);

  const fee = feeTypes!.find(({ name }) => name === "挂号费")!.value!;
  // `toBeCloseTo` is needed below because the subtraction isn't rounded and can be off by a tiny
  // fraction.
  const withoutFee = await StatisticsAgent.getStatSummaryData(beginDate, endDate, "", false);
  expect(withoutFee!.totalAmount).toBeCloseTo(totalAmount! - fee);
});

test("only the head office can see other clinics' figures", async () => {
  const today = new Date();
  const { clinicId } = exampleClinics.lakeside;
  await signInAs("manager", "riverside");
  await expect(StatisticsAgent.getStatSummaryData(today, today, clinicId)).rejects.toThrow("不能查看其他门店的统计");
  await signInAs("manager", "headOffice");
  // The same query succeeds for the head office, which shows that the rejection above depends on
  // the user and not on the clinic or the period.
  await expect(StatisticsAgent.getStatSummaryData(today, today, clinicId)).resolves.toBeDefined();
});

test("if a period begins after its end, only the last day is used", async () => {
  await signInAs("manager", "headOffice");
  const today = new Date();
  // The begin, today, lies after the end and is replaced by it, so both calls ask for the single
  // day two days ago.
  const turned = await StatisticsAgent.getStatSummaryData(today, subDays(today, 2));
  expect(turned).toEqual(await StatisticsAgent.getStatSummaryData(subDays(today, 2), subDays(today, 2)));
});

test("an employee's own work is separated from that of others", async () => {
  await signInAs("manager", "riverside");
  const endDate = new Date();
  const period = { beginDate: subDays(endDate, 40), endDate };
  const { clinicId } = exampleClinics.riverside;
  const rows = { clinicId, offset: 0, size: 100 };
  // Reduces four reports on one person to whether each found anything, so that a single comparison
  // covers the work he has and the work he must not have.
  const reports = async ({ id: employeeId }: { id: string }) => {
    const visits = await StatisticsAgent.getWorkbenchRegistrationExpense(
      ...([period.beginDate, endDate, clinicId, employeeId] as const),
    );
    const handovers = await StatisticsAgent.getAchievementDispensingPersonnel({ ...period, employeeId });
    const executed = await StatisticsAgent.getExecuteSummary({ ...period, ...rows, employeeId });
    const billed = await StatisticsAgent.getChargeGoodsAchievement({ ...period, ...rows, employees: [employeeId] });
    return {
      visits: visits!.totalCount! > 0,
      handovers: handovers!.list!.length > 0,
      executed: executed!.summary!.totalCount! > 0,
      billed: billed!.data!.length > 0,
    };
  };
  // Spread first in the expectations, so a report that isn't named there has to be empty.
  const nothing = { visits: false, handovers: false, executed: false, billed: false };
  expect(await reports(examplePeople.doctor)).toEqual({ ...nothing, visits: true, billed: true });
  expect(await reports(examplePeople.pharmacist)).toEqual({ ...nothing, handovers: true });
  expect(await reports(examplePeople.therapist)).toEqual({ ...nothing, executed: true });
});

test("patients are counted as new or known, and as treated or buying only", async () => {
  await signInAs("manager", "headOffice");
  const period = { beginDate: subDays(new Date(), 6), endDate: new Date(), clinicId: "" };
  const flow = (await StatisticsAgent.getOperationOverviewDetail(period))!;
  const { summary, data } = (await StatisticsAgent.getManagementRevenueOperationDaily(period))!;
  const retail = (await StatisticsAgent.getManagementRevenueRetailDetail(period))!;

  expect(flow.clinicNewCustomers! + flow.clinicOldCustomers!).toBe(flow.arrivalPeopleCount);
  // With both groups present, the sum above can't hold merely because one of them is empty.
  expect(flow.clinicNewCustomers).toBeGreaterThan(0);
  expect(flow.clinicOldCustomers).toBeGreaterThan(0);
  expect(flow.firstVisitPatientCount! + flow.returnVisitPatientCount!).toBe(flow.patientCompleteCount);
  // The daily rows must add up to the figure for the whole period. If that figure counted a
  // patient once although he came on two days, it would fall short.
  expect(data!.reduce((sum, { patientCompleteCount = 0 }) => sum + patientCompleteCount, 0)).toBe(
    flow.patientCompleteCount,
  );
  expect(retail.patientCount).toBe(flow.retailTraffic);

  // the remaining income is from visits that aren't completed yet
  const { totalAmount } = (await StatisticsAgent.getStatSummaryData(period.beginDate, period.endDate, ""))!;
  // Income from first visits, return visits and the two groups of retail patients. The small
  // tolerance below allows for fractions lost in adding the four.
  const known = summary!.firstVisitAmount! + summary!.returnVisitAmount! + retail.oldAmount! + retail.newAmount!;
  expect(known).toBeGreaterThan(0);
  expect(known).toBeLessThanOrEqual(totalAmount! + 0.001);
});

test("a hospital's income has the same total by department, kind of fee and doctor, and the numbers of patients on the wards add up", async () => {
  await signInAs("director");
  const endDate = new Date();
  const period = { beginDate: subDays(endDate, 20), endDate };
  // `includeReg` has to be set here, since leaving it out is sent as 0 and excludes the
  // registration fees.
  const { totalAmount, departments, feeTypes } = (await StatisticsAgent.queryStatRevenueHospitalSummary({
    ...period,
    includeReg: true,
  }))!;
  const billed = await StatisticsAgent.queryStatAchievementChargeAll(period);
  expect([departments, feeTypes, billed!.data].map(sum)).toEqual(Array(3).fill(totalAmount));

  // The state on the eve of the period is the starting point for the wards: with 10 patients then,
  // 4 admitted and 3 discharged, 11 must be left at the end.
  const dayBefore = subDays(period.beginDate, 1);
  const before = (await StatisticsAgent.queryStatInpatientWorkReport({ beginDate: dayBefore, endDate: dayBefore }))!
    .summary!;
  const wards = (await StatisticsAgent.queryStatInpatientWorkReport(period))!.summary!;
  expect(wards.dischargedCount).toBeGreaterThan(0);
  expect(wards.inHospitalCount).toBe(before.inHospitalCount! + wards.admittedCount! - wards.dischargedCount!);
});

test("all reports on doctors and cashiers have the same total", async () => {
  await signInAs("manager", "riverside");
  const endDate = new Date();
  const beginDate = subDays(endDate, 30);
  const { clinicId } = exampleClinics.riverside;
  const [doctor, cashier] = [examplePeople.doctor.id, examplePeople.cashier.id];
  const span = [beginDate, endDate] as const;
  // The page has at most five rows, but the totals compared below come from the reply's `total`,
  // which must not depend on the page.
  const rows = { beginDate, endDate, clinicId, offset: 0, size: 5, employees: [doctor] };

  const { totalAmount: billed } = (await StatisticsAgent.getStatSummaryData(...span, clinicId, true, doctor))!;
  const table = await StatisticsAgent.getWorkbenchDiagnosisTreatmentExpense(...span, doctor);
  const work = await StatisticsAgent.getWorkbenchTotalInvoicedAmountPersonTime(...span, doctor, clinicId);
  // The doctor's fee columns, his workbench figure, the billed goods and the bills behind them
  // must all give the amount of the summary.
  expect([
    sum(table!.displayFeeTypes.map(({ _data: value }) => ({ value }))),
    work!.chargeAmount,
    (await StatisticsAgent.getChargeGoodsAchievement(rows))!.total!.totalSum,
    (await StatisticsAgent.getChargeGoodsAchievementTransaction(rows))!.total!.totalSum,
  ]).toEqual(Array(4).fill(billed));
  const days = await StatisticsAgent.getManagementOutpatientDailyDetail({ beginDate, endDate, employeeId: doctor });
  expect(days!.summary!.patientCompleteCount).toBe(work!.outpatientCount);

  // Counts what this employee took as cashier, to be compared with what he sees himself after
  // signing in.
  const taken = await StatisticsAgent.getStatSummaryData(...span, clinicId, true, cashier, EmployeeTypeEnum.CASHIER);

  const idsIn = (choices?: { employees?: { id?: string }[] }) => choices!.employees!.map(({ id }) => id);
  expect(idsIn(await StatisticsAgent.getRevenueChargeReport(...span, clinicId))).toEqual([cashier]);
  expect(idsIn(await StatisticsAgent.getAchievementScreeningInformation(...span, clinicId))).toContain(doctor);

  await signInAs("cashier");
  // No employee is passed, so the report must follow the signed-in user.
  const own = (await StatisticsAgent.getWorkbenchCardInformation(...span, clinicId))!;
  expect(own.amount).toBe(taken!.totalAmount);
  expect(own.refundAmount).toBeGreaterThan(0);
  // `amount` is what remains after refunds: 100 received and 20 refunded give 80.
  expect(own.chargeAmount! - own.refundAmount!).toBeCloseTo(own.amount!);
});

test("a patient's visits and payments can only be seen in his own chain", async () => {
  const query = { patientId: examplePatients.hypertensive.id };
  await signInAs("doctor");
  const [summary] = await StatisticsAgent.getOutpatientSummary(query);
  expect(summary!.outpatientCount).toBeGreaterThan(0);
  expect(summary!.cumulativeAmount).toBeGreaterThan(0);
  // For a user of another chain the reply is an empty list, not an error as with the figures of
  // other clinics.
  await signInAs("owner");
  expect(await StatisticsAgent.getOutpatientSummary(query)).toEqual([]);
});
