/*
 * Drives the registration sheet's bloc against the development service and checks what the user
 * sees, what is sent and what ends up stored. Dialogs, navigation, toasts and payment are mocked,
 * so a test prepares the user's answers first, then calls a request method and waits for the state
 * or the mock that shows its effect. The sheet reports success by popping its page with the saved
 * registration. Several tests change the same registration through a colleague's session or
 * directly in the service's stores, to see how an open sheet copes with it.
 */
import { Properties } from "@service/world/clinic/properties";
import { Consultations } from "@service/world/consultation/consultations";
import { examplePatients } from "@service/world/patients/example-patients";
import { PatientOrderLocks } from "@service/world/patients/patient-order-locks";
import { examplePeople } from "@service/world/people/example-people";
import { People } from "@service/world/people/people";
import { Registrations } from "@service/world/registration/registrations";
import { failOnLeaks } from "@testing/leaks";
import { signInAs, signOut } from "@testing/sign-in";
import { developmentService, resetHost } from "@testing/toolkit";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { onlineMessageManager } from "@/base-business/online-message/online-message-manager";
import { PatientOrderBusinessScene, PatientOrderLockType } from "@/base-business/online-message/patient-order-lock";
import { DialogIndex } from "@/base-ui/dialog/dialog-buttons";
import { Range } from "@/base-ui/utils/collections";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { Patient } from "@/data/patient/patient";
import { PatientOrderAgent } from "@/data/patient-order/patient-order-agent";
import { KIVApiNetwork } from "@/net/kiv-api-network";
import { OutpatientInvoiceStatus } from "@/outpatient/data/outpatient-codes";
import { userCenter } from "@/user-center/user-center";
import { DentistryAgent } from "../data/dentistry-agent";
import { RegistrationAgent } from "../data/registration-agent";
import {
  PatientRegAuditStatus,
  RegistrationInvoiceType,
  RegistrationPageSourceType,
  RegistrationRevisitStatus,
  RegistrationStatusV2,
} from "../data/registration-codes";
import type { RegistrationDetail } from "../data/registration-records";
import { dayOf } from "../data/registration-requests";
import { RegistrationAppointmentDoctorListPageBloc } from "../doctor-shifts/registration-appointment-doctor-list-page-bloc";
import { RegistrationSuccessDialog } from "../summary/registration-success-dialog";
import { RegistrationInvoicePageBloc, ScrollToErrorViewState, type State } from "./registration-invoice-page-bloc";
import { type RegistrationSheetOptions, RequiredField } from "./registration-sheet-state";
import { missingFields } from "./sheet-requests";

// simulates the user in the dialogs that open
const { navigator, choices, toast, told, asked, pay, dates, remarks } = vi.hoisted(() => ({
  remarks: vi.fn(),
  navigator: { pop: vi.fn(), popUntil: vi.fn(), navigateToPage: vi.fn() },
  choices: {} as Record<string, string>,
  toast: vi.fn(async () => true),
  told: vi.fn(),
  asked: vi.fn(),
  pay: vi.fn(),
  dates: vi.fn(),
}));
// Vitest moves these mock calls above the imports, which is why the functions they use come from
// vi.hoisted and not from ordinary constants.
vi.mock("@/base-ui/navigator/kiv-navigator", () => ({ KIVNavigator: navigator }));
vi.mock("@/base-ui/toast/toast", () => ({ Toast: { show: toast } }));
vi.mock("@/base-ui/toast/loading-dialog", () => import("@testing/unseen-loading-dialog"));
vi.mock("@/base-ui/dialog/confirm-dialog", async () => ({
  DialogIndex: (await vi.importActual<any>("@/base-ui/dialog/dialog-buttons")).DialogIndex,
  showQueryDialog: asked,
  showConfirmDialog: told,
}));
// Answers an options sheet by its title: choices maps the title to the option's text, and the
// result is an array holding that option's index. A text that isn't among the options gives -1, so
// a choice has to match the label exactly.
vi.mock("@/base-ui/sheet/options-sheet", () => ({
  showOptionsBottomSheet: async ({ title, options }: { title: string; options: string[] }) => [
    options.indexOf(choices[title]!),
  ],
}));
vi.mock("@/charge/sheet/bloc/sheet-pages", () => ({ sheetPages: { pay } }));
vi.mock("./dentistry-remark-input-page", () => ({ DentistryRemarkInputPage: { show: remarks } }));
vi.mock("./reserve-date", () => ({ chooseReserveDate: dates }));
vi.mock("../summary/registration-success-dialog", () => ({
  RegistrationSuccessDialog: { show: vi.fn() },
  RegistrationSuccessDialogType: {},
}));

failOnLeaks();
/**
 * Sheets opened during a test, collected so that afterEach can dispose of them even when the test
 * fails halfway.
 */
const open: RegistrationInvoicePageBloc[] = [];
/**
 * The cashier's session from beforeEach. It stays usable for requests after a test has signed in
 * as somebody else.
 */
let colleague: Awaited<ReturnType<typeof signInAs>>;
/**
 * Months count from 0 in Date, so 2 is March: today is 10 March 2026 and tomorrow the 11th.
 */
const today = new Date(2026, 2, 10);
const tomorrow = new Date(2026, 2, 11);

