/*
 * Tests the rules for a patient's details and the bloc behind the page without drawing anything.
 * Navigator, toast and questions are mocks: a closed page shows as a call of pop, and a test sets
 * the answer to a question before it makes the request that asks. Files are loaded through
 * CrmAgent and read again after saving, to see what was really stored. Blocs made by edit are
 * collected in open and disposed after each test, before the user is signed out.
 */
import { examplePatients, type PatientKey } from "@service/world/patients/example-patients";
import { failOnLeaks } from "@testing/leaks";
import { signInAs, signOut } from "@testing/sign-in";
import { resetHost } from "@testing/toolkit";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { DialogIndex } from "@/base-ui/dialog/dialog-buttons";
import { Age } from "@/base-ui/utils/age";
import { TimeUtils } from "@/common-base-module/time-utils";
import { HistoryPermissionModuleType } from "@/data/clinical-codes";
import { Patient, PatientSource } from "@/data/patient/patient";
import { CrmAgent } from "@/patients/data/crm-agent";
import { type PatientEditOptions, PatientEditPageBloc } from "./patient-edit-page-bloc";
import { residentIdCard } from "./patient-options";
import { detailsOfFileNumber, detailsOfIdCard, errorsOf } from "./patient-rules";

/**
 * vi.mock is moved above the imports, so the mocks that its factories use have to be created in
 * vi.hoisted.
 */
const { navigator, toast, asked } = vi.hoisted(() => ({
  navigator: { pop: vi.fn(), showBottomSheet: vi.fn() },
  toast: vi.fn(),
  asked: vi.fn(),
}));
vi.mock("@/base-ui/navigator/kiv-navigator", () => ({ KIVNavigator: navigator }));
vi.mock("@/base-ui/toast/toast", () => ({ Toast: { show: toast } }));
vi.mock("@/base-ui/toast/loading-dialog", () => import("@testing/unseen-loading-dialog"));
// Keeps the real exports of dialog-buttons, so that the bloc and the tests compare answers with
// the same DialogIndex.
vi.mock("@/base-ui/dialog/confirm-dialog", async () => ({
  ...(await vi.importActual<object>("@/base-ui/dialog/dialog-buttons")),
  showQueryDialog: asked,
}));

failOnLeaks();
const open: PatientEditPageBloc[] = [];

beforeEach(async () => {
  resetHost();
  // The mocks are shared by the whole file; calls left from one test would spoil the counts of the
  // next.
  vi.clearAllMocks();
  await signInAs("doctor");
});
afterEach(async () => {
  // splice(0) hands over the blocs and empties the list in one step, so none is disposed twice.
  for (const bloc of open.splice(0)) bloc.dispose();
  vi.useRealTimers();
  await signOut();
});

const patientOf = (details: Partial<Patient>) => Object.assign(new Patient(), details);
const file = (patient: PatientKey) => CrmAgent.getPatientById(examplePatients[patient].id);
/**
 * Opens a bloc as the page would and starts editing at once, since a known file can't be saved
 * without that. The bloc is remembered for disposal.
 */
const edit = (patient: Patient, options?: Partial<PatientEditOptions>) => {
  const bloc = new PatientEditPageBloc({ patient, ...options });
  open.push(bloc);
  bloc.requestChangeEditState();
  return bloc;
};

test("an identity card tells the birthday and the age", () => {
  // The age depends on today, so the clock is fixed. From 1990-05-20 to this day it is 36 years, 7
  // months and 0 days.
  vi.useFakeTimers({ now: new Date("2026-12-20T10:00:00+08:00") });
  const read = (idCard: string) => {
    const { birthday, age } = detailsOfIdCard(idCard);
    return birthday && [birthday, age!.year, age!.month, age!.day];
  };
  expect(read("33010819900520000X")).toEqual(["1990-05-20", 36, 7, 0]);
  // November has no 31st, so 36 years and 10 months after 31 January 1990 come out as 1 December
  // 2026, which leaves 19 days until the 20th.
  expect(read("330108199001310001")).toEqual(["1990-01-31", 36, 10, 19]);
  // The old form with 15 digits has a year of two digits; 90 is read as 1990.
  expect(read("330108900520001")).toEqual(["1990-05-20", 36, 7, 0]);
  // 30 February doesn't exist, and 1870 in the next line is a real date but too long ago. Neither
  // gives a birthday.
  expect(read("330108199002300001")).toBeUndefined();
  expect(read("330108187001010001")).toBeUndefined();
  expect(detailsOfIdCard("G1234")).toEqual({ idCard: "G1234" });
});

