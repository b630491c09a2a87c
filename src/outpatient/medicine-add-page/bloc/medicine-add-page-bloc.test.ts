/*
 * Drives the editor's BLoC through its public requests and checks the resulting state, or the
 * result handed to `navigator.pop`. The agents answer from the test host, while dialogs and pages
 * are replaced by `answers`, `options` and `asked`, which a test fills in before the request that
 * opens them. Requests return before their work is done, so a check first waits with `when`,
 * `settled` or `priced`. Opened BLoCs are collected in `open` and disposed after the test, before
 * signing out.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { DialogIndex } from "@/base-ui/dialog/dialog-buttons";
import { UsageScopeId } from "@/charge/data/air-pharmacy-codes";
import { ChargeAgent } from "@/charge/data/charge-agent";
import { DispensingFormItemsSourceItemType, maxGroupId } from "@/charge/data/charge-codes";
import { PsychotropicNarcoticTypeEnum } from "@/data/clinical-codes";
import { GoodsAgent } from "@/data/goods/goods-agent";
import type { GoodsInfo } from "@/data/goods/goods-info";
import { ChineseMedicineSpecType, PharmacyType } from "@/data/goods/goods-types";
import { Patient } from "@/data/patient/patient";
import { OutpatientDataPermissionGoodsPriceType } from "@/data/settings/setting-codes";
import type { EmployeesMeConfig } from "@/user-center/employees-me-config";
import { failOnLeaks } from "../../../../host/testing/leaks";
import { signInAs, signOut } from "../../../../host/testing/sign-in";
import { resetHost } from "../../../../host/testing/toolkit";
import { type GoodsKey, goodsId } from "../../../../service/world/example-goods";
import type { MedicineBatchInfoList } from "../../data/consultation-sheet";
import { MedicineAddGroup, type MedicineUsageInput, MedicineUsageParams } from "../../data/medicine-usage-params";
import { MedicineAddType } from "../../data/outpatient-constants";
import { PrescriptionFormItem, PrescriptionWesternForm } from "../../data/prescription-forms";
import { PrescriptionTemplateInfo } from "../../data/prescription-templates";
import { OutpatientUtils } from "../../utils/outpatient-utils";
import { linesOfForm } from "../../utils/sheet-forms";
import { MedicineTemplateAddType } from "../dialogs/medicine-template-add-type";
import type { editorPages } from "./editor-pages";
import { MedicineAddPageBloc, ScrollToFocusItemState, State } from "./medicine-add-page-bloc";

// what the doctor does in the dialogs that the editor opens
const { navigator, asked, options, answers } = vi.hoisted(() => ({
  navigator: { pop: vi.fn() },
  asked: vi.fn(),
  options: vi.fn(),
  answers: {} as Record<string, (...args: any[]) => any>,
}));
/**
 * Hoisted, because the `vi.mock` factories below run before ordinary constants of this module
 * exist. The proxy turns whatever page name is asked for into an async function that looks up its
 * answer when called, so a test can set or replace answers at a later point. A page without an
 * answer resolves to undefined, as if it had been closed.
 */
const doctorsPages = vi.hoisted(() => () => {
  const open =
    (_: unknown, page: string) =>
    async (...given: any[]) =>
      answers[page]?.(...given);
  return new Proxy({}, { get: open }) as any;
});
// The editor hands its result to `pop`, so the recorded call is where tests read it.
vi.mock("@/base-ui/navigator/kiv-navigator", () => ({ KIVNavigator: navigator }));
vi.mock("@/base-ui/sheet/options-sheet", () => ({ showOptionsBottomSheet: options }));
vi.mock("@/base-ui/toast/toast", () => ({ Toast: { show: vi.fn() } }));
vi.mock("@/base-ui/toast/loading-dialog", () => ({
  LoadingDialog: class {
    show() {}
    hide() {}
  },
}));
// The handlers compare the answer with `DialogIndex` from this module, so the real enum is passed
// through from where this test imports it too.
vi.mock("@/base-ui/dialog/confirm-dialog", async () => ({
  DialogIndex: (await vi.importActual<any>("@/base-ui/dialog/dialog-buttons")).DialogIndex,
  showQueryDialog: asked,
  showConfirmDialog: vi.fn(),
}));
vi.mock("@/base-ui/widgets/medicine/medicine-usage-picker", () => ({ MedicineUsagePicker: {} }));
vi.mock("./editor-pages", () => ({ editorPages: doctorsPages() }));
// Shares `answers` with the editor's pages, so a page name means the same answer in both modules.
vi.mock("../../invoice/bloc/sheet-pages", () => ({ sheetPages: doctorsPages() }));

