/*
 * Runs the therapy requests against a test host with example data and a fixed clock. Each test
 * starts from a reset host and a new sign-in, so bookings don't carry over. The tests follow
 * appointments through booking, conflicts, signing in and cancelling, and check the lists by day,
 * therapist and state.
 */
import { examplePeople } from "@service/world/people/example-people";
import { signInAs, signOut } from "@testing/sign-in";
import { resetHost } from "@testing/toolkit";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { Range } from "@/base-ui/utils/collections";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { TimeUtils } from "@/common-base-module/time-utils";
import { Patient } from "@/data/patient/patient";
import { DentistryAgent } from "../data/dentistry-agent";
import { RegistrationMoveReason, RegistrationStatusV2 } from "../data/registration-codes";
import { TherapyStatus } from "../data/therapy-codes";
import { TherapyAppointmentAgent } from "./therapy-appointment-agent";

/**
 * Months count from zero, so 2 is March.
 */
const today = new Date(2026, 2, 10);
const tomorrow = new Date(2026, 2, 11);
const doctorId = examplePeople.therapist.id;

// Only `Date` is faked, so real timers keep running and asynchronous work can finish. The clock is
// set before the sign-in and the bookings, which then see 10 March at 08:20.
beforeEach(async () => {
  // a Tuesday morning
  vi.useFakeTimers({ toFake: ["Date"], now: new Date(2026, 2, 10, 8, 20) });
  resetHost();
  await signInAs("cashier");
});
afterEach(async () => {
  await signOut();
  vi.useRealTimers();
});

const patient = (name = "季小舟") => JsonMapper.deserialize(Patient, { name, sex: "男", mobile: "13900000099" });
const freeTimes = async (day: Date) => {
  const { shiftCells = [] } = await TherapyAppointmentAgent.getDesignatedTherapyDoctorShiftsList(doctorId, day);
  return shiftCells.filter(({ isAvailable }) => isAvailable).map(({ reserveStart }) => reserveStart);
};
/**
 * Takes plain order numbers, one for each cell wanted. The name can be replaced to let a second
 * patient compete for the same time.
 */
const book = (reserveDate: Date, orderNos: number[], name?: string) =>
  TherapyAppointmentAgent.createTherapySheet({
    patient: patient(name),
    doctorId,
    reserveDate,
    remark: "自带毛巾",
    orderNos: orderNos.map((orderNo) => ({ orderNo })),
  });

test("a therapy takes all of its time, until it is withdrawn", async () => {
  expect((await freeTimes(tomorrow)).slice(0, 3)).toEqual(["09:30", "10:00", "10:30"]);
  const changed = vi.fn();
  const changes = TherapyAppointmentAgent.changeObserver.subscribe(changed);
  // Order numbers 4 and 5 are the half hours from 10:00 and 10:30, as the booked time of 10:00 to
  // 11:00 below shows.
  const { id, therapyRegistration } = await book(tomorrow, [4, 5]);
  // Two cells in one booking make one notification, not two.
  expect(changed).toHaveBeenCalledOnce();
  changes.unsubscribe();
  // `toMatchObject` also compares the length of arrays, so the reply must name just the first of
  // the two booked numbers.
  expect(therapyRegistration).toMatchObject({
    doctorName: "吴思源",
    reserveStart: "10:00",
    reserveEnd: "11:00",
    orderNos: [{ orderNo: 4 }],
    status: TherapyStatus.waitingSignIn,
    remark: "自带毛巾",
  });
  expect(TimeUtils.formatDate(therapyRegistration?.reserveDate)).toBe("2026-03-11");
  // With 10:00 and 10:30 taken, the next free start after 09:30 is 11:00.
  expect((await freeTimes(tomorrow)).slice(0, 2)).toEqual(["09:30", "11:00"]);
  // Three different refusals: 5 is already taken, 3 and 6 leave a gap between them, and an empty
  // list names no time.
  await expect(book(tomorrow, [5, 6], "韩青")).rejects.toThrow("该时间已被预约");
  await expect(book(tomorrow, [3, 6], "韩青")).rejects.toThrow("预约时间应连续");
  await expect(book(tomorrow, [], "韩青")).rejects.toThrow("请选择预约时间");

  // Cancelling goes through the registration requests, yet the therapy's own detail must show it
  // and its cells must become free again.
  await DentistryAgent.putManageRegistrationStatus(id!, RegistrationStatusV2.canceled);
  expect((await TherapyAppointmentAgent.getTherapyDetail(id!)).therapyRegistration).toMatchObject({
    status: TherapyStatus.canceled,
  });
  expect((await freeTimes(tomorrow)).slice(0, 2)).toEqual(["09:30", "10:00"]);
});

