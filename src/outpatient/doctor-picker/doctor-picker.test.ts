/*
 * Checks how a visit to a newly picked doctor is worked out, with its time, number, fee and
 * revisit status, and which doctor is remembered or proposed for a new sheet. The tests sign in as
 * an employee and call the agents against the test host, replacing single calls with mocks where
 * an answer has to be fixed or has to fail. A shared helper finds a waiting patient with an unpaid
 * booking and a second doctor.
 */
import { signInAs } from "@testing/sign-in";
import { resetHost } from "@testing/toolkit";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { RegistrationDataProvider } from "@/registration/data/doctor-list";
import { RegistrationDoctorEnableCategories, RegistrationsDoctorFeeItemsRsp } from "@/registration/data/fee-records";
import { RegistrationAgent } from "@/registration/data/registration-agent";
import { ClinicAgent } from "@/user-center/clinic-agent";
import { OutpatientAgent } from "../data/outpatient-agent";
import { OutpatientInvoiceStatus } from "../data/outpatient-codes";
import { usualDoctor } from "../invoice/bloc/new-sheet";
import { changeDoctor } from "./doctor-visit";
import { OutpatientPreference } from "./outpatient-preference";
import { handleReserveTimeRange } from "./reserve-time";
import { visitFee } from "./visit-fee";

beforeEach(resetHost);
afterEach(() => vi.restoreAllMocks());

// The start is rounded up to a quarter and kept between 06:00 and 23:00, and the end is cut at
// 23:00. 09:46 is 586 minutes, which becomes 600, so 10:00; 22:50 becomes 23:00 and leaves a visit
// of no length.
test.each([
  ["05:40", "06:00", "06:30"],
  ["09:00", "09:00", "09:30"],
  ["09:01", "09:15", "09:45"],
  ["09:30", "09:30", "10:00"],
  ["09:46", "10:00", "10:30"],
  ["22:40", "22:45", "23:00"],
  ["22:50", "23:00", "23:00"],
  ["23:50", "23:00", "23:00"],
])("who comes at %s is seen from %s to %s", (now, start, end) => {
  // The 20 seconds show that just hours and minutes count: 09:00:20 still starts at 09:00.
  expect(handleReserveTimeRange(new Date(`2026-03-02T${now}:20`))).toEqual({ start, end });
});

async function waitingPatient() {
  const { result = [] } = (await OutpatientAgent.getOutpatientList({})) ?? {};
  const waiting = result.filter(({ status, registration }) => {
    return status === OutpatientInvoiceStatus.waitVisit && registration;
  });
  const registrations = await Promise.all(
    waiting.map(({ registration }) => RegistrationAgent.getRegistrationDetail(registration!.registrationSheetId!)),
  );
  // Promise.all keeps the order, so this index fits waiting too. If no booking were unpaid it
  // would be -1 and row undefined, so the host's data must hold such a patient.
  const index = registrations.findIndex(({ registrationFormItem: line }) => !line?.payStatusV2);
  const row = waiting[index]!;
  const booking = registrations[index]!.registrationFormItem;
  const other = (await ClinicAgent.getClinicAllDoctorsRegfee()).find(({ doctorId }) => doctorId !== row.doctorId)!;
  return { row, other, options: { patientId: row.patient?.id, doctorInfo: row, booking } };
}

test.each([
  ["doctor", "riverside"],
  ["dentist", "dental"],
] as const)("a patient whom the %s hands over gets the number and the fee that were shown", async (person, clinic) => {
  await signInAs(person, clinic);
  const { row, other, options } = await waitingPatient();
  expect((await changeDoctor(options, row)).orderNoAndTime).toBeUndefined();
  const { pay, orderNoAndTime, reserveTime, revisitStatus } = await changeDoctor(options, other);
  // The order number isn't sent along; the checks below compare the one stored afterwards with the
  // one that changeDoctor had announced.
  const change = { ...other, formId: row.id!, status: row.status!, reserveTime, revisitStatus };
  await OutpatientAgent.putOutpatientInvoiceStatus(change);
  const { registrationFormItem, chargeSheet } = await RegistrationAgent.getRegistrationDetail(
    row.registration!.registrationSheetId!,
  );
  expect(registrationFormItem).toMatchObject({ doctorId: other.doctorId, orderNo: orderNoAndTime!.orderNo });
  expect(registrationFormItem?.reserveStart).toBe(orderNoAndTime!.reserveTime!.start);
  expect(chargeSheet?.chargeForms?.[0]?.totalPrice).toBe(pay!.fee);
});