// The file number is text, so zeros in front survive. Zero, a negative number, an empty text and a
// character that isn't a digit all count as no number.
test.each([
  ["12", "12"],
  ["000012", "000012"],
  ["0", undefined],
  ["-3", undefined],
  ["", undefined],
  ["号", undefined],
])("the file number %o is kept as %o", (text, sn) => {
  expect(detailsOfFileNumber(text)).toEqual({ sn });
});

test("what is wrong with a patient's details is told, but not of numbers that the clinic has had before", () => {
  const wrong = { name: " ", mobile: "139", idCard: "330108198808160001" };
  expect(Object.keys(errorsOf(patientOf(wrong), new Patient()))).toEqual(["name", "mobile", "idCard"]);
  // Compared with a record that had the same values before, the mobile and card numbers pass, so
  // old files can still be saved. A blank name is refused even then.
  expect(Object.keys(errorsOf(patientOf(wrong), patientOf(wrong)))).toEqual(["name"]);
  const foreigner = { name: "Ann", mobile: "61234567", countryCode: "852", idCard: "G1234", idCardType: "护照" };
  expect(errorsOf(patientOf(foreigner), new Patient())).toEqual({});
  // The same card number passes as a passport but not as a resident's identity card: the type
  // decides which rule applies.
  expect(errorsOf(patientOf({ ...foreigner, idCardType: residentIdCard }), new Patient())).toHaveProperty("idCard");
});

test("changes reach the file when they are saved, and the opener's record never", async () => {
  const patient = await file("allergic");
  const bloc = edit(patient);
  // Nothing has changed yet, so this save must do nothing; otherwise pop would have been called by
  // the check below.
  await bloc.requestSaveEditInfo();
  // One wrong detail holds back the whole save, so the address and the source wait for the
  // corrected name.
  bloc.requestUpdatePatient({ name: "", addressDetail: "滨盛路99号", patientSource: new PatientSource() });
  await bloc.requestSaveEditInfo();
  expect(bloc.currentState.errors).toEqual({ name: "请输入姓名" });
  expect(navigator.pop).not.toHaveBeenCalled();

  bloc.requestUpdatePatient({ name: "李婉青" });
  await bloc.requestSaveEditInfo();
  const changed = {
    id: patient.id,
    name: "李婉青",
    address: { addressDetail: "滨盛路99号", addressCityName: "杭州市" },
  };
  expect(navigator.pop.mock.calls).toEqual([[expect.objectContaining({ id: patient.id, name: "李婉青" })]]);
  expect(await file("allergic")).toMatchObject(changed);
  // The empty PatientSource has taken the source out of the file, while the city, which nobody
  // touched, is still there.
  expect((await file("allergic")).patientSource).toBeUndefined();
  // The bloc worked on copies, so the record that the opener passed in still has the old name and
  // address.
  expect(patient).toMatchObject({ name: "李婉清", address: { addressDetail: "滨盛路88号" } });
});

test("a new patient is stored once, and a refusal leaves the page open", async () => {
  const bloc = edit(patientOf({ name: "周小白", sex: "女" }));
  // This number belongs to another patient, so it is the service that refuses, not the rules on
  // the page.
  bloc.requestUpdatePatient({ sn: "000001" });
  await bloc.requestSaveEditInfo();
  expect(toast).toHaveBeenCalledWith("档案号已被孙国强使用", expect.anything());
  expect(navigator.pop).not.toHaveBeenCalled();

  bloc.requestUpdatePatient({ sn: undefined });
  // Two taps in a row must make one patient: a single pop is expected.
  await Promise.all([bloc.requestSaveEditInfo(), bloc.requestSaveEditInfo()]);
  expect(navigator.pop.mock.calls).toEqual([[expect.objectContaining({ id: expect.any(String), name: "周小白" })]]);
});

