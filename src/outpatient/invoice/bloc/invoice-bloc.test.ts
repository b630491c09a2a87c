/*
 * Runs the bloc of the visit page against the development service, whose world the tests can also
 * read and change directly. Navigator, dialogs and pages are replaced: `doctor` sets what a page
 * answers, the hoisted mocks record toasts and questions. A typical test opens a sheet with
 * `opened` or `sheetOf`, fires a request and waits with `when` until the state shows the effect,
 * because requests don't return a promise. Blocs and drafts outlive a test body and are cleared in
 * `afterEach`.
 */
import { signIn } from "@service/testing";
import { linesOf, needPay } from "@service/world/charge/charge-sheets";
import { Charges } from "@service/world/charge/charges";
import { Consultations } from "@service/world/consultation/consultations";
import { goodsId } from "@service/world/goods/example-goods";
import { Catalogue } from "@service/world/goods/goods";
import { examplePatients } from "@service/world/patients/example-patients";
import { exampleClinics, examplePeople } from "@service/world/people/example-people";
import { answers } from "@testing/answered-pages";
import { failOnLeaks } from "@testing/leaks";
import { signInAs, signOut } from "@testing/sign-in";
import { answerHttp, developmentService, emitHostEvent, resetHost } from "@testing/toolkit";
import { afterEach, beforeEach, describe, expect, onTestFinished, test, vi } from "vitest";
import { errorSummary } from "@/base-business/error-text";
import { onlineMessageManager } from "@/base-business/online-message/online-message-manager";
import { PatientOrderBusinessScene, PatientOrderLockType } from "@/base-business/online-message/patient-order-lock";
import { openWork } from "@/base-business/open-work";
import { DialogIndex } from "@/base-ui/dialog/dialog-buttons";
import { DoctorDepartmentSelectDialog } from "@/base-ui/widgets/selection/doctor-department-select-dialog";
import { ChargeSourceFormType, ExecuteInfusionSkinTestStatus, PayMethod } from "@/charge/data/charge-codes";
import { FileUtils } from "@/common-base-module/file-utils";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { PsychotropicNarcoticTypeEnum } from "@/data/clinical-codes";
import type { ClinicDoctorInfo } from "@/data/employee";
import { GoodsInfo } from "@/data/goods/goods-info";
import { PharmacyType } from "@/data/goods/goods-types";
import { HospitalRegisterDetail } from "@/data/hospital/hospital-records";
import { DeliveryInfo } from "@/data/patient/delivery-info";
import { Patient, PsychotropicNarcoticEmployee } from "@/data/patient/patient";
import { AntimicrobialDrugConfig } from "@/outpatient/data/medicine/antimicrobial-drugs";
import { MedicineAddGroup } from "@/outpatient/data/medicine/medicine-add-group";
import { MedicineUsage } from "@/outpatient/data/medicine/medicine-usage";
import { MedicineUsageInput } from "@/outpatient/data/medicine/medicine-usage-params";
import {
  PrescriptionChineseForm,
  PrescriptionFormItem,
  type PrescriptionWesternForm,
} from "@/outpatient/data/prescription/prescription-forms";
import { CDSSAgent } from "@/outpatient/data/reference/cdss-agent";
import { RegistrationDataProvider } from "@/registration/data/doctor-list";
import { RegistrationAgent } from "@/registration/data/registration-agent";
import { userCenter } from "@/user-center/user-center";
import { OutpatientDraftManager } from "../../data/consultation-drafts";
import { OutpatientInvoiceDetail } from "../../data/consultation-sheet";
import { OutpatientHistoryDialogAction } from "../../data/history-choice";
import { OutpatientAgent } from "../../data/outpatient-agent";
import { OutpatientTabId } from "../../data/outpatient-codes";
import { DentistryMedicalRecordKey, OutpatientConst } from "../../data/outpatient-constants";
import { QuestionSheetAgent } from "../../data/question-sheet/question-sheet-agent";
import { untouchedVisits } from "../../data/untouched-visits";
import { priceOfSheet } from "../../utils/sheet-forms";
import { suggestedPrescriptions } from "./diagnosis-suggestions";
import { type InvoiceOptions, OutPatientInvoicePageBloc, type State } from "./invoice-bloc";
import type { recordPages } from "./record-pages";
import { asFound } from "./sheet-merge";
import type { PrescriptionEditorOptions, sheetPages } from "./sheet-pages";

// what the doctor does on the pages and in the dialogs that the sheet opens
const { navigator, toast, asked, told, picked } = vi.hoisted(() => ({
  navigator: { pop: vi.fn(), navigateToPage: vi.fn() },
  toast: vi.fn(async () => true),
  asked: vi.fn(),
  told: vi.fn(),
  picked: vi.fn(),
}));
// Vitest moves `vi.mock` above the imports, so the mocks used in these factories have to come from
// `vi.hoisted`; ordinary constants wouldn't exist yet.
vi.mock("@/base-ui/navigator/kiv-navigator", () => ({ KIVNavigator: navigator }));
vi.mock("@/base-ui/toast/toast", () => ({ Toast: { show: toast } }));
vi.mock("@/base-ui/toast/loading-dialog", () => import("@testing/unseen-loading-dialog"));
// `DialogIndex` stays the real one. The code under test compares answers with it, so an invented
// value would make each dialog look cancelled.
vi.mock("@/base-ui/dialog/confirm-dialog", async () => ({
  DialogIndex: (await vi.importActual<any>("@/base-ui/dialog/dialog-buttons")).DialogIndex,
  showQueryDialog: asked,
  showConfirmDialog: told,
}));
vi.mock("@/base-ui/sheet/options-sheet", () => ({ showOptionsBottomSheet: picked }));
vi.mock("./record-pages", () => import("@testing/answered-pages"));
// Both page modules are served by the same stand-alone module, so their pages share one `answers`
// object. That is why `Pages` joins the two types; a page name must not occur in both with
// different meanings.
vi.mock("./sheet-pages", () => import("@testing/answered-pages"));

type Pages = typeof recordPages & typeof sheetPages;
/**
 * Sets the answer of a page from now on; the next call for the same page replaces it. The
 * conditional type takes over the page's own parameters and lets the answer be a plain value as
 * well as a promise.
 */
const doctor = <Page extends keyof Pages>(
  page: Page,
  answer: Pages[Page] extends (...args: infer A) => infer R ? (...args: A) => R | Awaited<R> : never,
) => {
  answers[page] = answer;
};

failOnLeaks();
/**
 * The blocs opened in a test, which `afterEach` has to dispose even if the test failed halfway.
 */
const open: OutPatientInvoicePageBloc[] = [];

beforeEach(async () => {
  resetHost();
  vi.clearAllMocks();
  // `clearAllMocks` forgets calls but not the answers set before, so the default is set again:
  // unless a test says otherwise, the doctor agrees to what he is asked.
  asked.mockResolvedValue(DialogIndex.positive);
  await signInAs("doctor");
});
afterEach(async () => {
  // `splice(0)` empties the list while handing over its blocs. Some tests have disposed theirs
  // already, so a second `dispose` must do no harm.
  for (const bloc of open.splice(0)) bloc.dispose();
  const drafts = OutpatientDraftManager.clinicInstance;
  // Drafts go after the blocs, because a closing page may still write one, and before signing out,
  // because they belong to the clinic that is signed in.
  for (const { draftId } of await drafts.getAllDrafts()) await drafts.removeDraft(draftId!);
  await signOut();
});

/** An open page with this answer, which the doctor hasn't confirmed yet. */
const writing = (answer: unknown) => openWork.followPage({ hasUnsavedWork: () => true, written: () => answer });

async function opened(options: InvoiceOptions): Promise<OutPatientInvoicePageBloc> {
  const bloc = new OutPatientInvoicePageBloc(options);
  // The bloc is noted before the wait, so it is disposed even if loading never ends. Loading also
  // ends when it fails; a test that expects an error looks at `loadError`.
  open.push(bloc);
  await when(bloc, ({ loading }) => !loading);
  return bloc;
}
/**
 * Reads the state anew at each attempt and accepts any truthy result. A condition that is true
 * from the start doesn't wait at all, so it must name something that the request is going to
 * change.
 */
const when = (bloc: OutPatientInvoicePageBloc, isSo: (state: State) => unknown) =>
  vi.waitFor(() => expect(isSo(bloc.currentState)).toBeTruthy());

const queue = async () => (await OutpatientAgent.getOutpatientList({ tab: OutpatientTabId.normal }))!.result!;
async function sheetOf(patient: keyof typeof examplePatients): Promise<OutPatientInvoicePageBloc> {
  // The queue is searched by name, and the first match is taken. A patient who isn't in the queue
  // makes the `!` fail at `row.id`.
  const row = (await queue()).find(({ patient: one }) => one?.name === examplePatients[patient].name)!;
  return opened({ outpatientId: row.id! });
}
/**
 * Gives the sheet of the moment. The bloc may put another object in its place after loading or
 * merging, so the tests call this again instead of keeping the result.
 */
const sheet = (bloc: OutPatientInvoicePageBloc) => bloc.currentState.detailData!;

async function chooseDoctor(bloc: OutPatientInvoicePageBloc, name: string): Promise<void> {
  const chosen = bloc.currentState.canUseDoctorList.find(({ doctorName }) => doctorName === name)!;
  // The dialog is a class with a static method and isn't among the mocked pages, so it is answered
  // once through a spy. The bloc then gets the same entry that the real list would give.
  const choice = vi.spyOn(DoctorDepartmentSelectDialog, "show").mockResolvedValueOnce(chosen as ClinicDoctorInfo);
  onTestFinished(() => choice.mockRestore());
  bloc.requestSelectDoctor();
  // Waits for the doctor on the sheet; what depends on him, such as signatures or rights, may
  // follow later and needs a wait of its own.
  await when(bloc, ({ detailData }) => detailData?.doctorId === chosen.doctorId);
}

// Goes once through a whole visit. The first submission is refused for the missing complaint, then
// record and prescription are filled in, and the last one stores the visit and closes the page.
// The checks in between pin the state that the other tests take for granted.
test("a visit: the record is written, a medicine prescribed, the sheet priced, reviewed and finished", async () => {
  const bloc = await sheetOf("worker");
  // At status 1 the sheet can be edited. Requests sent before that could be ignored, so many tests
  // begin with this wait.
  await when(bloc, ({ lockDetail }) => lockDetail?.status === 1);
  expect(bloc.currentState).toMatchObject({ notLockingIsEditing: true, lockHint: "" });
  expect((await queue()).find(({ id }) => id === sheet(bloc).id)).toMatchObject({ statusName: "接诊中" });

  bloc.submitChanges();
  await when(bloc, ({ showErrorHint }) => showErrorHint);
  expect(toast).toHaveBeenLastCalledWith("请填写主诉", expect.anything());

  doctor("chiefComplaint", () => "牙痛\n2天");
  doctor("diagnosis", () => "牙髓炎");
  bloc.saveChiefComplaintInfo();
  bloc.saveDiagnosisInfo();
  await when(bloc, ({ detailData }) => detailData?.medicalRecord?.diagnosis);
  // The page answers with a line break, the record stores it as `<br/>`; the diagnosis without a
  // break stays as typed.
  expect(sheet(bloc).medicalRecord).toMatchObject({ chiefComplaint: "牙痛<br/>2天", diagnosis: "牙髓炎" });

  doctor("prescription", ({ formDetail }: PrescriptionEditorOptions<PrescriptionWesternForm>) => {
    const line = { keyId: "line", goodsId: goodsId("ibuprofen"), displayName: "布洛芬", unit: "粒", unitCount: 10 };
    const usage = { usage: "口服", freq: "bid", dosage: "0.3", dosageUnit: "g" };
    formDetail.prescriptionFormItems = [Object.assign(new PrescriptionFormItem(), line, usage)];
    return formDetail;
  });
  bloc.requestAddPrescriptionWestern();
  // Both the price and the check of the medicines arrive after the prescription is on the sheet,
  // so both are awaited before submitting.
  await when(bloc, ({ detailData, aiVerify }) => detailData?.prescriptionWesternForms?.[0]?.totalPrice && aiVerify);
  const [form] = sheet(bloc).prescriptionWesternForms!;
  // The sum is the registration fee of 15 plus the one prescription.
  expect(priceOfSheet(sheet(bloc))).toBe(15 + form!.totalPrice!);

  bloc.submitChanges();
  // A double tap must not submit twice: the page is closed exactly once, with `true` as the sign
  // that the visit was stored.
  bloc.submitChanges();
  await vi.waitFor(() => expect(navigator.pop).toHaveBeenCalled());
  expect(navigator.pop.mock.calls).toEqual([[true]]);
  const finished = await OutpatientAgent.getOutpatientInvoiceDetail(sheet(bloc).id!);
  expect(finished).toMatchObject({
    isVisited: true,
    prescriptionWesternForms: [{ prescriptionFormItems: [{ unitCount: 10 }] }],
  });
  // The work is at the service now, so the draft written on the way has to be gone.
  expect(await OutpatientDraftManager.clinicInstance.getAllDrafts()).toEqual([]);
});

