/*
 * Plays the daily work of a front desk through the agents: registering, paying, queueing, moving,
 * refunding and listing. Most steps run against the development service with its example clinics,
 * and the tests check what the service stores as well as what it replies. Each test starts from a
 * reset host, with the cashier signed in and the clock standing on a fixed morning. Small helpers
 * build the registrations and play the parts of doctor and cashier. The last test answers the
 * requests itself, to check exactly what is sent.
 */
import { Properties } from "@service/world/clinic/properties";
import { goodsId } from "@service/world/goods/example-goods";
import { examplePatients } from "@service/world/patients/example-patients";
import { exampleClinics, examplePeople, type PersonKey } from "@service/world/people/example-people";
import { signInAs, signOut } from "@testing/sign-in";
import { answerHttp, developmentService, resetHost } from "@testing/toolkit";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { PatientOrderLockType } from "@/base-business/online-message/patient-order-lock";
import { Range } from "@/base-ui/utils/collections";
import { ChargeAgent } from "@/charge/data/charge-agent";
import { ChargeSourceFormType, PayMethod } from "@/charge/data/charge-codes";
import type { ChargeInvoiceDetailData } from "@/charge/data/charge-records";
import { CombinedPayItem } from "@/charge/data/payment/combined-pay-item";
import { ChargeRefundFormItem } from "@/charge/data/payment/payment-requests";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { Patient } from "@/data/patient/patient";
import { PatientOrderAgent } from "@/data/patient-order/patient-order-agent";
import { OutpatientAgent } from "@/outpatient/data/outpatient-agent";
import { OutpatientInvoiceStatus } from "@/outpatient/data/outpatient-codes";
import { DentistryAgent } from "./dentistry-agent";
import { RegistrationDataProvider } from "./doctor-list";
import { RegistrationAgent } from "./registration-agent";
import {
  DEFAULT_DOCTOR_ID,
  PatientRegAuditStatus,
  PayStatusV2,
  RegistrationCategory,
  RegistrationReserveStatus,
  RegistrationRevisitStatus,
  RegistrationStatus,
  RegistrationStatusV2,
  RegistrationType,
} from "./registration-codes";
import { RegistrationFormItem } from "./registration-records";
import type { RegistrationEntranceReq } from "./registration-requests";
import type { RegistrationDesignatedTimeScheduleInterval } from "./schedule-records";

/**
 * Months count from 0, so these are 10 and 11 March. They have to agree with the clock set in
 * `beforeEach`, because the service judges places and queues by the present time.
 */
const today = new Date(2026, 2, 10);
const tomorrow = new Date(2026, 2, 11);
const { outpatientRegistration } = RegistrationType;
const doctorId = examplePeople.doctor.id;

beforeEach(async () => {
  // a Tuesday morning
  vi.useFakeTimers({ toFake: ["Date"], now: new Date(2026, 2, 10, 10, 20) });
  // Several tests register the same newcomer with the same doctor for today, and a second
  // registration of that kind is refused. Without the reset, one test would make the next one
  // fail.
  resetHost();
  await signInAs("cashier");
});
afterEach(async () => {
  await signOut();
  vi.useRealTimers();
});

/**
 * Only the id is given, so this stands for a patient whom the service already knows.
 */
const patientOf = (key: keyof typeof examplePatients) =>
  JsonMapper.deserialize(Patient, { id: examplePatients[key].id });
/** A patient who has never been here. */
const newcomer = () => JsonMapper.deserialize(Patient, { name: "季小舟", sex: "男", mobile: "13900000099" });
const line = (members: object) => JsonMapper.deserialize(RegistrationFormItem, members);
/**
 * `members` and `others` are spread last, so a test can replace the doctor, the day or even the
 * patient.
 */
const register = (members: object, others: Partial<RegistrationEntranceReq> = {}) =>
  DentistryAgent.saveRegistrationManage({
    patient: newcomer(),
    registrationFormItem: line({ doctorId, reserveDate: today, ...members }),
    ...others,
  });
/**
 * An appointment differs from a registration by `isReserved: 1` and by being for tomorrow, unless
 * `members` names another day.
 */
