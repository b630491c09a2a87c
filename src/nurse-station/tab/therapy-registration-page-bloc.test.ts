/*
 * Checks the therapists' board from two sides. One test runs the real bloc against the example
 * clinic, once for each kind of registration, and follows it from the first load to the next day.
 * The others call the row conversions directly with small records, to pin down when a patient
 * counts as arrived and whether a number or a time is shown.
 */
import { examplePeople } from "@service/world/people/example-people";
import { failOnLeaks } from "@testing/leaks";
import { signInAs, signOut } from "@testing/sign-in";
import { resetHost } from "@testing/toolkit";
import { addDays } from "date-fns";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { RegistrationStatusV2 } from "@/registration/data/registration-codes";
import { RegistrationFormItem } from "@/registration/data/registration-records";
import { userCenter } from "@/user-center/user-center";
import { TherapyRegistrationSignStatus, TherapyRegistrationStatus } from "../data/nurse-codes";
import { NormalTherapyRegistration } from "../data/nurse-lists";
import { TherapyRegistrationPageBloc } from "./therapy-registration-page-bloc";
import { normalRow, upgradedRow } from "./therapy-rows";

failOnLeaks();
let bloc: TherapyRegistrationPageBloc;

beforeEach(async () => {
  resetHost();
  await signInAs("nurse");
});
// The bloc goes first, while the nurse is still signed in, so that its subscriptions end before
// the session does.
afterEach(async () => {
  bloc.dispose();
  vi.restoreAllMocks();
  await signOut();
});

test.each([true, false])("a therapist's day, with upgraded registrations %s", async (isUpgraded) => {
  vi.spyOn(userCenter, "isAllowedRegUpgrade", "get").mockReturnValue(isUpgraded);
  bloc = new TherapyRegistrationPageBloc();
  // Every state shares the one list object, so this reference also shows the rows of later loads.
  const { list } = bloc.currentState;
  // The constructor starts the first load without handing out a promise, so the test has to poll
  // for the rows.
  await vi.waitFor(() => expect(list.rows.length).toBeGreaterThan(0));
  const therapist = bloc.currentState.doctor!;
  expect(therapist.doctorId).toBe(examplePeople.therapist.id);
  expect(list.rows).toHaveLength(bloc.currentState.counts[0]!);
  expect(list.rows.every(({ patient }) => patient?.name)).toBe(true);
  // The example day needs patients of both sorts; otherwise this comparison fails.
  expect(new Set(list.rows.map(({ isSignedIn }) => isSignedIn))).toEqual(new Set([true, false]));
  expect(list.rows.every(({ registrationDetail }) => registrationDetail!.doctorId === therapist.doctorId)).toBe(true);
  // Tomorrow is stored as day 1, so the rows must agree with the second count. The request
  // resolves after the list has restarted, so no polling is needed.
  await bloc.requestUpdateSearchDate(addDays(new Date(), 1));
  expect(list.rows).toHaveLength(bloc.currentState.counts[1]!);
  expect(list.rows.some(({ isSignedIn }) => isSignedIn)).toBe(false);
});

test("who never came to an appointment doesn't count as signed in", () => {
  const { signed, diagnosed, waitingSignInContacted, expired } = RegistrationStatusV2;
  const isSignedIn = (statusV2: RegistrationStatusV2) =>
    upgradedRow({ registrationFormItem: Object.assign(new RegistrationFormItem(), { statusV2 }) }).isSignedIn;
  // Signed matches by itself and diagnosed by the range from waitingDiagnose up to refunded. The
  // other two lie outside both conditions.
  expect([signed, diagnosed, waitingSignInContacted, expired].map(isSignedIn)).toEqual([true, true, false, false]);
});

// The fourth case has contradicting fields: the appointment still waits, but signing in is done,
// and the latter wins. The last one stands for a clinic without signing in, where a booked patient
// counts as arrived.
test.each([
  [
    { status: TherapyRegistrationStatus.canceled, signInStatus: TherapyRegistrationSignStatus.notNeed },
    "已取消",
    false,
  ],
  [{ status: TherapyRegistrationStatus.waitSign }, "待签到", false],
  [{ signInStatus: TherapyRegistrationSignStatus.waitSign }, "待签到", false],
  [{ status: TherapyRegistrationStatus.waitSign, signInStatus: TherapyRegistrationSignStatus.signed }, "已签到", true],
  [{ status: TherapyRegistrationStatus.signed }, "已签到", true],
  [{ status: TherapyRegistrationStatus.registered }, "已预约", true],
])("an appointment by number with %o is %s", (fields, statusName, isSignedIn) => {
  const registration = Object.assign(new NormalTherapyRegistration(), fields);
  expect(normalRow(registration)).toMatchObject({ statusName, isSignedIn });
});

test("clinics that book numbers show the number, those that book times the time", () => {
  const times = { orderNo: 3, reserveStart: "09:00", reserveEnd: "09:30" };
  const registrationFormItem = Object.assign(new RegistrationFormItem(), times);
  const timeOf = (isFlexibleMode: boolean) => upgradedRow({ registrationFormItem }, { isFlexibleMode }).time;
  // Order number 3 is padded to two digits. In flexible mode the number is passed over and the
  // period is shown.
  expect([timeOf(false), timeOf(true)]).toEqual(["03号", "09:00-09:30"]);
  const { reserveStart, reserveEnd } = times;
  expect(normalRow({ displayOrderNo: "03", reserveStart, reserveEnd })).toMatchObject({
    description: "03号",
    time: "09:00-09:30",
  });
});