// The same prescription as in an ordinary visit, but with a `psychotropicNarcoticType`, which
// makes the people named for it a condition of submitting.
test("a visit with a controlled prescription ends only once its people are named, and keeps them", async () => {
  const bloc = await sheetOf("worker");
  await when(bloc, ({ lockDetail }) => lockDetail?.status === 1);
  doctor("chiefComplaint", () => "牙痛");
  doctor("diagnosis", () => "牙髓炎");
  doctor("prescription", ({ formDetail }: PrescriptionEditorOptions<PrescriptionWesternForm>) => {
    const line = { keyId: "line", goodsId: goodsId("ibuprofen"), displayName: "布洛芬", unit: "粒", unitCount: 10 };
    const usage = { usage: "口服", freq: "bid", dosage: "0.3", dosageUnit: "g" };
    formDetail.prescriptionFormItems = [Object.assign(new PrescriptionFormItem(), line, usage)];
    formDetail.psychotropicNarcoticType = PsychotropicNarcoticTypeEnum.JING2;
    return formDetail;
  });
  bloc.saveChiefComplaintInfo();
  bloc.saveDiagnosisInfo();
  bloc.requestAddPrescriptionWestern();
  await when(bloc, ({ detailData, aiVerify }) => detailData?.prescriptionWesternForms?.[0]?.totalPrice && aiVerify);

  bloc.submitChanges();
  // The page for the names hasn't been given an answer here, so the submission stops with a hint
  // and the visit stays open.
  await vi.waitFor(() => expect(toast).toHaveBeenLastCalledWith("请完善精麻处方必填项", expect.anything()));
  expect(navigator.pop).not.toHaveBeenCalled();

  // The second submission meets a page that names the person who collects the medicine. The name
  // has to reach the stored sheet, not just let the submission through.
  const agentInfo = Object.assign(new Patient(), { name: "周小白" });
  doctor("narcoticInfo", () => ({ patientInfo: sheet(bloc).patient!, agentInfo }));
  bloc.submitChanges();
  await vi.waitFor(() => expect(navigator.pop).toHaveBeenCalledWith(true));
  const finished = await OutpatientAgent.getOutpatientInvoiceDetail(sheet(bloc).id!);
  expect(finished?.psychotropicNarcoticEmployee?.name).toBe("周小白");
});

// The patient is allergic to penicillin and gets amoxicillin, so the check demands a second
// signature. First the doctor refuses it, then he signs, and at last another doctor takes over,
// for whom the signature doesn't count.
test("the doctor is told for which dangers he signs, and sees them when he doesn't; another signs for himself", async () => {
  const bloc = await sheetOf("allergic");
  await when(bloc, ({ lockDetail }) => lockDetail?.status === 1);
  doctor("chiefComplaint", () => "咽痛");
  doctor("diagnosis", () => "急性扁桃体炎");
  doctor("prescription", ({ formDetail }: PrescriptionEditorOptions<PrescriptionWesternForm>) => {
    const line = { keyId: "line", goodsId: goodsId("amoxicillin"), displayName: "阿莫西林", unit: "粒", unitCount: 10 };
    const usage = { usage: "口服", freq: "bid", dosage: "0.5", dosageUnit: "g" };
    formDetail.prescriptionFormItems = [Object.assign(new PrescriptionFormItem(), line, usage)];
    return formDetail;
  });
  bloc.saveChiefComplaintInfo();
  bloc.saveDiagnosisInfo();
  bloc.requestAddPrescriptionWestern();
  await when(bloc, ({ needDoubleSign }) => needDoubleSign);
  asked.mockResolvedValue(undefined);
  bloc.submitChanges();
  // Without a signature the page leads to the result of the review instead of closing.
  await when(bloc, ({ focusItemKey }) => focusItemKey === "review");
  expect(asked).toHaveBeenCalledWith("双签确认", expect.stringContaining("患者对青霉素过敏"), "确认签名");
  expect(navigator.pop).not.toHaveBeenCalled();

  asked.mockResolvedValue(DialogIndex.positive);
  // Signing from the review itself has the same effect as signing while submitting: nothing more
  // is demanded.
  bloc.requestViewAiVerifyDoubleSignResult(true);
  await when(bloc, ({ needDoubleSign }) => !needDoubleSign);
  await chooseDoctor(bloc, "曾慕白");
  // The signature belonged to the former doctor, so the demand comes back with the new one.
  await when(bloc, ({ needDoubleSign }) => needDoubleSign);
});

test("another patient brings a past history of his own", async () => {
  const bloc = await opened({});
  const patient = (id: string) => Object.assign(new Patient(), { id, name: id });
  const { hypertensive, allergic, visitor } = examplePatients;
  let former: Patient | undefined;
  // Each patient is named with the one before as `former`. The history must equal the new
  // patient's exactly, so a remainder of the former one or a mixture of both fails. `?? ""` covers
  // a patient for whom nothing is recorded.
  for (const { id, pastHistory } of [hypertensive, allergic, visitor]) {
    bloc.requestEditPatientInfo(patient(id), former);
    await when(bloc, ({ detailData }) => (detailData!.medicalRecord?.pastHistory ?? "") === pastHistory);
    former = patient(id);
  }
});

// Address, phone number, collecting person and requested price belong to one patient. They stay
// when a sheet without a patient gets its first one, and go when that one is replaced by another.
test("medicines go to no address of another patient, nor to those who fetch his, nor at his price", async () => {
  const bloc = await opened({});
  const [first, other] = ["周小白", "周小黑"].map((name) => Object.assign(new Patient(), { name }));
  const home = Object.assign(new DeliveryInfo(), { addressDetail: "滨江路 1 号" });
  const herbs = Object.assign(new PrescriptionChineseForm(), { deliveryInfo: home, contactMobile: "13800000000" });
  const agent = Object.assign(new PsychotropicNarcoticEmployee(), { name: "周大白", patient: first });
  // The sheet is filled directly, as if the medicines had been entered before the patient. `herbs`
  // stays the same object, so it can be looked at later.
  Object.assign(sheet(bloc), { prescriptionChineseForms: [herbs], psychotropicNarcoticEmployee: agent });
  // the patient was named last
  bloc.requestEditPatientInfo(first!, new Patient());
  // The fee arrives last when a patient is named, so after it the address has survived the whole
  // change and not just its beginning.
  await when(bloc, ({ detailData }) => detailData!.registrationFee);
  expect(sheet(bloc)).toMatchObject({ prescriptionChineseForms: [{ deliveryInfo: home }] });
  Object.assign(sheet(bloc), { expectedTotalPrice: 10 });
  // Clearing comes between the two patients. The second call is told of an empty former patient,
  // so the bloc can't learn from it whose address this is.
  bloc.requestClearPatient();
  bloc.requestEditPatientInfo(other!, new Patient());
  await when(bloc, ({ detailData }) => !detailData!.psychotropicNarcoticEmployee);
  expect(herbs).toMatchObject({ deliveryInfo: undefined, contactMobile: undefined });
  expect(sheet(bloc).expectedTotalPrice).toBeUndefined();
});

// Follows a past history from the patient's file through a queue, an edit, a clearing and a draft.
// What the file brought goes with its patient, and what the doctor added stays.
test("a patient from the queue comes with the past history of the file; a cleared one takes his away, also from a draft", async () => {
  const queued = await sheetOf("allergic");
  const { allergic } = examplePatients;
  await when(queued, ({ detailData }) => detailData!.medicalRecord?.pastHistory === allergic.pastHistory);
  // Filling in from the file isn't the doctor's work. If it counted as a change, merely looking at
  // a sheet would leave a draft.
  expect(queued.hasChanged).toBe(false);

  const bloc = await opened({});
  bloc.requestEditPatientInfo(sheet(queued).patient!);
  await when(bloc, ({ detailData }) => detailData!.medicalRecord?.pastHistory);
  doctor("pastHistory", (text) => `${text}，既往有贫血`);
  bloc.savePastHistoryInfo();
  await when(bloc, ({ detailData }) => detailData!.medicalRecord!.pastHistory!.endsWith("贫血"));
  // Taking the patient away must remove his part of a text that the doctor has since extended. The
  // later check finds "既往有贫血" alone, without the separating comma.
  bloc.requestClearPatient();
  await when(bloc, ({ detailData }) => !detailData!.patient?.id);
  bloc.dispose();
  const draftId = await vi.waitFor(async () => {
    const [draft] = await OutpatientDraftManager.clinicInstance.getAllDrafts();
    // While no draft is there yet, this line passes, but the next one throws at `draft!`, so
    // `waitFor` goes on trying until there is one.
    expect(draft?.patient?.id).toBeUndefined();
    return draft!.draftId!;
  });
  const again = await opened({ draftId });
  again.requestEditPatientInfo(Object.assign(new Patient(), { name: "周小白" }), new Patient());
  await when(again, ({ detailData }) => detailData!.medicalRecord?.pastHistory === "既往有贫血");
  // Count and kind of visit start again, too: the former patient had been here before, the new one
  // hasn't.
  expect(sheet(again)).toMatchObject({ diagnoseCount: 0, getRevisitStatusName: "初诊" });
});

// The doctor writes only complaint and diagnosis. The history that the page filled in itself must
// be sent all the same, although it doesn't count as a change.
test("the past history from the patient's file is stored with a visit without orders, too", async () => {
  const { id, pastHistory } = examplePatients.allergic;
  const bloc = await sheetOf("allergic");
  await when(bloc, ({ detailData }) => detailData!.medicalRecord?.pastHistory === pastHistory);
  doctor("chiefComplaint", () => "头痛");
  doctor("diagnosis", () => "感冒");
  bloc.saveChiefComplaintInfo();
  bloc.saveDiagnosisInfo();
  await when(bloc, ({ detailData }) => detailData!.medicalRecord!.diagnosis);
  bloc.submitChanges();
  await vi.waitFor(() => expect(navigator.pop).toHaveBeenCalledWith(true));
  const stored = (await queue()).find(({ patient }) => patient?.id === id)!;
  expect((await OutpatientAgent.getOutpatientInvoiceDetail(stored.id!)).medicalRecord).toMatchObject({ pastHistory });
});

// Copies an earlier record twice, first into an empty sheet and then over a complaint. The old
// record says "无特殊", which mustn't hide the allergy that is known today.
test("an earlier record says what it was, but not that a patient had no allergies then", async () => {
  const bloc = await sheetOf("allergic");
  const { pastHistory } = examplePatients.allergic;
  await when(bloc, ({ detailData }) => detailData!.medicalRecord?.pastHistory === pastHistory);
  // the colleague also wrote down the pulse, which this doctor's sheet shows only when it has a text
  const medicalRecord = { chiefComplaint: "咳嗽", pastHistory: "无特殊", pulse: "浮数" };
  const outpatientData = JsonMapper.deserialize(OutpatientInvoiceDetail, { medicalRecord });
  doctor("history", () => ({ action: OutpatientHistoryDialogAction.copyHistory, outpatientData }));
  bloc.requestNavToHistoryDialog();
  await when(bloc, ({ detailData }) => detailData!.medicalRecord?.chiefComplaint);
  // Complaint and pulse are taken over, the filled past history isn't. The pulse must not be lost
  // because the page doesn't show that field while it is empty.
  expect(sheet(bloc).medicalRecord).toMatchObject({ chiefComplaint: "咳嗽", pastHistory, pulse: "浮数" });

  medicalRecord.chiefComplaint = "腰痛";
  // The contents are changed inside `outpatientData`, because the answer given above hands out
  // that very object.
  Object.assign(outpatientData, JsonMapper.deserialize(OutpatientInvoiceDetail, { medicalRecord }));
  // Now a complaint is there to be replaced, so the doctor is asked. He declines, and "咳嗽" stays
  // instead of "腰痛".
  asked.mockClear().mockResolvedValueOnce(DialogIndex.negative);
  bloc.requestNavToHistoryDialog();
  await vi.waitFor(() => expect(asked).toHaveBeenCalledWith("替换已填写的病历？", expect.anything(), "替换"));
  expect(sheet(bloc).medicalRecord?.chiefComplaint).toBe("咳嗽");
});