failOnLeaks();
const open: MedicineAddPageBloc[] = [];

beforeEach(async () => {
  resetHost();
  // Clears recorded calls, so that `mock.calls[0]` belongs to the running test. Answers set with
  // `mockResolvedValue` survive this, which is why tests set the ones they depend on.
  vi.clearAllMocks();
  // Emptied key by key, since the proxies hold on to this very object.
  for (const page of Object.keys(answers)) delete answers[page];
  await signInAs("doctor");
});
afterEach(async () => {
  // `splice(0)` empties the list while handing out its content, so the next test does not dispose
  // these again.
  for (const bloc of open.splice(0)) bloc.dispose();
  await signOut();
});

/**
 * Returns once the state knows its medicine type; before that there is nothing reliable to read
 * from it.
 */
async function opened(type: MedicineAddType, params: Partial<MedicineUsageParams> = {}): Promise<MedicineAddPageBloc> {
  const bloc = new MedicineAddPageBloc({ medicineUsageParams: new MedicineUsageParams({ type, ...params }) });
  open.push(bloc);
  await when(bloc, ({ medicineType }) => medicineType !== undefined);
  return bloc;
}
/**
 * Tries again until the condition holds, and fails after three seconds.
 */
const when = (bloc: MedicineAddPageBloc, isSo: (state: State) => unknown) =>
  vi.waitFor(() => expect(isSo(bloc.currentState)).toBeTruthy(), { timeout: 3000 });
/**
 * A timer runs after the promise callbacks that are already waiting, which is enough for handlers
 * that don't wait for an answer from outside.
 */
const settled = () => new Promise((resolve) => setTimeout(resolve));
async function priced(bloc: MedicineAddPageBloc): Promise<void> {
  // Without this, `calculating` could still be false from before the change, and the wait below
  // would end too early.
  await settled();
  await when(bloc, ({ calculating }) => !calculating);
  // A failed calculation ends as well, so its end alone proves no price.
  expect(bloc.currentState.calculateFailed).toBeUndefined();
}

/**
 * Puts the goods in the order of the keys, whatever order the search answers in, so that tests can
 * destructure them.
 */
async function goodsOf(...keys: GoodsKey[]): Promise<GoodsInfo[]> {
  const found = await GoodsAgent.searchGoodsByIds({ goodsIds: keys.map((key) => goodsId(key)) });
  return keys.map((key) => found.find(({ id }) => id === goodsId(key))!);
}
async function add(bloc: MedicineAddPageBloc, group: MedicineAddGroup, ...keys: GoodsKey[]): Promise<GoodsInfo[]> {
  for (const goods of await goodsOf(...keys)) bloc.requestAddMedicinePrescription(goods, group);
  await settled();
  // Reads the lines back from the group rather than returning what was passed in. This holds only
  // if each key gave a new line; for a medicine that was already there the result is not
  // meaningful.
  return group.selectedMedicines.slice(-keys.length);
}
const usageOf = (group: MedicineAddGroup, goods: GoodsInfo) => group.inputUsages.get(goods)!;