const appointment = (members: object, others?: Partial<RegistrationEntranceReq>) =>
  register({ isReserved: 1, reserveDate: tomorrow, ...members }, others);
/**
 * Reads the sheet again, so that checks see what was stored and not just the reply to a change.
 */
const fresh = (id: string | undefined) => RegistrationAgent.getRegistrationDetail(id!);

/** The newcomer's sheet in the doctor's queue, or undefined if he isn't waiting. */
const inQueue = async () => {
  // The doctor stays signed in afterwards. Whatever a test does next runs as the doctor unless it
  // signs in somebody else.
  await signInAs("doctor");
  const { result = [] } = (await OutpatientAgent.getOutpatientList({ tab: 0 }))!;
  // The search goes by name, because the newcomer is sent without an id. Other patients can't be
  // found with this helper.
  return result.find(({ patient }) => patient?.name === newcomer().name);
};
/**
 * Saves the doctor's sheet with one massage as the only order, which ends the visit. The massage
 * costs 98, an amount that later checks rely on.
 */
const endVisit = async (outpatientId: string) => {
  const sheet = await OutpatientAgent.getOutpatientInvoiceDetail(outpatientId);
  sheet.productForms = [
    {
      sourceFormType: ChargeSourceFormType.treatment,
      productFormItems: [{ goodsId: goodsId("massage"), unit: "次", unitCount: 1 }],
    },
  ] as any;
  return OutpatientAgent.updateOutpatientInvoice(sheet);
};
/**
 * Pays whatever is still due in a single cash payment. The sheet is loaded first, because the
 * amount may have changed since the registration was saved.
 */
const payCash = async (sheetId: string) => {
  const sheet = await ChargeAgent.getChargeInvoiceDetail(sheetId);
  const receivableFee = sheet.chargeSheetSummary!.needPayFee!;
  const combinedPayItems = [new CombinedPayItem(PayMethod.payCash, undefined, receivableFee)];
  await ChargeAgent.putChargeInvoicePaid({ sheet, receivableFee, combinedPayItems });
};
/**
 * Flattens all forms of a bill into pairs of name and price, such as ["挂号费", 15], so that a check
 * covers the order and number of lines too.
 */
const linesOf = ({ chargeForms }: ChargeInvoiceDetailData) =>
  chargeForms!.flatMap((form) => form.chargeFormItems!.map(({ name, totalPrice }) => [name, totalPrice]));

test("a registered patient waits for the doctor, and a fee paid at the front desk isn't charged again", async () => {
  const saved: unknown[] = [];
  // The subscription has to exist before the registration is saved. The check on `saved` further
  // down compares whole arrays, so it also proves that one save causes exactly one notice.
  const changes = RegistrationAgent.changeObserver.subscribe((one) => saved.push(one));
  const [department] = await RegistrationDataProvider.getDoctorList();
  const [anybody, doctor] = department!.doctors!;
  expect(anybody).toMatchObject({ doctorId: DEFAULT_DOCTOR_ID, doctorName: "不指定医生" });
  expect(doctor).toMatchObject({ doctorName: "林知远", fee: 15, isScheduled: 1 });

  const item = line({ doctorId, reserveTime: { start: "00:00", end: "12:00" } });
  // The agent fills the number and the offered time into the object it was given and returns that
  // same object, which is why `toBe` is used and `item` is read afterwards.
  expect(await RegistrationAgent.getDoctorOrderNo(item)).toBe(item);
  const { orderNo, _registrationReserveTime: offered } = item;
  expect(item).toMatchObject({ isAdditional: 0, reserveTime: { start: "00:00", end: "12:00" } });
  // Half of the morning is over at 10:20, so the offered place must end after that and by noon.
  // Comparing the strings works because "HH:mm" has a fixed width.
  expect(offered!.end! > "10:20" && offered!.end! <= "12:00").toBe(true);

  const { id, chargeSheet, ...detail } = await register(item, { chiefComplaint: "咳嗽" });
  expect(saved).toMatchObject([{ id }]);
  changes.unsubscribe();
  // A registration for today goes straight to waiting for the doctor, without a sign-in.
  expect(detail.registrationFormItem).toMatchObject({ orderNo, statusV2: RegistrationStatusV2.waitingDiagnose });
  expect(linesOf(chargeSheet!)).toEqual([["挂号费", 15]]);
  // The same newcomer is still waiting with this doctor, so a second registration is refused.
  await expect(register({})).rejects.toThrow("请勿重复挂号");

  await payCash(chargeSheet!.id!);
  expect((await fresh(id)).registrationFormItem).toMatchObject({ payStatusV2: PayStatusV2.paid });
  const waiting = await inQueue();
  expect(waiting).toMatchObject({ registration: { registrationSheetId: id, orderNo } });
  const ended = await endVisit(waiting!.id!);
  // The complaint noted at the front desk arrives in the medical record. The fee is 0 here because
  // it has already been paid.
  expect(ended).toMatchObject({ medicalRecord: { chiefComplaint: "咳嗽" }, registrationFee: 0 });
  const bills = await ChargeAgent.queryChargeSheetsByPatientOrderId(ended.patientOrderId!);
  // Since the first bill was settled, the massage gets a bill of its own.
  expect(bills.map(({ abstractInfo }) => abstractInfo)).toEqual(["挂号费", "推拿治疗"]);
  expect((await fresh(id)).registrationFormItem).toMatchObject({ statusV2: RegistrationStatusV2.diagnosed });
});