test("a patient without registration pays the doctor's regular fee, also where doctors may not set it", async () => {
  // In this clinic the doctor may not change the fee, which the next check pins. The regular fee
  // has to be filled in nevertheless, since nobody else will do it for a patient without
  // registration.
  await signInAs("travellingDoctor", "lakeside");
  const bloc = await opened({});
  expect(bloc.currentState.shouldRegisteredBargainSwitch).toBe(false);
  bloc.requestEditPatientInfo(Object.assign(new Patient(), { name: "周小白" }));
  await when(bloc, ({ detailData }) => detailData!.registrationFee === 20);
  const { id, name } = examplePatients.lakeside;
  bloc.requestEditPatientInfo(Object.assign(new Patient(), { id, name }), sheet(bloc).patient);
  // A patient known to the clinic pays another fee: it goes from 20 to 15. The wait needs the
  // exact number, as the sheet still shows the fee of the patient before.
  await when(bloc, ({ detailData }) => detailData!.registrationFee === 15);
  // The service must accept the fee, too, and not take it for one that the doctor has set without
  // the right to.
  expect(await OutpatientAgent.createOutpatientInvoice(sheet(bloc))).toMatchObject({ registrationFee: 15 });
});

// Both requests from which the fee could come fail once. The visit is then finished without a wait
// for the fee, and the stored sheet must show 15 rather than nothing.
test("a regular fee that a weak connection has kept back is on the bill all the same", async () => {
  const bloc = await opened({});
  const fee = vi.spyOn(RegistrationAgent, "getRegistrationReturnVisitFee").mockRejectedValueOnce(new Error("offline"));
  const doctors = vi.spyOn(RegistrationDataProvider, "getDoctorList").mockRejectedValueOnce(new Error("offline"));
  onTestFinished(() => [fee, doctors].forEach((call) => void call.mockRestore()));
  bloc.requestEditPatientInfo(Object.assign(new Patient(), { name: "周小白" }));
  // Makes sure that the failed request really happened before the record is written; otherwise the
  // rejection could hit a later one.
  await vi.waitFor(() => expect(fee).toHaveBeenCalled());
  await writeToothache(bloc);
  bloc.submitChanges();
  await vi.waitFor(() => expect(navigator.pop).toHaveBeenCalledWith(true));
  const { id } = (await queue()).find(({ patient }) => patient?.name === "周小白")!;
  expect(await OutpatientAgent.getOutpatientInvoiceDetail(id!)).toMatchObject({ registrationFee: 15 });
});

test("a patient who is named for a controlled medicine comes with his fee and his history", async () => {
  const bloc = await opened({});
  const { id, name, pastHistory } = examplePatients.hypertensive;
  doctor(
    "prescription",
    ({ formDetail, outpatientSheetDetail }: PrescriptionEditorOptions<PrescriptionWesternForm>) => {
      // The editor writes the patient into the sheet it was given and returns its form unchanged.
      // The bloc has to notice the new patient there, though no request to edit the patient was
      // made.
      outpatientSheetDetail.patient = Object.assign(new Patient(), { id, name });
      return formDetail;
    },
  );
  bloc.requestAddPrescriptionWestern();
  // Fee, kind of visit and history are what naming the patient on the sheet itself would have
  // brought.
  await when(bloc, ({ detailData }) => detailData!.registrationFee === 15);
  expect(sheet(bloc)).toMatchObject({ getRevisitStatusName: "复诊", medicalRecord: { pastHistory } });
});

test("a registered visit keeps its fee whoever sees the patient, and isn't the doctor's to delete", async () => {
  const bloc = await sheetOf("worker");
  // `isWalkIn` is false for a visit from registration, and its fee of 15 is already on the sheet
  // when it opens.
  expect(bloc.currentState).toMatchObject({ isWalkIn: false, detailData: { registrationFee: 15 } });
  bloc.requestUpdateRegistrationFee(80);
  picked.mockResolvedValue([1]);
  bloc.requestModifyRevisitStatus();
  await when(bloc, ({ detailData }) => detailData!.getRevisitStatusName === "复诊");
  // Choosing 复诊 would bring another regular fee for a patient without registration. Here the fee
  // agreed before has to stay at 80.
  expect(sheet(bloc).registrationFee).toBe(80);
});

test("a doctor who calls a patient registered for any doctor sees him, in the department of the registration", async () => {
  const row = (await queue()).find(({ patient }) => patient?.name === examplePatients.worker.name)!;
  // This is the visit in the service's world itself, not a copy: taking its doctor away makes it a
  // registration for any doctor.
  const visit = (await developmentService()).world.store(Consultations).registered.find(({ id }) => id === row.id)!;
  const { doctor: own } = visit;
  visit.doctor = undefined;
  const bloc = await opened({ outpatientId: row.id! });
  // The sheet gets the signed-in doctor, but the department comes from the queue's row and not
  // from a department of his own.
  expect(sheet(bloc)).toMatchObject({ doctorId: own!.employee.id, departmentId: row.departmentId });
  // The doctor is put back, because the visit belongs to the service and the change would outlast
  // the page.
  visit.doctor = own;
});

test("without registration the doctor chooses the kind of visit and its category together, and the fee follows", async () => {
  const bloc = await opened({});
  bloc.requestEditPatientInfo(Object.assign(new Patient(), { name: "周小白" }));
  await when(bloc, ({ detailData }) => detailData!.registrationFee === 15);
  // The sheet offers category and kind in one list of four. Index 2 is "专家门诊，初诊", so the category
  // changes while the patient stays a new one, and the fee goes from 15 to 30.
  picked.mockResolvedValue([2]);
  bloc.requestModifyRevisitStatusAndCategories();
  await when(bloc, ({ detailData }) => detailData!.registrationFee === 30);
  expect(picked.mock.lastCall![0].options).toEqual([
    ...["普通门诊，初诊", "普通门诊，复诊", "专家门诊，初诊", "专家门诊，复诊"],
  ]);
  // The service has to know the chosen category as well, or it would refuse or replace the 30.
  expect(await OutpatientAgent.createOutpatientInvoice(sheet(bloc))).toMatchObject({ registrationFee: 30 });
});

// Goes from a complaint to suggested diagnoses, and from those taken over to a suggested
// prescription. Each stage depends on the one before: no prescription is suggested until its
// diagnosis is in the record.
test("a complaint brings diagnoses that suit it, and a tap takes one over", async () => {
  const bloc = await sheetOf("worker");
  doctor("chiefComplaint", () => "咳嗽、发热");
  bloc.saveChiefComplaintInfo();
  await when(bloc, ({ suggestedDiagnoses }) => suggestedDiagnoses[1]?.diseaseName === "急性支气管炎");
  const prescriptions = () => suggestedPrescriptions(bloc.currentState.suggestedDiagnoses, sheet(bloc));
  expect(prescriptions()).toEqual([]);
  // "肺炎" is tapped twice and must be written once, which leaves two diagnoses.
  for (const name of ["急性支气管炎", "肺炎", "肺炎"]) bloc.requestTakeDiagnosis(name);
  expect(sheet(bloc).medicalRecord?.diagnosisInfos.map(({ name }) => name)).toEqual(["急性支气管炎", "肺炎"]);

  const [formula, ...others] = prescriptions();
  // One formula is left for the two diagnoses, because suggestions with the same name are joined
  // and those without herbs dropped.
  expect([formula?.symptomName, others]).toEqual(["痰热壅肺证", []]);
  bloc.requestInvoiceTemplate(formula!.tansExam2TemplateDetail());
  await when(bloc, ({ detailData }) => detailData?.prescriptionChineseForms?.[0]?.totalPrice);
  // What the formula itself doesn't say is filled in as for a form written by hand: one dose, a
  // usage, and the clinic's pharmacy 0.
  const asUsual = { specification: "中药饮片", doseCount: 1, usage: expect.any(String), pharmacyNo: 0 };
  expect(sheet(bloc).prescriptionChineseForms).toMatchObject([asUsual]);
  // Its herbs are on the sheet now, so the same formula isn't offered again.
  expect(prescriptions()).toEqual([]);
});

test("diagnoses and a past history that a bad connection has kept away come when the doctor is back", async () => {
  const bloc = await opened({});
  const { id, name, pastHistory } = examplePatients.allergic;
  const reads = [vi.spyOn(CDSSAgent, "getDiagnosis"), vi.spyOn(OutpatientAgent, "getPastHistory")];
  // Each request fails once and works from the second time on, so the data can arrive only if the
  // bloc asks again.
  for (const read of reads) read.mockRejectedValueOnce(new Error("offline"));
  bloc.requestEditPatientInfo(Object.assign(new Patient(), { id, name }), new Patient());
  doctor("chiefComplaint", () => "咳嗽");
  bloc.saveChiefComplaintInfo();
  // Both failures must have happened before the app comes back to the foreground; otherwise the
  // test wouldn't show that this event makes the bloc repeat them.
  await vi.waitFor(() => reads.forEach((read) => void expect(read).toHaveBeenCalled()));
  expect(sheet(bloc).medicalRecord?.pastHistory).toBeUndefined();
  emitHostEvent("appEnterForeground");
  await when(bloc, ({ suggestedDiagnoses }) => suggestedDiagnoses.length > 0);
  expect(sheet(bloc).medicalRecord).toMatchObject({ pastHistory });
});

