/*
 * Drives the bloc of the therapy sheet against the development service, without rendering a page.
 * Navigation, dialogs and the pickers for treatments and days are replaced by mocks, through which
 * a test makes its choices and reads what the user was told. Most tests save an appointment with
 * `newOne` and `saved`, then open it again by id to see what the service has kept. Requests aren't
 * awaited; `until` and `when` poll for their effect instead.
 */
import { examplePatients } from "@service/world/patients/example-patients";
import { exampleClinics, examplePeople } from "@service/world/people/example-people";
import { Registrations } from "@service/world/registration/registrations";
import { failOnLeaks } from "@testing/leaks";
import { signInAs, signOut } from "@testing/sign-in";
import { developmentService, resetHost } from "@testing/toolkit";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { DialogIndex } from "@/base-ui/dialog/dialog-buttons";
import { Range } from "@/base-ui/utils/collections";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { Patient } from "@/data/patient/patient";
import { OutpatientAgent } from "@/outpatient/data/outpatient-agent";
import { ClinicAgent } from "@/user-center/clinic-agent";
import { DentistryAgent } from "../data/dentistry-agent";
import { openRequest } from "../data/open-request";
import {
  DEFAULT_DOCTOR_ID,
  PatientRegAuditStatus,
  RegistrationStatusV2,
  RegistrationType,
} from "../data/registration-codes";
import { appointmentLines } from "../summary/appointment-summary-rows";
import {
  type DentistryAppointmentOptions,
  DentistryTherapyAppointmentInvoicePageBloc as SheetBloc,
} from "./dentistry-therapy-appointment-invoice-page-bloc";
import type { State } from "./dentistry-therapy-sheet-state";
import { TherapyAppointmentAgent } from "./therapy-appointment-agent";

/**
 * `vi.mock` calls are moved above the imports, so the mocks they use have to be created in
 * `vi.hoisted` to exist by then.
 */
const { navigator, told, products, day } = vi.hoisted(() => ({
  navigator: { pop: vi.fn(), navigateToPage: vi.fn() },
  told: vi.fn(),
  products: vi.fn(),
  day: vi.fn(),
}));
vi.mock("@/base-ui/navigator/kiv-navigator", () => ({ KIVNavigator: navigator }));
vi.mock("@/base-ui/toast/toast", () => ({ Toast: { show: vi.fn(async () => true) } }));
vi.mock("@/base-ui/toast/loading-dialog", () => import("@testing/unseen-loading-dialog"));
vi.mock("@/base-ui/dialog/confirm-dialog", async () => ({
  DialogIndex: (await vi.importActual<any>("@/base-ui/dialog/dialog-buttons")).DialogIndex,
  // Questions are answered with yes, so a save never waits for a user.
  showQueryDialog: async () => DialogIndex.positive,
  showConfirmDialog: told,
}));
vi.mock("../sheet/dentistry-search-project", () => ({ DentistrySearchProject: { show: products } }));
vi.mock("../sheet/reserve-date", () => ({ chooseReserveDate: day }));

failOnLeaks();
const open: SheetBloc[] = [];
/**
 * Months count from zero, so 2 is March.
 */
const [today, tomorrow] = [new Date(2026, 2, 10), new Date(2026, 2, 11)];
/**
 * 45 minutes don't fit into one place of half an hour, so choosing this treatment makes an
 * appointment longer.
 */
const massage = [{ id: "massage", displayName: "推拿", serviceDuration: 45 }];

beforeEach(() => {
  // Just `Date` is faked. Timers stay real, because the polling and the loads depend on them.
  vi.useFakeTimers({ toFake: ["Date"], now: new Date(2026, 2, 10, 8, 20) });
  resetHost();
  vi.clearAllMocks();
});
afterEach(async () => {
  // `splice(0)` empties the list while handing out its blocs, so the next test starts with none.
  for (const bloc of open.splice(0)) bloc.dispose();
  await signOut();
  vi.restoreAllMocks();
  vi.useRealTimers();
});

const until = (isSo: () => unknown) => vi.waitFor(() => expect(isSo()).toBeTruthy());
const when = (bloc: SheetBloc, isSo: (state: State) => unknown) => until(() => isSo(bloc.currentState));

async function opened(options: DentistryAppointmentOptions): Promise<SheetBloc> {
  const bloc = new SheetBloc(options);
  // Registered before the wait, so that a bloc whose loading times out is disposed of too.
  open.push(bloc);
  await when(bloc, ({ loading }) => !loading);
  return bloc;
}