test("an unpaid fee is paid together with the doctor's orders", async () => {
  const { id, chargeSheet } = await register({});
  // Nothing is paid before the visit ends, in contrast to the test above. The bill therefore keeps
  // its id and takes the massage as a second line, 15 and 98.
  await endVisit((await inQueue())!.id!);
  const bill = (await fresh(id)).chargeSheet!;
  expect(bill.id).toBe(chargeSheet!.id);
  expect(linesOf(bill)).toEqual([
    ["挂号费", 15],
    ["推拿治疗", 98],
  ]);
});

test("the front desk can change the fee if the clinic allows it, but not once it is paid", async () => {
  const feeOf = async (id: string | undefined) => linesOf((await fresh(id)).chargeSheet!)[0]![1];
  // A fee of 12 replaces the doctor's usual 15.
  const { id, registrationFormItem, chargeSheet } = await register({}, { pay: { fee: 12 } });
  const change = (pay: object) => DentistryAgent.modifyRegistrationManage(id!, { registrationFormItem, pay });
  expect(await feeOf(id)).toBe(12);
  expect(await inQueue()).toBeDefined();
  await change({ fee: 0 });
  expect(await feeOf(id)).toBe(0);
  // With a fee of 0 there is nothing to collect: the former bill can't be loaded any more,
  // although the registration still shows a line of 0.
  await expect(ChargeAgent.getChargeInvoiceDetail(chargeSheet!.id!)).rejects.toThrow("收费单不存在");

  const { clinicId } = exampleClinics.riverside;
  const key = "chargeConfig.reservationRegisteredBargainSwitch";
  // Switches off the clinic's permission to change fees, directly in the data of the service. From
  // here on 8 is refused, while 15, the doctor's usual fee, is still accepted.
  (await developmentService()).world.store(Properties).write("clinic", clinicId, key, 0);
  await expect(change({ fee: 8 })).rejects.toThrow("没有修改挂号费的权限");
  await change({ fee: 15 });
  await payCash((await fresh(id)).chargeSheet!.id!);
  // The message differs from the one above: now the payment stands in the way, not the permission.
  await expect(change({ fee: 0 })).rejects.toThrow("挂号费已收");
});

test("a registration isn't withdrawn while a colleague takes its fee; once paid, it keeps its category", async () => {
  const { id, chargeSheet, registrationFormItem } = await register({});
  // A function, so that the request is only sent once the nurse holds the lock.
  const withdraw = () => DentistryAgent.putManageRegistrationStatus(id!, RegistrationStatusV2.canceled);
  const { patientOrderId } = chargeSheet!;
  await signInAs("nurse");
  // The lock belongs to the nurse, as if she had the bill open for payment. The cashier has to
  // sign in again after it, since the refusal is meant for somebody other than the holder.
  await PatientOrderAgent.postPatientOrderLock(patientOrderId!, { businessKey: PatientOrderLockType.chargeSheet });
  await signInAs("cashier");
  await expect(withdraw()).rejects.toThrow("请稍后再试");
  await signInAs("nurse");
  await payCash(chargeSheet!.id!);
  // A copy of the line with nothing but the category changed, so the refusal can only come from
  // that. The category decides the fee, and that fee has been paid.
  const expert = { ...registrationFormItem, registrationCategory: RegistrationCategory.expert };
  const change = DentistryAgent.modifyRegistrationManage(id!, { registrationFormItem: line(expert) });
  await expect(change).rejects.toThrow("退费后才能更换号种");
});

