/*
 * Tests who may read which report by requesting all of them and noting which are answered. The
 * requests run as whoever is signed in, so each test signs in before it calls `readable`. The
 * resulting names are compared with an expected list, in the order of `reports`. The second test
 * follows one employee's rights as a report is shared with her and withdrawn again.
 */
import { examplePatients } from "@service/world/patients/example-patients";
import { examplePeople } from "@service/world/people/example-people";
import { signInAs, signOut } from "@testing/sign-in";
import { resetHost } from "@testing/toolkit";
import { afterEach, beforeEach, expect, test } from "vitest";
import { MsgCategory } from "@/data/notifications/message-codes";
import { NotificationDataManager } from "@/data/notifications/notification-data-manager";
import { userCenter } from "@/user-center/user-center";
import { ReportAgent } from "../share/data/report-agent";
import { OrderCloudAgent } from "./order-cloud-agent";
import { EmployeeTypeEnum } from "./stat-codes";
import { StatisticsAgent } from "./statistics-agent";

beforeEach(resetHost);
afterEach(signOut);

const today = new Date();
const period = { beginDate: today, endDate: today, clinicId: "" };
const rows = { ...period, offset: 0, size: 10 };
/**
 * A function, because the signed-in employee changes from test to test.
 */
const me = () => userCenter.employee!.id!;
const colleague = examplePeople.manager.id;
const takingsOf = (id: string) =>
  StatisticsAgent.getStatSummaryData(today, today, "", true, id, EmployeeTypeEnum.CASHIER);

/**
 * Requests are wrapped in functions so that they start only after signing in. The order of the
 * names matters, because the expected lists are compared in this order.
 */
const reports = {
  income: () => StatisticsAgent.getStatSummaryData(today, today),
  trend: () => StatisticsAgent.getRevenuesStatDetail({ ...period, groupBy: "day" }),
  billing: () => StatisticsAgent.queryStatAchievementChargeAll(period),
  // this report has no filter by employee, so naming oneself must not give access to it
  flow: () => StatisticsAgent.getOperationOverviewDetail(Object.assign({ employeeId: me() }, period)),
  orders: () => OrderCloudAgent.getOrderSummary(period),
  ownBills: () => StatisticsAgent.getChargeGoodsAchievement({ ...rows, employees: [me()] }),
  // One's own id beside a colleague's: the right to one's own bills must not open a mixed request.
  othersBills: () => StatisticsAgent.getChargeGoodsAchievementTransaction({ ...rows, employees: [me(), colleague] }),
  ownWork: () => StatisticsAgent.getExecuteSummary({ ...rows, employeeId: me() }),
  allWork: () => StatisticsAgent.getExecuteSummary({ ...rows, employeeId: "" }),
  ownTakings: () => takingsOf(me()),
  allTakings: () => takingsOf(""),
  patient: () => StatisticsAgent.getOutpatientSummary({ patientId: examplePatients.hypertensive.id }),
};

async function readable(): Promise<string[]> {
  // `allSettled` lets the other requests finish after a refusal and keeps their order, so each
  // answer can be matched to its name by index.
  const answers = await Promise.allSettled(Object.values(reports).map((load) => load()));
  // A refusal must name the missing permission. Otherwise a request that failed for another reason
  // would pass as a forbidden one.
  for (const answer of answers) if (answer.status === "rejected") expect(answer.reason.message).toContain("权限");
  return Object.keys(reports).filter((_, index) => answers[index]!.status === "fulfilled");
}

/**
 * In the order of `reports`, as `toEqual` requires.
 */
const own = ["ownBills", "ownWork", "ownTakings"];
/**
 * Without names it gives all 12 reports; with the four of the travelling doctor, 8 remain.
 */
const allBut = (...names: string[]) => Object.keys(reports).filter((name) => !names.includes(name));

// The reports outside each list must be refused, so a right that is too wide fails the test as
// well as one that is missing.
test.each([
  ["manager", "lakeside", allBut()],
  ["cashier", "riverside", [...own, "patient"]],
  ["stockKeeper", "riverside", own],
  ["doctor", "riverside", allBut("flow", "orders", "allTakings")],
  ["travellingDoctor", "lakeside", allBut("flow", "orders", "allTakings", "ownTakings")],
] as const)("the %s in %s may read %j", async (person, clinic, names) => {
  await signInAs(person, clinic);
  expect(await readable()).toEqual(names);
});

test("an employee is sent the daily report, and can open it while it is shared with her", async () => {
  // Each call sends the complete list of members, so a call without ids ends the sharing. It signs
  // in as the manager to do so and leaves the nurse signed in for the checks that follow.
  const shareWith = async (...employeeIds: string[]) => {
    await signInAs("manager", "riverside");
    await ReportAgent.postAddSharedMember({ employeeIds });
    await signInAs("nurse");
  };
  const received = async () =>
    (await NotificationDataManager.getNewMsgList({ category: MsgCategory.categoryStatIncome }))?.messageList ?? [];
  await signInAs("nurse");
  expect(await received()).toEqual([]);
  // Before anything is shared, she may not see who the members are either.
  await expect(ReportAgent.getSharedMemberList()).rejects.toThrow("权限");

  await shareWith(examplePeople.nurse.id);
  await shareWith(examplePeople.nurse.id, examplePeople.cashier.id);
  // She is in both lists, but staying a member brings no second message.
  expect(await received()).toHaveLength(1);
  // Sharing opens the clinic's reports, yet not the takings of all cashiers.
  expect(await readable()).toEqual(allBut("allTakings"));

  await shareWith();
  // Her rights are back to her own figures and the patient's summary, so access ends with the
  // membership.
  expect(await readable()).toEqual([...own, "patient"]);
});
