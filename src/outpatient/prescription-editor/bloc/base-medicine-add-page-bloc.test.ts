/*
 * Plays the doctor in the medicine editor: the tests send requests to a bloc and check the lines,
 * the prescription form and the prices that result. Dialogs and pages are replaced by mocks and by
 * the shared `answers` object, so a test sets an answer before it sends the request that opens the
 * dialog. Requests take effect asynchronously, which is why the helpers wait for a state, for
 * pending promises or for a finished price calculation before anything is compared. The lines are
 * changed in place, so a test can keep a line and look at it again after later requests.
 */
import { type GoodsKey, goodsId } from "@service/world/goods/example-goods";
import { answers } from "@testing/answered-pages";
import { failOnLeaks } from "@testing/leaks";
import { signInAs, signOut } from "@testing/sign-in";
import { resetHost } from "@testing/toolkit";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { DialogIndex } from "@/base-ui/dialog/dialog-buttons";
import { ChargeAgent } from "@/charge/data/charge-agent";
import { DispensingFormItemsSourceItemType } from "@/charge/data/charge-codes";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { PsychotropicNarcoticTypeEnum } from "@/data/clinical-codes";
import { GoodsAgent } from "@/data/goods/goods-agent";
import type { GoodsInfo } from "@/data/goods/goods-info";
import { ChineseMedicineSpecType, GoodsTypeId, PharmacyType } from "@/data/goods/goods-types";
import { PharmacyListItem } from "@/data/goods/pharmacy";
import { UsageScopeId } from "@/data/medicine/air-pharmacy-codes";
import { Patient } from "@/data/patient/patient";
import { DeliveryPayType } from "@/data/patient/patient-codes";
import { OutpatientDataPermissionGoodsPriceType } from "@/data/settings/setting-codes";
import {
  PrescriptionChineseForm,
  PrescriptionFormItem,
  PrescriptionWesternForm,
} from "@/outpatient/data/prescription/prescription-forms";
import { PrescriptionTemplateInfo } from "@/outpatient/data/prescription/prescription-templates";
import type { EmployeesMeConfig } from "@/user-center/employees-me-config";
import { userCenter } from "@/user-center/user-center";
import { OutpatientInvoiceDetail } from "../../data/consultation-sheet";
import { OutpatientAgent } from "../../data/outpatient-agent";
import { MedicineAddType } from "../../data/outpatient-constants";
import { extraFeeTexts } from "../../orders/line-texts";
import { MedicineTemplateAddType } from "../dialogs/medicine-template-add-type";
import { BaseMedicineAddPageBloc, ScrollToFocusItemState, State } from "./base-medicine-add-page-bloc";
import type { editorPages } from "./editor-pages";

// what the doctor does in the dialogs that the editor opens
const { navigator, asked, options, toast } = vi.hoisted(() => ({
  navigator: { pop: vi.fn() },
  asked: vi.fn(),
  options: vi.fn(),
  toast: vi.fn(),
}));
vi.mock("@/base-ui/navigator/kiv-navigator", () => ({ KIVNavigator: navigator }));
vi.mock("@/base-ui/sheet/options-sheet", () => ({ showOptionsBottomSheet: options }));
vi.mock("@/base-ui/toast/toast", () => ({ Toast: { show: toast } }));
vi.mock("@/base-ui/toast/loading-dialog", () => import("@testing/unseen-loading-dialog"));
// The module is replaced as a whole, so the real DialogIndex has to be passed on; the editor then
// compares an answer with the same values that the tests give to `asked`.
vi.mock("@/base-ui/dialog/confirm-dialog", async () => ({
  DialogIndex: (await vi.importActual<any>("@/base-ui/dialog/dialog-buttons")).DialogIndex,
  showQueryDialog: asked,
  showConfirmDialog: vi.fn(),
}));
vi.mock("@/base-ui/widgets/medicine/medicine-usage-picker", () => ({ MedicineUsagePicker: {} }));
/**
 * The mock below may use this constant although its factory runs earlier, because the address is
 * read only when `show` is called.
 */
const address = { addressProvinceId: "110000", deliveryPayType: DeliveryPayType.cashNow };
vi.mock("@/charge/delivery/delivery-info-edit-page", () => ({
  DeliveryInfoEditPage: { show: async () => ({ deliverInfo: address }) },
}));
// Both page modules resolve to the same mock, so one `answers` object serves the pages of the
// editor and those of the sheet.
vi.mock("./editor-pages", () => import("@testing/answered-pages"));
vi.mock("../../invoice/bloc/sheet-pages", () => import("@testing/answered-pages"));

failOnLeaks();
/**
 * Collects the blocs a test opens, including those opened later in the same test, so that they can
 * be disposed of together.
 */
const open: BaseMedicineAddPageBloc[] = [];

beforeEach(async () => {
  resetHost();
  // This forgets recorded calls but not the answers given with mockResolvedValue. A test that
  // depends on a certain answer from `asked` or `options` has to set it itself.
  vi.clearAllMocks();
  await signInAs("doctor");
});
afterEach(async () => {
  // splice(0) empties the list while handing over its blocs, so the next test starts with none.
  // They are disposed of while the user is still signed in.
  for (const bloc of open.splice(0)) bloc.dispose();
  await signOut();
});

type Kind = MedicineAddType.western | MedicineAddType.infusion | MedicineAddType.chinese;
type Options = Partial<BaseMedicineAddPageBloc["options"]>;

/**
 * Opens an editor with an empty form that suits the type and a sheet of its own. `given` is spread
 * last and can therefore replace each of the defaults, the form included. The bloc is returned
 * once its state has a form, since the tests read lines and settings right away.
 */
async function opened(type: Kind, given: Options = {}): Promise<BaseMedicineAddPageBloc> {
  const formDetail = type === MedicineAddType.chinese ? new PrescriptionChineseForm() : new PrescriptionWesternForm();
  const bloc = new BaseMedicineAddPageBloc({
    type,
    title: "",
    disableAddPrescription: false,
    formDetail: Object.assign(formDetail, { keyId: "form", prescriptionFormItems: [] }),
    outpatientSheetDetail: new OutpatientInvoiceDetail(),
    ...given,
  });
  open.push(bloc);
  await when(bloc, ({ formDetail }) => formDetail);
  return bloc;
}
/**
 * Polls the current state until the condition is truthy; if that doesn't happen before waitFor
 * gives up, the test fails. A condition may ignore the state and look at a line instead.
 */