test("western medicines: the amount follows the usage, and the price the amount", async () => {
  const bloc = await opened(MedicineAddType.western);
  const focused: string[] = [];
  // The request to scroll is a state of its own that later ones replace, so it has to be caught as
  // it passes.
  const following = bloc.state.subscribe((state) => {
    if (state instanceof ScrollToFocusItemState) focused.push(state.currentFocusItem!.displayName);
  });
  const [group] = bloc.currentState.groups as [MedicineAddGroup];
  const [ibuprofen] = (await add(bloc, group, "ibuprofen")) as [GoodsInfo];
  following.unsubscribe();
  expect(focused).toEqual([ibuprofen.displayName]);
  expect(bloc.currentState.isSelect(group, ibuprofen)).toBe(true);

  // Twice a day for 5 days makes 10 doses of 0.3 g, and the amount follows as 10 粒. At 9.3 for
  // these, one costs 0.93.
  bloc.requestUpdateWesternMedicineUsage(group, ibuprofen, "口服");
  bloc.requestUpdateWesternMedicineFreq(group, ibuprofen, "每天2次");
  bloc.requestUpdateWesternDosageCount(group, ibuprofen, 0.3);
  bloc.requestUpdateDosageUnit(group, ibuprofen, "g");
  bloc.requestUpdateWesternAmountUnit(group, ibuprofen, "粒");
  bloc.requestUpdateWesternMedicineDays(group, ibuprofen, 5);
  await priced(bloc);
  expect(usageOf(group, ibuprofen)).toMatchObject({ unitCount: 10, unit: "粒", freq: { en: "bid" } });
  expect(usageOf(group, ibuprofen).totalPrice).toBe(9.3);
  expect(bloc.currentState.totalPrice).toBe(9.3);

  // Answers nothing, which is enough here: what counts is the argument with which the page is
  // opened.
  answers.batches = vi.fn();
  bloc.requestCheckGoodsBatchInfo();
  await vi.waitFor(() => expect(answers.batches).toHaveBeenCalled());
  const [[batches]] = vi.mocked(answers.batches).mock.calls as [[MedicineBatchInfoList[]]];
  expect(batches).toMatchObject([{ unit: "粒", count: 10, totalPrice: 9.3, goodsBatchInfoList: [{ unitCount: 10 }] }]);

  // Twice the days make 20 粒, and 20 times 0.93 is 18.6.
  bloc.requestUpdateWesternMedicineDays(group, ibuprofen, 10);
  await priced(bloc);
  expect(bloc.currentState.totalPrice).toBe(18.6);
  // Clearing the amount leaves the line in place: it still counts as one, but costs nothing.
  bloc.requestUpdateWesternAmountUnitCount(group, ibuprofen, "");
  await priced(bloc);
  expect(usageOf(group, ibuprofen).unitCount).toBeUndefined();
  expect(bloc.currentState).toMatchObject({ totalPrice: 0, totalCount: 1 });
});

test("lines of a western group are taken in the same way, until they are no group any more", async () => {
  const bloc = await opened(MedicineAddType.western);
  const [loose] = bloc.currentState.groups as [MedicineAddGroup];
  const [amoxicillin, ibuprofen] = (await add(bloc, loose, "amoxicillin", "ibuprofen")) as [GoodsInfo, GoodsInfo];
  bloc.requestUpdateWesternMedicineUsage(loose, amoxicillin, "口服");
  // Index 0 serves both moves. First it is the new group 1, as no numbered group exists yet; the
  // second time it is the same group, which by then exists.
  options.mockResolvedValue([0]);
  bloc.requestUpdateWesternMedicineGroupIndex(loose, amoxicillin);
  // The new group and the loose one, which stays even after its last line has left.
  await when(bloc, ({ groups }) => groups.length === 2);
  expect(options.mock.calls[0]![0].options).toEqual(["第1组", "不分组"]);
  bloc.requestUpdateWesternMedicineGroupIndex(loose, ibuprofen);
  await when(bloc, ({ groups }) => groups[0]!.selectedMedicines.length === 2);

  const group = bloc.currentState.groups[0]!;
  // Ibuprofen had no usage of its own; it got this one from amoxicillin by joining the group.
  expect(usageOf(group, ibuprofen).usage?.name).toBe("口服");
  bloc.requestUpdateWesternMedicineFreq(group, ibuprofen, "tid");
  await settled();
  expect(usageOf(group, amoxicillin).freq?.en).toBe("tid");

  bloc.requestDeleteWesternMedicineGroupIndex();
  await when(bloc, ({ groups }) => groups.length === 1);
  // The same kind of change as above, but outside a group it must not reach the other line.
  bloc.requestUpdateWesternMedicineFreq(loose, ibuprofen, "qd");
  await settled();
  expect([amoxicillin, ibuprofen].map((goods) => usageOf(loose, goods).freq?.en)).toEqual(["tid", "qd"]);

  // Leaving with changes asks first, and a refusal keeps the editor open.
  asked.mockResolvedValue(DialogIndex.negative);
  bloc.requestBackPage();
  await settled();
  expect(navigator.pop).not.toHaveBeenCalled();
  bloc.requestSubmit();
  await settled();
  const [result] = navigator.pop.mock.calls[0] as [MedicineUsageInput];
  const lines = linesOfForm(OutpatientUtils.createPrescriptionWesternForm(result)!);
  expect(lines).toMatchObject([
    { displayName: amoxicillin.displayName, usage: "口服", freq: "tid", pharmacyNo: 0 },
    { displayName: ibuprofen.displayName, freq: "qd" },
  ]);
  // `maxGroupId` is internal to the editor and must not get into the form.
  expect(lines.map(({ groupId }) => groupId)).toEqual([undefined, undefined]);
});