// Only Date is faked. Real timers keep running, which the polling in vi.waitFor and the
// asynchronous work of the blocs depend on. The default choices and the positive answer to
// questions are set again here, because tests overwrite them.
beforeEach(async () => {
  // a Tuesday morning
  vi.useFakeTimers({ toFake: ["Date"], now: new Date(2026, 2, 10, 10, 20) });
  resetHost();
  vi.clearAllMocks();
  asked.mockResolvedValue(DialogIndex.positive);
  Object.assign(choices, { 选择科室: "中医科", 选择医生: "林知远", 选择号种: "专家门诊" });
  colleague = await signInAs("cashier");
});
afterEach(async () => {
  // splice(0) empties the list while handing out its blocs, so the next test doesn't dispose of
  // them again. The sheets go before the sign-out, while their session still exists.
  for (const bloc of open.splice(0)) bloc.dispose();
  await signOut();
  vi.restoreAllMocks();
  vi.useRealTimers();
});

/**
 * Polls the current state until the condition holds. It looks at states and not at events, so a
 * condition that is already true returns at once; a test must therefore wait for something that
 * its last request really changes.
 */
const when = (bloc: RegistrationInvoicePageBloc, isSo: (state: State) => unknown) =>
  vi.waitFor(() => expect(isSo(bloc.currentState)).toBeTruthy());
async function opened(options: RegistrationSheetOptions = {}): Promise<RegistrationInvoicePageBloc> {
  const bloc = new RegistrationInvoicePageBloc(options);
  open.push(bloc);
  // The end of loading isn't enough: the doctors' categories have to be there too, since the fee
  // steps of the tests build on them.
  await when(bloc, ({ loading, doctorRegistrationCategoriesList: rules }) => !loading && rules.length > 0);
  return bloc;
}
/**
 * Makes a new object per call, so a test can rename the patient or hand him to a second sheet
 * without touching another one.
 */
const newcomer = () => JsonMapper.deserialize(Patient, { name: "季小舟", sex: "男", mobile: "13900000099" });
/** Opens a new registration with 林知远 as the doctor. */
async function newSheet(options?: RegistrationSheetOptions): Promise<RegistrationInvoicePageBloc> {
  const bloc = await opened({ patient: newcomer(), ...options });
  // The mocked options sheet picks the doctor from choices. Waiting for the fee of 15 as well as
  // the name makes sure that his terms have arrived before the test goes on.
  bloc.requestModifyRegistrationDoctor();
  await when(bloc, ({ line, pay: fee }) => line.doctorName === "林知远" && fee.fee === 15);
  return bloc;
}
/**
 * Presses finish and returns what the page was popped with. If the page was popped earlier in the
 * same test, navigator.pop has to be cleared first; otherwise the wait ends at once and the
 * earlier registration is returned.
 */
async function finished(bloc: RegistrationInvoicePageBloc): Promise<RegistrationDetail> {
  bloc.requestFinishRegistration();
  await vi.waitFor(() => expect(navigator.pop).toHaveBeenCalled());
  return navigator.pop.mock.lastCall![0];
}

test("a patient who is here gets the next number, and the fee is taken at once", async () => {
  const bloc = await newSheet();
  await when(bloc, ({ line }) => line.orderNo);
  // Remembered before the category and the fee change, to show that neither of them costs the
  // patient the number he was offered.
  const { orderNo } = bloc.currentState.line;
  bloc.requestModifyRegistrationCategory();
  // The default choice for the category, 专家门诊, raises the fee from 15 to 30. The manual 25 then
  // replaces it and is the amount handed to the payment page.
  await when(bloc, ({ pay: fee }) => fee.fee === 30);
  bloc.requestModifyRegistrationFee(25);
  await when(bloc, ({ pay: fee }) => fee.receivable === 25);

  const saved = await finished(bloc);
  expect(saved.registrationFormItem).toMatchObject({ orderNo, statusV2: RegistrationStatusV2.waitingDiagnose });
  expect(pay).toHaveBeenCalledOnce();
  expect(pay.mock.lastCall![0].chargePayData).toMatchObject({ receivableFee: 25 });
});

test("a department that was switched to among the shifts stays, without the doctor of the former one", async () => {
  const bloc = await newSheet();
  // Looks for a department in which 林知远 doesn't work, so that keeping him after the switch would
  // be plainly wrong.
  const other = bloc.currentState.departments.find(
    ({ doctors }) => !doctors?.some(({ doctorName }) => doctorName === "林知远"),
  )!;
  choices.选择科室 = other.departmentName!;
  // Runs the real bloc of the shifts page on the sheet's own registration item, switches the
  // department there and leaves without returning a shift. The new department has to reach the
  // sheet although no shift was picked.
  navigator.navigateToPage.mockImplementationOnce(async ({ props }) => {
    const shifts = new RegistrationAppointmentDoctorListPageBloc(props.registrationFormItem);
    await vi.waitFor(() => expect(shifts.currentState.loading).toBe(false));
    shifts.requestModifyDepartment();
    await vi.waitFor(() => expect(shifts.currentState.department.departmentId).toBe(other.departmentId));
    shifts.dispose();
  });
  bloc.requestChooseShift();
  await vi.waitFor(() => expect(bloc.currentState.line.doctorName).not.toBe("林知远"));
  expect(bloc.currentState.line.departmentId).toBe(other.departmentId);
});

test("what is missing is marked and shown, and nothing is stored", async () => {
  const bloc = await opened();
  // Collects the scroll targets from the stream, because such a state is passing and could already
  // be replaced when currentState is read. The exact comparison below also proves that the sheet
  // scrolls once, to the patient, and to no second field.
  const shown: string[] = [];
  const states = bloc.state.subscribe((state) => {
    if (state instanceof ScrollToErrorViewState) shown.push(state.focusKey);
  });
  bloc.requestFinishRegistration();
  await when(bloc, ({ showErrorHint }) => showErrorHint);
  states.unsubscribe();
  expect(shown).toEqual(["registration_patient"]);
  expect(navigator.pop).not.toHaveBeenCalled();
});