const when = (bloc: BaseMedicineAddPageBloc, isSo: (state: State) => unknown) =>
  vi.waitFor(() => expect(isSo(bloc.currentState)).toBeTruthy());
/**
 * A timer fires only after the promise callbacks already queued, so requests that need no slower
 * work have been handled by then. It doesn't wait for answers that take a timer or more of their
 * own.
 */
const settled = () => new Promise((resolve) => setTimeout(resolve));
/**
 * Waits until the price is final, and makes sure that the calculation hasn't failed. The first
 * step matters: directly after a request `calculating` may still be false, and the old price would
 * be taken for the new one.
 */
async function priced(bloc: BaseMedicineAddPageBloc): Promise<State> {
  await settled();
  await when(bloc, ({ calculating }) => !calculating);
  expect(bloc.currentState.calculateFailed).toBeUndefined();
  return bloc.currentState;
}

/**
 * Looks up all goods at once and puts them back in the order of the keys, so that callers can
 * destructure the result whatever the order of the answer.
 */
async function goodsOf(...keys: GoodsKey[]): Promise<GoodsInfo[]> {
  const found = await GoodsAgent.searchGoodsByIds({ goodsIds: keys.map((key) => goodsId(key)) });
  return keys.map((key) => found.find(({ id }) => id === goodsId(key))!);
}
/**
 * Adds the goods one after another and returns their lines in the order of the keys. findLast
 * picks the newest line where the same goods occur more than once. For goods that the editor has
 * refused the entry is undefined, in spite of the declared type.
 */
async function add(bloc: BaseMedicineAddPageBloc, keys: GoodsKey[], group?: number): Promise<PrescriptionFormItem[]> {
  for (const goods of await goodsOf(...keys)) bloc.requestAddMedicinePrescription(goods, group);
  await settled();
  return keys.map((key) => bloc.currentState.items.findLast((item) => item.goodsId === goodsId(key))!);
}
/**
 * Submits and returns what the editor passes to the page below it. The result is undefined when
 * there is nothing to hand back, as the first test shows for an empty prescription.
 */
async function handedBack(bloc: BaseMedicineAddPageBloc): Promise<PrescriptionWesternForm> {
  bloc.requestSubmit();
  await settled();
  return navigator.pop.mock.lastCall![0];
}

test("western medicines: the amount follows the usage, and the price the amount", async () => {
  const bloc = await opened(MedicineAddType.western);
  expect(await handedBack(bloc)).toBeUndefined();
  const focused: unknown[] = [];
  // Only the special state that scrolls to a line is recorded. Adding one medicine has to send it
  // exactly once, with the new line in focus.
  const following = bloc.state.subscribe((state) => {
    if (state instanceof ScrollToFocusItemState) focused.push(state.currentFocusItem);
  });
  const [ibuprofen] = (await add(bloc, ["ibuprofen"])) as [PrescriptionFormItem];
  following.unsubscribe();
  expect(focused).toEqual([ibuprofen]);

  bloc.requestUpdateWesternMedicineUsage(ibuprofen, "口服");
  bloc.requestUpdateWesternMedicineFreq(ibuprofen, "每天2次");
  // An amount typed without the leading zero is stored as "0.3", just as the frequency chosen in
  // Chinese is stored as "bid".
  bloc.requestUpdateWesternDosageCount(ibuprofen, ".3");
  bloc.requestUpdateDosageUnit(ibuprofen, "g");
  bloc.requestUpdateWesternAmountUnit(ibuprofen, "粒");
  bloc.requestUpdateWesternMedicineDays(ibuprofen, "5");
  await settled();
  // calculated on this device at once, then by the service
  expect(bloc.currentState).toMatchObject({ calculating: true, totalPrice: 9.3 });
  expect(await priced(bloc)).toMatchObject({ totalPrice: 9.3 });
  // 0.3 g twice a day for 5 days are 3 g, which the editor turns into 10 capsules; at 0.93 each
  // they cost 9.3.
  const amount = { dosage: "0.3", unitCount: 10, unit: "粒", useDismounting: 1 };
  expect(ibuprofen).toMatchObject({ ...amount, freq: "bid", totalPrice: 9.3 });

  // a box isn't taken from an opened package, capsules are
  for (const [unit, unitPrice, useDismounting] of [["盒", 18.6, 0] as const, ["粒", 0.93, 1] as const]) {
    // The price of one unit follows the unit: 18.6 for a box is 20 times 0.93. The loop ends with
    // capsules because the batches below are expected in that unit.
    bloc.requestUpdateWesternAmountUnit(ibuprofen, unit);
    await settled();
    expect(ibuprofen).toMatchObject({ unit, unitPrice, useDismounting });
  }
  await priced(bloc);

  // The page is a mock function here so that its argument can be read. It is opened only after the
  // batches have been loaded, hence the waiting.
  answers.batches = vi.fn();
  bloc.requestCheckGoodsBatchInfo();
  await vi.waitFor(() => expect(answers.batches).toHaveBeenCalled());
  const [[batches]] = vi.mocked(answers.batches).mock.calls;
  // The amount and the price are those of the line, 10 capsules for 9.3, and a single batch covers
  // all ten.
  expect(batches).toMatchObject([{ unit: "粒", count: 10, totalPrice: 9.3, goodsBatchInfoList: [{ unitCount: 10 }] }]);

  const { noCharge } = DispensingFormItemsSourceItemType;
  // A line that isn't charged stays in the prescription and is still counted, but it costs nothing
  // and belongs to no pharmacy. Deleting that remark restores the pharmacy, the charge type and
  // the price.
  bloc.requestModifyMedicineSelfProvidedStatus(ibuprofen, noCharge);
  expect(await priced(bloc)).toMatchObject({ totalPrice: 0, totalCount: 1 });
  expect(ibuprofen.pharmacyNo).toBeUndefined();
  bloc.requestDeleteWesternRemark(ibuprofen);
  expect(await priced(bloc)).toMatchObject({ totalPrice: 9.3 });
  expect(ibuprofen).toMatchObject({ pharmacyNo: 0, chargeType: 0 });

  // "适量" has no number, and a number another unit
  bloc.requestUpdateDosageUnit(ibuprofen, "适量");
  await settled();
  expect(ibuprofen).toMatchObject({ dosage: undefined, dosageUnit: "适量" });
  bloc.requestUpdateWesternDosageCount(ibuprofen, "1");
  await settled();
  expect(ibuprofen).toMatchObject({ dosage: "1", dosageUnit: "粒" });

  // Clearing the field leaves no amount at all rather than 0, and the line then costs nothing.
  bloc.requestUpdateWesternAmountUnitCount(ibuprofen, "");
  expect(await priced(bloc)).toMatchObject({ totalPrice: 0 });
  expect(ibuprofen.unitCount).toBeUndefined();
});