test("who is entered as new but has a file keeps it, and it is offered", async () => {
  const before = await file("allergic");
  // Name and mobile number match the file, but the sex differs on purpose, to show whose details
  // win.
  const bloc = edit(patientOf({ name: "李婉清", sex: "男", mobile: before.mobile! }));
  asked.mockResolvedValueOnce(DialogIndex.negative);
  await bloc.requestSaveEditInfo();
  expect(asked).toHaveBeenLastCalledWith("已有患者档案", expect.stringContaining(before.sn!), "使用档案", "返回");
  expect(navigator.pop).not.toHaveBeenCalled();
  asked.mockResolvedValueOnce(DialogIndex.positive);
  await bloc.requestSaveEditInfo();
  // The sex is that of the file, not the one that was entered: the page answers with the stored
  // patient.
  expect(navigator.pop).toHaveBeenLastCalledWith(expect.objectContaining({ id: before.id, sex: "女" }));

  // other desks send new patients with their sheets
  const line = await signInAs("doctor");
  // Sent without an id, yet it lands in the existing file: the sex there is kept and the reason
  // for the visit is added.
  await line.post("patients", { name: "李婉清", sex: "男", mobile: before.mobile, visitReason: "复查" });
  expect(await file("allergic")).toMatchObject({ sex: "女", visitReason: "复查" });
});

test("leaving asks when something has changed", async () => {
  const bloc = edit(await file("worker"));
  await bloc.requestBackPage();
  expect(navigator.pop).toHaveBeenCalledOnce();
  expect(asked).not.toHaveBeenCalled();

  // The age picker gets its answer from this mock, as if the user had picked 2 years, 3 months and
  // 4 days.
  navigator.showBottomSheet.mockResolvedValue(new Age(2, 3, 4));
  await bloc.requestChangePatientAge();
  expect(TimeUtils.birthday2age(bloc.currentState.patientInfo.birthday)).toMatchObject({ year: 2, month: 3 });
  asked.mockResolvedValueOnce(DialogIndex.negative);
  await bloc.requestBackPage();
  // Still the one call from the first time, so the negative answer has kept the page open.
  expect(navigator.pop).toHaveBeenCalledOnce();
  asked.mockResolvedValueOnce(DialogIndex.positive);
  await bloc.requestBackPage();
  expect(navigator.pop).toHaveBeenCalledTimes(2);
});

test("the clinic says who may change what of a known patient", async () => {
  const rightsOf = async (patient: Patient, type?: HistoryPermissionModuleType) => {
    const bloc = edit(patient, { type });
    const { rights } = bloc.currentState;
    // Waits for another object, not for other values, because the loaded rights may equal the
    // initial ones.
    await vi.waitFor(() => expect(bloc.currentState.rights).not.toBe(rights));
    return bloc.currentState.rights;
  };
  const everything = { name: true, mobile: true, idCard: true, sn: true, source: true };
  expect(await rightsOf(await file("lakeside"))).toEqual(everything);
  await signInAs("travellingDoctor", "lakeside");
  const some = { ...everything, idCard: false, source: false };
  expect(await rightsOf(await file("lakeside"), HistoryPermissionModuleType.outpatient)).toEqual(some);
  // For the same user and patient, the right to the mobile number depends on the type that the
  // page was opened with.
  expect(await rightsOf(await file("lakeside"))).toEqual({ ...some, mobile: false });
  expect(await rightsOf(new Patient())).toEqual(everything);
  await signInAs("owner");
  // For a new patient, the owner may change everything but the file number, which the doctor above
  // was allowed to set.
  expect(await rightsOf(new Patient())).toEqual({ ...everything, sn: false });
});