test("who comes on the day is signed in; a moved therapy tells from when", async () => {
  const { id } = await book(today, [8]);
  await DentistryAgent.completeSignInRegistration(id!);
  const { therapyRegistration, patient: booked } = await TherapyAppointmentAgent.getTherapyDetail(id!);
  expect(booked?.name).toBe("季小舟");
  expect(therapyRegistration?.status).toBe(TherapyStatus.signed);

  const { rows = [] } = await DentistryAgent.queryQuickList({ date: today, registrationType: 1 });
  const elder = rows.find((row) => row.patient?.name === "吴桂芳");
  const moved = await TherapyAppointmentAgent.getTherapyDetail(elder!.id!);
  // The former day is expected as text, not as a `Date`.
  expect(moved.therapyRegistration?.oldSimpleInfo).toEqual({
    reserveDate: "2026-03-10",
    reserveStart: "09:30",
    reason: RegistrationMoveReason.later,
  });
});

test("therapists' days are listed for a week, or for one of them", async () => {
  const week = await TherapyAppointmentAgent.getTherapyDoctorShiftsList();
  // One record for each therapist and day, so seven records mean a single therapist in this week.
  expect(week).toHaveLength(7);
  expect(week[0]).toMatchObject({ doctorName: "吴思源", canReserve: 1 });
  // Both ends of the range are included.
  const own = await TherapyAppointmentAgent.getTherapyDoctorShiftsListForApp(doctorId, new Range(today, tomorrow));
  expect(own.map(({ workingDate }) => TimeUtils.formatDate(workingDate))).toEqual(["2026-03-10", "2026-03-11"]);
});

test("a day's therapies are listed by their state, and counted by therapist", async () => {
  const names = async (displayStatus: TherapyStatus) => {
    const { rows = [] } = await TherapyAppointmentAgent.getTherapyPatientList({ date: today, displayStatus });
    return rows.map(({ registrationFormItem }) => registrationFormItem?.statusName);
  };
  // The list for all states includes the cancelled therapy.
  expect(await names(TherapyStatus.all)).toEqual(["已签到", "待签到", "已取消", "待签到"]);
  expect(await names(TherapyStatus.canceled)).toEqual(["已取消"]);
  const { rows } = await TherapyAppointmentAgent.getTherapyDoctorList();
  // Of the four therapies above, two wait and one is signed in. The cancelled one is in neither
  // count.
  expect(rows).toMatchObject([{ doctorId, waitingSignInCount: 2, hadSignInCount: 1 }]);
});

test("booking and listing without a day mean today", async () => {
  const request = { patient: patient(), doctorId, orderNos: [{ orderNo: 8 }] };
  const { id, registrationFormItem } = await TherapyAppointmentAgent.getFinishTherapyAppointmentSheet(request);
  expect(TimeUtils.formatDate(registrationFormItem?.reserveDate)).toBe("2026-03-10");
  // A second booking for the same patient on another day. The keyword matches both, so only the
  // day can tell them apart in the lists below.
  await book(tomorrow, [4]);
  const booked = async (date?: Date) =>
    (await TherapyAppointmentAgent.getAppointmentDoctorShifts({ keyword: "季小舟", date })).map((row) => row.id);
  expect(await booked()).toEqual([id]);
  expect(await booked(tomorrow)).not.toContain(id);
});