test("editing a prescription clears its bargained prices; without a change they are kept", async () => {
  const [productInfo] = await goodsOf("ibuprofen");
  const line = {
    keyId: "line",
    goodsId: goodsId("ibuprofen"),
    productInfo,
    unit: "盒",
    unitCount: 1,
    sourceUnitPrice: 18.6,
  };
  // The line arrives already bargained down from 18.6 to 10.
  const bargained = { unitPrice: 10, totalPrice: 10, expectedTotalPrice: 10, isTotalPriceChanged: 1 };
  const item = Object.assign(new PrescriptionFormItem(), line, bargained);
  const form = Object.assign(new PrescriptionWesternForm(), { keyId: "form", prescriptionFormItems: [item] });
  const bloc = await opened(MedicineAddType.western, { formDetail: form, currentFocusItem: item });
  // The editor calculates with the regular 18.6 from the start. As long as nothing is edited,
  // submitting returns undefined, so that this price doesn't replace the bargained one.
  expect(await priced(bloc)).toMatchObject({ currentFocusItem: item, totalPrice: 18.6 });
  // the sheet is unchanged
  expect(await handedBack(bloc)).toBeUndefined();

  // The price is bargained first and the remark written afterwards, to show that a remark leaves
  // the new price alone.
  bloc.requestAdjustTotalPrice(item, 12);
  bloc.requestUpdateWesternRemark(item, "饭后服用");
  expect(await priced(bloc)).toMatchObject({ totalPrice: 12 });
  const wanted = { specialRequirement: "饭后服用", expectedTotalPrice: 12, isTotalPriceChanged: 1 };
  expect(await handedBack(bloc)).toMatchObject({ prescriptionFormItems: [wanted] });
  // A new amount does end the bargain: two boxes cost 2 × 18.6 = 37.2 again, and the mark for a
  // changed total goes back to 0.
  bloc.requestUpdateWesternAmountUnitCount(item, "2");
  expect((await priced(bloc)).totalPrice).toBe(37.2);
  expect(item).toMatchObject({ isTotalPriceChanged: 0 });
});

test("a line is bargained for by itself, and only by who may", async () => {
  const bloc = await opened(MedicineAddType.western);
  const [ibuprofen, other] = (await add(bloc, ["ibuprofen", "amoxicillin"])) as [
    PrescriptionFormItem,
    PrescriptionFormItem,
  ];
  bloc.requestUpdateWesternAmountUnit(ibuprofen, "盒");
  bloc.requestUpdateWesternAmountUnitCount(ibuprofen, "1");
  // 85 % of 18.6 are 15.81. The amount of the other line is changed right afterwards, which must
  // not cancel this discount.
  bloc.requestAdjustDiscount(ibuprofen, 85);
  bloc.requestUpdateWesternAmountUnitCount(other, "2");
  await priced(bloc);
  expect(ibuprofen).toMatchObject({ expectedTotalPriceRatio: 0.85, totalPrice: 15.81 });
  // A wished total takes the place of the ratio; the two don't hold at the same time.
  bloc.requestAdjustTotalPrice(ibuprofen, 12.5);
  await priced(bloc);
  expect(ibuprofen).toMatchObject({ expectedTotalPriceRatio: undefined, totalPrice: 12.5 });
  // Undefined withdraws the wish, and the box costs 18.6 again.
  bloc.requestAdjustTotalPrice(ibuprofen, undefined);
  await priced(bloc);
  expect(ibuprofen).toMatchObject({ isTotalPriceChanged: 0, totalPrice: 18.6 });

  // This doctor may not bargain. The new editor is opened after signing in, and the request for a
  // discount has to pass without any effect on the line.
  await signInAs("travellingDoctor", "lakeside");
  const strict = await opened(MedicineAddType.western);
  const [line] = (await add(strict, ["ibuprofen"])) as [PrescriptionFormItem];
  strict.requestAdjustDiscount(line, 50);
  await priced(strict);
  expect(line.expectedTotalPriceRatio).toBeUndefined();
});

test("a typed amount is kept when the remark or the drip rate changes, but not when the course does", async () => {
  const bloc = await opened(MedicineAddType.infusion);
  const [line] = (await add(bloc, ["ibuprofen"])) as [PrescriptionFormItem];
  // The answer changes the usage object it is given and returns the same object, as if the doctor
  // had filled in the dialog and confirmed it.
  answers.itemUsage = (_, { medicineUsage }) =>
    Object.assign(medicineUsage, { dosage: { count: 2, dosageUnit: "粒" } });
  answers.infusionUsage = ({ infusionPrescriptionUsage: usage }) => Object.assign(usage, { days: 3 });
  bloc.requestModifyEditMedicineUsage(line);
  await settled();
  bloc.requestModifyInfusionGroupUsage(1);
  await priced(bloc);
  // 2 capsules once a day for 3 days make 6. The amount has been calculated from a dosage set on
  // the line and a course set on the whole infusion.
  expect(line).toMatchObject({ dosage: "2", days: 3, unit: "粒", unitCount: 6 });

  // From here on the amount is typed. Neither the dialog for the line nor the drip rate of the
  // group may put it back to the calculated 6.
  bloc.requestUpdateWesternAmountUnitCount(line, "10");
  answers.itemUsage = (_, { medicineUsage }) => Object.assign(medicineUsage, { specialRequirement: { name: "避光" } });
  bloc.requestModifyEditMedicineUsage(line);
  bloc.requestUpdateInfusionPrescriptionIvgtt(1, 40);
  await priced(bloc);
  expect(line).toMatchObject({ specialRequirement: "避光", ivgtt: 40, unitCount: 10 });

  // the last letter is erased
  bloc.requestUpdateWesternRemark(line, "");
  await settled();
  // An erased remark becomes undefined and isn't kept as an empty string.
  expect(line.specialRequirement).toBeUndefined();
});