test("an infusion runs in as a whole; a medicine is in it once", async () => {
  const bloc = await opened(MedicineAddType.infusion);
  const [first] = bloc.currentState.groups as [MedicineAddGroup];
  const [glucose, ceftriaxone] = (await add(bloc, first, "glucose", "ceftriaxone")) as [GoodsInfo, GoodsInfo];
  // The second glucose is recognised as the same medicine, so the group still has two lines.
  await add(bloc, first, "glucose");
  expect(first.selectedMedicines).toHaveLength(2);
  expect(usageOf(first, glucose)).toMatchObject({ usage: { name: "静脉滴注" }, freq: { en: "qd" } });

  // 2 g once a day for 3 days is 6 g, which comes to 6 支.
  bloc.requestUpdateWesternDosageCount(first, ceftriaxone, 2);
  bloc.requestUpdateDosageUnit(first, ceftriaxone, "g");
  bloc.requestUpdateInfusionPrescriptionDays(first, 3);
  await settled();
  expect(usageOf(first, ceftriaxone)).toMatchObject({ unit: "支", unitCount: 6, days: 3 });
  // Set for the group, yet it reaches the lines: the frequency doubles and the 6 支 become 12.
  bloc.requestSelectInfusionPrescriptionFreq(first, "每天2次");
  bloc.requestUpdateInfusionPrescriptionIvgtt(first, 40);
  bloc.requestAddMedicineGroup();
  await when(bloc, ({ groups }) => groups[1]?.groupId === 2);
  expect(usageOf(first, ceftriaxone).unitCount).toBe(12);

  const second = bloc.currentState.groups[1]!;
  // Nothing is set for this group, so it must show the defaults below: 60 and once a day, not the
  // 40 and twice a day of the first.
  await add(bloc, second, "saline");
  bloc.requestSubmit();
  await settled();
  const [result] = navigator.pop.mock.calls[0] as [MedicineUsageInput];
  expect(linesOfForm(OutpatientUtils.createPrescriptionWesternForm(result)!)).toMatchObject([
    { groupId: 1, ivgtt: 40, ivgttUnit: "滴/分钟", freq: "bid" },
    { groupId: 1, ivgtt: 40, unitCount: 12 },
    { groupId: 2, ivgtt: 60, freq: "qd", usage: "静脉滴注" },
  ]);

  asked.mockResolvedValue(DialogIndex.positive);
  // Both are requested without waiting in between, so each deletion has to work on the list that
  // the other one leaves.
  for (const group of [first, second]) bloc.requestDeleteGroup(group);
  await when(bloc, ({ totalCount }) => totalCount === 0);
  // The editor is not left without a group: a fresh one takes number 1 and has the usual infusion
  // usage.
  expect(bloc.currentState.groups).toMatchObject([{ groupId: 1, infusionPrescriptionUsage: { usage: "静脉滴注" } }]);
});