test("an appointment needs a day on which the doctor can be booked", async () => {
  const bloc = await newSheet();
  // Turns the registration into an appointment. Without a day, finishing may only set the error
  // hint; the page stays open and the same sheet is corrected in the steps below.
  bloc.requestModifyRegistrationType(true);
  await when(bloc, ({ line }) => line.isReserved);
  bloc.requestFinishRegistration();
  await when(bloc, ({ showErrorHint }) => showErrorHint);

  // a day in the past can't be chosen
  dates.mockResolvedValueOnce(new Date(2026, 2, 1));
  bloc.requestModifyReserveDate();
  await vi.waitFor(() => expect(told).toHaveBeenCalledWith("提示", expect.stringContaining("不能早于今天")));
  // The refused 1 March lies nine days before today. With tomorrow chosen, the sheet fills in the
  // morning from 08:30 to 12:00 and its first number, after which it can be finished.
  dates.mockResolvedValueOnce(tomorrow);
  bloc.requestModifyReserveDate();
  await when(bloc, ({ timeText }) => timeText === "上午 08:30 ~ 12:00 01号");
  const saved = await finished(bloc);
  expect(saved.registrationFormItem).toMatchObject({ statusName: "待签到", reserveStart: "08:30" });
  // the fee of an appointment is only charged when the patient arrives
  expect(pay).not.toHaveBeenCalled();
});

test("an appointment for the afternoon stays one on another day, whenever it is made", async () => {
  await signInAs("owner");
  // At 20:20 the present part of the day is the evening, which must not leak into an appointment
  // for another day.
  vi.setSystemTime(new Date(2026, 2, 10, 20, 20));
  const offers = vi.spyOn(RegistrationAgent, "getDoctorOrderNo");
  const bloc = await opened({ patient: newcomer(), doctorId: examplePeople.owner.id });
  bloc.requestModifyRegistrationType(true);
  // Chooses a day and waits until its place has arrived. Without the check on isPlaceAwaited, the
  // number could still be the one offered for the former day.
  const choose = async (day: Date, timeOfDay: string) => {
    dates.mockResolvedValueOnce(day);
    bloc.requestModifyReserveDate();
    await when(bloc, ({ line, isPlaceAwaited }) => line.reserveDate?.getDate() === day.getDate() && !isPlaceAwaited);
    expect(bloc.currentState.line).toMatchObject({ timeOfDay, orderNo: expect.any(Number) });
  };
  await choose(tomorrow, "上午");
  expect(offers.mock.lastCall![0]).not.toMatchObject({ timeOfDay: "晚上" });
  // From here on the afternoon is the user's own choice, so the move from the 11th to the 12th has
  // to keep it instead of falling back to the morning that the first choice produced.
  choices.选择时段 = "下午 12:00-18:00";
  bloc.requestModifyTimeOfDay();
  await when(bloc, ({ line, isPlaceAwaited }) => line.timeOfDay === "下午" && !isPlaceAwaited);
  await choose(new Date(2026, 2, 12), "下午");
});

test("a remark leaves the patient the number on his slip, also one outside the schedule", async () => {
  // At 21:00 the registration is stored as an additional one, which the assertion on isAdditional
  // confirms before the sheet is opened again.
  vi.setSystemTime(new Date(2026, 2, 10, 21));
  const saved = await finished(await opened({ patient: newcomer(), doctorId: examplePeople.doctor.id }));
  expect(saved.registrationFormItem!.isAdditional).toBe(1);
  const bloc = await opened({ id: saved.id });
  const change = vi.spyOn(RegistrationAgent, "updateRegistration");
  // The first finish has already popped a page, so the mock is cleared before finished is used
  // again. The number in the update request must equal the stored one and not be drawn anew.
  navigator.pop.mockClear();
  await finished(bloc);
  expect(change.mock.lastCall![1].registrationFormItem!.orderNo).toBe(saved.registrationFormItem!.orderNo);
});

test("a registration is changed with its pre-diagnosis; one that was cancelled can be booked again", async () => {
  const { id } = await finished(await newSheet());
  const bloc = await opened({ id });
  // The record is taken from the open sheet and completed, so the fields it already holds go back
  // with the new complaint.
  const record = bloc.currentState.detail.preDiagnosis;
  bloc.requestModifyMedicalRecordCard(Object.assign(record, { chiefComplaint: "咳嗽3天" }));
  choices["选择初诊/复诊"] = "复诊";
  bloc.requestModifyRevisitStatus();
  await when(bloc, ({ hasChange, detail }) => hasChange && detail.revisitStatus === RegistrationRevisitStatus.again);
  navigator.pop.mockClear();
  expect(await finished(bloc)).toMatchObject({ id, chiefComplaint: "咳嗽3天", revisitStatus: 2 });

  // Cancels the registration through the agent and not through the sheet, then opens it afresh.
  // Booking it again raises a question titled 该号已取消, which the default positive answer from
  // beforeEach accepts.
  await DentistryAgent.putManageRegistrationStatus(id!, RegistrationStatusV2.canceled);
  const again = await opened({ id });
  again.requestModifyRegistrationDoctor();
  choices.选择医生 = "不指定医生";
  await when(again, ({ hasChange, line }) => hasChange && line.orderNo);
  navigator.pop.mockClear();
  expect((await finished(again)).registrationFormItem).toMatchObject({ statusName: "待诊", doctorName: "不指定医生" });
  expect(asked.mock.lastCall?.[0]).toBe("该号已取消");
});