test("lines of a western group are taken in the same way, until they are no group any more", async () => {
  const bloc = await opened(MedicineAddType.western);
  const [amoxicillin, ibuprofen, cefixime] = (await add(bloc, ["amoxicillin", "ibuprofen", "cefixime"])) as [
    PrescriptionFormItem,
    PrescriptionFormItem,
    PrescriptionFormItem,
  ];
  // Only this line gets a usage before the group exists, so the check further down can tell that
  // the second member has taken it over.
  bloc.requestUpdateWesternMedicineUsage(ibuprofen, "口服");
  // The sheet answers with the positions of the chosen options; 0 stands for the first entry,
  // which is group 1.
  options.mockResolvedValue([0]);
  bloc.requestUpdateWesternMedicineGroupIndex(ibuprofen);
  await when(bloc, () => ibuprofen.groupId === 1);
  // While there is no group yet, the choice is between a first group and none.
  expect(options.mock.calls[0]![0].options).toEqual(["第1组", "不分组"]);
  bloc.requestUpdateWesternMedicineGroupIndex(cefixime);
  await when(bloc, ({ items }) => items[1] === cefixime);
  // The members of a group stand together and before ungrouped lines, so amoxicillin moves from
  // the first place to the last.
  expect(bloc.currentState.items).toEqual([ibuprofen, cefixime, amoxicillin]);
  // The frequency is set on one member and has to arrive at both, while the ungrouped line stays
  // without one.
  bloc.requestUpdateWesternMedicineFreq(cefixime, "tid");
  await settled();
  expect([ibuprofen, cefixime, amoxicillin].map(({ usage, freq }) => [usage, freq])).toEqual([
    ["口服", "tid"],
    ["口服", "tid"],
    [undefined, undefined],
  ]);

  // Once the groups are dissolved, a change reaches only its own line: ibuprofen becomes "qd" and
  // cefixime keeps the "tid" from its time in the group.
  bloc.requestDeleteWesternMedicineGroupIndex();
  bloc.requestUpdateWesternMedicineFreq(ibuprofen, "qd");
  // Leaving with unsaved changes raises a question. With the negative answer the editor stays
  // open, and the prescription can still be submitted.
  asked.mockResolvedValue(DialogIndex.negative);
  bloc.requestBackPage();
  await settled();
  expect(navigator.pop).not.toHaveBeenCalled();
  const { prescriptionFormItems } = await handedBack(bloc);
  expect(prescriptionFormItems!.map(({ groupId, freq }) => [groupId, freq])).toEqual([
    [undefined, "qd"],
    [undefined, "tid"],
    [undefined, undefined],
  ]);
});

test("all medicines of an infusion share its usage, and none is in it twice", async () => {
  const bloc = await opened(MedicineAddType.infusion);
  const [glucose, ceftriaxone] = (await add(bloc, ["glucose", "ceftriaxone"], 1)) as [
    PrescriptionFormItem,
    PrescriptionFormItem,
  ];
  // A second glucose in the same infusion is ignored, so the list still holds the two original
  // lines.
  await add(bloc, ["glucose"], 1);
  expect(bloc.currentState.items).toEqual([glucose, ceftriaxone]);
  expect(glucose).toMatchObject({ groupId: 1, usage: "静脉滴注", freq: "qd", ivgtt: 60 });

  bloc.requestUpdateWesternDosageCount(ceftriaxone, "2");
  bloc.requestUpdateDosageUnit(ceftriaxone, "g");
  // Only the frequency and the days are passed; what isn't named, such as the way of infusion, is
  // meant to stay.
  bloc.requestUpdateInfusionPrescriptionUsage(1, { freq: "bid", days: 3 });
  bloc.requestUpdateInfusionPrescriptionIvgtt(1, 40);
  bloc.requestAddMedicineGroup();
  await when(bloc, ({ infusionFormUsageGroup }) => infusionFormUsageGroup.size === 2);
  // 2 g twice a day for 3 days are 12 g, for which the editor arrives at 12 vials.
  expect(ceftriaxone).toMatchObject({ unit: "支", unitCount: 12, ivgtt: 40, freq: "bid" });
  const [saline] = await add(bloc, ["saline"], 2);
  // A new infusion begins at 60 and doesn't take over the 40 set for the first one.
  expect(saline).toMatchObject({ groupId: 2, ivgtt: 60 });
  // only what drips has a speed
  for (const [usage, ivgtt] of [["雾化吸入"], ["静脉滴注", 60]] as const) {
    bloc.requestUpdateInfusionPrescriptionUsage(2, { usage });
    await settled();
    expect(saline).toMatchObject({ usage, ivgtt });
  }

  // Deleting an infusion asks for confirmation, which is given in advance for the deletions below.
  asked.mockResolvedValue(DialogIndex.positive);
  bloc.requestDeleteGroup(1);
  await when(bloc, ({ totalCount }) => totalCount === 1);
  // the second infusion has become the first, and a new one gets its own number
  bloc.requestAddMedicineGroup();
  await settled();
  expect(saline!.groupId).toBe(1);
  expect([...bloc.currentState.infusionFormUsageGroup.keys()]).toEqual([1, 2]);
  // The higher number goes first, because deleting group 1 would make group 2 the new group 1.
  // Although both are deleted, one empty infusion remains, so there is a group to which medicines
  // can be added.
  bloc.requestDeleteGroup(2);
  bloc.requestDeleteGroup(1);
  await when(bloc, ({ totalCount }) => totalCount === 0);
  expect([...bloc.currentState.infusionFormUsageGroup]).toMatchObject([[1, { usage: "静脉滴注" }]]);
});