test("herbs are found, weighed and priced for all doses, and become granules", async () => {
  const bloc = await opened(MedicineAddType.chinese);
  // Focusing is what the editor is expected to do with the input here.
  const input = { focus: vi.fn() };
  bloc.requestCacheSearchInput(input as any);
  bloc.requestSearchGoods("黄");
  // Follows the first search at once, as in typing; the wait below ends when loading is over and
  // something was found.
  bloc.requestSearchGoods("黄芪");
  await when(bloc, ({ loading, searchInfo }) => !loading && searchInfo.length > 0);
  const [found] = bloc.currentState.searchInfo as [GoodsInfo];
  expect(found).toMatchObject({ displayName: "黄芪", cMSpec: "中药饮片" });
  bloc.requestAddSelectList(found);
  // A herb is on the prescription once, so the count below stays at 1.
  bloc.requestAddSelectList(found);
  // An empty text searches for nothing and clears the results.
  bloc.requestSearchGoods("");
  await settled();
  expect(bloc.currentState).toMatchObject({ searchInfo: [], totalCount: 1, loading: false });

  const [herbs] = bloc.currentState.groups as [MedicineAddGroup];
  const [astragalus] = herbs.selectedMedicines as [GoodsInfo];
  // 15 g in each of 5 doses is 75 g; at a total of 9 that is 0.12 per gram.
  bloc.requestUpdateChineseMedicineAmount(astragalus, 15);
  bloc.requestUpdateChinesePrescriptionDosageAmount(5);
  // Going on with the search puts the cursor back into the cached input and takes the focus off
  // the herb.
  bloc.requestContinueSearch(true);
  await priced(bloc);
  expect(bloc.currentState.totalPrice).toBe(9);
  expect(input.focus).toHaveBeenCalledTimes(1);
  expect(bloc.currentState.currentFocusItem).toBeUndefined();

  // Looks the herb up again by name as granules. The goods object on the line is replaced, so it
  // is read from the group anew below.
  bloc.requestChineseMedicineSpecType(ChineseMedicineSpecType.chineseGranule);
  await when(bloc, ({ chineseMedicineSpecType }) => chineseMedicineSpecType === ChineseMedicineSpecType.chineseGranule);
  await priced(bloc);
  expect(herbs.selectedMedicines).toMatchObject([{ displayName: "黄芪", cMSpec: "中药颗粒" }]);
  // The way of taking changes with the kind of herb, while the number of doses is the doctor's and
  // stays.
  expect(herbs.chinesePrescriptionUsage).toMatchObject({ usage: { name: "冲服" }, count: 5 });
  expect(bloc.currentState.totalPrice).toBe(46.5);

  const { noCharge } = DispensingFormItemsSourceItemType;
  // The line stays on the prescription, but its price no longer counts.
  bloc.requestModifyMedicineSelfProvidedStatus(herbs.selectedMedicines[0]!, noCharge, herbs);
  await priced(bloc);
  expect(bloc.currentState.totalPrice).toBe(0);
});

test("an outside pharmacy supplies the herbs at its prices, and says how long the medicine lasts", async () => {
  const [astragalus, angelica] = (await goodsOf("astragalus", "angelica")) as [GoodsInfo, GoodsInfo];
  const bloc = await opened(MedicineAddType.chinese);
  const [herbs] = bloc.currentState.groups as [MedicineAddGroup];
  for (const goods of [astragalus, angelica]) bloc.requestAddSelectList(goods);
  await settled();
  for (const goods of herbs.selectedMedicines) bloc.requestUpdateChineseMedicineAmount(goods, 50);
  // Two herbs of 50 g make 100 g a dose and 600 g in 6 doses. Of these 510 g remain, and 510 / 27
  // is about 18.9, hence the 19 days below.
  bloc.requestUpdateChinesePrescriptionDosageAmount(6);
  await priced(bloc);
  // Kept for comparison, both with the outside pharmacy's price and after the return to the
  // clinic.
  const atHome = bloc.currentState.totalPrice;

  // Plays the pharmacy page: asks for vendors with what the editor passes in, and picks the first.
  answers.pharmacy = async ({ prescriptInfo }: Parameters<typeof editorPages.pharmacy>[0]) => {
    const { prescriptForms, doseCount, goodsTypeId } = prescriptInfo;
    const query = { airPharmacyFormItems: prescriptForms, doseCount, goodsTypeId, usageScopeId: UsageScopeId.zhiWan };
    const [vendor] = await ChargeAgent.getVendors(query);
    // The lines carry name and product but no weight, so the weights checked below can come only
    // from what the doctor wrote.
    const lines = vendor!.orderItems!.map(({ displayName, productInfo }) =>
      Object.assign(new PrescriptionFormItem(), { displayName, productInfo }),
    );
    const made = { usageScopeId: UsageScopeId.zhiWan, usageScopeName: "制丸" };
    return { pharmacyType: PharmacyType.air, vendor, ...made, prescriptForms: lines };
  };
  bloc.requestNewModifyPharmacyType();
  await when(bloc, ({ pharmacy }) => pharmacy === PharmacyType.air);
  await priced(bloc);
  expect(herbs.selectedMedicines.map((goods) => usageOf(herbs, goods).unitCount)).toEqual([50, 50]);
  expect(herbs.vendor?.processPrice).toBeGreaterThan(0);
  // More than the clinic's price with processing on top, so the old total was not simply kept and
  // the fee added.
  expect(bloc.currentState.totalPrice).toBeGreaterThan(atHome + herbs.vendor!.processPrice!);
  // 600 g, of which 85 % are left, at 27 g a day
  expect(herbs.chinesePrescriptionUsage).toMatchObject({ dailyDosage: { name: "" }, usageDays: { name: "约服19天" } });

  // A prescription may be opened without its vendor; the editor then has to find the vendor again,
  // as its finished rate is needed for the days.
  const stored = Object.assign(new MedicineAddGroup(), herbs, { vendor: undefined });
  const again = await opened(MedicineAddType.chinese, { medicines: [stored] });
  expect(again.currentState.groups[0]!.vendor).toMatchObject({ finishedRate: 0.85 });

  answers.pharmacy = () => ({ pharmacyType: PharmacyType.normal });
  bloc.requestNewModifyPharmacyType();
  await when(bloc, ({ pharmacy }) => pharmacy === PharmacyType.normal);
  await priced(bloc);
  // Coming back leaves nothing of the vendor in the price.
  expect(bloc.currentState.totalPrice).toBe(atHome);
});