test("a visit costs what the doctor takes in the department, whatever else the answer tells", async () => {
  await signInAs("doctor");
  const visit = { doctorId: "employee-lin", departmentId: "herbs", revisitStatus: 2 };
  const fees = Object.assign(new RegistrationsDoctorFeeItemsRsp(), { regUnitPrice: 20, revisitedRegUnitPrice: 15 });
  // An empty list has no price for the doctor, which makes visitFee ask for the mocked fees.
  vi.spyOn(RegistrationDataProvider, "getDoctorList").mockResolvedValue([]);
  vi.spyOn(RegistrationAgent, "getRegistrationReturnVisitFee").mockResolvedValue(fees);
  const rule = (doctorId: string, departmentId: string, isDiffForRevisited: number) => ({
    doctorId,
    departmentId,
    isDiffForRevisited,
    registrationCategory: 0,
  });
  // Rules of another doctor and of another department stand before the right one. Revisit status 2
  // with isDiffForRevisited 1 leads to the revisit price of 15 instead of 20.
  const registrationFees = [
    rule("other", "herbs", 0),
    rule("employee-lin", "internal", 0),
    rule("employee-lin", "herbs", 1),
  ];
  const categories = Object.assign(new RegistrationDoctorEnableCategories(), { registrationFees });
  expect(await visitFee(visit, categories)).toBe(15);
});

test("a dentist who is at lunch sees the patient when he is back", async () => {
  await signInAs("dentist", "dental");
  const { row } = await waitingPatient();
  const lunch = new Date().setHours(12, 40);
  // Just Date is faked, so timers that the calls may rely on keep running. At 12:40 the fallback
  // would give 12:45, so 13:30 proves that the next shift was used.
  vi.useFakeTimers({ toFake: ["Date"], now: lunch });
  const visit = await changeDoctor({}, row).finally(() => vi.useRealTimers());
  expect(visit).toMatchObject({ reserveTime: { start: "13:30", end: "14:00" }, revisitStatus: 1 });
});

test("a doctor can be picked though nothing about the visit can be asked for", async () => {
  await signInAs("dentist", "dental");
  const { other, options } = await waitingPatient();
  for (const call of [
    ...["getRegistrationDesignatedTime", "getOutpatientRevisitStatus"],
    ...["getRegistrationDoctorEnableCategories", "getRegistrationReturnVisitFee", "getDoctorOrderNo"],
  ] as const)
    vi.spyOn(RegistrationAgent, call).mockRejectedValue(new Error("offline"));
  // With the list and the return-visit fee both failing there is no price, and without shifts the
  // time falls back to the next quarter of an hour.
  vi.spyOn(RegistrationDataProvider, "getDoctorList").mockRejectedValue(new Error("offline"));
  expect(await changeDoctor(options, other)).toMatchObject({
    doctorInfo: other,
    revisitStatus: 1,
    reserveTime: handleReserveTimeRange(),
    pay: undefined,
    orderNoAndTime: undefined,
  });
});

test("the doctor who was chosen last is remembered for each clinic", async () => {
  await signInAs("manager", "riverside");
  expect(await OutpatientPreference.loadRecentSelectDoctorV2()).toBeUndefined();
  const doctor = { doctorId: "employee-lin", departmentId: "d", departmentName: "内科" };
  await OutpatientPreference.saveRecentSelectDoctor(doctor);
  expect(await OutpatientPreference.loadRecentSelectDoctorV2()).toEqual(doctor);
  await signInAs("manager", "lakeside");
  expect(await OutpatientPreference.loadRecentSelectDoctorV2()).toBeUndefined();
});

const doctors = [
  { doctorId: "employee-zeng", departmentId: "acupuncture" },
  { doctorId: "employee-lin", departmentId: "herbs" },
  { doctorId: "employee-lin", departmentId: "internal" },
];
// A doctor gets the recent row if it is his own, otherwise his first row, here herbs; a
// colleague's row is passed over. A manager gets the recent row if it is still in the list,
// otherwise none.
test.each([
  ["doctor", undefined, doctors[1]],
  ["doctor", doctors[2], doctors[2]],
  ["doctor", doctors[0], doctors[1]],
  ["manager", doctors[2], doctors[2]],
  ["manager", undefined, {}],
  ["manager", { doctorId: "gone", departmentId: "herbs" }, {}],
] as const)("a new sheet of the %s, after %o", async (person, recent, expected) => {
  await signInAs(person, "riverside");
  const { doctorId, departmentId } = usualDoctor(doctors, recent);
  // toEqual treats undefined properties as missing, so {} stands for no doctor at all.
  expect({ doctorId, departmentId }).toEqual(expected);
});