test("an appointment takes a place, can be moved, and puts the patient into the queue on its day", async () => {
  const { id, registrationFormItem } = await appointment({ orderNo: 7, timeOfDay: "上午" });
  // Number 7 is shown with the hours of the whole morning, not with a time of its own.
  expect(registrationFormItem).toMatchObject({ orderNo: 7, reserveStart: "08:30", reserveEnd: "12:00" });
  // The place is taken for everybody, so a different patient is refused as well.
  await expect(appointment({ orderNo: 7 }, { patient: patientOf("worker") })).rejects.toThrow("该号已被占用");
  // The appointment is for tomorrow and nobody has signed in, so the doctor doesn't see the
  // patient yet.
  expect(await inQueue()).toBeUndefined();

  // `Object.assign` changes the line from the reply itself, so everything that isn't named here is
  // sent back as it was received.
  const moved = Object.assign(registrationFormItem!, { reserveDate: today, orderNo: 20, timeOfDay: "下午" });
  await DentistryAgent.modifyRegistrationManage(id!, { registrationFormItem: moved });
  // The move keeps the appointment waiting for sign-in and records the former day and time in
  // `oldReserveInfo`.
  expect((await fresh(id)).registrationFormItem).toMatchObject({
    orderNo: 20,
    timeOfDay: "下午",
    statusV2: RegistrationStatusV2.waitingSignIn,
    // this clinic tells patients the part of the day, not the exact time
    oldReserveInfo: { reserveDate: "2026-03-11", reserveStart: "08:30", reason: 3 },
  });
  await DentistryAgent.completeSignInRegistration(id!);
  expect(await inQueue()).toMatchObject({ registration: { orderNo: 20 } });

  // the patient can't stay, so the appointment is moved
  const later = {
    ...(await fresh(id)).registrationFormItem!,
    reserveDate: tomorrow,
    orderNo: 21,
  } as RegistrationFormItem;
  // Moving an appointment after the sign-in takes the patient out of today's queue again.
  await DentistryAgent.modifyRegistrationManage(id!, { registrationFormItem: later });
  expect(await inQueue()).toBeUndefined();

  const withdrawn = await DentistryAgent.putManageRegistrationStatus(id!, RegistrationStatusV2.canceled);
  expect(withdrawn.registrationFormItem).toMatchObject({ statusName: "已取消" });
  // Number 21 of tomorrow is booked for another patient. This succeeds only if the cancellation
  // has freed the place.
  await appointment({ orderNo: 21 }, { patient: patientOf("worker") });
});

test("a waiting patient who was transferred to another doctor stays there when the fee is paid", async () => {
  const { id, chargeSheet } = await register({});
  // The id of the doctor's sheet, which is not the id of the registration. The transfer below
  // needs the former.
  const { id: formId } = (await inQueue())!;
  const colleague = { doctorId: examplePeople.travellingDoctor.id, status: OutpatientInvoiceStatus.waitVisit };
  await OutpatientAgent.putOutpatientInvoiceStatus({ formId: formId!, ...colleague });
  // The payment comes after the transfer on purpose: it updates the registration and must not
  // bring back the first doctor.
  await payCash(chargeSheet!.id!);
  expect((await fresh(id)).registrationFormItem!.displayDoctorName).toBe("针灸推拿科-曾慕白");
});