test("a line comes from the pharmacy that the doctor chooses, and goes back to that of the clinic's rules", async () => {
  // Replaces the doctor signed in by `beforeEach`, as this test needs a clinic with two
  // pharmacies.
  await signInAs("travellingDoctor", "lakeside");
  const bloc = await opened(MedicineAddType.western);
  const [group] = bloc.currentState.groups as [MedicineAddGroup];
  const [found] = await GoodsAgent.searchWesternMedicine("布洛芬");
  bloc.requestAddMedicinePrescription(found!, group);
  await settled();
  const [ibuprofen] = group.selectedMedicines as [GoodsInfo];
  const pharmacies = bloc.currentState.pharmacyInfoConfig!.filterNormalPharmacyList;
  expect(pharmacies.map(({ name }) => name)).toEqual(["西药房", "中药房"]);
  expect(usageOf(group, ibuprofen).pharmacyInfo?.name).toBe("西药房");

  bloc.requestUpdateWesternAmountUnitCount(group, ibuprofen, 1);
  // The second pharmacy, 中药房, doesn't have enough ibuprofen for even one unit, so the stock shows
  // which pharmacy is being asked.
  bloc.requestModifyMedicinePharmacy(ibuprofen, pharmacies[1]!, group);
  await priced(bloc);
  const { unit } = usageOf(group, ibuprofen);
  expect(ibuprofen.stockInfo(unit, 1).stockEnough).toBe(false);
  // `default` undoes the doctor's choice: the line returns to 西药房, and its stock counts again.
  bloc.requestModifyMedicineSelfProvidedStatus(ibuprofen, DispensingFormItemsSourceItemType.default, group);
  await priced(bloc);
  expect(usageOf(group, ibuprofen).pharmacyInfo?.name).toBe("西药房");
  expect(ibuprofen.stockInfo(unit, 1).stockEnough).toBe(true);
});

