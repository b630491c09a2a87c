/*
 * Runs the bloc behind the nurse's order page against a development service with example data,
 * while navigation, toasts, questions and the medicine picker are mocks. A test opens a bloc with
 * `open`, puts goods in with `add`, and then reads the outcome from the bloc's state, the local
 * drafts or the nurse's own list on the service. Both helpers return only after loading and
 * pricing have ended, so that a test doesn't read a total that is still changing. Opened blocs are
 * gathered in one shared list, which the hook after each test empties before it signs out.
 */
import { Properties } from "@service/world/clinic/properties";
import { examplePatients } from "@service/world/patients/example-patients";
import { examplePeople } from "@service/world/people/example-people";
import { failOnLeaks } from "@testing/leaks";
import { signInAs, signOut } from "@testing/sign-in";
import { developmentService, resetHost } from "@testing/toolkit";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { DialogIndex } from "@/base-ui/dialog/dialog-buttons";
import { ChargeAgent } from "@/charge/data/charge-agent";
import { DirectChargeUsage } from "@/charge/data/picked-goods";
import type { DirectChargeMedicineInvokeParams } from "@/charge/retail/direct-charge-medicine-add-page-bloc";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { GoodsAgent } from "@/data/goods/goods-agent";
import type { GoodsInfo } from "@/data/goods/goods-info";
import { AntimicrobialDrugConfig } from "@/outpatient/data/medicine/antimicrobial-drugs";
import { OutpatientAgent } from "@/outpatient/data/outpatient-agent";
import { CrmAgent } from "@/patients/data/crm-agent";
import { ExecuteInvoiceDraftManager } from "../data/execute-drafts";
import { ExecuteTabType } from "../data/nurse-codes";
import { PatientOrderDataAgent } from "../data/patient-order-data-agent";
import { ExecuteListViewBloc } from "../tab/execute-list-view-bloc";
import { getTherapyDay, withPatients } from "../tab/therapy-registration-page-bloc";
import type { CreateOptions } from "./create-state";
import { ExecuteInvoiceCreatePageBloc } from "./execute-invoice-create-page-bloc";

/**
 * Vitest moves `vi.mock` above the imports, so the functions that the factories use have to come
 * from `vi.hoisted`. Plain constants wouldn't be initialised yet when a factory runs.
 */
const { pop, toast, picker, asked } = vi.hoisted(() => ({
  pop: vi.fn(),
  toast: vi.fn(),
  picker: vi.fn(),
  asked: vi.fn(),
}));
// rxjs is imported inside the factory for the same reason. The subject never emits, so no test
// sees a route change.
vi.mock("@/base-ui/navigator/kiv-navigator", async () => {
  const { Subject } = await import("rxjs");
  return { KIVNavigator: { pop, popUntil: vi.fn(), routesObserver: new Subject() } };
});
vi.mock("@/base-ui/toast/toast", () => ({ Toast: { show: toast } }));
vi.mock("@/base-ui/toast/loading-dialog", () => import("@testing/unseen-loading-dialog"));
// The real button indexes are kept, so that `DialogIndex` means the same in the bloc and in the
// tests. Only the question itself is replaced.
vi.mock("@/base-ui/dialog/confirm-dialog", async () => ({
  ...(await import("@/base-ui/dialog/dialog-buttons")),
  showQueryDialog: asked,
}));
vi.mock("@/charge/retail/direct-charge-medicine-add-page", () => ({ DirectChargeMedicineAddPage: { show: picker } }));

failOnLeaks();
/**
 * `dispose` has to bear a second call: the first test disposes of a bloc by hand that is still in
 * this list.
 */
const blocs: { dispose(): void }[] = [];
const drafts = ExecuteInvoiceDraftManager.instance;

beforeEach(async () => {
  resetHost();
  // This clears answers as well as recorded calls, so the agreeing answer has to be set after it.
  vi.resetAllMocks();
  asked.mockResolvedValue(DialogIndex.positive);
  await signInAs("nurse");
});
afterEach(async () => {
  // `splice(0)` hands over the blocs and empties the list in one step, so the next test starts
  // without them.
  for (const bloc of blocs.splice(0)) bloc.dispose();
  vi.restoreAllMocks();
  await signOut();
});

/**
 * Repeats the expectation until it holds, and fails the test if that takes too long. Both flags
 * are needed, because the bloc starts pricing only after it has cleared `loading`.
 */