test("refunding the fee cancels the registration", async () => {
  const { id, chargeSheet } = await register({});
  await payCash(chargeSheet!.id!);
  // The status can't be set to refunded by hand while the money is still with the clinic.
  const withdraw = DentistryAgent.putManageRegistrationStatus(id!, RegistrationStatusV2.refunded);
  await expect(withdraw).rejects.toThrow("请先退费");
  // Loaded after the payment, so that the signature and the items belong to the paid bill.
  const { dataSignature, chargeForms } = (await fresh(id)).chargeSheet!;
  await ChargeAgent.putChargeInvoiceRefund(chargeSheet!.id!, {
    chargeForms: chargeForms!.map(({ id, chargeFormItems }) => ({
      id: id!,
      chargeFormItems: chargeFormItems!.map(ChargeRefundFormItem.from),
    })),
    dataSignature: dataSignature!,
    combinedPayItems: [new CombinedPayItem(PayMethod.payCash, undefined, 15)],
  });
  // Refunding the whole 15 is enough: both statuses change without a separate request to cancel.
  const { statusV2, payStatusV2 } = (await fresh(id)).registrationFormItem!;
  expect([statusV2, payStatusV2]).toEqual([RegistrationStatusV2.refunded, PayStatusV2.refunded]);
  expect(await inQueue()).toBeUndefined();
});

test("the calendar and the list of places show when a doctor can be booked", async () => {
  // Both ends count, so 10 to 13 March gives four days and four statuses.
  const range = { departmentId: "", start: today, end: new Date(2026, 2, 13) };
  const others = { registrationType: outpatientRegistration, isRevisited: RegistrationRevisitStatus.first };
  const statuses = async (person: PersonKey) => {
    const days = { doctorId: examplePeople[person].id, ...range, ...others };
    return (await DentistryAgent.queryDailyReserveStatusByDoctorDepartment(days)).map(({ status }) => status);
  };
  const { canAppointment, notScheduling } = RegistrationReserveStatus;
  // The doctor can be booked on all four days although 12 March has no free place in the
  // afternoon. One period with free places is enough for the calendar.
  expect(await statuses("doctor")).toEqual(Array(4).fill(canAppointment));
  expect(await statuses("travellingDoctor")).toEqual([canAppointment, notScheduling, canAppointment, notScheduling]);

  // Returns one array of free numbers for each period of the day, with the morning at index 0 and
  // the afternoon at index 1.
  const placesOn = async (workingDate: Date) => {
    const time = await RegistrationAgent.getRegistrationDesignatedTime({ doctorId, departmentId: "", workingDate });
    const free = ({ list = [] }: RegistrationDesignatedTimeScheduleInterval) => list.filter((one) => one.available);
    return time!.getScheduleIntervals()!.map((interval) => free(interval).map(({ orderNo }) => orderNo));
  };
  const [morning] = await placesOn(today);
  // half of the morning is already over
  expect(morning![0]).toBeGreaterThan(7);
  // Takes the second free place, so the next check shows that exactly this number disappears. The
  // clock stands still, so no other place runs out between the two reads.
  await register({ orderNo: morning![1] });
  expect((await placesOn(today))[0]).toEqual(morning!.toSpliced(1, 1));
  // the doctor is away the day after tomorrow
  expect((await placesOn(new Date(2026, 2, 12)))[1]).toEqual([]);
  await expect(appointment({ reserveDate: new Date(2026, 2, 12), timeOfDay: "下午" })).rejects.toThrow("无可用号源");

  const timeRange = new Range(today, tomorrow);
  const days = await RegistrationAgent.getDoctorShiftsListForApp({ doctorId, departmentId: "", timeRange });
  expect(days!.shifts!.map(({ dayOfWeek, canReserve }) => [dayOfWeek, canReserve])).toEqual([
    ["周二", 1],
    ["周三", 1],
  ]);
});