test("after the visit only the kind of visit can still be corrected, with the upgraded registration", async () => {
  const { rows = [] } = await RegistrationAgent.getRegistrationList({ date: today, limit: 100 });
  // Takes a visit of today that is already over. Its sheet opens locked, including the kind of
  // visit.
  const seen = rows.find(({ registrationFormItem: line }) => line!.statusV2 === RegistrationStatusV2.diagnosed)!;
  const bloc = await opened({ id: seen.id });
  expect(bloc.currentState).toMatchObject({ canEdit: false, disabledMR: true, disabledEditRevisitStatus: true });
  // The upgraded registration is switched on after opening, and the assertions above have recorded
  // the locked state without it.
  vi.spyOn(userCenter, "isAllowedRegUpgrade", "get").mockReturnValue(true);
  const { first, again } = RegistrationRevisitStatus;
  // Picks the opposite of the stored kind. If the record says first, the test chooses 复诊; choosing
  // the same kind again would leave hasChange false and the wait below would time out.
  const other = seen.revisitStatus === first ? again : first;
  choices["选择初诊/复诊"] = other === first ? "初诊" : "复诊";
  bloc.requestModifyRevisitStatus();
  await when(bloc, ({ hasChange }) => hasChange);
  expect(await finished(bloc)).toMatchObject({ id: seen.id, revisitStatus: other });
});

test("the next visit can be booked with the doctors of the consultation", async () => {
  const patient = JsonMapper.deserialize(Patient, { id: examplePatients.worker.id, name: "张伟" });
  const { doctor } = examplePeople;
  // The assistant list names a single doctor, so the sheet may offer him and the entry without a
  // doctor, nobody else. The appointment is preset although the test never asks for one.
  const bloc = await opened({ patient, source: 3, doctorId: doctor.id, assistantList: [doctor.id] });
  const { line, departments } = bloc.currentState;
  const offered = departments.flatMap(({ doctors = [] }) => doctors.map(({ doctorName }) => doctorName));
  expect(line).toMatchObject({ isReserved: 1, doctorName: "林知远" });
  // A doctor can be listed in several departments; the Set reduces the names to distinct ones
  // before they are compared.
  expect([...new Set(offered)]).toEqual(["不指定医生", "林知远"]);
});

test("a fee that the manager has agreed on doesn't keep the front desk from changing the rest", async () => {
  await signInAs("manager");
  const bloc = await newSheet();
  const create = vi.spyOn(RegistrationAgent, "createRegistration");
  // The manager sets 7 in place of the usual 15, and finish follows without waiting for the new
  // fee to show in the state.
  bloc.requestModifyRegistrationFee(7);
  const { id, registrationFormItem } = await finished(bloc);
  // saving waits until the discounts are calculated
  expect(create.mock.lastCall![0].pay).toEqual({ fee: 7, receivable: 7, memberId: "" });

  await signInAs("cashier");
  const { world } = await developmentService();
  // Writes the clinic's setting directly into the service's store: with the value 0 the cashier
  // may not bargain.
  world.store(Properties).write("clinic", "clinic-riverside", "chargeConfig.reservationRegisteredBargainSwitch", 0);
  const change = (fee: number) =>
    DentistryAgent.modifyRegistrationManage(id!, { registrationFormItem, visitSourceRemark: "轮椅", pay: { fee } });
  // Sending the agreed 7 unchanged passes along with the remark, while 6 would be a new bargain
  // and is refused with 403. The rule thus looks at whether the fee differs, not at whether it is
  // present.
  expect(await change(7)).toMatchObject({ isSuccess: 1 });
  await expect(change(6)).rejects.toMatchObject({ code: 403 });
});

test("the last doctor's fee isn't stored because the next one's couldn't be had", async () => {
  const bloc = await opened({ patient: newcomer() });
  // The spy is set after opening, so the single failure hits the request that follows the choice
  // of the doctor and not one made while loading.
  const terms = vi
    .spyOn(RegistrationAgent, "getRegistrationDoctorEnableCategories")
    .mockRejectedValueOnce(new Error("away"));
  bloc.requestModifyRegistrationDoctor();
  // Waits for the failure to settle too; the name alone could appear while the request is still
  // under way. The bill must then carry the 15 of the chosen doctor.
  await when(bloc, ({ line }) => line.doctorName === "林知远" && terms.mock.settledResults.length > 0);
  expect((await finished(bloc)).chargeSheet!.chargeForms![0]!.totalPrice).toBe(15);
});

test("another patient is registered without the former one's member card", async () => {
  const { id, name } = examplePatients.hypertensive;
  const bloc = await newSheet({ patient: JsonMapper.deserialize(Patient, { id, name }) });
  // Puts the first patient's card on the sheet, and the next line waits until it is there, so that
  // there is something to lose when the patient is replaced.
  bloc.requestUpdateMemberCard({ id });
  await when(bloc, ({ pay: fee }) => fee.memberId === id);
  bloc.requestModifyRegistrationPatient(newcomer());
  const create = vi.spyOn(RegistrationAgent, "createRegistration");
  await finished(bloc);
  // Compares the whole pay object, so a card id left over from the former patient would fail here,
  // as would a price that had been reckoned with his card.
  expect(create.mock.lastCall![0].pay).toEqual({ fee: 15, receivable: 15, memberId: "" });
});