// Drafts hold unfinished visits on the phone. The tests here close pages in different ways and
// open them again, mostly after something has changed at the service in the meantime.
describe("drafts", () => {
  const drafts = () => OutpatientDraftManager.clinicInstance.getAllDrafts();

  // Opens three pages in turn. The first is left untouched and leaves no draft, the second writes
  // one, and the third goes on from it and deletes it.
  test("a visit that was begun is kept when the page closes, and goes on from there", async () => {
    const bloc = await opened({});
    bloc.requestBack();
    await vi.waitFor(() => expect(navigator.pop).toHaveBeenCalledTimes(1));
    bloc.dispose();
    expect(await drafts()).toEqual([]);

    const again = await opened({});
    expect(sheet(again)).toMatchObject({ doctorId: expect.any(String), patient: {}, isWaitVisit: true });
    // The page gets the present text and returns the whole new one. An empty field must arrive as
    // an empty text, or "undefined" would stand before the words.
    doctor("text", (_title, text) => `${text}三天前受凉`);
    again.savePresentHistoryInfo();
    await when(again, ({ isMedicalChanged }) => isMedicalChanged);
    again.dispose();
    const [draft] = await drafts();
    expect(draft).toMatchObject({ medicalRecord: { presentHistory: "三天前受凉" } });

    // Opened by the draft's own id, since this visit isn't known to the service. `isLocalDraft`
    // marks such a sheet.
    const third = await opened({ draftId: draft!.draftId! });
    expect(sheet(third)).toMatchObject({ isLocalDraft: true, medicalRecord: { presentHistory: "三天前受凉" } });
    third.requestDeleteOutpatient();
    // The second closing counts together with the first one at the top, because the mock isn't
    // cleared in between.
    await vi.waitFor(() => expect(navigator.pop).toHaveBeenCalledTimes(2));
    third.dispose();
    expect(await drafts()).toEqual([]);
  });

  // A registered visit in which the doctor has written a complaint. It stays open, so the test
  // decides how it ends.
  async function begun(): Promise<OutPatientInvoicePageBloc> {
    const bloc = await sheetOf("worker");
    doctor("chiefComplaint", () => "牙痛");
    bloc.saveChiefComplaintInfo();
    await when(bloc, ({ isMedicalChanged }) => isMedicalChanged);
    return bloc;
  }

  // The sheet is opened by its visit, not by its draft, and has to find the draft by itself. A
  // fresh start would throw it away, so the doctor is asked first.
  test("a sheet that is found by a search goes on from its draft, which no reload drops unasked", async () => {
    (await begun()).dispose();
    const found = await sheetOf("worker");
    expect(sheet(found).medicalRecord?.chiefComplaint).toBe("牙痛");
    asked.mockResolvedValue(undefined);
    found.requestFreshInit(true);
    await vi.waitFor(() => expect(asked).toHaveBeenCalled());
    // No answer counts as a no: the draft must still be there afterwards.
    expect(await drafts()).toHaveLength(1);
  });

  test("a draft goes on with what others wrote meanwhile; without its visit it becomes a new one", async () => {
    const left = await begun();
    left.dispose();
    const { id, medicalRecord } = await OutpatientAgent.getOutpatientInvoiceDetail(sheet(left).id!);
    // This `asked` is the record from the service and hides the mock of the same name within the
    // test.
    const asked = Object.assign(medicalRecord!, {
      chiefComplaint: "咳嗽",
      allergicHistory: "青霉素过敏",
      diagnosis: "牙髓炎",
    });
    await OutpatientAgent.saveMedicalRecord({ medicalRecordId: asked.id!, medicalRecord: asked });
    const again = await opened({ outpatientId: id });
    // Two texts in the same field are joined, the stored one first: "咳嗽" and "牙痛" give "咳嗽；牙痛".
    // The allergy, of which the draft knows nothing, comes over unchanged.
    expect(sheet(again).medicalRecord).toMatchObject({ chiefComplaint: "咳嗽；牙痛", allergicHistory: "青霉素过敏" });
    again.requestTakeDiagnosis("龋病");
    again.dispose();

    const visits = (await developmentService()).world.store(Consultations);
    // The visit is removed at the service while the draft stays on the phone. Opening it by the
    // old id has to lead to the draft and not to an error.
    visits.remove(visits.registered.find((visit) => visit.id === id)!);
    const alone = await opened({ outpatientId: id });
    expect(toast).toHaveBeenLastCalledWith("原就诊单已删除，完成接诊时将新建", expect.anything());
    // The submission can't update the old visit, so it creates a new one; complaint and diagnosis
    // from the draft are enough for that.
    alone.submitChanges();
    await vi.waitFor(() => expect(navigator.pop).toHaveBeenCalledWith(true));
  });

  test("a visit that is withdrawn while the doctor writes becomes a new one", async () => {
    const bloc = await begun();
    bloc.requestTakeDiagnosis("龋病");
    const visits = (await developmentService()).world.store(Consultations);
    visits.remove(visits.registered.find(({ id }) => id === sheet(bloc).id)!);
    // The page hasn't heard of the removal, so the first submission fails. It must leave the sheet
    // in a condition in which the second one creates a new visit, as the message promises.
    bloc.submitChanges();
    await vi.waitFor(() => expect(told).toHaveBeenCalledWith("提交失败", "原就诊单已删除，再次提交时将新建"));
    bloc.submitChanges();
    await vi.waitFor(() => expect(navigator.pop).toHaveBeenCalledWith(true));
  });

  // The front desk changes fee and record three times: while the page has missed the message,
  // while the sheet is only a draft, and after the doctor has set a fee himself. Foreign changes
  // come in each time, except where he has changed the same thing.
  test("what the front desk takes and writes down reaches the open sheet and its draft; the doctor's changes stay", async () => {
    const visits = (await developmentService()).world.store(Consultations);
    const bloc = await begun();
    const { id } = sheet(bloc);
    const visit = visits.registered.find((one) => one.id === id)!;
    // The stored record is spread first, so a change touches only the fields that are named and
    // leaves what earlier ones wrote.
    const change = (registrationFee: number, written = {}) =>
      visits.change(visit, { registrationFee, medicalRecord: { ...visit.sheet.medicalRecord, ...written } });
    // the phone sleeps, and misses the message
    const missed = vi.spyOn(onlineMessageManager.outpatientMsgObserver, "next").mockImplementation(() => {});
    change(30, { chiefComplaint: "发热", allergicHistory: "青霉素过敏" });
    await vi.waitFor(() => expect(missed).toHaveBeenCalled());
    missed.mockRestore();
    onlineMessageManager.reconnectedObserver.next();
    await when(bloc, ({ detailData }) => detailData!.registrationFee === 30);
    // Both have written a complaint, so the texts are joined; the allergy was written by the front
    // desk alone and is taken as it is.
    expect(sheet(bloc).medicalRecord).toMatchObject({ chiefComplaint: "发热；牙痛", allergicHistory: "青霉素过敏" });
    bloc.requestTakeDiagnosis("龋病");
    bloc.dispose();

    const preDiagnosisAttachments = [{ url: "teeth.png" }];
    // A fee of 0 is a value and not a missing one: the sheet must go from 30 to 0. The allergy is
    // replaced and not joined, because the doctor hasn't touched it since it came from the
    // service.
    change(0, { allergicHistory: "青霉素、头孢过敏", preDiagnosisAttachments });
    const again = await opened({ outpatientId: id });
    const written = { chiefComplaint: "发热；牙痛", allergicHistory: "青霉素、头孢过敏", preDiagnosisAttachments };
    expect(sheet(again)).toMatchObject({ registrationFee: 0, medicalRecord: written });
    again.requestUpdateRegistrationFee(80);
    await when(again, ({ detailData }) => detailData!.registrationFee === 80);
    again.dispose();
    change(15);
    // The 80 is the doctor's own, so the later 15 doesn't replace it when the draft is opened
    // again.
    expect(sheet(await opened({ outpatientId: id })).registrationFee).toBe(80);
  });

  test.each([
    ["closes the app", () => emitHostEvent("appEnterBackground")],
    ["runs out of battery", () => {}],
  ])("a prescription in the open editor survives when the phone %s, unless the doctor drops it", async (_how, end) => {
    // The first case announces the background and the second announces nothing, so there the draft
    // has to be written while the editor is simply open. Either way, the doctor's decision to drop
    // the prescription takes it out of the draft.
    const bloc = await sheetOf("worker");
    const kept = async () => (await drafts())[0]?.prescriptionWesternForms?.length;
    let isDropped = false;
    doctor("prescription", async ({ formDetail }: PrescriptionEditorOptions<PrescriptionWesternForm>) => {
      formDetail.prescriptionFormItems = [Object.assign(new PrescriptionFormItem(), { displayName: "布洛芬" })];
      // The form is reported as an open page's unsaved answer. The bloc hasn't received it yet, so
      // it can get into the draft only along this way.
      const editor = writing(formDetail);
      end();
      await vi.waitFor(async () => expect(await kept()).toBe(1));
      emitHostEvent("appEnterForeground");
      editor.dispose();
      isDropped = true;
      // Returning undefined means that the editor was left without confirming. The form stood only
      // in the draft, which must vanish, since nothing else was written.
      return undefined;
    });
    bloc.requestAddPrescriptionWestern();
    await vi.waitFor(() => expect(isDropped).toBe(true));
    await vi.waitFor(async () => expect(await drafts()).toEqual([]));
    // Closing the page must not write the dropped form once more.
    bloc.dispose();
    expect(await drafts()).toEqual([]);
  });

  test.each<
    [keyof Pages, (bloc: OutPatientInvoicePageBloc) => void, (sheet: OutpatientInvoiceDetail) => unknown, object]
  >([
    [
      "text",
      (bloc) => bloc.savePresentHistoryInfo(),
      () => "三天前受凉\n今晨发热",
      { medicalRecord: { presentHistory: "三天前受凉<br/>今晨发热" } },
    ],
    [
      "products",
      (bloc) => bloc.requestAddProduct(),
      () => {
        // Four pages, each with a way to open it, what is half written there, and how that looks
        // in the draft. The usage is stored under the goods object itself, so the group must hold
        // the same object in both places.
        const goods = Object.assign(new GoodsInfo(), {
          id: goodsId("acupuncture"),
          name: "针刺治疗",
          keyId: "needling",
        });
        const group = new MedicineAddGroup();
        group.selectedMedicines = [goods];
        group.inputUsages.set(goods, Object.assign(new MedicineUsage(), { unit: "次", unitCount: 3 }));
        return new MedicineUsageInput({ medicines: [group] });
      },
      { productForms: [{ productFormItems: [{ displayName: "针刺治疗", unitCount: 3 }] }] },
    ],
    [
      "chargePreview",
      (bloc) => bloc.requestChargePreview(),
      (sheet) => Object.assign(JsonMapper.copy(sheet), { expectedTotalPrice: 12 }),
      { expectedTotalPrice: 12 },
    ],
    [
      "newQuestionSheet",
      (bloc) => bloc.requestAddQuestionSheet(),
      () => ({ first: [{ key: "smoking", value: 1 }] }),
      { begunAnswers: { first: [{ key: "smoking", value: 1 }] } },
    ],
  ])("so does what is written on another page above the sheet: %s", async (page, open, write, kept) => {
    // `open` is here the function from the table and hides the list of blocs; `sheetOf` still uses
    // the list.
    const bloc = await sheetOf("worker");
    const before = JSON.stringify(sheet(bloc).medicalRecord);
    let isDropped = false;
    // The half-written answer is reported while the page is open, and the app goes to the
    // background. The draft must have it then, but the sheet behind the page must not.
    answers[page] = async () => {
      const editor = writing(write(sheet(bloc)));
      emitHostEvent("appEnterBackground");
      await vi.waitFor(async () => expect((await drafts())[0]).toMatchObject(kept));
      emitHostEvent("appEnterForeground");
      // nothing is lost when the pages close now
      expect(openWork.isAtRisk()).toBe(false);
      // The draft is made from a copy. If the unconfirmed text were put into the sheet itself, it
      // would stay there after the doctor leaves the page without confirming.
      expect(sheet(bloc)).not.toMatchObject(kept);
      expect(JSON.stringify(sheet(bloc).medicalRecord)).toBe(before);
      editor.dispose();
      isDropped = true;
    };
    open(bloc);
    await vi.waitFor(() => expect(isDropped).toBe(true));
    // The page was left without an answer and the sheet has no other changes, so the draft goes,
    // too.
    await vi.waitFor(async () => expect(await drafts()).toEqual([]));
  });

  test("the past history from the patient's file is still there when the sheet is opened again", async () => {
    const bloc = await sheetOf("worker");
    const filledIn = ({ detailData }: State) => detailData?.medicalRecord?.pastHistory?.includes("腰椎间盘突出症");
    await when(bloc, filledIn);
    // The history from the file alone isn't a change and leaves no draft. The diagnosis makes one,
    // so the second sheet really comes from the draft and still has to show the history.
    bloc.requestTakeDiagnosis("腰痛");
    await vi.waitFor(() => expect(bloc.hasChanged).toBe(true));
    const { id } = sheet(bloc);
    bloc.dispose();
    await when(await opened({ outpatientId: id }), filledIn);
  });

  // The sign-in ends while the editor is open. The bloc is closed from inside the page's answer,
  // so the form never comes back to the sheet and has to be saved from the open page.
  test("a prescription in the open editor survives a refused token", async () => {
    const bloc = await sheetOf("worker");
    doctor("prescription", async ({ formDetail }: PrescriptionEditorOptions<PrescriptionWesternForm>) => {
      formDetail.prescriptionFormItems = [Object.assign(new PrescriptionFormItem(), { displayName: "布洛芬" })];
      onTestFinished(writing(formDetail).dispose);
      // no sign-in page can open here
      await userCenter.logout(true).catchIgnore();
      bloc.dispose();
      return undefined;
    });
    bloc.requestAddPrescriptionWestern();
    await vi.waitFor(() => expect(bloc.isDisposed).toBe(true));
    // Drafts are read for whoever is signed in, so the same doctor has to sign in again first.
    await signInAs("doctor");
    expect((await drafts())[0]?.prescriptionWesternForms?.[0]?.prescriptionFormItems?.[0]?.displayName).toBe("布洛芬");
  });

  test("a prescription in the open editor survives when all pages are closed at once", async () => {
    const bloc = await sheetOf("worker");
    bloc.requestTakeDiagnosis("龋病");
    const kept = async () => (await drafts())[0]?.prescriptionWesternForms?.length;
    doctor("prescription", async ({ formDetail }: PrescriptionEditorOptions<PrescriptionWesternForm>) => {
      formDetail.prescriptionFormItems = [Object.assign(new PrescriptionFormItem(), { displayName: "布洛芬" })];
      const editor = writing(formDetail);
      // All drafts are written before the first page closes. After that the order matters: the
      // editor goes first, as the page on top, and then the sheet.
      await openWork.writeDrafts();
      editor.dispose();
      bloc.dispose();
      // The same undefined as when the doctor drops a prescription. Here the bloc is disposed
      // already, so it must not be taken for his decision and must not clear the draft.
      return undefined;
    });
    bloc.requestAddPrescriptionWestern();
    await vi.waitFor(() => expect(bloc.isDisposed).toBe(true));
    expect(await kept()).toBe(1);
  });

  // The front desk changes fee, allergy and pictures without the phone's knowledge, and the doctor
  // ends the visit or the pre-consultation. His outdated sheet must not overwrite them.
  test.each([
    ["visit", true],
    ["pre-consultation", false],
  ])("a %s that ends before its phone has heard of the front desk's changes keeps them", async (_, isVisited) => {
    const visits = (await developmentService()).world.store(Consultations);
    const { id } = (await queue()).find(({ patient }) => patient?.id === examplePatients.worker.id)!;
    const visit = visits.registered.find((one) => one.id === id)!;
    const photos = [{ url: "https://files/1.jpg" }, { url: "https://files/2.jpg" }];
    // The phone knows the first picture and misses the second. If the sheet's own list were
    // stored, one of the two would disappear.
    visits.change(visit, { prescriptionAttachments: photos.slice(0, 1) });
    const bloc = await begun();
    bloc.requestTakeDiagnosis("龋病");
    const deaf = vi.spyOn(onlineMessageManager.outpatientMsgObserver, "next").mockImplementation(() => {});
    onTestFinished(() => deaf.mockRestore());
    const medicalRecord = { ...visit.sheet.medicalRecord, allergicHistory: "青霉素过敏" };
    visits.change(visit, { registrationFee: 30, medicalRecord, prescriptionAttachments: photos });
    // Both ends send different requests, and `isVisited` later tells which one was stored; the
    // foreign changes must survive in either case.
    if (isVisited) bloc.submitChanges();
    else bloc.requestPreOutpatient();
    await vi.waitFor(() => expect(navigator.pop).toHaveBeenCalled());
    const stored = await OutpatientAgent.getOutpatientInvoiceDetail(id!);
    // Complaint and diagnosis come from the phone, the allergy from the front desk: one record out
    // of two.
    const written = { chiefComplaint: "牙痛", diagnosis: "龋病", allergicHistory: "青霉素过敏" };
    expect(stored).toMatchObject({ isVisited, registrationFee: 30, medicalRecord: written });
    expect(stored.prescriptionAttachments).toMatchObject(photos);
  });

  // Between writing and opening, a medicine is taken off sale and the draft points to pharmacies
  // that aren't there. On opening the pharmacies are replaced, while the medicine stays and blocks
  // the submission.
  test("a draft knows what the clinic doesn't sell any more, and which pharmacy it has left", async () => {
    const past = await sheetOf("hypertensive");
    const left = await begun();
    const outpatientData = JsonMapper.copy(sheet(past));
    doctor("history", () => ({ action: OutpatientHistoryDialogAction.copyPrescription, outpatientData }));
    left.requestNavToHistoryDialog();
    await when(left, ({ detailData }) => detailData?.prescriptionWesternForms?.length);
    left.requestTakeDiagnosis("龋病");
    const [partner, closedRoom] = [{ pharmacyType: PharmacyType.coClinic, pharmacyNo: 99 }, { pharmacyNo: 3 }];
    const herbs = { ...partner, prescriptionFormItems: [{ ...partner, goodsId: goodsId("astragalus") }] };
    // The herbal form and the room are put on the sheet directly and reach the draft when the page
    // closes. The diagnosis before has already made the sheet count as changed.
    sheet(left).prescriptionChineseForms = [JsonMapper.deserialize(PrescriptionChineseForm, herbs)];
    Object.assign(sheet(left).prescriptionWesternForms![0]!.prescriptionFormItems![0]!, closedRoom);
    left.dispose();
    const catalogue = (await developmentService()).world.store(Catalogue);
    Object.assign(catalogue.find(goodsId("amlodipine"))!, { disableSell: 1 });
    const again = await opened({ outpatientId: sheet(left).id });
    // Partner pharmacy 99 and room 3 both fall back to the clinic's own pharmacy 0, in the form as
    // well as in its lines. The other two lines of the western prescription had it before.
    const ownPharmacy = { pharmacyType: PharmacyType.normal, pharmacyNo: 0 };
    expect(sheet(again)).toMatchObject({
      prescriptionChineseForms: [{ ...ownPharmacy, prescriptionFormItems: [ownPharmacy] }],
      prescriptionWesternForms: [{ prescriptionFormItems: [ownPharmacy, ownPharmacy, ownPharmacy] }],
    });
    again.submitChanges();
    // The message names the medicine, so the doctor knows which line to remove; it isn't dropped
    // without a word.
    const refused = "苯磺酸氨氯地平片已停用，请移除后再提交";
    await vi.waitFor(() => expect(toast).toHaveBeenCalledWith(refused, expect.anything()));
  });

  test("a draft whose file was damaged comes from the list; one that is gone is told", async () => {
    (await begun()).dispose();
    const [{ draftId } = {}] = await drafts();
    const path = (await OutpatientConst.getDraftFile(draftId!))!;
    // The file ends in the middle, as after an interrupted write. The list of drafts has the
    // contents as well, so opening by id has to use them.
    await FileUtils.writeAsString(path, '{"medicalRecord":');
    expect(sheet(await opened({ draftId }))).toMatchObject({ medicalRecord: { chiefComplaint: "牙痛" } });
    const [{ id } = {}] = await drafts();
    // An unknown draft id together with a known visit leads to the draft of that visit on this
    // phone.
    expect(sheet(await opened({ outpatientId: id, draftId: "of another phone" }))).toMatchObject({ draftId });
    const gone = await opened({ draftId: "gone" });
    // With neither file nor entry there is nothing to show. Loading ends with an error that names
    // the reason, not with an empty sheet that looks like a new visit.
    expect(errorSummary(gone.currentState.loadError)).toBe("这张草稿已不在本机");
  });

  test("a sheet that a clinic switch closes leaves no draft in the other clinic", async () => {
    // One manager is kept over the changes of clinic, and its list follows the clinic that is
    // signed in: one draft, then none, then the same one again.
    const drafts = OutpatientDraftManager.clinicInstance;
    await signInAs("travellingDoctor", "riverside");
    const bloc = await opened({});
    bloc.requestTakeDiagnosis("龋病");
    await vi.waitFor(async () => expect(await drafts.getAllDrafts()).toHaveLength(1));
    await signInAs("travellingDoctor", "lakeside");
    // The page belongs to the first clinic but closes while the second is signed in. A draft
    // written at this moment would land in the wrong one.
    bloc.dispose();
    expect(await drafts.getAllDrafts()).toEqual([]);
    await signInAs("travellingDoctor", "riverside");
    expect(await drafts.getAllDrafts()).toHaveLength(1);
  });

  test("a draft that can't be written is told, and leaving asks", async () => {
    // Each attempt to save fails, not just the first, so a repetition can't hide the problem.
    const save = vi.spyOn(OutpatientDraftManager.clinicInstance, "saveDraft").mockRejectedValue(new Error("full"));
    onTestFinished(() => save.mockRestore());
    const bloc = await begun();
    await when(bloc, ({ draftFailed }) => draftFailed);
    // The doctor doesn't agree to leave, so the page stays. Closing it by force is still possible,
    // but then a toast tells that the draft wasn't saved.
    asked.mockResolvedValue(undefined);
    bloc.requestBack();
    await vi.waitFor(() => expect(asked).toHaveBeenCalled());
    expect(navigator.pop).not.toHaveBeenCalled();
    bloc.dispose();
    await vi.waitFor(() => expect(toast).toHaveBeenCalledWith("草稿保存失败", expect.anything()));
  });

  test.each([
    [15, []],
    [5, [5]],
  ])("a pre-consultation stores the record; with a fee of %d the drafts have %j", async (fee, kept) => {
    // A pre-consultation stores the record but not a changed fee. 15 is the fee that the visit
    // already has, so nothing is left over; with 5 the draft has to stay, or the change would be
    // lost.
    const bloc = await begun();
    bloc.requestUpdateRegistrationFee(fee);
    bloc.requestPreOutpatient();
    await vi.waitFor(() => expect(navigator.pop).toHaveBeenCalled());
    bloc.dispose();
    expect((await drafts()).map(({ registrationFee }) => registrationFee)).toEqual(kept);
    const stored = await OutpatientAgent.getOutpatientInvoiceDetail(sheet(bloc).id!);
    // The visit still waits for the doctor: the record is stored without finishing it.
    expect(stored).toMatchObject({ isWaitVisit: true, medicalRecord: { chiefComplaint: "牙痛" } });
  });

  test("a cancelled pre-consultation takes away what was written, not what is known of the patient", async () => {
    const { id, medicalRecord } = sheet(await sheetOf("allergic"));
    // The stored history differs from the one in the patient's file. Cancelling has to remove both
    // texts and then fill in the history from the file again.
    const written = Object.assign(medicalRecord!, { chiefComplaint: "咳嗽", pastHistory: "青霉素过敏" });
    await OutpatientAgent.saveMedicalRecord({ medicalRecordId: written.id!, medicalRecord: written });
    const bloc = await opened({ outpatientId: id });
    bloc.requestPreOutpatientCancel();
    await when(bloc, ({ hasPreDiagnosis }) => !hasPreDiagnosis);
    const { pastHistory } = examplePatients.allergic;
    await when(bloc, ({ detailData }) => detailData!.medicalRecord?.pastHistory === pastHistory);
    expect(sheet(bloc).medicalRecord?.chiefComplaint).toBeUndefined();
    bloc.dispose();
    // Neither the cancelling nor the refilled history counts as the doctor's work, so no draft
    // remains.
    expect(await drafts()).toEqual([]);
  });

  test("a sheet that is left while its visit is being deleted closes no other page", async () => {
    const { id } = await OutpatientAgent.postCreateOnlineDraft({ type: 0 });
    const bloc = await opened({ outpatientId: id });
    // The page closes during the request. If the bloc still went back after the reply, it would
    // close whatever page lies on top by then.
    const deleted = vi.spyOn(OutpatientAgent, "deleteOnlineDraft").mockImplementation(async () => bloc.dispose());
    onTestFinished(() => deleted.mockRestore());
    bloc.requestDeleteOutpatient();
    await vi.waitFor(() => expect(deleted).toHaveBeenCalled());
    // The mocked request is awaited first, as the check would prove nothing while the deletion is
    // still under way.
    await deleted.mock.results[0]!.value;
    expect(navigator.pop).not.toHaveBeenCalled();
  });

  // Two visits without a patient are begun alike, and one gets a complaint. After closing, the
  // service must have lost the empty one only.
  test("a visit without registration that is left with nothing in it leaves the queue", async () => {
    const begin = async () => {
      const { id } = await OutpatientAgent.postCreateOnlineDraft({ type: 0 });
      // The id is registered here as it would be for a visit that has just been begun. Without it
      // the bloc couldn't tell a visit that it may remove from one that others have made.
      untouchedVisits.add(id!);
      return opened({ outpatientId: id });
    };
    const [empty, written] = [await begin(), await begin()];
    doctor("chiefComplaint", () => "牙痛");
    written.saveChiefComplaintInfo();
    await when(written, ({ isMedicalChanged }) => isMedicalChanged);
    for (const bloc of [empty, written]) bloc.dispose();
    await vi.waitFor(async () =>
      expect((await queue()).filter(({ patient }) => !patient).map(({ id }) => id)).toEqual([sheet(written).id]),
    );
  });

  // A finished visit is opened for changes first and then stored or given up; its changes aren't
  // kept on the phone. That is why leaving has to ask.
  test("changes of a finished visit are never a draft: leaving asks", async () => {
    const bloc = await sheetOf("hypertensive");
    // A request for a change before the sheet is opened for editing must have no effect and must
    // not start the editing either.
    bloc.requestRemoveImage(0);
    expect(bloc.currentState.isEditing).toBe(false);
    bloc.requestModifyTap();
    await when(bloc, ({ isEditing }) => isEditing);
    doctor("text", () => "父亲高血压");
    bloc.requestSaveFamilyHistoryInfo();
    await when(bloc, ({ isMedicalChanged }) => isMedicalChanged);
    asked.mockResolvedValue(undefined);
    bloc.requestBack();
    await vi.waitFor(() => expect(asked).toHaveBeenCalled());
    expect(navigator.pop).not.toHaveBeenCalled();
    bloc.dispose();
    // Even a page that is closed without asking leaves no draft of a finished visit.
    expect(await drafts()).toEqual([]);
  });
});