test("lists and the board show a day's patients by status and doctor", async () => {
  const list = await RegistrationAgent.getRegistrationList({ date: today });
  const { totalCount: all, hadSignInCount, diagnosedCount, waitingDiagnoseCount } = list;
  // The three who haven't signed in are the two still expected and the one whose fee was refunded.
  expect(list).toMatchObject({ waitingSignInCount: 2, refundedCount: 1, hadSignInCount: all! - 3 });
  expect(diagnosedCount! + waitingDiagnoseCount!).toBe(hadSignInCount);
  const { rows } = await RegistrationAgent.getRegistrationList({
    date: today,
    displayStatus: RegistrationStatus.waitSign,
  });
  expect(rows!.map(({ patient }) => patient!.name)).toEqual(["单雨欣", "陈一诺"]);
  const { id } = await appointment({ orderNo: 7 });
  // The keyword holds the pinyin initials of the newcomer's name. The range has to reach tomorrow,
  // as the appointment isn't for today.
  const found = await DentistryAgent.queryQuickList({ date: today, end: tomorrow, keyword: "jxz" });
  expect(found.rows!.map((one) => one.id)).toEqual([id]);
  const doctors = await RegistrationAgent.getRegistrationsDoctorList(today);
  expect(doctors.rows!.find((one) => one.id === doctorId)).toMatchObject({ name: "林知远", waitingSignInCount: 2 });

  const { dailyViews } = await RegistrationAgent.getRegistrationKanban({ date: today, end: tomorrow });
  expect(dailyViews!.map(({ weekday, tableHeaderY }) => [weekday, tableHeaderY])).toEqual([
    ["周二", ["上午", "下午"]],
    ["周三", ["上午", "下午", "晚上"]],
  ]);
  // `day` is an index into `dailyViews`, 0 for today and 1 for tomorrow. The result holds the
  // parts of this doctor's day in order.
  const partsOn = (day: number) =>
    dailyViews![day]!.dailyEmployeeList!.find(({ employeeId }) => employeeId === doctorId)!.scheduleDetails!;
  const [, afternoon] = partsOn(0);
  const baby = afternoon!.cells!.find(({ existedRegistration }) => existedRegistration?.patient?.name === "陈一诺");
  // `isIrreducible` is a getter that looks for a mark in the remark of the registration, so this
  // also checks that the reply was turned into class instances.
  expect(baby).toMatchObject({ orderNo: 28, isIrreducible: true });
  // a patient has asked for the third place
  expect(
    partsOn(1)[0]!
      .cells!.map(({ orderNo }) => orderNo)
      .slice(0, 3),
  ).toEqual([1, 2, 4]);
});

test("where any time can be booked, each time shows how many patients come", async () => {
  await signInAs("dentist");
  const dentist = examplePeople.dentist.id;
  const reserveTime = { start: "16:00", end: "16:30" };
  const booked = await appointment({ doctorId: dentist, reserveDate: today, reserveTime });
  expect(booked.registrationFormItem).toMatchObject({ reserveStart: "16:00", reserveEnd: "16:30" });
  const times = { start: "15:00", end: "17:00", departmentId: "", registrationType: outpatientRegistration };
  const counts = await DentistryAgent.queryLocalTimeCountByDoctorDepartment({
    doctorId: dentist,
    reserveDate: today,
    ...times,
  });
  // The new booking from 16:00 to 16:30 counts at 16:00 and 16:15 but not at 16:30, its end.
  // Another patient is there from 15:30, which makes 2 where both overlap. Times without patients
  // are left out.
  expect(counts.map(({ localTime, count }) => [localTime, count])).toEqual([
    ["15:30", 1],
    ["15:45", 1],
    ["16:00", 2],
    ["16:15", 2],
  ]);
});

test("patients get numbers on arrival if the clinic wants that", async () => {
  await signInAs("hospitalDoctor");
  const { id, registrationFormItem } = await appointment({
    doctorId: examplePeople.hospitalDoctor.id,
    timeOfDay: "下午",
  });
  // No number yet: this clinic gives it at sign-in, so the display is empty.
  expect(registrationFormItem!.displayOrderNumber).toBe("");
  // Moves the clock to the afternoon of the appointment, since the number depends on when the
  // patient arrives.
  vi.setSystemTime(new Date(2026, 2, 11, 13));
  const here = await DentistryAgent.completeSignInRegistration(id!);
  // the first number of the afternoon
  expect(here.registrationFormItem!.displayOrderNumber).toBe("11号");
  // in this clinic patients can't be registered without a doctor's schedule
  await expect(register({ doctorId: "" })).rejects.toThrow("无可用号源");
});