test("no payment opens when a colleague has begun with the bill a moment before", async () => {
  const { id } = await finished(await newSheet());
  const bloc = await opened({ id });
  // Saving the new registration has opened a payment already, so that call is cleared before the
  // sheet is opened and charged again.
  pay.mockClear();
  const { world } = await developmentService();
  const { order } = world.store(Registrations).find("clinic-riverside", id)!;
  // Taken before the spy replaces the method; calling it through the agent inside the mock would
  // otherwise reach the spy.
  const { postPatientOrderLock: lock } = PatientOrderAgent;
  vi.spyOn(PatientOrderAgent, "postPatientOrderLock").mockImplementationOnce((...request) => {
    const nurse = world.store(People).employee(examplePeople.nurse.id)!;
    const { chargeSheet } = PatientOrderLockType;
    // The nurse gets the lock between the press of the button and the arrival of the sheet's own
    // request. That request then goes to the service for real and meets the conflict, which has to
    // stop the payment and name her.
    world.store(PatientOrderLocks).take(order, chargeSheet, nurse, PatientOrderBusinessScene.CHARGE_SHEET_PAY);
    return lock.apply(PatientOrderAgent, request);
  });
  bloc.requestChargeRegistrationFee();
  await vi.waitFor(() => expect(told).toHaveBeenCalledWith("操作失败", expect.stringContaining("赵雨桐正在收费")));
  expect(pay).not.toHaveBeenCalled();
});

test("a failed saving keeps the chosen place, unless somebody else has it now", async () => {
  const place = { reserveDate: tomorrow, timeOfDay: "上午", orderNo: 7 };
  const options = { patient: newcomer(), doctorId: examplePeople.doctor.id, place };
  // Both sheets hold number 7 of tomorrow morning before either is saved. The second patient has
  // another name, so the two bookings can't be mistaken for each other.
  const [one, other] = [
    await opened(options),
    await opened({ ...options, patient: Object.assign(newcomer(), { name: "季大舟" }) }),
  ];
  vi.spyOn(RegistrationAgent, "createRegistration").mockRejectedValueOnce(new Error("away"));
  // Shadows the mock for questions of the same name; here it watches the requests for a free
  // number that follow the failed saving.
  const asked = vi.spyOn(RegistrationAgent, "getDoctorOrderNo");
  one.requestFinishRegistration();
  // The first attempt never reached the service. Once the number request has been answered, the
  // sheet must still hold 7, which the second attempt then stores.
  await vi.waitFor(() => expect(asked).toHaveResolved());
  expect((await finished(one)).registrationFormItem!.orderNo).toBe(7);

  other.requestFinishRegistration();
  // Now 7 really is taken, by the first sheet. The second one gets number 1 instead and tells the
  // user why, without storing the new number unasked.
  await when(other, ({ line }) => line.orderNo === 1);
  expect(told).toHaveBeenLastCalledWith("操作失败", expect.stringContaining("已被占用"));
});

test.each([
  ["by order numbers", ["cashier"], examplePeople.doctor.id],
  ["with the upgraded registration", ["dentist"], examplePeople.dentist.id],
] as const)("a registration whose answer was lost is made once, %s", async (_, [role], doctorId) => {
  // The role decides which way of saving is tried: the path in the check below ends with
  // registrations for one and with registrations/manage for the other.
  await signInAs(role);
  const bloc = await opened({ patient: newcomer(), doctorId });
  const { post } = KIVApiNetwork;
  const sent = vi.spyOn(KIVApiNetwork, "post").mockImplementation(async (path, options) => {
    // The request is carried out first and its answer thrown away afterwards, so the service holds
    // the registration although the sheet sees an error.
    const answer = await post.call(KIVApiNetwork, path, options);
    if (/registrations(\/manage)?$/.test(path)) throw new Error("offline");
    return answer as any;
  });
  const saved = await finished(bloc);
  expect(saved).toMatchObject({ patient: { name: "季小舟" }, registrationFormItem: { doctorId } });
  // Exactly one creating request may be sent. The sheet has to find the stored registration by
  // itself, close with it and show no failure.
  expect(sent.mock.calls.filter(([path]) => /registrations(\/manage)?$/.test(path))).toHaveLength(1);
  expect(told).not.toHaveBeenCalled();
});

test("an appointment that never arrived isn't taken for a colleague's at another time", async () => {
  const place = { reserveDate: tomorrow, timeOfDay: "上午", orderNo: 7 };
  const bloc = await opened({ patient: newcomer(), doctorId: examplePeople.doctor.id, place });
  const { createRegistration: create } = RegistrationAgent;
  vi.spyOn(RegistrationAgent, "createRegistration").mockImplementationOnce(
    async ({ registrationFormItem, ...rest }) => {
      // Moves the request to the afternoon, number 20, before storing it. The service then holds a
      // booking for the same patient and doctor at another time, as if a colleague had made it,
      // while the sheet's own for number 7 fails.
      const afternoon = { timeOfDay: "下午", orderNo: 20, reserveTime: { start: "13:30", end: "17:30" } };
      await create({ ...rest, registrationFormItem: Object.assign(registrationFormItem!, afternoon) });
      throw new Error("away");
    },
  );
  bloc.requestFinishRegistration();
  // Patient and doctor agree but the time doesn't, so the sheet has to report the failure instead
  // of closing with the other booking.
  await vi.waitFor(() => expect(told).toHaveBeenCalledWith("操作失败", expect.anything()));
  expect(navigator.pop).not.toHaveBeenCalled();
});