describe("locks", () => {
  const { outpatientSheet, chargeSheet } = PatientOrderLockType;
  // The key names what is locked, the sheet or the bill, and the scene what is being done with it.
  // Both go into the address of the request.
  const lock = (key: string, scene: PatientOrderBusinessScene) => `?businessKey=${key}&businessScene=${scene}`;

  test("nobody changes a sheet on which somebody else works; it is free again when they have done", async () => {
    // `signInAs` returns a client that goes on speaking for this person after somebody else signs
    // in, so two people can work at the same time.
    const colleague = await signInAs("travellingDoctor", "riverside");
    const row = (await queue()).find(({ patient }) => patient?.name === examplePatients.namesake.name)!;
    const address = `patientorders/${row.patientOrderId}`;
    const held = await colleague.post(`${address}/lock${lock(outpatientSheet, 0)}`, {});
    await signInAs("manager", "riverside");
    const bloc = await opened({ outpatientId: row.id! });
    await when(bloc, ({ outpatientLocking }) => outpatientLocking);
    expect(bloc.currentState.lockHint).toContain("正在编辑门诊单");
    const page = vi.fn();
    doctor("chiefComplaint", page);
    // While the colleague holds the lock, these requests must come to nothing. They aren't put off
    // either: the page opens once later, for the request made after the unlocking.
    bloc.saveChiefComplaintInfo();
    bloc.submitChanges();

    // The service gives an identity and a value with the lock and wants both back, so that only
    // its holder can release it.
    await colleague.post(`${address}/unlock?businessKey=${outpatientSheet}&identity=${held.identity}`, held.value);
    await when(bloc, ({ lockDetail }) => lockDetail?.status === 1);
    expect(page).not.toHaveBeenCalled();
    bloc.saveChiefComplaintInfo();
    await vi.waitFor(() => expect(page).toHaveBeenCalledTimes(1));
  });

  test("a sheet that lies open shows that the visit was finished on another phone", async () => {
    const bloc = await sheetOf("worker");
    await when(bloc, ({ lockDetail }) => lockDetail?.status === 1);
    // Sending a copy plays the other phone, which finishes the visit. The open sheet learns of it
    // by message and leaves the editing without a tap.
    await OutpatientAgent.updateOutpatientInvoice(JsonMapper.copy(sheet(bloc)));
    await when(bloc, ({ isEditing, detailData }) => !isEditing && detailData!.isVisited);
  });

  /** Makes a change of which this phone doesn't hear. */
  async function elsewhere(change: () => Promise<unknown>): Promise<void> {
    // There are two ways by which a change becomes known here: messages from the service and the
    // app's own notice after storing. Both are silenced, as the change is made in the same
    // process.
    const missed = [onlineMessageManager.outpatientMsgObserver, OutpatientAgent.changeObserver].map((news) =>
      vi.spyOn(news, "next").mockImplementation(() => {}),
    );
    await change();
    // The mocks are taken away only after the notice has come. If it came later, it would reach
    // the page and spoil the case.
    await vi.waitFor(() => expect(missed[1]).toHaveBeenCalled());
    for (const one of missed) one.mockRestore();
  }

  // The first submission finds foreign changes and brings both together, but stores nothing, so
  // that the doctor sees the result. The second one stores it.
  test("what a doctor has written on two phones comes together, and he checks it before it is stored", async () => {
    const bloc = await sheetOf("hypertensive");
    bloc.requestModifyTap();
    await when(bloc, ({ isEditing }) => isEditing);
    const { id, prescriptionWesternForms: forms } = sheet(bloc);
    doctor("text", () => "母亲糖尿病");
    bloc.requestSaveFamilyHistoryInfo();
    await when(bloc, ({ isMedicalChanged }) => isMedicalChanged);
    const photos = [{ url: "https://files/1.jpg" }, { url: "https://files/2.jpg" }];
    const changeElsewhere = (prescriptionAttachments: object[], record = {}) =>
      elsewhere(async () => {
        // The other phone reads the current sheet first, so its change is based on what is stored
        // and is accepted.
        const other = await OutpatientAgent.getOutpatientInvoiceDetail(id!);
        Object.assign(other.medicalRecord!, record);
        await OutpatientAgent.updateOutpatientInvoice(Object.assign(other, { prescriptionAttachments }));
      });
    await changeElsewhere(photos.slice(0, 1), { familyHistory: "父亲高血压", therapy: "低盐饮食" });

    bloc.submitChanges();
    const together = { familyHistory: "父亲高血压；母亲糖尿病", therapy: "低盐饮食" };
    await when(bloc, ({ detailData }) => detailData!.medicalRecord!.therapy);
    // Comparing with empty objects checks only the number of prescriptions: bringing the sheets
    // together must not double or lose one.
    expect(sheet(bloc)).toMatchObject({ medicalRecord: together, prescriptionWesternForms: forms!.map(() => ({})) });
    expect(toast).toHaveBeenLastCalledWith(expect.stringContaining("请核对后提交"), expect.anything());
    expect(navigator.pop).not.toHaveBeenCalled();
    // Further changes come before the second submission, but this time in pictures and question
    // sheets, which the doctor doesn't write in this sheet. They are taken over without another
    // check.
    await changeElsewhere(photos);
    const form = { id: "questionnaire-constitution" };
    const questionnaire = await QuestionSheetAgent.saveQuestionSheet({ form, formData: [], outpatientSheetId: id });
    bloc.submitChanges();
    await vi.waitFor(() => expect(navigator.pop).toHaveBeenCalledWith(true));
    const stored = await OutpatientAgent.getOutpatientInvoiceDetail(id!);
    expect(stored).toMatchObject({ medicalRecord: together, prescriptionAttachments: photos });
    expect(stored.questionSheets).toMatchObject([{ id: questionnaire.id }]);
  });

  /** Opens a finished sheet and submits a change of it, of whose arrival this phone doesn't hear. */
  async function submittedInVain(): Promise<OutPatientInvoicePageBloc> {
    // Stages a reply that gets lost: the service stores the change, the phone sees an error, and
    // the two attempts to look it up fail as well. The page can't know whether the change arrived
    // and says so.
    const bloc = await sheetOf("hypertensive");
    bloc.requestModifyTap();
    await when(bloc, ({ isEditing }) => isEditing);
    doctor("text", () => "母亲糖尿病");
    bloc.requestSaveFamilyHistoryInfo();
    await when(bloc, ({ isMedicalChanged }) => isMedicalChanged);
    // The real method is taken before the spy is set, because calling it through the agent would
    // end in the mock again.
    const { updateOutpatientInvoice: update } = OutpatientAgent;
    const reading = vi.spyOn(OutpatientAgent, "getOutpatientInvoiceDetail");
    vi.spyOn(OutpatientAgent, "updateOutpatientInvoice").mockImplementationOnce(async (sent) => {
      await elsewhere(() => update(sent));
      // From here on reading fails, too. `mockReset` comes first, so that the calls counted later
      // are those after the submission.
      reading.mockReset().mockRejectedValue(new Error("offline"));
      throw new Error("offline");
    });
    bloc.submitChanges();
    await vi.waitFor(() => expect(told).toHaveBeenCalledWith("提交失败", expect.stringContaining("无法确认")));
    // Both readings are awaited before the spy goes. Otherwise the second one could succeed, and
    // the change would no longer be in doubt.
    await vi.waitFor(() => expect(reading).toHaveBeenCalledTimes(2));
    reading.mockRestore();
    return bloc;
  }

  // The family history is already stored, then another phone adds a therapy. Sending the sheet as
  // it is would erase that, so the next submission brings both together and the one after stores
  // them.
  test("a change whose answer was lost undoes nothing that was stored on another phone since", async () => {
    const bloc = await submittedInVain();
    const other = await OutpatientAgent.getOutpatientInvoiceDetail(sheet(bloc).id!);
    Object.assign(other.medicalRecord!, { therapy: "低盐饮食" });
    await elsewhere(() => OutpatientAgent.updateOutpatientInvoice(other));
    bloc.submitChanges();
    await when(bloc, ({ detailData }) => detailData!.medicalRecord!.therapy);
    bloc.submitChanges();
    await vi.waitFor(() => expect(navigator.pop).toHaveBeenCalledWith(true));
    const { medicalRecord } = await OutpatientAgent.getOutpatientInvoiceDetail(other.id!);
    expect(medicalRecord).toMatchObject({ familyHistory: "母亲糖尿病", therapy: "低盐饮食" });
  });

  // The service has the doctor's own text from the lost submission. It mustn't be taken for a
  // foreign one and joined to the sheet again, so the sheet has to remember what it has sent.
  test("what the doctor removes after a lost answer doesn't come back", async () => {
    const bloc = await submittedInVain();
    doctor("text", () => "");
    bloc.requestSaveFamilyHistoryInfo();
    await when(bloc, ({ detailData }) => !detailData!.medicalRecord!.familyHistory);
    bloc.submitChanges();
    await vi.waitFor(() => expect(navigator.pop).toHaveBeenCalledWith(true));
    const { medicalRecord } = await OutpatientAgent.getOutpatientInvoiceDetail(sheet(bloc).id!);
    expect(medicalRecord?.familyHistory ?? "").toBe("");
  });

  // The draft belongs to an open visit that is finished elsewhere before it is opened again. Its
  // contents are added to the finished sheet instead of making a second visit.
  test("a draft whose visit has ended on another phone goes into its sheet", async () => {
    const left = await sheetOf("worker");
    doctor("text", () => "父亲高血压");
    left.requestSaveFamilyHistoryInfo();
    doctor("prescription", ({ formDetail }: PrescriptionEditorOptions<PrescriptionWesternForm>) => {
      formDetail.prescriptionFormItems = [Object.assign(new PrescriptionFormItem(), { displayName: "布洛芬" })];
      return formDetail;
    });
    left.requestAddPrescriptionWestern();
    await when(left, ({ detailData }) => detailData!.prescriptionWesternForms?.length);
    left.dispose();
    const { id } = sheet(left);
    await vi.waitFor(async () => expect(await OutpatientDraftManager.clinicInstance.getAllDrafts()).toHaveLength(1));
    const other = await OutpatientAgent.getOutpatientInvoiceDetail(id!);
    Object.assign(other.medicalRecord!, { chiefComplaint: "牙痛" });
    await OutpatientAgent.updateOutpatientInvoice(other);

    const again = await opened({ outpatientId: id! });
    expect(sheet(again)).toMatchObject({
      isVisited: true,
      medicalRecord: { chiefComplaint: "牙痛", familyHistory: "父亲高血压" },
      prescriptionWesternForms: [{ prescriptionFormItems: [{ displayName: "布洛芬" }] }],
    });
    // A finished sheet has no draft, so the page opens in editing and counts as unsaved; otherwise
    // the merged contents could be lost on leaving.
    expect(again.currentState.isEditing).toBe(true);
    expect(again.hasUnsavedWork).toBe(true);
  });

  // the doctor may also be the one who charges, on another device
  test.each([
    ["cashier", "收费", PatientOrderBusinessScene.CHARGE_SHEET_PAY],
    ["doctor", "收费", PatientOrderBusinessScene.CHARGE_SHEET_PAY],
    ["cashier", "退费", PatientOrderBusinessScene.CHARGE_SHEET_REFUND],
  ] as const)("while the %s is at the bill (%s), the record alone is stored", async (who, doing, scene) => {
    // The cashier signs in first and keeps a client of his own, then the doctor uses the app. In
    // the second row both are the same person on two devices, so a lock by oneself must count as
    // well.
    const cashier = await signInAs(who);
    await signInAs("doctor");
    const bloc = await sheetOf("hypertensive");
    bloc.requestModifyTap();
    await when(bloc, ({ isEditing }) => isEditing);
    const order = sheet(bloc).patientOrderId;
    await cashier.post(`patientorders/${order}/lock${lock(chargeSheet, scene)}`, {});
    await when(bloc, ({ orderIsLocking }) => orderIsLocking);
    expect(bloc.currentState.lockHint).toContain(`正在${doing}，暂时只能修改病历`);

    doctor("text", () => "父亲高血压");
    bloc.requestSaveFamilyHistoryInfo();
    await when(bloc, ({ isMedicalChanged }) => isMedicalChanged);
    const editor = vi.fn();
    doctor("prescription", editor);
    bloc.requestAddPrescriptionWestern();
    // The prescriptions are locked by the bill, the record isn't. The editor stays closed, and the
    // submission stores the record alone.
    bloc.submitChanges();
    await when(bloc, ({ isMedicalChanged }) => !isMedicalChanged);
    expect(editor).not.toHaveBeenCalled();
    const { medicalRecord } = await OutpatientAgent.getOutpatientInvoiceDetail(sheet(bloc).id!);
    expect(medicalRecord?.familyHistory).toBe("父亲高血压");
    // The page stays open, since the prescriptions may still be changed after the payment. That
    // the record is stored shows only in `isMedicalChanged`.
    expect(navigator.pop).not.toHaveBeenCalled();
  });
});