test("patients' own requests become appointments once the clinic agrees", async () => {
  const requests = async () => (await RegistrationAgent.getRegistrationQueryApplyAudit())!.rows!;
  expect(
    (await requests()).map(({ patientName, applyAuditStatusText }) => [patientName, applyAuditStatusText]),
  ).toEqual([
    ["吴桂芳", "待处理"],
    ["张伟", "待处理"],
  ]);
  const { id } = examplePatients.elder;
  // The elder's open request, which already has a sheet id. The rest supplies the doctor, day and
  // number that the clinic confirms unchanged.
  const { registrationSheetId, ...asked } = (await RegistrationAgent.getRegistrationQueryNearestCreated(id))!;
  const registrationFormItem = {
    doctorId: asked.doctorId!,
    isReserved: 1,
    orderNo: asked.orderNo!,
    reserveDate: asked.reserveDate,
    registrationProductIds: [],
    reserveTime: undefined,
  };
  const answer = (auditStatus: PatientRegAuditStatus) =>
    RegistrationAgent.putRegistrationPatientManageAudit(registrationSheetId!, { auditStatus, registrationFormItem });
  await answer(PatientRegAuditStatus.processed);
  // A request can be answered once. A later refusal doesn't undo the agreement.
  await expect(answer(PatientRegAuditStatus.refuse)).rejects.toThrow("已处理");
  // The answered request no longer counts as open, and the same sheet has become an appointment
  // that waits for sign-in.
  expect(await RegistrationAgent.getRegistrationQueryNearestCreated(id)).toBeUndefined();
  expect((await fresh(registrationSheetId)).registrationFormItem).toMatchObject({ statusName: "待签到" });
});

test("requests contain defaults and days, but no empty filters", async () => {
  const sent: string[] = [];
  // Replaces the service for this test. Each request is noted as its path after "registrations"
  // plus the body, and each gets an empty `data` as its reply. Device logins are left out, as they
  // would disturb the list.
  answerHttp(({ url, body }) => {
    if (!url.endsWith("deviceLogin")) sent.push(url.replace(/.*registrations/, "") + (body ?? ""));
    return { text: JSON.stringify({ data: {} }) };
  });
  await RegistrationAgent.getRegistrationList({ displayStatus: 0, end: today, limit: 50 });
  await DentistryAgent.queryQuickList({ date: today, displayStatus: -1 as RegistrationStatus });
  await RegistrationDataProvider.getDoctorList({ isContainType: false });
  // The line has number 5 and no day. What is sent has today's day and an empty number, since a
  // new number is being asked for.
  await RegistrationAgent.getDoctorOrderNo(line({ isReserved: 1, orderNo: 5 }));
  await DentistryAgent.saveRegistrationManage({ registrationFormItem: line({ doctorId: "", reserveDate: today }) });
  const modified = { registrationFormItem: line({ doctorId: "" }) };
  const changes = vi.fn();
  const listening = RegistrationAgent.changeObserver.subscribe(changes);
  // The empty reply lacks `isSuccess: 1`, so the agent must stay silent although the request
  // itself succeeded.
  await DentistryAgent.modifyRegistrationManage("1", modified);
  listening.unsubscribe();
  // the reply didn't confirm that the change was saved
  expect(changes).not.toHaveBeenCalled();
  // Compares the six requests in the order of the calls. Empty strings such as `displayStatus=`
  // and `date=` stay, while undefined values such as `type` are gone. The empty doctor becomes the
  // default when saving, but not when modifying.
  expect(sent).toEqual([
    "/itemlist?offset=0&limit=50&displayStatus=",
    "/query/quick-list?offset=0&limit=20&date=2026-03-10&displayStatus=&start=2026-03-10&end=2026-03-10",
    "/departments/doctors?registrationType=0&date=",
    '/orderno{"registrationFormItem":{"isReserved":1,"reserveDate":"2026-03-10","orderNo":""}}',
    `/manage{"registrationFormItem":{"doctorId":"${DEFAULT_DOCTOR_ID}","reserveDate":"2026-03-10"}}`,
    '/manage/1{"registrationFormItem":{"doctorId":""}}',
  ]);
});