const settled = (bloc: ExecuteInvoiceCreatePageBloc) =>
  vi.waitFor(() => expect(bloc.currentState).toMatchObject({ loading: false, calculating: false }));

async function open(options: CreateOptions = {}): Promise<ExecuteInvoiceCreatePageBloc> {
  const bloc = new ExecuteInvoiceCreatePageBloc(options);
  // Listed before the wait, so that the bloc is disposed of even if it never settles.
  blocs.push(bloc);
  await settled(bloc);
  return bloc;
}

/**
 * Plays the nurse's choice in the picker for a single call. It searches the stock among the goods
 * types that the bloc passes in, puts the first hit into the bloc's own `medicineInfo` and returns
 * that as the answer. `count` is in the unit that the goods prefer.
 */
async function add(bloc: ExecuteInvoiceCreatePageBloc, keyword: string, count = 1): Promise<void> {
  picker.mockImplementationOnce(async ({ medicineInfo, goodsTypes }: DirectChargeMedicineInvokeParams) => {
    const jsonType = goodsTypes!.map((type) => ({ type }));
    // A keyword without a hit leaves `goods` undefined, and the next line then throws, so a
    // misspelt name doesn't pass as an empty choice.
    const [goods] = (await GoodsAgent.searchStockGoods({ keyword, jsonType })) as [GoodsInfo];
    medicineInfo!.put(goods, new DirectChargeUsage(goods.unitPreferPackage, count));
    return medicineInfo;
  });
  await bloc.requestAddTreatmentItems();
  await settled(bloc);
}

const patient = () => CrmAgent.getPatientById(examplePatients.allergic.id);
const mySheets = async () => (await PatientOrderDataAgent.getPatientOrderList({ tab: ExecuteTabType.myBill })).result!;
const lastToast = () => toast.mock.lastCall?.[0];

test("a draft is listed once something was entered, and becomes the nurse's sheet when it is complete", async () => {
  const list = new ExecuteListViewBloc({ tabType: ExecuteTabType.myBill });
  blocs.push(list);
  // Nothing was entered here, so `hasChanged` is false and leaving must not store a draft.
  await (await open()).requestBack();
  expect(await drafts.getAllDrafts()).toEqual([]);

  const first = await open();
  await add(first, "推拿治疗", 2);
  // continuing with the next item must not lose this one
  await first.requestContinueOperate();
  await first.requestBack();
  first.dispose();
  // The list was created before the draft existed and isn't told to reload, so it has to notice
  // the draft by itself.
  await vi.waitFor(() => expect(list.currentState.rows).toMatchObject([{ isLocalDraft: true }]));

  const bloc = await open({ draftId: list.currentState.rows[0]!.localDraftId });
  // Two treatments at ¥98.00 each. The leading 1 counts rows, not units.
  expect(bloc.currentState.projectAmountStatisticsStr).toBe("1项，¥196.00");
  // There is an item but no patient, so `validate` ends this try before anything is sent.
  await bloc.requestSubmit();
  expect(lastToast()).toBe("请选择患者");
  await bloc.requestUpdatePatient((await patient())!);
  const { id, name } = examplePeople.doctor;
  await bloc.requestUpdateDoctor({ id, name, departmentId: "", departmentName: "" });
  await bloc.requestUpdateDiagnosis("腰痛、肩周炎");
  // The text holds two diagnoses parted by "、", and each must become an entry of its own.
  expect(bloc.currentState.detailData!.therapySheet!.diagnosisInfos).toHaveLength(2);
  // Acts out a double tap. Whichever call comes second finds `submitting` set, which stays set
  // after a success, so only one sheet is created.
  await Promise.all([bloc.requestSubmit(), bloc.requestSubmit()]);
  expect(await drafts.getAllDrafts()).toEqual([]);
  // `toMatchObject` also compares the length of the array, so a second sheet would fail here.
  expect(await mySheets()).toMatchObject([{ doctorName: name, diagnosis: "腰痛、肩周炎", abstractInfo: "推拿治疗" }]);
});