test("what is paid while its editor is open stays as it was paid, and the rest can still be saved", async () => {
  const cashier = await signInAs("cashier");
  await signInAs("doctor");
  const bloc = await sheetOf("hypertensive");
  bloc.requestModifyTap();
  await when(bloc, ({ isEditing }) => isEditing);
  const forms = () => sheet(bloc).prescriptionWesternForms!;
  const before = forms()[0]!.prescriptionFormItems!.length;
  // While the editor is open, the cashier locks the bill, takes the payment and unlocks it. The
  // doctor then confirms a form with one line less than was paid for.
  doctor("prescription", async ({ formDetail }: PrescriptionEditorOptions<PrescriptionWesternForm>) => {
    const { world } = await developmentService();
    const address = `patientorders/${sheet(bloc).patientOrderId}`;
    const key = `businessKey=${PatientOrderLockType.chargeSheet}`;
    const { identity, value } = await cashier.post(
      `${address}/lock?${key}&businessScene=${PatientOrderBusinessScene.CHARGE_SHEET_PAY}`,
      {},
    );
    const bill = world
      .store(Charges)
      .list(sheet(bloc).clinicId!, {})
      .find(({ order }) => order?.id === sheet(bloc).patientOrderId)!;
    // The whole open amount is paid in cash, and the same amount is sent as receivable. The
    // signature tells the service which state of the bill is meant.
    const combinedPayItems = [{ payMode: PayMethod.payCash, amount: needPay(bill) }];
    await cashier.put(`charge/${bill.id}/paid`, {
      combinedPayItems,
      receivableFee: needPay(bill),
      chargeComment: "",
      dataSignature: bill.signature,
    });
    await cashier.post(`${address}/unlock?${key}&identity=${identity}`, value);
    // The answer is given only after the sheet has learned of the payment; the case is a stale
    // form that meets a paid one.
    await when(bloc, () => forms()[0]!.chargeStatus);
    formDetail.prescriptionFormItems = formDetail.prescriptionFormItems!.slice(1);
    return formDetail;
  });
  bloc.requestModifyWesternMedicine(forms()[0]!);
  await vi.waitFor(() => expect(told.mock.lastCall).toContainEqual(expect.stringContaining("西药处方已收费")));
  // The removed line is still there, and the refusal is told. It must not block the rest, so the
  // record is changed and submitted afterwards.
  expect(forms()[0]!.prescriptionFormItems).toHaveLength(before);
  doctor("text", () => "父亲高血压");
  bloc.requestSaveFamilyHistoryInfo();
  await when(bloc, ({ isMedicalChanged }) => isMedicalChanged);
  bloc.submitChanges();
  await vi.waitFor(() => expect(navigator.pop).toHaveBeenCalledWith(true));
});