test("herbs are found, weighed and priced for all doses; as granules they are as much", async () => {
  // Turns on the conversion between herbs and granules for this test. The spy is restored at the
  // end, since clearing the mocks would leave it in place.
  const equivalence = vi.spyOn(userCenter, "enableEqCoefficient", "get").mockReturnValue(true);
  const bloc = await opened(MedicineAddType.chinese);
  // Stands in for the search field; the editor only needs something it can focus when the doctor
  // goes on searching.
  const input = { focus: vi.fn() };
  bloc.requestCacheSearchInput(input as any);
  // The second search follows at once, as when somebody keeps typing. The wait ends only when
  // loading is over and there are hits.
  bloc.requestSearchGoods("黄");
  bloc.requestSearchGoods("黄芪");
  await when(bloc, ({ loading, searchInfo }) => !loading && searchInfo.length > 0);
  const [found] = bloc.currentState.searchInfo as [GoodsInfo];
  // Adding the same herb twice must leave one line, which the count below confirms. The empty
  // search then clears the hits.
  bloc.requestAddMedicinePrescription(found);
  bloc.requestAddMedicinePrescription(found);
  bloc.requestSearchGoods("");
  await settled();
  expect(bloc.currentState).toMatchObject({ searchInfo: [], totalCount: 1, loading: false });

  const [astragalus] = bloc.currentState.items as [PrescriptionFormItem];
  bloc.requestUpdateChineseMedicineAmount(astragalus, "15");
  bloc.requestUpdateChinesePrescriptionDosageAmount(5);
  bloc.requestContinueSearch(true);
  // 15 g in each of 5 doses are 75 g, which cost 9, or 0.12 a gram.
  expect(await priced(bloc)).toMatchObject({ totalPrice: 9, canCountAsHerbs: false });
  expect(input.focus).toHaveBeenCalledTimes(1);

  // Processing is written straight into the form so that the switch to granules has something to
  // remove.
  Object.assign(bloc.currentState.chineseForm!, { isDecoction: true, usageType: 1, processBagUnitCount: 3 });
  bloc.requestChineseMedicineSpecType(ChineseMedicineSpecType.chineseGranule);
  await when(bloc, ({ chineseMedicineSpecType }) => chineseMedicineSpecType === ChineseMedicineSpecType.chineseGranule);
  // 15 g of the herb are 3.75 g of granules
  expect(await priced(bloc)).toMatchObject({ totalPrice: 11.63, canCountAsHerbs: true });
  // The line keeps both weights: 15 as the herb that was prescribed, and 3.75 as the granules to
  // dispense.
  expect(bloc.currentState.items).toMatchObject([{ cMSpec: "中药颗粒", eqUnitCount: 15, unitCount: 3.75 }]);
  // The switch sets the usage that suits granules but leaves the 5 doses. Bags and the kind of
  // processing belong to a decoction and are cleared.
  expect(bloc.currentState.chineseForm).toMatchObject({ specification: "中药颗粒", usage: "冲服", doseCount: 5 });
  expect(bloc.currentState.chineseForm).toMatchObject({ usageType: undefined, processBagUnitCount: undefined });

  // the first key of ".5"
  bloc.requestUpdateChineseMedicineAmount(bloc.currentState.items[0]!, ".");
  await settled();
  // A lone point is no number yet and counts as no amount, so the price drops to 0 without an
  // error.
  expect(bloc.currentState.totalPrice).toBe(0);
  bloc.requestUpdateChineseMedicineAmount(bloc.currentState.items[0]!, "15");
  await priced(bloc);

  // The granules are now to be weighed as such. The herb weight disappears, but the 3.75 g and the
  // price stay as they were.
  options.mockResolvedValue([ChineseMedicineSpecType.chineseGranule]);
  bloc.requestSelectChineseGranuleOptions();
  await when(bloc, ({ items }) => items[0]!.eqUnitCount === undefined);
  expect(await priced(bloc)).toMatchObject({ totalPrice: 11.63, items: [{ unitCount: 3.75 }] });
  bloc.requestChineseMedicineSpecType(ChineseMedicineSpecType.chinesePiece);
  await when(bloc, ({ chineseMedicineSpecType }) => chineseMedicineSpecType === ChineseMedicineSpecType.chinesePiece);
  // Going back to herbs multiplies the granules by four again: 3.75 g become the original 15 g,
  // and the price is 9 as before.
  expect(await priced(bloc)).toMatchObject({ totalPrice: 9, items: [{ unitCount: 15 }] });
  equivalence.mockRestore();
});

test("bags follow the doses and how often the decoction is taken", async () => {
  // The form starts with a consistent set of numbers: 3 bags for each of 5 doses are 15 in total.
  const formDetail = Object.assign(new PrescriptionChineseForm(), {
    keyId: "form",
    doseCount: 5,
    usage: "煎服",
    dailyDosage: "1日1剂",
    freq: "1日2次",
    usageLevel: "每次1袋",
    isDecoction: true,
    usageType: 1,
    processBagUnitCount: 3,
    totalProcessCount: 15,
  });
  const bloc = await opened(MedicineAddType.chinese, { formDetail });
  const { usage, dailyDosage, usageLevel } = formDetail;
  // a typed number is kept as long as the usage needs no other
  bloc.requestSelectChinesePrescriptionUsage({ usage, dailyDosage, freq: "1日2次", usageLevel, requirement: "忌辛辣" });
  // The 3 bags typed for one dose stay, since the frequency is unchanged, and 7 doses make the
  // total 21.
  bloc.requestUpdateChinesePrescriptionDosageAmount(7);
  await settled();
  expect(formDetail).toMatchObject({ processBagUnitCount: 3, totalProcessCount: 21, requirement: "忌辛辣" });
  // One dose a day taken in 4 portions of one bag needs 4 bags, and 7 doses need 28. The
  // requirement isn't passed this time and is therefore removed.
  bloc.requestSelectChinesePrescriptionUsage({ usage, dailyDosage, freq: "1日4次", usageLevel });
  await settled();
  expect(formDetail).toMatchObject({ processBagUnitCount: 4, totalProcessCount: 28, requirement: undefined });

  // the same in the panel, where a typed total isn't recalculated from the bags for one dose
  const inPanel = async (change: (options: any) => unknown) => {
    // Each call installs a fresh answer: `change` edits the options that the panel receives, and
    // the edited parts are returned as the confirmed usage and processing.
    answers.chineseUsage = (given) => {
      change(given);
      return { medicine: given.chinesePrescriptionUsage, process: given.process };
    };
    bloc.requestAddChineseMedicineUsage();
    await settled();
  };
  await inPanel(({ chinesePrescriptionUsage }) =>
    Object.assign(chinesePrescriptionUsage, { freq: { name: "1日2次" } }),
  );
  // Two portions a day need 2 bags for a dose, so 7 doses need 14.
  expect(formDetail).toMatchObject({ processBagUnitCount: 2, totalProcessCount: 14 });
  // 2.9 bags for 7 doses would be 20.3, yet the typed 20 has to stay.
  await inPanel(({ process }) => Object.assign(process, { processBagUnitCount: 2.9, totalProcessCount: 20 }));
  expect(formDetail).toMatchObject({ processBagUnitCount: 2.9, totalProcessCount: 20 });

  // the draft has what is written there before it is confirmed
  let written: unknown;
  // This panel returns nothing, as if it had been closed without confirming. It waits first, then
  // writes the requirement and notes what the draft contains at that moment.
  answers.chineseUsage = async ({ chinesePrescriptionUsage }) => {
    await settled();
    chinesePrescriptionUsage.requirement = "忌生冷";
    written = bloc.written;
  };
  bloc.requestAddChineseMedicineUsage();
  await vi.waitFor(() => expect(written).toMatchObject({ requirement: "忌生冷" }));
  await settled();
  // What was written in the dismissed panel must be gone from the draft again.
  expect(bloc.written).toMatchObject({ requirement: undefined });
});