test("a draft that is open on two pages becomes one sheet, and doesn't come back", async () => {
  const covered = await open({ patient: await patient() });
  await add(covered, "推拿治疗");
  // The draft must reach the store while its page is still open, since the second page loads it
  // from there.
  await vi.waitFor(async () => expect(await drafts.getAllDrafts()).toHaveLength(1));
  const above = await open({ draftId: covered.currentState.detailData!.localDraftId });
  await above.requestSubmit();
  // The draft still existed when `above` was submitted, so there was nothing to ask.
  expect(asked).not.toHaveBeenCalled();

  asked.mockResolvedValue(DialogIndex.negative);
  const sent = vi.spyOn(PatientOrderDataAgent, "createExecuteInvoice");
  // Submitting `above` removed the draft that both pages share. `covered` therefore asks whether
  // to submit all the same, and the negative answer ends the handler before `send`.
  await covered.requestSubmit();
  expect(sent).not.toHaveBeenCalled();
  await covered.requestBack();
  // One sheet and no draft: leaving `covered` must not store its copy of the sheet again.
  expect([(await mySheets()).length, await drafts.getAllDrafts()]).toEqual([1, []]);
});

test("a sheet isn't stored twice when its reply is lost, and gets the later changes", async () => {
  const bloc = await open({ patient: await patient() });
  await add(bloc, "推拿治疗");
  // Bound before the spy takes its place, so that the mock below can still reach the real method.
  const create = PatientOrderDataAgent.createExecuteInvoice.bind(PatientOrderDataAgent);
  const list = vi.spyOn(PatientOrderDataAgent, "getPatientOrderList");
  // The service does store the sheet, but the reply is lost and the next read of the list fails
  // too. The first submission can thus neither confirm the sheet nor find it, and has to report a
  // failure.
  vi.spyOn(PatientOrderDataAgent, "createExecuteInvoice").mockImplementationOnce(async (sheet) => {
    // the sheet is recognised by the patient, not by the draft's id
    await create(Object.assign(JsonMapper.copy(sheet), { localDraftId: undefined }));
    list.mockRejectedValueOnce(new Error("offline"));
    throw new Error("offline");
  });
  await bloc.requestSubmit();
  expect(pop).not.toHaveBeenCalled();
  // The amount goes from 1 to 2, so the content differs from what was sent. The next submission
  // has to update the sheet it finds instead of just accepting it.
  await bloc.requestChangeChargeFormItem(bloc.currentState.items[0]!, 2);
  await settled(bloc);
  await bloc.requestSubmit();
  const [sheet, ...others] = await mySheets();
  expect([lastToast(), others]).toEqual(["开单成功", []]);
  const saved = await open({ chargeSheetId: sheet!.id! });
  // Two times ¥98.00 shows that the later amount reached the stored sheet.
  expect(saved.currentState.projectAmountStatisticsStr).toBe("1项，¥196.00");
});

// Each row gives a setting, the value written to it and a part of the refusal that the nurse must
// see.
test.each([
  ["canOpenGoodsTypes", [2], "护士站不能开黄芪"],
  ["enableOpenSheet", 0, "本店未开启护士站开单"],
])("the service refuses what %s has come to forbid while the sheet was written", async (setting, value, refusal) => {
  const bloc = await open({ patient: await patient() });
  await add(bloc, "黄芪", 10);
  const { world } = await developmentService();
  // Written after the bloc has loaded its settings. `validate` looks at neither of the two, so the
  // refusal has to come from the service.
  world.store(Properties).write("clinic", "clinic-riverside", `clinicNurseSettings.${setting}`, value);
  await bloc.requestSubmit();
  expect([lastToast(), await mySheets()]).toEqual([expect.stringContaining(refusal), []]);
});

test("a sheet on the service changes only when it is saved, and can be deleted", async () => {
  const first = await open({ patient: await patient() });
  // there is nothing to execute, but the nurse still finds the sheet
  await add(first, "黄芪", 10);
  await first.requestSubmit();
  const chargeSheetId = (await mySheets())[0]!.id;

  // Opens the stored sheet in a fresh bloc and changes the doses without saving. Each bloc keeps
  // the signature that was current when it was opened.
  const withDoses = async (doses: number) => {
    const bloc = await open({ chargeSheetId });
    await bloc.requestChangeDosageCount(bloc.currentState.detailData!.chargeForms![0]!, doses);
    await settled(bloc);
    return bloc;
  };
  // Leaving drops the five doses: a sheet on the service is neither saved on the way out nor
  // turned into a draft.
  await (await withDoses(5)).requestBack();
  expect(await drafts.getAllDrafts()).toEqual([]);
  await (await withDoses(0)).requestSaveEditDetail();
  expect(lastToast()).toBe("请填写黄芪的剂数");
  await (await withDoses(3)).requestSaveEditDetail();
  expect(lastToast()).toBe("保存成功");

  const saved = await open({ chargeSheetId });
  // Ten units in three doses make thirty, so ¥3.60 comes to ¥0.12 a unit.
  expect(saved.currentState.projectAmountStatisticsStr).toBe("1项，¥3.60");

  // Has to be opened before the next line saves four doses, as it would otherwise load the new
  // signature and not be outdated.
  const outdated = await withDoses(6);
  await (await withDoses(4)).requestSaveEditDetail();
  // This holds for one question only; later ones get the agreeing answer from `beforeEach` again.
  asked.mockResolvedValueOnce(DialogIndex.negative);
  await outdated.requestSaveEditDetail();
  expect(asked).toHaveBeenLastCalledWith("执行单已在别处修改", expect.anything(), "继续保存");
  expect(outdated.currentState.isOutdated).toBe(true);
  const stored = await PatientOrderDataAgent.getPatientOrderDetailInfo(chargeSheetId!);
  // Four doses and not six, so the refused save has changed nothing.
  expect(stored.chargeForms![0]!.chargeFormItems![0]!.doseCount).toBe(4);
  // `saved` still shows three doses. Deleting goes by the sheet's id alone, so the newer version
  // doesn't stand in its way.
  await saved.requestDelete();
  expect(pop).toHaveBeenLastCalledWith("deleted");
  expect(await mySheets()).toEqual([]);
});