test("the fee preview knows of the care that a visit belongs to, until it counts as an ordinary one", async () => {
  const bloc = await sheetOf("hypertensive");
  const preview = vi.fn();
  doctor("chargePreview", preview);
  for (const id of ["care", ""]) {
    // Both choices have the same `__id`, so the preview has to follow `id` alone. The second round
    // checks that a former choice can be undone.
    bloc.requestUpdateClinicType(Object.assign(new HospitalRegisterDetail(), { id, __id: "care" }));
    bloc.requestChargePreview();
  }
  await vi.waitFor(() => expect(preview).toHaveBeenCalledTimes(2));
  expect(preview.mock.calls.map(([{ hospitalSheetId }]) => hospitalSheetId)).toEqual(["care", ""]);
});

test("changes that arrive during a bargain are kept", async () => {
  const bloc = await opened({});
  const { id, name, pastHistory } = examplePatients.hypertensive;
  doctor("chargePreview", async ({ detailData }) => {
    // The copy is made before the patient arrives, so it knows neither name nor fee. Only the
    // price may be taken from it; replacing the sheet with the copy would undo the patient.
    const priced = JsonMapper.copy(detailData);
    bloc.requestEditPatientInfo(Object.assign(new Patient(), { id, name }), new Patient());
    await when(bloc, (state) => state.detailData!.registrationFee === 15);
    return Object.assign(priced, { expectedTotalPrice: 10 });
  });
  bloc.requestChargePreview();
  await when(bloc, ({ detailData }) => detailData!.expectedTotalPrice === 10);
  expect(sheet(bloc)).toMatchObject({ patient: { name }, registrationFee: 15, medicalRecord: { pastHistory } });
});

test("the price of a finished visit can be agreed without opening the sheet for changes", async () => {
  const bloc = await sheetOf("hypertensive");
  // The preview answers with a price only if it is allowed to bargain, so the test also shows that
  // this is granted outside of editing.
  doctor("chargePreview", ({ detailData, canBargain }) =>
    canBargain ? Object.assign(JsonMapper.copy(detailData), { expectedTotalPrice: 100 }) : undefined,
  );
  bloc.requestChargePreview();
  await when(bloc, ({ detailData }) => detailData?.expectedTotalPrice === 100);
  expect(bloc.currentState).toMatchObject({ isEditing: false, orderIsLocking: false });
  // The price is stored at once and not kept as a change, so nobody has to submit the sheet or is
  // asked on leaving.
  expect(bloc.hasUnsavedWork).toBe(false);
  expect(await OutpatientAgent.getOutpatientInvoiceDetail(sheet(bloc).id!)).toMatchObject({ expectedTotalPrice: 100 });
});

test("the editor replaces the products that it was opened with, and copied orders become new ones", async () => {
  const past = await sheetOf("hypertensive");
  const bloc = await sheetOf("worker");
  doctor(
    "history",
    () => ({ action: OutpatientHistoryDialogAction.copyPrescription, outpatientData: sheet(past) }) as any,
  );
  bloc.requestNavToHistoryDialog();
  await when(bloc, ({ detailData }) => detailData?.productForms?.length);
  // The copied prescription must have another `keyId` and no `id`. With the old id the service
  // would take it for the prescription of the earlier visit.
  const ids = (one: OutpatientInvoiceDetail) => one.prescriptionWesternForms!.map(({ keyId, id }) => [keyId, id]);
  expect(ids(sheet(bloc))).toEqual([[expect.not.stringMatching(ids(sheet(past))[0]![0]!), undefined]]);
  expect(sheet(bloc).prescriptionWesternForms![0]!.prescriptionFormItems).toHaveLength(3);

  doctor("products", ({ params }) => {
    // The editor is given the products that may still be edited, and a new group if there are
    // none. Its answer therefore contains the old ones together with the addition.
    const [group = new MedicineAddGroup()] = params.medicines!;
    const treatment = JsonMapper.deserialize(GoodsInfo, {
      id: goodsId("acupuncture"),
      type: 4,
      name: "针刺",
      packagePrice: 80,
    });
    group.selectedMedicines.push(treatment);
    group.inputUsages.set(treatment, Object.assign(new MedicineUsage(), { unit: "次", unitCount: 1 }));
    return new MedicineUsageInput({ medicines: [group] });
  });
  bloc.requestAddProduct({ fromAddBtn: true });
  await when(bloc, ({ detailData }) => detailData?.productForms?.length === 2);
  // a price requested for the whole sheet
  sheet(bloc).expectedTotalPrice = 50;
  bloc.requestAddProduct({ fromAddBtn: true });
  // The second round hands over one treatment and gets two back, so the form must have two lines.
  // Appending the answer instead of replacing the form would make three.
  await when(bloc, ({ detailData }) => detailData?.productForms?.[1]?.productFormItems?.length === 2);
  // The price was agreed for other contents, so each change of the orders cancels it.
  expect(sheet(bloc).expectedTotalPrice).toBeUndefined();
  // The product copied from the earlier visit stays in a form of its own and isn't touched by the
  // editor.
  expect(sheet(bloc).productForms![0]!.productFormItems).toHaveLength(1);
});

test("antibiotics that the doctor may not prescribe don't come with an earlier visit either", async () => {
  // The limits are switched on and have no rule that allows something, so a restricted antibiotic
  // is refused to everybody.
  const limits = Object.assign(new AntimicrobialDrugConfig(), { enable: 1, rules: [] });
  const config = vi.spyOn(OutpatientAgent, "getAntimicrobialDrugConfig").mockResolvedValue(limits);
  onTestFinished(() => config.mockRestore());
  const line = (key: "ibuprofen" | "cefixime") => ({ displayName: key, unit: "盒", productInfo: { id: goodsId(key) } });
  const prescriptionWesternForms = [{ prescriptionFormItems: [line("cefixime"), line("ibuprofen")] }];
  const outpatientData = JsonMapper.deserialize(OutpatientInvoiceDetail, { prescriptionWesternForms });
  doctor("history", () => ({ action: OutpatientHistoryDialogAction.copyPrescription, outpatientData }) as any);
  const bloc = await sheetOf("worker");
  bloc.requestNavToHistoryDialog();
  await when(bloc, ({ detailData }) => detailData?.prescriptionWesternForms?.length);
  const [form] = sheet(bloc).prescriptionWesternForms!;
  // Of the two lines the antibiotic is dropped and the ibuprofen stays; one refused line doesn't
  // cost the whole prescription.
  expect(form!.prescriptionFormItems!.map(({ goodsInfo }) => goodsInfo?.id)).toEqual([goodsId("ibuprofen")]);
});

test("another doctor brings his own rights to prescribe", async () => {
  // Level 2 is open to doctors with the title given here. The doctor signed in gets `[2]`, the
  // other one an empty list.
  const rules = [{ restrictedLevel: 2, availableBusiness: [0], availableTitles: ["232|副主任医师"] }];
  const limits = JsonMapper.deserialize(AntimicrobialDrugConfig, { enable: 1, rules });
  const config = vi.spyOn(OutpatientAgent, "getAntimicrobialDrugConfig").mockResolvedValue(limits);
  onTestFinished(() => config.mockRestore());
  const bloc = await sheetOf("worker");
  const allowed: unknown[] = [];
  doctor("prescription", ({ allowAntibiotic }: PrescriptionEditorOptions<PrescriptionWesternForm>) => {
    allowed.push(allowAntibiotic);
    return undefined;
  });
  bloc.requestAddPrescriptionWestern();
  await vi.waitFor(() => expect(allowed).toEqual([[2]]));
  // The rights are read again for the doctor on the sheet. If they were kept from the first
  // opening, the second editor would get `[2]` as well.
  await chooseDoctor(bloc, "曾慕白");
  bloc.requestAddPrescriptionWestern();
  await vi.waitFor(() => expect(allowed).toEqual([[2], []]));
});