test("an outside pharmacy supplies the herbs at its prices, and the next prescription goes there, too", async () => {
  await signInAs("travellingDoctor", "lakeside");
  const bloc = await opened(MedicineAddType.chinese);
  const herbs = await add(bloc, ["astragalus", "angelica"]);
  for (const herb of herbs) bloc.requestUpdateChineseMedicineAmount(herb, "50");
  bloc.requestUpdateChinesePrescriptionDosageAmount(6);
  const { totalPrice: atHome } = await priced(bloc);

  // Asks the charge service for vendors, as the real page would need to, and chooses the first.
  // The returned lines carry only a name and the product, not an amount, so the editor has to
  // match them with its own lines.
  answers.pharmacy = async ({ prescriptInfo }: Parameters<typeof editorPages.pharmacy>[0]) => {
    const { prescriptForms, doseCount, goodsTypeId } = prescriptInfo;
    const query = { airPharmacyFormItems: prescriptForms, doseCount, goodsTypeId, usageScopeId: UsageScopeId.zhiWan };
    const [vendor] = await ChargeAgent.getVendors(query);
    const lines = vendor!.orderItems!.map(({ displayName, productInfo }) =>
      Object.assign(new PrescriptionFormItem(), { displayName, productInfo }),
    );
    const made = { usageScopeId: UsageScopeId.zhiWan, usageScopeName: "制丸" };
    return { pharmacyType: PharmacyType.air, vendor, ...made, prescriptForms: lines };
  };
  bloc.requestNewModifyPharmacyType();
  await when(bloc, ({ pharmacyType }) => pharmacyType === PharmacyType.air);
  const { chineseForm, totalPrice } = await priced(bloc);
  // The prescription keeps its own lines and the 50 g of each; only the supplier and the prices
  // change.
  expect(bloc.currentState.items).toEqual(herbs);
  expect(herbs.map(({ unitCount }) => unitCount)).toEqual([50, 50]);
  const feeOfSix = chineseForm!.processPrice!;
  expect(feeOfSix).toBeGreaterThan(0);
  // The total exceeds the price at home by more than the fee for processing, so the herbs
  // themselves cost more there as well.
  expect(totalPrice).toBeGreaterThan(atHome + feeOfSix);
  // 600 g, of which 85 % are left, at 27 g a day
  expect(chineseForm).toMatchObject({ usage: "制丸", usageDays: "约服19天" });
  bloc.requestSelectAirExpress();
  // The address page is awaited before the price is calculated, so the test first waits for the
  // calculation to begin. Otherwise it could read the total without the delivery fee of 18.
  await when(bloc, ({ calculating }) => calculating);
  expect((await priced(bloc)).totalPrice).toBe(totalPrice + 18);
  expect(extraFeeTexts(chineseForm!)).toContain("快递费¥18.00");

  // A stored prescription knows its vendor only by the id. Opening it has to look the vendor up
  // and put it into this same object.
  const stored = Object.assign(JsonMapper.copy(chineseForm!), { vendor: undefined });
  const again = await opened(MedicineAddType.chinese, { formDetail: stored });
  await when(again, ({ chineseForm: form }) => form?.vendor);
  expect(stored.vendor).toMatchObject({ finishedRate: 0.85 });
  const { vendorId } = stored;
  // A prescription opened afterwards starts with the outside pharmacy, the vendor and the usage
  // chosen last.
  expect((await opened(MedicineAddType.chinese)).currentState.chineseForm).toMatchObject({
    pharmacyType: 1,
    vendorId,
    usage: "制丸",
  });

  // the service may leave out the outside pharmacy's fee
  const echo = vi.spyOn(OutpatientAgent, "chargeCalculate").mockImplementation(async (sheet) => JsonMapper.copy(sheet));
  // The mocked service returns the sheet as it was sent, so the editor has to adapt the fee by
  // itself: twice the fee for 12 doses, and the first amount again for 6.
  for (const doseCount of [12, 6]) {
    bloc.requestUpdateChinesePrescriptionDosageAmount(doseCount);
    await priced(bloc);
    expect(chineseForm!.processPrice).toBe((feeOfSix * doseCount) / 6);
  }
  // The prices checked from here on need the usual calculation again.
  echo.mockRestore();

  answers.pharmacy = () => ({ pharmacyType: PharmacyType.normal, usageScopeName: "煎服" });
  bloc.requestNewModifyPharmacyType();
  await when(bloc, ({ pharmacyType }) => pharmacyType === PharmacyType.normal);
  // Back at the clinic's own pharmacy, neither the processing fee nor the delivery fee may remain
  // in the total.
  expect(await priced(bloc)).toMatchObject({ totalPrice: atHome });

  // Takes the second of the clinic's own pharmacies and granules together. The next prescription
  // has to start with both the specification and the usage that goes with it.
  const [, multiplePharmacyInfo] = bloc.currentState.pharmacyInfoConfig!.filterNormalPharmacyList;
  answers.pharmacy = () => ({ multiplePharmacyInfo, prescriptFormType: ChineseMedicineSpecType.chineseGranule });
  bloc.requestNewModifyPharmacyType();
  await when(bloc, ({ chineseMedicineSpecType }) => chineseMedicineSpecType === ChineseMedicineSpecType.chineseGranule);
  const next = await opened(MedicineAddType.chinese);
  expect(next.currentState.chineseForm).toMatchObject({ specification: "中药颗粒", usage: "冲服" });
});