/** Opens an appointment on two phones. The second one belongs to a colleague, whose page hears of nothing. */
async function openedTwice() {
  const place = { reserveDate: tomorrow, timeOfDay: "上午", orderNo: 7 };
  const { id } = await finished(await opened({ patient: newcomer(), doctorId: examplePeople.doctor.id, place }));
  const bloc = await opened({ id });
  // Creating the appointment popped a page; clearing the mock lets the tests use finished for the
  // sheet returned here.
  navigator.pop.mockClear();
  const { registrationFormItem: line } = await RegistrationAgent.getRegistrationDetail(id!);
  // Gives the appointment another number on its original day. The request is sent with the
  // colleague's session, bypassing the agents that the open sheet uses.
  const move = (orderNo: number) =>
    colleague.put(`registrations/${id}`, { registrationFormItem: { ...dayOf(line), orderNo } });
  return { bloc, id: id!, move };
}
/**
 * Enters a visit remark and resolves once the sheet counts it as a change. The text has to be
 * queued before the request, because the mocked input page takes its answer from there.
 */
const remark = (bloc: RegistrationInvoicePageBloc, text: string) => {
  remarks.mockResolvedValueOnce(text);
  bloc.requestModifyRegistrationVisitSourceRemark();
  return when(bloc, ({ hasChange }) => hasChange);
};

test("a remark leaves the patient where a colleague has moved him; to move him too is asked first", async () => {
  const { bloc, id, move } = await openedTwice();
  await remark(bloc, "轮椅");
  // Comes after the remark, so the sheet still shows number 7 when it is finished. As the user
  // didn't touch the place, the colleague's 9 wins and the remark is added without a question.
  await move(9);
  expect(await finished(bloc)).toMatchObject({ visitSourceRemark: "轮椅", registrationFormItem: { orderNo: 9 } });
  expect(asked).not.toHaveBeenCalled();

  const other = await opened({ id });
  // This time the user moves the patient as well, to the afternoon, and the colleague then to
  // number 10. Both changed the place, so the sheet has to ask.
  choices.选择时段 = "下午 12:00-18:00";
  other.requestModifyTimeOfDay();
  await when(other, ({ line, hasChange }) => hasChange && line.timeOfDay === "下午" && line.orderNo);
  await move(10);
  // Overrides the default positive answer once. Declining must leave the colleague's number 10
  // stored.
  asked.mockResolvedValueOnce(DialogIndex.negative);
  other.requestFinishRegistration();
  await vi.waitFor(() => expect(asked.mock.lastCall?.[0]).toBe("预约已在别处修改"));
  expect((await RegistrationAgent.getRegistrationDetail(id)).registrationFormItem!.orderNo).toBe(10);
});

test("texts and pictures that a colleague has added stay beside one's own", async () => {
  const { bloc, id } = await openedTwice();
  const record = bloc.currentState.detail.preDiagnosis;
  const pictures = (...urls: string[]) => ({ preDiagnosisAttachments: urls.map((url) => ({ url })) });
  // The sheet's own picture and complaint are entered first; the colleague's arrive at the service
  // before the sheet is finished.
  bloc.requestModifyMedicalRecordCard(Object.assign(record, pictures("tongue.jpg"), { chiefComplaint: "发热" }));
  await when(bloc, ({ hasChange }) => hasChange);
  await colleague.put(`registrations/manage/${id}/pre-diagnosis`, {
    ...pictures("report.jpg"),
    chiefComplaint: "咽痛",
  });
  await finished(bloc);
  const stored = await RegistrationAgent.getRegistrationDetail(id);
  // The merged record starts with the colleague's entries, which were stored first: report.jpg
  // before tongue.jpg, and 咽痛 before 发热.
  expect(stored).toMatchObject({ ...pictures("report.jpg", "tongue.jpg"), chiefComplaint: "咽痛；发热" });
});

test("an appointment that a colleague has withdrawn doesn't come back with a remark", async () => {
  const { bloc, id } = await openedTwice();
  await remark(bloc, "轮椅");
  const { canceled } = RegistrationStatusV2;
  // The sheet still believes that the appointment stands when it is finished with the remark.
  await colleague.put(`registrations/manage/${id}/status-v2`, { targetStatus: canceled });
  bloc.requestFinishRegistration();
  await vi.waitFor(() => expect(told).toHaveBeenCalledWith("修改未保存", expect.stringContaining("已取消")));
  // Besides the message, the sheet has to take over the cancelled status, and the service must
  // still hold it, so that the remark hasn't revived the appointment.
  expect(bloc.currentState.line.statusV2).toBe(canceled);
  expect((await RegistrationAgent.getRegistrationDetail(id)).registrationFormItem!.statusV2).toBe(canceled);
  expect(navigator.pop).not.toHaveBeenCalled();
});

test("an open registration follows the visit", async () => {
  const { id } = await finished(await opened({ patient: newcomer(), doctorId: examplePeople.doctor.id }));
  const bloc = await opened({ id, type: RegistrationInvoiceType.dialog });
  const { world } = await developmentService();
  const { consultation } = world.store(Registrations).find("clinic-riverside", id)!;
  // The store is changed before the message goes out, so a reload caused by the message finds the
  // finished visit.
  world.store(Consultations).setStatus(consultation!, OutpatientInvoiceStatus.visited);
  onlineMessageManager.outpatientMsgObserver.next({ id: consultation!.id });
  await when(bloc, ({ line }) => line.statusName === "已诊");
});