/**
 * Without a therapist, `therapist` is `false`, and spreading it adds no `doctorId`.
 */
async function newOne(name: string, reserveDate: Date, start: string, end: string, withTherapist = true) {
  const line = { reserveDate, reserveTime: new Range(start, end) };
  const therapist = withTherapist && { doctorId: examplePeople.visitingTherapist.id };
  const bloc = await opened({ registrationFormItem: { ...line, ...therapist } });
  bloc.requestUpdatePatientInfo(JsonMapper.deserialize(Patient, { name, sex: "男" }));
  return bloc;
}

/** Saves the appointment and returns its id. */
async function saved(bloc: SheetBloc): Promise<string> {
  // Forgets the closing of an earlier sheet, which `until` would otherwise take for this one.
  navigator.pop.mockClear();
  bloc.requestFinishTherapyAppointment();
  await until(() => navigator.pop.mock.lastCall);
  // The sheet closes with the saved appointment as its result, and the id is read from there.
  return navigator.pop.mock.lastCall![0].id;
}

test("with fixed places, a therapy moves to the next that fits, and can overlap its former time", async () => {
  await signInAs("owner");
  products.mockResolvedValue(massage);
  // 09:00 is taken
  const crowded = await newOne("季小舟", tomorrow, "08:30", "09:00");
  expect(crowded.currentState).toMatchObject({ therapistName: "乔一帆", timeText: "08:30-09:00" });
  crowded.requestSearchProduct();
  // The massage takes two places, that is 60 minutes. From 08:30 it would run into the taken
  // 09:00, so it moves to 09:30-10:30.
  await when(crowded, ({ timeText }) => timeText === "09:30-10:30");

  // This booking takes 10:00, which the unsaved `crowded` sheet also covers, so saving that one
  // has to be refused.
  const id = await saved(await newOne("韩青", tomorrow, "10:00", "10:30"));
  crowded.requestFinishTherapyAppointment();
  await until(() => told.mock.lastCall?.[1].includes("该时间已被预约"));

  // The longer therapy covers 10:00-11:00, including the 10:00 place that it holds itself. That
  // place must not count as taken.
  const sheet = await opened({ id });
  sheet.requestSearchProduct();
  await when(sheet, ({ hasChange }) => hasChange);
  await saved(sheet);
  expect(appointmentLines((await opened({ id })).currentState).map(({ title, text }) => `${title} ${text}`)).toEqual([
    ...["医生 乔一帆", "时间 2026-03-11 10:00-11:00", "项目 推拿", "诊室 无", "创建 2026-03-10 08:20"],
  ]);
});

test("a therapy that a colleague has cancelled doesn't come back by saving", async () => {
  const colleague = await signInAs("owner");
  const sheet = await opened({ id: await saved(await newOne("季小舟", tomorrow, "10:00", "10:30")) });
  products.mockResolvedValue(massage);
  sheet.requestSearchProduct();
  await when(sheet, ({ hasChange }) => hasChange);
  const { canceled } = RegistrationStatusV2;
  const { id } = sheet.currentState.detail;
  // The cancellation goes straight to the service, so the open sheet still has the old status when
  // it saves.
  await colleague.put(`registrations/manage/${id}/status-v2`, { targetStatus: canceled });
  sheet.requestFinishTherapyAppointment();
  await until(() => told.mock.lastCall?.[1].includes("已取消"));
  // After the refusal the sheet shows the cancelled state and has dropped its own change.
  await when(sheet, ({ isWithdrawn, hasChange }) => isWithdrawn && !hasChange);
  expect((await opened({ id })).currentState.isWithdrawn).toBe(true);
});