test("a template joins a prescription with groups of its own, and no herb twice", async () => {
  // Each template line has an id of its own, which must not get into the prescription.
  const line = (key: GoodsKey, groupId?: number) =>
    Object.assign(new PrescriptionFormItem(), { id: "t", goodsId: goodsId(key), groupId, unit: "粒", unitCount: 1 });
  // The group has number 2 and holds the same medicine twice, which is allowed here, unlike in an
  // infusion or among herbs.
  const form = Object.assign(new PrescriptionWesternForm(), {
    prescriptionFormItems: [line("ibuprofen", 2), line("ibuprofen", 2), line("amoxicillin")],
  });
  answers.template = () => Object.assign(new PrescriptionTemplateInfo(), { prescriptionWesternForms: [form] });
  const bloc = await opened(MedicineAddType.western);
  bloc.requestCopyTemplate();
  await when(bloc, ({ totalCount }) => totalCount === 3);
  // How to add a template is answered only now, because the first one went into an empty
  // prescription.
  answers.templateAddType = () => MedicineTemplateAddType.push;
  bloc.requestCopyTemplate();
  await when(bloc, ({ totalCount }) => totalCount === 6);
  const { items } = bloc.currentState;
  // The pushed group would collide with the existing 2 and becomes 3. The ungrouped lines of both
  // copies follow after the groups.
  expect(items.map(({ groupId }) => groupId)).toEqual([2, 2, 3, 3, undefined, undefined]);
  // The template's id is dropped, while the pharmacy and the current product data are filled in.
  expect(items[0]).toMatchObject({ id: undefined, pharmacyNo: 0, productInfo: { id: goodsId("ibuprofen") } });
  // The same template was copied twice, so its six lines need six different keys to be told apart.
  expect(new Set(items.map(({ keyId }) => keyId)).size).toBe(6);

  const herb = (key: GoodsKey, displayName: string, unitCount: number) =>
    Object.assign(new PrescriptionFormItem(), { goodsId: goodsId(key), displayName, unit: "g", unitCount });
  // Astragalus occurs twice in this formula, with 10 g and 5 g, and the total number of bags is
  // missing.
  const formula = Object.assign(new PrescriptionChineseForm(), {
    specification: "中药饮片",
    usage: "煎服",
    freq: "1日3次",
    usageDays: "7天",
    doseCount: 7,
    isDecoction: true,
    usageType: 1,
    processBagUnitCount: 2,
    prescriptionFormItems: [herb("astragalus", "黄芪", 10), herb("angelica", "当归", 6), herb("astragalus", "黄芪", 5)],
  });
  answers.template = () => Object.assign(new PrescriptionTemplateInfo(), { prescriptionChineseForms: [formula] });
  const herbal = await opened(MedicineAddType.chinese);
  herbal.requestCopyTemplate();
  await when(herbal, ({ chineseForm }) => chineseForm!.doseCount === 7);
  // The first astragalus wins with its 10 g; the 5 g of the second are not added to it.
  expect(herbal.currentState.items.map(({ unitCount }) => unitCount)).toEqual([10, 6]);
  // The missing total is worked out as 2 bags × 7 doses = 14.
  const processing = { isDecoction: true, processBagUnitCount: 2, totalProcessCount: 14 };
  expect(herbal.currentState.chineseForm).toMatchObject({ freq: "1日3次", usageDays: "7天", ...processing });
});

test("controlled medicines ask who fetches them; antibiotics need the right to prescribe them", async () => {
  const outpatientSheetDetail = new OutpatientInvoiceDetail();
  // With this setting amoxicillin is accepted and cefixime refused. The refusal names the
  // antibiotic's level in a toast, and the other medicines are added all the same.
  const bloc = await opened(MedicineAddType.western, { outpatientSheetDetail, allowAntibiotic: [0] });
  await add(bloc, ["amoxicillin", "cefixime", "ibuprofen"]);
  expect(bloc.currentState.items.map(({ goodsId: id }) => id)).toEqual([goodsId("amoxicillin"), goodsId("ibuprofen")]);
  expect(toast.mock.lastCall![0]).toContain("限制使用级");

  answers.prescriptionType = () => PsychotropicNarcoticTypeEnum.MAZUI;
  const [patientInfo, agentInfo] = [new Patient(), Object.assign(new Patient(), { name: "代办人" })];
  answers.narcoticInfo = () => ({ patientInfo, agentInfo });
  bloc.requestSelectPrescriptionType();
  // The patient is written to the sheet and not to the editor's state, so the sheet itself is
  // polled.
  await vi.waitFor(() => expect(outpatientSheetDetail.patient).toBe(patientInfo));
  // The person who fetches the medicine is kept on the sheet apart from the patient, whereas the
  // prescription type is handed back with the form.
  expect(outpatientSheetDetail.psychotropicNarcoticEmployee).toMatchObject({ name: "代办人" });
  expect((await handedBack(bloc)).psychotropicNarcoticType).toBe(3);
});

test("medicines go to a partner drugstore as a whole, and come back", async () => {
  const bloc = await opened(MedicineAddType.western);
  const [ibuprofen] = (await add(bloc, ["ibuprofen"])) as [PrescriptionFormItem];
  answers.pharmacy = vi.fn();
  bloc.requestNewModifyPharmacyType();
  await settled();
  // there is no other pharmacy to choose
  expect(answers.pharmacy).not.toHaveBeenCalled();

  // A partner drugstore is added to the list that the editor already holds, which makes a choice
  // possible from now on.
  const partner = { no: 20, name: "康民大药房", type: PharmacyType.coClinic, status: 1 };
  const pharmacy = Object.assign(new PharmacyListItem(), partner);
  bloc.currentState.pharmacyInfoConfig!.pharmacyList!.push(pharmacy);
  answers.pharmacy = () => ({ pharmacyType: PharmacyType.coClinic, pharmacyNo: 20, multiplePharmacyInfo: pharmacy });
  bloc.requestNewModifyPharmacyType();
  await when(bloc, ({ formDetail }) => formDetail!.pharmacyName === "康民大药房");
  // The line has to move together with the form; both carry the pharmacy.
  expect(ibuprofen).toMatchObject({ pharmacyNo: 20, pharmacyType: PharmacyType.coClinic });
  // An empty answer means no particular pharmacy, and form and line return to number 0.
  answers.pharmacy = () => ({});
  bloc.requestNewModifyPharmacyType();
  await when(bloc, ({ pharmacyType }) => pharmacyType === PharmacyType.normal);
  expect(ibuprofen).toMatchObject({ pharmacyNo: 0, pharmacyType: PharmacyType.normal });
  expect(bloc.currentState.formDetail).toMatchObject({ pharmacyNo: 0 });
});