test("who comes a day early is seen today", async () => {
  const place = { reserveDate: tomorrow, timeOfDay: "上午", orderNo: 7 };
  const { id } = await finished(await opened({ patient: newcomer(), doctorId: examplePeople.doctor.id, place }));
  const bloc = await opened({ id });
  // The appointment is for tomorrow, yet signing in is offered today.
  expect(bloc.currentState.canSignIn).toBe(true);
  // the request works, but its reply is lost
  const signIn = DentistryAgent.completeSignInRegistration.bind(DentistryAgent);
  vi.spyOn(DentistryAgent, "completeSignInRegistration").mockImplementationOnce(async (sheetId) => {
    await signIn(sheetId);
    throw new Error("offline");
  });
  bloc.requestSignIn();
  await when(bloc, ({ line }) => line.statusName === "待诊");
  // After the lost reply, the sheet must show what the service did: the day is now today, and the
  // booked 11 March is kept in oldReserveInfo.
  const { reserveDate, oldReserveInfo } = bloc.currentState.line;
  expect(reserveDate!.toDateString()).toBe(today.toDateString());
  expect(oldReserveInfo).toMatchObject({ reserveDate: "2026-03-11", reason: 1 });
});

test("who is withdrawn while his fee is taken wasn't signed in", async () => {
  const place = { reserveDate: tomorrow, timeOfDay: "上午", orderNo: 7 };
  const { id } = await finished(await opened({ patient: newcomer(), doctorId: examplePeople.doctor.id, place }));
  const bloc = await opened({ id });
  vi.mocked(RegistrationSuccessDialog.show).mockClear();
  // The single mocked payment is still unused at this point, because saving an appointment doesn't
  // open one. It runs during signing in and withdraws the appointment before it returns.
  pay.mockImplementationOnce(async () => {
    await colleague.put(`registrations/manage/${id}/status-v2`, { targetStatus: RegistrationStatusV2.canceled });
  });
  bloc.requestSignIn();
  await vi.waitFor(() => expect(toast).toHaveBeenCalledWith("该号已在别处退号", { warning: true }));
  expect(bloc.currentState.line.statusName).toBe("已取消");
  // The mock was cleared before signing in, so no earlier dialog can blur this check: the return
  // from the payment doesn't count as a success when the status has changed meanwhile.
  expect(RegistrationSuccessDialog.show).not.toHaveBeenCalled();
});

test("a change that the service hasn't stored isn't reported as saved", async () => {
  await signInAs("owner");
  const patient = newcomer();
  const bloc = await opened({ id: (await finished(await opened({ patient, doctorId: examplePeople.owner.id }))).id });
  navigator.pop.mockClear();
  // The request resolves without an error but reports isSuccess 0. The sheet has to read the
  // answer and not take a resolved promise for a stored change.
  vi.spyOn(DentistryAgent, "modifyRegistrationManage").mockResolvedValueOnce({ isSuccess: 0 });
  bloc.requestFinishRegistration();
  await vi.waitFor(() => expect(told).toHaveBeenCalledWith("操作失败", expect.stringContaining("没有保存")));
  expect(navigator.pop).not.toHaveBeenCalled();
});

test("an unpaid fee is charged when signing in, and a paid one isn't charged again", async () => {
  const { rows = [] } = await RegistrationAgent.getRegistrationList({ date: today, limit: 100 });
  // The order matters. pay isn't cleared between the rounds, so the visitor, whose fee is paid,
  // comes first with 0 calls, and the baby then brings the count to 1.
  for (const [patientId, isAsked] of [
    [examplePatients.visitor.id, false],
    [examplePatients.baby.id, true],
  ] as const) {
    const { id } = rows.find(
      ({ patient, registrationFormItem: line }) => patient!.id === patientId && line!.isReserved,
    )!;
    const bloc = await opened({ id });
    // Cleared in both rounds; otherwise the second wait would be met by the first patient's
    // dialog.
    vi.mocked(RegistrationSuccessDialog.show).mockClear();
    bloc.requestSignIn();
    await vi.waitFor(() => expect(RegistrationSuccessDialog.show).toHaveBeenCalled());
    expect(pay).toHaveBeenCalledTimes(isAsked ? 1 : 0);
  }
});

test("if the clinic requires a schedule, a doctor who works now has to be chosen", async () => {
  await signInAs("director");
  // Without a doctor, the doctor is among the missing fields. With the director chosen at 10:20
  // nothing is missing, and at 20:00, outside his hours, the time alone is.
  const bloc = await opened({ patient: newcomer() });
  expect(missingFields(bloc.currentState)).toContain(RequiredField.doctor);
  const present = await opened({ patient: newcomer(), doctorId: examplePeople.director.id });
  // The part of the day arrives after loading, and the missing fields depend on it, so it is
  // awaited before they are read.
  await when(present, ({ line }) => line.timeOfDay);
  expect(missingFields(present.currentState)).toEqual([]);
  vi.setSystemTime(new Date(2026, 2, 10, 20));
  const gone = await opened({ patient: newcomer(), doctorId: examplePeople.director.id });
  await when(gone, ({ line }) => line.timeOfDay === "晚上");
  expect(missingFields(gone.currentState)).toEqual([RequiredField.time]);
});