test("a sheet for an appointment belongs to its visit and its therapist, also by way of a draft", async () => {
  const { rows } = await getTherapyDay({ doctorId: examplePeople.therapist.id }, new Date());
  const signedIn = (await withPatients(rows)).find(({ isSignedIn }) => isSignedIn)!;
  const { id: registrationId, patient, registrationDetail } = signedIn;
  const first = await open({ patient, registrationId, registrationDetail });
  // Going through a draft tests that the link to the appointment survives storing and loading.
  await add(first, "艾灸");
  await first.requestBack();
  const bloc = await open({ draftId: (await drafts.getAllDrafts())[0]!.localDraftId });
  expect(bloc.currentState.patientSwitchable).toBe(false);
  // The date must come back as a `Date`, because the dialog about the appointment calls `format`
  // on it.
  expect(bloc.currentState.detailData!.registrationDetail__!.reserveDate).toBeInstanceOf(Date);
  await bloc.requestSubmit();

  const [sheet] = await mySheets();
  expect(sheet!.doctorName).toBe(registrationDetail!.doctorName);
  const { chargeForms } = await PatientOrderDataAgent.getPatientOrderDetailInfo(sheet!.id!);
  // Executing the treatment has to mark the appointment as executed, which can only work if the
  // sheet kept its registration id.
  await PatientOrderDataAgent.chargeExecute(chargeForms![0]!.chargeFormItems![0]!.id!, examplePeople.nurse.id, 1);
  const day = await PatientOrderDataAgent.getNormalTherapyRegistrations("", new Date());
  expect(day.rows!.find(({ id }) => id === registrationId)!.isExecuted).toBe(true);
});

test("changes in a row are priced once; after a failure the preview asks again instead of opening", async () => {
  const bloc = await open();
  await add(bloc, "推拿治疗");
  const [item] = bloc.currentState.items;
  // Put in place after `add`, so its pricing isn't counted. Only the first call fails; later ones
  // reach the real method.
  const calculate = vi.spyOn(ChargeAgent, "postChargeInvoiceCalculate").mockRejectedValueOnce(new Error("offline"));
  // The second change follows without waiting for the first, and both must share one calculation.
  await Promise.all([bloc.requestChangeChargeFormItem(item!, 2), bloc.requestChangeChargeFormItem(item!, 3)]);
  await settled(bloc);
  expect(calculate).toHaveBeenCalledOnce();
  await bloc.requestPreviewPrice();
  // Since the last calculation failed, the request for a preview starts a new one and says so.
  expect(lastToast()).toBe("正在算费...");
  await settled(bloc);
  // The last change wins: three times ¥98.00.
  expect(bloc.currentState).toMatchObject({ calculateError: undefined, projectAmountStatisticsStr: "1项，¥294.00" });
});

test("where antibiotics are limited, nobody without the right orders one", async () => {
  const limits = Object.assign(new AntimicrobialDrugConfig(), { enable: 1 });
  // Must be in place before `open`, because the bloc reads these limits while it loads.
  vi.spyOn(OutpatientAgent, "getAntimicrobialDrugConfig").mockResolvedValue(limits);
  const bloc = await open();
  await add(bloc, "阿莫西林");
  expect(lastToast()).toContain("没有处方权限");
  expect(bloc.currentState.items).toEqual([]);
});