test("a line comes from the pharmacy that the doctor chooses, and goes back to that of the clinic's rules", async () => {
  await signInAs("travellingDoctor", "lakeside");
  const bloc = await opened(MedicineAddType.western);
  const [found] = await GoodsAgent.searchWesternMedicine("布洛芬");
  bloc.requestAddMedicinePrescription(found!);
  await settled();
  const [ibuprofen] = bloc.currentState.items as [PrescriptionFormItem];
  const [western, herbal] = bloc.currentState.pharmacyInfoConfig!.filterNormalPharmacyList;
  expect([western, herbal].map((pharmacy) => pharmacy?.name)).toEqual(["西药房", "中药房"]);
  expect(ibuprofen.pharmacyNo).toBe(western!.no);

  bloc.requestUpdateWesternAmountUnitCount(ibuprofen, "1");
  // The choice by hand overrules the clinic's rules. The stock is then judged at the chosen
  // pharmacy, which doesn't have enough of this medicine.
  bloc.requestModifyMedicinePharmacy(ibuprofen, herbal!);
  await priced(bloc);
  expect(ibuprofen.goodsInfo!.stockInfo(ibuprofen.unit, 1).stockEnough).toBe(false);
  // The default status withdraws the choice, so the line returns to the western pharmacy, where
  // the stock suffices again.
  bloc.requestModifyMedicineSelfProvidedStatus(ibuprofen, DispensingFormItemsSourceItemType.default);
  await priced(bloc);
  expect(ibuprofen.pharmacyNo).toBe(western!.no);
  expect(ibuprofen.goodsInfo!.stockInfo(ibuprofen.unit, 1).stockEnough).toBe(true);
});

test("granules come from the pharmacy that keeps them", async () => {
  await signInAs("travellingDoctor", "lakeside");
  const bloc = await opened(MedicineAddType.chinese);
  const config = bloc.currentState.pharmacyInfoConfig!;
  const [western, herbal] = config.filterNormalPharmacyList;
  // Replaces the clinic's rules: granules belong to the first pharmacy and everything else to the
  // second. A wrong assignment therefore shows in the number.
  const rules = vi.spyOn(config, "getDefaultPharmacy").mockImplementation(({ goodsInfo }) => {
    return goodsInfo?.typeId === GoodsTypeId.medicineChineseGranule ? western : herbal;
  });
  const [herb] = (await add(bloc, ["astragalus"])) as [PrescriptionFormItem];
  // Changes the specification, waits for the new price and returns the pharmacy of the form beside
  // that of the line, since the two have to agree.
  const turnInto = async (spec: ChineseMedicineSpecType) => {
    bloc.requestChineseMedicineSpecType(spec);
    await when(bloc, ({ chineseMedicineSpecType }) => chineseMedicineSpecType === spec);
    await priced(bloc);
    return [bloc.currentState.formDetail!.pharmacyNo, herb.pharmacyNo];
  };
  expect(await turnInto(ChineseMedicineSpecType.chineseGranule)).toEqual([western!.no, western!.no]);
  expect(await turnInto(ChineseMedicineSpecType.chinesePiece)).toEqual([herbal!.no, herbal!.no]);
  // The form stands at herbs again, yet the granules go to their own pharmacy: the kind of the
  // goods decides, not that of the form.
  const [granule] = (await add(bloc, ["angelicaGranule"])) as [PrescriptionFormItem];
  expect(granule.pharmacyNo).toBe(western!.no);
  rules.mockRestore();
});

test("herbs of a sale begin without the doctor's habits, and leave them as they are", async () => {
  await signInAs("travellingDoctor", "lakeside");
  const bloc = await opened(MedicineAddType.chinese, { isSale: true });
  // A sale starts empty, with one dose and without a usage or pharmacy taken from earlier
  // prescriptions.
  expect(bloc.currentState.chineseForm).toMatchObject({ usage: undefined, pharmacyNo: undefined, doseCount: 1 });
  answers.pharmacy = () => ({ pharmacyType: PharmacyType.air, vendor: { vendorId: "vendor" } });
  bloc.requestNewModifyPharmacyType();
  await when(bloc, ({ pharmacyType }) => pharmacyType === PharmacyType.air);
  // The outside pharmacy chosen during the sale must not become the default: an ordinary
  // prescription still starts at the normal pharmacy with its usual usage.
  const next = await opened(MedicineAddType.chinese);
  expect(next.currentState).toMatchObject({ pharmacyType: PharmacyType.normal, chineseForm: { usage: "煎服" } });
});

// Permission for totals alone hides the price of a single medicine. A missing permission has the
// same effect, so an account without the setting sees totals but no single prices.
test.each([
  [OutpatientDataPermissionGoodsPriceType.allowedAll, true, true],
  [OutpatientDataPermissionGoodsPriceType.allowedTotalPrice, false, true],
  [OutpatientDataPermissionGoodsPriceType.notAllowed, false, false],
  [undefined, false, true],
])("prices shown with permission %s: single %s, total %s", (goodsPrice, showGoodPrice, showTotalPrice) => {
  const employeesMeConfig = { employeeDataPermission: { outpatient: { goodsPrice } } } as EmployeesMeConfig;
  // The state is built without a bloc, because both flags are derived from the permission alone.
  const state = Object.assign(new State(MedicineAddType.western), { employeesMeConfig });
  expect(state).toMatchObject({ showGoodPrice, showTotalPrice });
});