test("by order numbers everybody can be registered, whoever is free first", async () => {
  await signInAs("manager", "lakeside");
  // The spy stands before the sheet opens, to count a request made while loading. The expected
  // count of 0 shows that this clinic's sheet does without these settings, which would be refused
  // here.
  const settings = vi.spyOn(DentistryAgent, "queryDentistryRegistrationConfig").mockRejectedValue(new Error("not his"));
  const bloc = await opened({ patient: newcomer() });
  const { currentDepartmentDoctors: doctors, isAccuratePart, isFlexibleMode } = bloc.currentState;
  expect(doctors.map(({ doctorName }) => doctorName)).toEqual(["不指定医生", "曾慕白"]);
  expect([isAccuratePart, isFlexibleMode, settings.mock.calls.length]).toEqual([true, false, 0]);
  expect((await finished(bloc)).registrationFormItem).toMatchObject({ doctorName: "不指定医生", isReserved: 0 });
});

test("where any time can be booked, a patient who is already here is registered for now", async () => {
  await signInAs("dentist");
  const sent = vi.spyOn(DentistryAgent, "saveRegistrationManage");
  await finished(await opened({ patient: newcomer(), doctorId: examplePeople.dentist.id }));
  // Now is 10:20, so the registration is sent with the half hour that begins at this moment, 10:20
  // to 10:50 today, without the user having picked a time.
  const { reserveDate, reserveTime } = sent.mock.lastCall![0].registrationFormItem!;
  expect([reserveDate!.toDateString(), reserveTime]).toEqual([today.toDateString(), new Range("10:20", "10:50")]);
});

test("a patient's own request is agreed to with what stands on the sheet", async () => {
  const { registrationSheetId: id } = (await RegistrationAgent.getRegistrationQueryNearestCreated(
    examplePatients.elder.id,
  ))!;
  // Opened from the patient chat, finishing answers the patient's request through the audit call
  // instead of storing an ordinary change.
  const bloc = await opened({ id, source: RegistrationPageSourceType.patientChat });
  const answer = vi.spyOn(RegistrationAgent, "putRegistrationPatientManageAudit");
  await finished(bloc);
  const [, { registrationFormItem: item, ...others }] = answer.mock.lastCall!;
  expect(item).toMatchObject({ reserveDate: "2026-03-11", doctorName: "林知远", isReserved: 1 });
  // The answer carries the ids of the products in place of the product records, so both the one id
  // and the absence of the records are checked.
  expect(item!.registrationProductIds).toHaveLength(1);
  expect(item).not.toHaveProperty("registrationProducts");
  expect(others).toMatchObject({ auditStatus: PatientRegAuditStatus.processed, pay: { memberId: "" } });
});

test("nobody agrees to a day that has passed since the patient asked for it", async () => {
  const { registrationSheetId: id } = (await RegistrationAgent.getRegistrationQueryNearestCreated(
    examplePatients.elder.id,
  ))!;
  // The request is for 11 March, as the test above shows, and it is now the morning of the 12th.
  // Finishing has to warn and leave the choice of a new day to the user.
  vi.setSystemTime(new Date(2026, 2, 12, 8));
  const bloc = await opened({ id, source: RegistrationPageSourceType.patientChat });
  bloc.requestFinishRegistration();
  await vi.waitFor(() => expect(toast).toHaveBeenLastCalledWith("申请的时间已过，请重新选择", { warning: true }));
  dates.mockResolvedValue(new Date(2026, 2, 13));
  bloc.requestModifyReserveDate();
  // Waits for the number as well as the day; finishing earlier would meet a sheet without a place
  // on the 13th.
  await when(bloc, ({ line }) => line.reserveDate?.getDate() === 13 && line.orderNo);
  expect((await finished(bloc)).registrationFormItem).toMatchObject({ statusName: "待签到" });
});

test("once a colleague has agreed to a request, changes are stored as changes, and nobody agrees to it again", async () => {
  const { registrationSheetId: id } = (await RegistrationAgent.getRegistrationQueryNearestCreated(
    examplePatients.elder.id,
  ))!;
  const answer = vi.spyOn(RegistrationAgent, "putRegistrationPatientManageAudit");
  // Two sheets show the same open request. One gets a remark, the other stays as it is, and both
  // are loaded before the colleague agrees.
  const sheets = [0, 1].map(() => opened({ id, source: RegistrationPageSourceType.patientChat }));
  const [changed, unchanged] = await Promise.all(sheets);
  remarks.mockResolvedValueOnce("坐轮椅来");
  changed!.requestModifyRegistrationVisitSourceRemark();
  await when(changed!, ({ hasChange }) => hasChange);
  const { registrationFormItem: line } = await RegistrationAgent.getRegistrationDetail(id!);
  // Sent directly with the colleague's session, so it doesn't count as a call of the spied audit
  // method.
  await colleague.put(`registrations/manage/${id}/audit`, {
    auditStatus: PatientRegAuditStatus.processed,
    registrationFormItem: { ...dayOf(line!), orderNo: 5 },
  });
  unchanged!.requestFinishRegistration();
  // The sheet without changes has nothing to store: it loads the colleague's number 5, says that
  // the request is settled and stays open.
  await when(unchanged!, ({ line: { orderNo } }) => orderNo === 5);
  expect(toast).toHaveBeenLastCalledWith("该预约申请已处理", { warning: true });
  expect(navigator.pop).not.toHaveBeenCalled();
  // The sheet with the remark saves it as an ordinary change. The last assertion covers both
  // sheets: neither has answered the request a second time.
  expect((await finished(changed!)).visitSourceRemark).toBe("坐轮椅来");
  expect(toast).toHaveBeenLastCalledWith("保存成功", { success: true });
  expect(answer).not.toHaveBeenCalled();
});