test("a therapy that a patient has asked for is agreed to on the therapists' sheet", async () => {
  await signInAs("owner");
  const id = await saved(await newOne("季小舟", tomorrow, "10:00", "10:30"));
  const { world } = await developmentService();
  const request = world.store(Registrations).find(exampleClinics.single.clinicId, id)!;
  // The record in the service's store is altered directly to turn a saved appointment into a
  // pending request. The same object is read again at the end.
  request.request = PatientRegAuditStatus.pending;
  const opening = vi.spyOn(navigator, "navigateToPage").mockResolvedValue(undefined);
  await openRequest({ registrationSheetId: id, registrationType: RegistrationType.therapyAppointment });
  // The navigation is caught instead of carried out. Its props hold the loader of the page and the
  // options with which the sheet is opened below.
  const { load, pageProps } = opening.mock.lastCall![0].props;
  expect((await load()).name).toBe("DentistryAppointmentInvoicePage");

  const sheet = await opened(pageProps);
  expect(sheet.currentState).toMatchObject({ timeText: "10:00-10:30", canWithdraw: false });
  await saved(sheet);
  // Saving agrees to the request without any message to the user.
  expect([told.mock.calls, request.request]).toEqual([[], PatientRegAuditStatus.processed]);
});

test("where nobody knows who is free, a therapist can still be named", async () => {
  await signInAs("owner");
  // Kept before the spy takes its place; calling the agent's method inside the mock would call the
  // mock again.
  const cells = TherapyAppointmentAgent.getDesignatedTherapyDoctorShiftsList;
  vi.spyOn(TherapyAppointmentAgent, "getDesignatedTherapyDoctorShiftsList").mockImplementation(async (id, day) => {
    if (id === DEFAULT_DOCTOR_ID) throw new Error("无此理疗师");
    return cells(id, day);
  });
  // The failed request for `DEFAULT_DOCTOR_ID` must neither become a load error nor empty the list
  // of therapists.
  const { loadError, currentDepartmentDoctors } = (await opened({})).currentState;
  expect([loadError, currentDepartmentDoctors.length]).toEqual([undefined, 2]);
});

test("the patient's visits are counted only for who may see the history", async () => {
  await signInAs("cashier");
  const patient = JsonMapper.deserialize(Patient, { id: examplePatients.worker.id, name: "张伟" });
  // With the permission the count arrives, which shows that its absence below is due to the
  // permission.
  const allowed = await opened({});
  allowed.requestUpdatePatientInfo(patient);
  await when(allowed, ({ diagnoseCount }) => diagnoseCount !== undefined);

  const config = await ClinicAgent.getEmployeesMeConfig(true);
  config!.employeeDataPermission!.registration!.medicalHistory = 0;
  vi.spyOn(ClinicAgent, "getEmployeesMeConfig").mockResolvedValue(config);
  // The spy is set after the first sheet has loaded its count, so it sees just the calls of the
  // barred one.
  const history = vi.spyOn(OutpatientAgent, "getOutpatientHistoryList");
  const barred = await opened({});
  barred.requestUpdatePatientInfo(patient);
  // Waits until the patient is on the sheet, since checking earlier would pass before a request
  // could have been made.
  await when(barred, ({ detail }) => detail.patient);
  expect(history).not.toHaveBeenCalled();
});

test("where any time can be booked, it is kept on another day; signing in saves the changes", async () => {
  await signInAs("dentist");
  // 12:10 lies off the half hours, so keeping it on another day shows that times aren't moved to
  // fixed places here.
  const id = await saved(await newOne("季小舟", tomorrow, "12:10", "12:40", false));
  const sheet = await opened({ id });
  expect(sheet.currentState).toMatchObject({ therapistName: "不指定理疗师", isCanSignIn: true });
  day.mockResolvedValue(today);
  sheet.requestModifyDate();
  await when(sheet, ({ hasChange }) => hasChange);
  // the patient isn't signed in if the changes can't be saved
  vi.spyOn(DentistryAgent, "modifyRegistrationManage").mockResolvedValueOnce({ isSuccess: 0 });
  sheet.requestSignInAppointment();
  // One failed save is enough to stop the signing in. The mock answers once, so the second attempt
  // reaches the service.
  await until(() => told.mock.lastCall?.[1].includes("没有保存"));
  expect(sheet.currentState).toMatchObject({ hasChange: true, isCanSignIn: true });
  sheet.requestSignInAppointment();
  await when(sheet, ({ line }) => line.statusName === "已签到");
  // The changed day was saved along with the signing in, and the time has stayed the same.
  expect(sheet.currentState).toMatchObject({ timeText: "12:10-12:40", hasChange: false });

  day.mockResolvedValue(tomorrow);
  sheet.requestModifyDate();
  await when(sheet, ({ hasChange }) => hasChange);
  await saved(sheet);
  // Moving a signed-in therapy to tomorrow sets it back to waiting for the sign-in.
  expect((await opened({ id })).currentState.line.statusName).toBe("待签到");
});