/** Writes what a visit needs before it can end. */
async function writeToothache(bloc: Awaited<ReturnType<typeof opened>>): Promise<void> {
  // Complaint and diagnosis are enough to submit a visit without prescriptions. The wait is for
  // the diagnosis, which is requested last.
  doctor("chiefComplaint", () => "牙痛");
  doctor("diagnosis", () => "牙髓炎");
  bloc.saveChiefComplaintInfo();
  bloc.saveDiagnosisInfo();
  await when(bloc, ({ detailData }) => detailData?.medicalRecord?.diagnosis);
}

// The service stores the visit, but the phone gets an error. Before it tries again, it has to find
// the stored visit and accept it as its own.
test("a new visit isn't stored twice when its reply is lost", async () => {
  const bloc = await opened({});
  const patient = JsonMapper.deserialize(Patient, { name: "欧阳明月", sex: "女", age: { year: 31 } });
  bloc.requestEditPatientInfo(patient, sheet(bloc).patient);
  await writeToothache(bloc);
  const create = OutpatientAgent.createOutpatientInvoice;
  const lost = vi.spyOn(OutpatientAgent, "createOutpatientInvoice").mockImplementationOnce(async (sent) => {
    // the service has stored the sheet without the draft's id
    await create(Object.assign(new OutpatientInvoiceDetail(), sent, { draftId: undefined }));
    throw new Error("offline");
  });
  onTestFinished(() => lost.mockRestore());
  bloc.submitChanges();
  await vi.waitFor(() => expect(navigator.pop).toHaveBeenCalledWith(true));
  // One request and one entry in the queue: the visit was neither sent nor stored a second time.
  expect(lost).toHaveBeenCalledTimes(1);
  expect((await queue()).filter(({ patient: one }) => one?.name === "欧阳明月")).toHaveLength(1);
});

// After an error the phone finds a finished visit, but with another diagnosis. It comes from the
// other phone, so the submission hasn't succeeded and the page must not close.
test("a record that never arrived isn't taken for the one from the doctor's other phone", async () => {
  const bloc = await sheetOf("worker");
  await writeToothache(bloc);
  const update = OutpatientAgent.updateOutpatientInvoice;
  const lost = vi.spyOn(OutpatientAgent, "updateOutpatientInvoice").mockImplementationOnce(async (sent) => {
    await update(Object.assign(asFound(sent), { medicalRecord: { ...sent.medicalRecord, diagnosis: "龋齿" } }));
    throw new Error("offline");
  });
  onTestFinished(() => lost.mockRestore());
  bloc.submitChanges();
  await when(bloc, ({ detailData }) => detailData?.isVisited);
  // The doctor's own diagnosis has to be on the sheet still, next to whatever the other phone has
  // stored.
  expect(sheet(bloc).medicalRecord!.diagnosis).toContain("牙髓炎");
  expect(navigator.pop).not.toHaveBeenCalled();
});

// The visit found after the error has the same patient and contents but another doctor. Taking it
// for the lost one would close the page with nothing stored for this doctor.
test("a new visit that never arrived isn't taken for another doctor's with the same patient", async () => {
  const bloc = await opened({});
  const patient = JsonMapper.deserialize(Patient, { name: "欧阳明日", sex: "女", age: { year: 31 } });
  bloc.requestEditPatientInfo(patient, sheet(bloc).patient);
  await writeToothache(bloc);
  const create = OutpatientAgent.createOutpatientInvoice;
  const lost = vi.spyOn(OutpatientAgent, "createOutpatientInvoice").mockImplementationOnce(async (sent) => {
    const { id: doctorId } = examplePeople.travellingDoctor;
    await create(Object.assign(asFound(sent), { draftId: undefined, doctorId }));
    throw new Error("offline");
  });
  onTestFinished(() => lost.mockRestore());
  bloc.submitChanges();
  await vi.waitFor(() => expect(told).toHaveBeenCalledWith("提交失败", expect.anything()));
  expect(navigator.pop).not.toHaveBeenCalled();
});

test("a failed submission is told, and nothing is lost", async () => {
  const bloc = await sheetOf("worker");
  await writeToothache(bloc);
  // From here on all requests fail with the same reply, including those that look up what has
  // become of the submission. The text comes from the body of the error.
  answerHttp(() => ({ ok: false, status: 500, text: '{"error":{"message":"服务繁忙"}}' }));
  bloc.submitChanges();
  await vi.waitFor(() => expect(told).toHaveBeenCalledWith("提交失败", "服务繁忙"));
  // The changes still count as unsaved, and the page is open, so the doctor can try again.
  expect([bloc.hasChanged, navigator.pop.mock.calls]).toEqual([true, []]);
});

// A dentist's record has five lists whose rows belong together. Teeth chosen in one row are copied
// into the others, and the expected texts show after each step which copies have followed. Rows of
// a list are separated by "|".
test("a dentist chooses teeth once: copies follow their source, a choice of its own is never replaced", async () => {
  // The general setup has signed in a doctor who isn't a dentist, so the person is changed before
  // the sheet opens.
  await signOut();
  await signInAs("dentist");
  const bloc = await sheetOf("dentalChild");
  await when(bloc, ({ lockDetail }) => lockDetail?.status === 1);
  const record = () => sheet(bloc).medicalRecord!;
  const teeth = () =>
    DentistryMedicalRecordKey.map((key) =>
      record()
        [key]?.map((row) => row.toothNos ?? [])
        .join("|"),
    );
  async function confirm(key: "dentistryExaminations" | "disposals", index: number, toothNos: number[], value = "") {
    const row = { toothNos, value };
    const former = record()[key]?.[index];
    doctor("dentistryExamination", () => row);
    doctor("disposal", () => row);
    const before = record()[key];
    // For a new row `former` is undefined, and so is the index passed on; the row is then added at
    // the end. For an existing one the index is passed, including 0.
    if (key === "disposals") bloc.requestSaveDisposalsInfo(former, former && index);
    else bloc.requestSaveOralExaminationInfo(former, former && index);
    // Waits for another array and not for other contents, so the bloc must replace the list when
    // it changes a row.
    await when(bloc, () => record()[key] !== before);
  }

  await confirm("dentistryExaminations", 0, [46], "深龋");
  await confirm("disposals", 0, [46], "充填");
  await confirm("dentistryExaminations", 0, [47], "深龋");
  // The examination goes from 46 to 47. The disposal had the same tooth and follows, as do the
  // three lists between, but its text "充填" stays.
  expect(teeth()).toEqual(["47", "47", "47", "47", "47"]);
  expect(record().disposals).toMatchObject([{ value: "充填" }]);

  await confirm("disposals", 0, [36], "充填");
  await confirm("dentistryExaminations", 0, [48], "深龋");
  // The disposal got 36 by a choice of its own, so it keeps that when the examination goes to 48.
  // The lists between stay at 47.
  expect(teeth()).toEqual(["48", "47", "47", "47", "36"]);

  await confirm("disposals", 1, [11], "洁治");
  // A second row is begun in the disposals, and tooth 11 appears as a second row in the other
  // four.
  expect(teeth()).toEqual(["48|11", "47|11", "47|11", "47|11", "36|11"]);
  await confirm("dentistryExaminations", 1, [11], "牙石");
  await confirm("disposals", 1, []);
  // Taking the tooth out of the second disposal removes the row there and its mere copies. The
  // examination was confirmed with a text of its own and keeps 11.
  expect(teeth()).toEqual(["48|11", "47", "47", "47", "36"]);

  doctor("chiefComplaint", () => "牙痛");
  bloc.saveChiefComplaintInfo();
  await when(bloc, () => record().chiefComplaint);
  bloc.submitChanges();
  await vi.waitFor(() => expect(navigator.pop).toHaveBeenCalled());
  const finished = await OutpatientAgent.getOutpatientInvoiceDetail(sheet(bloc).id!);
  // Teeth are stored in the treatment plan even without a text, but a row of teeth alone doesn't
  // count as a diagnosis.
  expect(finished?.medicalRecord).toMatchObject({ treatmentPlans: [{ toothNos: [47] }], diagnosisInfos: [] });
});

test("the doctor sees how a skin test has ended, and goes on seeing it when he changes the sheet", async () => {
  const service = await developmentService();
  const isInfusion = ({ sourceFormType }: { sourceFormType: ChargeSourceFormType }) =>
    sourceFormType === ChargeSourceFormType.infusionPrescription;
  const bills = service.world.store(Charges).list(exampleClinics.riverside.clinicId, {});
  // Looks for a bill that has an infusion and belongs to an order, so that visit and bill are two
  // sides of the same prescription.
  const bill = bills.find(({ order, forms }) => order && forms.some(isInfusion))!;
  const visit = service.world.store(Consultations).findByOrder(bill.order!)!;
  const [billed] = linesOf({ forms: bill.forms.filter(isInfusion) });
  const [ordered] = visit.sheet.prescriptionInfusionForms[0].prescriptionFormItems;
  // The test is demanded on both sides: the nurse works on the line of the bill, the doctor sees
  // the one on the sheet.
  ordered.ast = billed!.ast = ExecuteInfusionSkinTestStatus.needSkin;
  const bloc = await opened({ outpatientId: visit.id });
  const result = () => sheet(bloc).prescriptionInfusionForms![0]!.prescriptionFormItems![0]!.astResult?.result;
  expect(result()).toBeUndefined();
  await signIn(service, "nurse").put(`nurse/ast/${billed!.id}`, { result: "阳性" });
  // The result reaches the open sheet without a reload by the doctor, and it is still there after
  // he opens the sheet for changes.
  await when(bloc, () => result() === "阳性");
  bloc.requestModifyTap();
  await when(bloc, ({ isEditing }) => isEditing && result() === "阳性");
  // the editor was opened before the nurse had finished
  doctor("prescription", ({ formDetail }: PrescriptionEditorOptions<PrescriptionWesternForm>) => {
    // The form comes back with a new amount and without test and result. The amount has to be
    // taken over, the missing result must not erase the one on the sheet.
    Object.assign(formDetail.prescriptionFormItems![0]!, { ast: undefined, astResult: undefined, unitCount: 7 });
    return formDetail;
  });
  const infusion = () => sheet(bloc).prescriptionInfusionForms![0]!;
  bloc.requestModifyInfusionMedicine(infusion(), infusion().prescriptionFormItems![0]!);
  await when(bloc, () => infusion().prescriptionFormItems![0]!.unitCount === 7);
  const tested = { ast: ExecuteInfusionSkinTestStatus.needSkin, astResult: { result: "阳性" } };
  expect(infusion().prescriptionFormItems![0]).toMatchObject(tested);
});

test("a prescription that was changed on another phone while its editor was open isn't replaced in silence", async () => {
  const bloc = await sheetOf("member");
  bloc.requestModifyTap();
  await when(bloc, ({ isEditing }) => isEditing);
  doctor("prescription", async ({ formDetail }: PrescriptionEditorOptions<PrescriptionWesternForm>) => {
    const elsewhere = await OutpatientAgent.getOutpatientInvoiceDetail(sheet(bloc).id!);
    elsewhere.prescriptionChineseForms![0]!.doseCount = 14;
    await OutpatientAgent.updateOutpatientInvoice(elsewhere);
    // The sheet already shows 14 doses when the editor returns its older form. Waiting for this
    // makes sure that the bloc can compare the two.
    await when(bloc, ({ detailData }) => detailData!.prescriptionChineseForms![0]!.doseCount === 14);
    return formDetail;
  });
  bloc.requestModifyChineseMedicine(sheet(bloc).prescriptionChineseForms![0]!);
  // The doctor is told that the prescription was changed elsewhere; without the message he
  // wouldn't know that two versions had met.
  await vi.waitFor(() => expect(toast).toHaveBeenCalledWith(expect.stringContaining("别处修改"), expect.anything()));
});