test("a template joins a prescription with groups of its own", async () => {
  // Without a `groupId` the line is a loose one.
  const line = (key: GoodsKey, groupId?: number) =>
    Object.assign(new PrescriptionFormItem(), {
      ...{ goodsId: goodsId(key), groupId, unit: "粒", unitCount: 1 },
      ...{ usage: "口服", freq: "bid", dosage: "0.3", dosageUnit: "g", days: 5 },
    });
  // Ibuprofen comes twice in group 2 on purpose: western lines may repeat a medicine and must not
  // be merged.
  const form = Object.assign(new PrescriptionWesternForm(), {
    prescriptionFormItems: [line("ibuprofen", 2), line("ibuprofen", 2), line("amoxicillin")],
  });
  answers.template = () => Object.assign(new PrescriptionTemplateInfo(), { prescriptionWesternForms: [form] });
  const bloc = await opened(MedicineAddType.western);
  // `templateAddType` has no answer yet, so copying into an empty prescription must succeed
  // without one.
  bloc.requestCopyTemplate();
  await when(bloc, ({ totalCount }) => totalCount === 3);
  answers.templateAddType = () => MedicineTemplateAddType.push;
  bloc.requestCopyTemplate();
  await when(bloc, ({ totalCount }) => totalCount === 6);
  const { groups } = bloc.currentState;
  // Number 2 is taken by the first copy, so the second copy's group becomes 3. The loose lines of
  // both copies share one group.
  expect(groups.map(({ groupId }) => groupId)).toEqual([2, 3, maxGroupId]);
  // The template says 1, but 0.3 g twice a day for 5 days gives 10: the amount is worked out anew.
  expect(usageOf(groups[0]!, groups[0]!.selectedMedicines[0]!)).toMatchObject({
    unitCount: 10,
    pharmacyInfo: { no: 0 },
  });
  // Both copies come from the same form, and still each line needs a key of its own.
  const keys = groups.flatMap(({ selectedMedicines }) => selectedMedicines.map(({ keyId }) => keyId));
  expect(new Set(keys).size).toBe(6);

  answers.templateAddType = () => MedicineTemplateAddType.reset;
  bloc.requestCopyTemplate();
  // Three lines and not nine: the template takes the place of what was there.
  await when(bloc, ({ totalCount }) => totalCount === 3);
});

test("a prescription that was opened changes only when the editor hands it back", async () => {
  const item = { keyId: "line", goodsId: goodsId("ibuprofen"), displayName: "布洛芬", unit: "盒", unitCount: 1 };
  const medicines = MedicineAddGroup.fromFormItems([Object.assign(new PrescriptionFormItem(), item)]);
  const [group] = medicines as [MedicineAddGroup];
  const [selectMedicine] = group.selectedMedicines as [GoodsInfo];
  const bloc = await opened(MedicineAddType.western, { medicines, selectGroup: group, selectMedicine });
  // The editor's group is a different object from `group`, yet the selection passed in must be
  // found in it.
  const [edited] = bloc.currentState.groups as [MedicineAddGroup];
  expect(bloc.currentState.isSelect(edited, selectMedicine)).toBe(true);
  bloc.requestUpdateWesternAmountUnitCount(edited, selectMedicine, 3);
  answers.prescriptionType = () => PsychotropicNarcoticTypeEnum.MAZUI;
  const [patientInfo, agentInfo] = [new Patient(), Object.assign(new Patient(), { name: "代办人" })];
  // This type of prescription also asks for the patient and for the person who collects the
  // medicine; the latter ends up as `psychotropicNarcoticEmployee`.
  answers.narcoticInfo = () => ({ patientInfo, agentInfo });
  bloc.requestSelectPrescriptionType();
  await when(bloc, ({ psychotropicNarcoticEmployee }) => psychotropicNarcoticEmployee);
  bloc.requestSubmit();
  await settled();
  const [result] = navigator.pop.mock.calls[0] as [MedicineUsageInput];
  // The opened group still has its 1 盒, while the result has 3, so the editor worked on a copy of
  // the usage.
  expect(usageOf(group, selectMedicine).unitCount).toBe(1);
  expect(usageOf(result.medicines![0]!, selectMedicine).unitCount).toBe(3);
  expect(result).toMatchObject({ psychotropicNarcoticType: 3, psychotropicNarcoticEmployee: { name: "代办人" } });
});

// The columns are the permission, whether single prices show, and whether the total shows. Without
// a setting the total shows and single prices don't, the same as with `allowedTotalPrice`.
test.each([
  [OutpatientDataPermissionGoodsPriceType.allowedAll, true, true],
  [OutpatientDataPermissionGoodsPriceType.allowedTotalPrice, false, true],
  [OutpatientDataPermissionGoodsPriceType.notAllowed, false, false],
  [undefined, false, true],
])("prices shown with permission %s: single %s, total %s", (goodsPrice, showGoodPrice, showTotalPrice) => {
  const employeesMeConfig = { employeeDataPermission: { outpatient: { goodsPrice } } } as EmployeesMeConfig;
  // Both flags follow from the configuration alone, so a bare state is enough and no BLoC is
  // opened.
  expect(Object.assign(new State(), { employeesMeConfig })).toMatchObject({ showGoodPrice, showTotalPrice });
});
