/*
 * Runs the real editor bloc against example clinics and checks how many grams are dispensed and at
 * what price. A herbal prescription is built from the clinic's goods, opened in an editor, and
 * then moved, converted or copied as a doctor would do it. The dialogs are answered through the
 * shared answers object; for the choice of a pharmacy the answer comes from that dialog's own
 * bloc, so the price it shows is tested against the editor's. Handlers work asynchronously, so a
 * change is followed by a wait before results are compared.
 */
import { type GoodsKey, goodsId } from "@service/world/goods/example-goods";
import type { ClinicKey, PersonKey } from "@service/world/people/example-people";
import { answers } from "@testing/answered-pages";
import { failOnLeaks } from "@testing/leaks";
import { signInAs, signOut } from "@testing/sign-in";
import { resetHost } from "@testing/toolkit";
import { filter, firstValueFrom } from "rxjs";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { GoodsAgent } from "@/data/goods/goods-agent";
import { ChineseMedicineSpecType, PharmacyType } from "@/data/goods/goods-types";
import { countsForSale, dispensedOf, gramsAs, HerbMeasure } from "@/data/medicine/herb-amount";
import { Patient } from "@/data/patient/patient";
import { PrescriptionChineseForm, PrescriptionFormItem } from "@/outpatient/data/prescription/prescription-forms";
import { PrescriptionTemplateInfo } from "@/outpatient/data/prescription/prescription-templates";
import { userCenter } from "@/user-center/user-center";
import { OutpatientInvoiceDetail } from "../../data/consultation-sheet";
import { MedicineAddType } from "../../data/outpatient-constants";
import { problemOfOrders } from "../../invoice/bloc/sheet-check";
import { chooseVendor } from "../../orders/air-pharmacy-vendor";
import { copiedForms } from "../../orders/copied-forms";
import { dispenseInClinic } from "../pharmacy/herbal-pharmacy";
import { type PharmacyChoiceOptions, SelectAirPharmacyDialogBloc } from "../pharmacy/select-air-pharmacy-dialog-bloc";
import { BaseMedicineAddPageBloc } from "./base-medicine-add-page-bloc";

// When a herb is moved between pharmacies or kinds, the patient gets the same dose and pays the price that was shown.

const { navigator, options } = vi.hoisted(() => ({ navigator: { pop: vi.fn() }, options: vi.fn() }));
// Vitest lifts vi.mock above the imports, so the factories can use navigator and options only
// because vi.hoisted lifts these as well.
vi.mock("@/base-ui/navigator/kiv-navigator", () => ({ KIVNavigator: navigator }));
vi.mock("@/base-ui/sheet/options-sheet", () => ({ showOptionsBottomSheet: options }));
vi.mock("@/base-ui/toast/loading-dialog", () => import("@testing/unseen-loading-dialog"));
vi.mock("@/base-ui/widgets/medicine/medicine-usage-picker", () => ({ MedicineUsagePicker: {} }));
// Both page modules resolve to the one that exports answers, so what a test sets there reaches the
// editor's and the sheet's code alike.
vi.mock("./editor-pages", () => import("@testing/answered-pages"));
vi.mock("../../invoice/bloc/sheet-pages", () => import("@testing/answered-pages"));

failOnLeaks();
const open: { dispose(): void }[] = [];
beforeEach(async () => {
  resetHost();
  vi.clearAllMocks();
  await signInAs("travellingDoctor", "lakeside");
  // State.canCountAsHerbs reads this getter. With it fixed to true, only the form's kind and
  // pharmacy decide whether granules count as herbs.
  vi.spyOn(userCenter, "enableEqCoefficient", "get").mockReturnValue(true);
});
afterEach(async () => {
  // splice(0) empties the list while handing over its contents, so the next test starts without
  // these blocs. They are disposed before the sign-out, while their user is still there.
  for (const bloc of open.splice(0)) bloc.dispose();
  vi.restoreAllMocks();
  await signOut();
});

const { chinesePiece, chineseGranule } = ChineseMedicineSpecType;
const { normal, air, virtual, coClinic } = PharmacyType;
type Editor = BaseMedicineAddPageBloc;

const when = (check: () => void) => vi.waitFor(check, { interval: 5 });
/**
 * Also passes before a calculation has begun. After a change that must be priced, use priced,
 * which first waits for the start. A failed calculation keeps this waiting until it times out.
 */
const settled = (bloc: Editor) =>
  when(() => expect(bloc.currentState).toMatchObject({ calculating: false, calculateFailed: undefined }));

/**
 * Takes name, kind and id from the goods that the service returns, so that line and form agree
 * with the stock. amount and form are spread last and can override the defaults, such as the 5
 * doses.
 */
async function formula(key: GoodsKey, amount: Partial<PrescriptionFormItem>, form: Partial<PrescriptionChineseForm>) {
  const [productInfo] = await GoodsAgent.searchGoodsByIds({ goodsIds: [goodsId(key)] });
  const { displayName, cMSpec: specification, id } = productInfo!;
  const line = { keyId: "line", goodsId: id, productInfo, displayName, cMSpec: specification, unit: "g", ...amount };
  const prescriptionFormItems = [Object.assign(new PrescriptionFormItem(), line)];
  return Object.assign(new PrescriptionChineseForm(), {
    keyId: "form",
    specification,
    doseCount: 5,
    usage: "冲服",
    prescriptionFormItems,
    ...form,
  });
}

/**
 * The editor starts asynchronously and has no form until then. It works on the given form and
 * lines in place, so a test can keep a reference to a line and see it change.
 */
async function editorOf(formDetail: PrescriptionChineseForm): Promise<Editor> {
  const bloc = new BaseMedicineAddPageBloc({
    type: MedicineAddType.chinese,
    title: "",
    disableAddPrescription: false,
    formDetail,
    outpatientSheetDetail: new OutpatientInvoiceDetail(),
  });
  open.push(bloc);
  await vi.waitFor(() => expect(bloc.currentState.formDetail).toBeDefined());
  return bloc;
}

/**
 * Moves the prescription to another pharmacy, and there to a category, or to pieces or granules. Answers with the price
 * that the dialog showed.
 */
async function move(bloc: Editor, place: PharmacyType, kind?: string | number): Promise<number | undefined> {
  let shown: number | undefined;
  // Called when the editor opens its pharmacy dialog. The dialog's bloc gets the options that the
  // editor passed, and its steps are taken in the order in which a user would take them.
  answers.pharmacy = async (given: PharmacyChoiceOptions) => {
    const dialog = new SelectAirPharmacyDialogBloc(given);
    open.push(dialog);
    const state = () => dialog.currentState;
    await when(() => expect(state().pharmacyInfoConfig).toBeDefined());
    dialog.requestLoadVendorList(place);
    if (typeof kind === "number") dialog.requestChangeMultiplePharmacyType(kind);
    if (typeof kind === "string") {
      // The categories belong to a pharmacy type, so the new type must have arrived with its
      // vendors before one is looked up by name.
      await when(() => expect(state()).toMatchObject({ pharmacyType: place, vendorsList: expect.anything() }));
      dialog.requestChangeCategory(state().usageList!.find(({ name }) => name === kind)!);
      await when(() => expect(state()).toMatchObject({ selectCategory: { name: kind } }));
      // The vendors depend on the category, so the list is awaited again before its last vendor is
      // chosen.
      await when(() => expect(state().vendorsList).toBeDefined());
      dialog.requestChangeVendor(state().vendorsList!.at(-1)!);
      await when(() => expect(state().selectVendor).toBe(state().vendorsList!.at(-1)));
      shown = state().selectVendor?.totalPrice;
    }
    // The dialog hands its result to navigator.pop, which here resolves the answer. It has to be
    // set up before the confirmation, or the result would be lost. It serves one pop, so the next
    // move sets up its own.
    return new Promise((resolve) => {
      navigator.pop.mockImplementationOnce(resolve);
      dialog.requestConfirmVendor();
    });
  };
  await priced(bloc, () => bloc.requestNewModifyPharmacyType());
  return shown;
}

/**
 * Subscribes before the change is made; otherwise a quick calculation could start and end unseen.
 * If the change starts no calculation, the wait lasts until the test runs out of time.
 */
async function priced(bloc: Editor, change: () => void): Promise<void> {
  const isAsked = firstValueFrom(bloc.state.pipe(filter(({ calculating }) => calculating)));
  change();
  await isAsked;
  await settled(bloc);
}

const turnInto = async (bloc: Editor, kind: ChineseMedicineSpecType) => {
  bloc.requestChineseMedicineSpecType(kind);
  // Waits for the new kind first, because the old state may be settled already and would let the
  // next wait pass at once.
  await vi.waitFor(() => expect(bloc.currentState.chineseMedicineSpecType).toBe(kind));
  await settled(bloc);
};

/**
 * Both forms mean the same granules. Counted as herbs, the line says 15 g with a coefficient of 4,
 * and 15 / 4 = 3.75 g; otherwise it gives the 3.75 g directly. Without a rule, the form doesn't
 * mention one at all.
 */
const granules = (rule?: ChineseMedicineSpecType) =>
  rule === chinesePiece
    ? formula("astragalusGranule", { eqUnitCount: 15, eqCoefficient: 4 }, { eqConversionRule: rule })
    : formula("astragalusGranule", { unitCount: 3.75 }, rule === undefined ? {} : { eqConversionRule: rule });
const pieces = () => formula("astragalus", { unitCount: 15 }, {});

/**
 * Empties the target in place, so that the one line found afterwards can only come from the
 * template. The target may be the live form of another editor.
 */
async function copied(template: PrescriptionChineseForm, into: PrescriptionChineseForm): Promise<Editor> {
  const bloc = await editorOf(Object.assign(into, { prescriptionFormItems: [] }));
  answers.template = () => Object.assign(new PrescriptionTemplateInfo(), { prescriptionChineseForms: [template] });
  bloc.requestCopyTemplate();
  await vi.waitFor(() => expect(bloc.currentState.totalCount).toBe(1));
  await settled(bloc);
  return bloc;
}

// 15 g of the herb, or the 3.75 g of granules that replace them
test.each<[string, 15 | 3.75, () => Promise<Editor>]>([
  ["a prescription opened again", 3.75, async () => editorOf(await granules(chinesePiece))],
  ["one that doesn't say how it counts", 3.75, async () => editorOf(await granules())],
  [
    "a template of granules into a new form",
    3.75,
    async () => copied(await granules(chineseGranule), await granules()),
  ],
  [
    "a template counted as herbs into a form counted as granules",
    3.75,
    async () => copied(await granules(chinesePiece), await granules(chineseGranule)),
  ],
  [
    "a template of granules into a form counted as herbs",
    3.75,
    async () => copied(await granules(chineseGranule), await granules(chinesePiece)),
  ],
  [
    "what an outside pharmacy once supplied, from the clinic's own",
    3.75,
    async () => {
      // The rule says herbs, but the line gives the weight of the granules. If that were converted
      // once more, 3.75 / 4 would leave about 0.94 g.
      const place = { pharmacyType: air, eqConversionRule: chinesePiece };
      const template = await formula("astragalusGranule", { unitCount: 3.75 }, place);
      dispenseInClinic(template);
      return copied(template, await granules());
    },
  ],
  [
    "a template of granules onto an outside pharmacy's decoction",
    15,
    async () => {
      const bloc = await editorOf(await pieces());
      // The decoction needs pieces, so the 3.75 g of granules in the template must become 3.75 * 4
      // = 15 g of the herb.
      await move(bloc, virtual, "煎药");
      return copied(await granules(chineseGranule), bloc.currentState.chineseForm!);
    },
  ],
  [
    "granules into pieces and back",
    3.75,
    async () => {
      const bloc = await editorOf(await granules());
      await turnInto(bloc, chinesePiece);
      // Checked halfway, since two conversions that both did nothing would also end at 3.75 g.
      expect(bloc.currentState.items).toMatchObject([{ unitCount: 15, cMSpec: "中药饮片" }]);
      await turnInto(bloc, chineseGranule);
      return bloc;
    },
  ],
  [
    "granules of the clinic into pieces at a pharmacy that decocts them",
    15,
    async () => {
      const bloc = await editorOf(await granules());
      await move(bloc, virtual, "煎药");
      expect(bloc.currentState.items).toMatchObject([{ goodsId: goodsId("astragalus"), cMSpec: "中药饮片" }]);
      return bloc;
    },
  ],
])("%s", async (_, expected, edited) => {
  const bloc = await edited();
  const { items, totalPrice } = bloc.currentState;
  expect(items.map(dispensedOf)).toEqual([expected]);
  // The price of a gram of pieces or of granules. For 5 doses, 15 g of pieces cost 15 * 0.12 * 5 =
  // 9, and 3.75 g of granules cost 3.75 * 0.62 * 5 = 11.625.
  const price = expected === 15 ? 0.12 : 0.62;
  const { processPrice = 0 } = bloc.currentState.chineseForm!;
  // totalPrice includes the processing, which is taken off to compare the medicines alone. One
  // decimal leaves room for rounded prices.
  expect(totalPrice - processPrice).toBeCloseTo(expected * price * 5, 1);
});

test.each([
  ["granules", () => granules(chinesePiece), "颗粒", 3.75],
  ["granules", () => granules(chinesePiece), "煎药", 15],
  ["pieces", pieces, "颗粒", 3.75],
  ["pieces", pieces, "煎药", 15],
])("%s of the clinic for another pharmacy's: %s", async (_, made, category, expected) => {
  const bloc = await editorOf(await made());
  // Read without waiting for a calculation: until the service has answered, priceOf falls back on
  // an expected price or that of the goods.
  const { totalPrice: before } = bloc.currentState;
  const shown = await move(bloc, air, category);
  expect(bloc.currentState.items.map(dispensedOf)).toEqual([expected]);
  expect(bloc.currentState.totalPrice).toBe(shown);
  const patient = Object.assign(new Patient(), { birthday: "1990-01-01" });
  const sheet = Object.assign(new OutpatientInvoiceDetail(), {
    patient,
    prescriptionChineseForms: [bloc.currentState.chineseForm],
  });
  expect(problemOfOrders(sheet, true)).toBeUndefined();
  // No kind is given, so the clinic takes over what the other pharmacy had: pieces that became
  // granules stay granules, at the same weight.
  await move(bloc, normal);
  expect(bloc.currentState.items.map(dispensedOf)).toEqual([expected]);
  expect(before).toBeGreaterThan(0);
});

test.each([
  ["a pharmacy that decocts", virtual, "煎药", 15],
  ["the clinic", normal, undefined, undefined],
])("pills that one pharmacy makes aren't ordered from %s", async (_, place, category, totalProcessCount) => {
  const bloc = await editorOf(await pieces());
  await move(bloc, air, "制丸");
  const { chineseForm } = bloc.currentState;
  expect(chineseForm).toMatchObject({ usage: "制丸", usageDays: expect.stringContaining("约服") });
  // dispenseInClinic changes the form it gets. A copy keeps the live form as pills, which the next
  // move has to turn back by itself.
  const copy = JsonMapper.copy(chineseForm!);
  dispenseInClinic(copy);
  expect(copy).toMatchObject({ usage: "煎服", usageDays: undefined });
  await move(bloc, place, category);
  expect(chineseForm).toMatchObject({ usage: "煎服", dailyDosage: "1日1剂", usageDays: undefined, totalProcessCount });
});

// 10 g divided by 3 or by 12 rounds to 3.33 or 0.83 g, so these weights must lead back to 10 and
// not to 9.99 or 9.96. But 15 / 4 is exactly 3.75, so 3.74 is no rounded 15 and stays 14.96.
test.each([
  [3.33, 3, 10],
  [0.83, 12, 10],
  [3.74, 4, 14.96],
])("%d g of granules that replace %d times their weight stand for %d g of herbs", (grams, coefficient, herbs) => {
  const granules = { grams, measure: HerbMeasure.goods };
  expect(gramsAs(HerbMeasure.herb, granules, coefficient)).toBe(herbs);
});

test("a cashier tells granules by their herbs, too", async () => {
  const sold = await formula("astragalusGranule", { eqUnitCount: 10 }, {});
  // 10 / 7 rounds to 1.43, and 1.43 * 7 is 10.01. Opening the prescription must keep the 10 g that
  // were entered instead of working them out again.
  sold.prescriptionFormItems![0]!.productInfo!.eqCoefficient = 7;
  expect((await editorOf(sold)).currentState.items).toMatchObject([{ eqUnitCount: 10 }]);

  const [granule] = (await granules()).prescriptionFormItems!;
  const [piece] = (await pieces()).prescriptionFormItems!;
  expect(countsForSale(granule!.goodsInfo, 15)).toEqual({ unitCount: 3.75, eqUnitCount: 15 });
  expect(countsForSale(piece!.goodsInfo, 15)).toEqual({ unitCount: 15, eqUnitCount: undefined });
  expect(JsonMapper.copy(granule!).unitCount).toBe(3.75);
});

test("granules whose coefficient nobody has entered are weighed themselves, so that the service knows the amount", async () => {
  const granules = await formula("astragalusGranule", {}, { eqConversionRule: chinesePiece });
  const [line] = granules.prescriptionFormItems as [PrescriptionFormItem];
  // Nothing can be divided by a coefficient of 0, so the 15 entered below count as the granules'
  // own weight, even though the form's rule says herbs.
  line.productInfo!.eqCoefficient = 0;
  const bloc = await editorOf(granules);
  bloc.requestUpdateChineseMedicineAmount(line, "15");
  await vi.waitFor(() => expect(line.totalPrice).toBeGreaterThan(0));
  expect(line).toMatchObject({ unitCount: 15, eqUnitCount: undefined });
});

/** 黄芪 also comes as granules, 党参 doesn't. */
async function twoHerbs(clinic: ClinicKey): Promise<PrescriptionChineseForm> {
  const keys: GoodsKey[] = ["astragalus", "codonopsis"];
  const found = await GoodsAgent.searchGoodsByIds({ goodsIds: keys.map((key) => goodsId(key, clinic)) });
  const prescriptionFormItems = keys.map((key, index) => {
    // Looked up by id, so the lines keep the order of keys whatever order the service answers in.
    const productInfo = found.find(({ id }) => id === goodsId(key, clinic))!;
    const { displayName, cMSpec } = productInfo;
    const line = { keyId: key, goodsId: productInfo.id, productInfo, displayName, cMSpec, unit: "g" };
    // The weights are 20 and 16 g, so that swapped lines would show. The special requirement is
    // there to reveal whether it gets lost on the way.
    return Object.assign(new PrescriptionFormItem(), line, { unitCount: 20 - index * 4, specialRequirement: "先煎" });
  });
  const form = { keyId: "form", specification: "中药饮片", doseCount: 5, usage: "煎服", prescriptionFormItems };
  return Object.assign(new PrescriptionChineseForm(), form);
}

/** What the patient gets, from where, and what it costs. */
function orderOf(bloc: Editor) {
  const { chineseForm: form, items, totalPrice } = bloc.currentState;
  const { specification, pharmacyType, pharmacyNo, vendorId, usage, medicineStateScopeId } = form!;
  // toEqual treats a missing field and an undefined one alike, so a form that drops a field equals
  // one that clears it.
  return {
    ...{ specification, pharmacyType, pharmacyNo, vendorId, usage, medicineStateScopeId, totalPrice },
    lines: items.map(({ displayName, goodsInfo, specialRequirement, ...line }) => ({
      ...{ displayName, goods: goodsInfo?.id, stock: goodsInfo?.id && goodsInfo.stockPieceCount },
      from: [line.pharmacyType, line.pharmacyNo],
      specialRequirement,
    })),
  };
}

/**
 * A goods key of undefined stands for a line that the place has no goods for. The last two entries
 * are passed to move as they are: a number picks pieces or granules, a string a category.
 */
type Place = [name: string, goods: [GoodsKey | undefined, grams: number][], PharmacyType, (string | number)?];
/**
 * 20 g of the first herb become 20 / 4 = 5 g. The second has no granules, so its line loses its
 * goods but keeps its 16 g for the way back.
 */
const asGranules: Place[1] = [
  ["astragalusGranule", 5],
  [undefined, 16],
];
const asPieces: Place[1] = [
  ["astragalus", 20],
  ["codonopsis", 16],
];
const ownPieces: Place = ["the clinic's pieces", asPieces, normal, chinesePiece];
const ownGranules: Place = ["the clinic's granules", asGranules, normal, chineseGranule];
const granulesElsewhere: Place = ["an outside pharmacy's granules", asGranules, air, "颗粒"];

test.each<[PersonKey, ClinicKey, ...Place[]]>([
  [
    "travellingDoctor",
    "lakeside",
    ownPieces,
    ownGranules,
    granulesElsewhere,
    ["an outside pharmacy's decoction", asPieces, air, "煎药"],
    ["a decoction elsewhere", asPieces, virtual, "煎药"],
  ],
  ["owner", "single", ownPieces, granulesElsewhere, ["a partner's pieces", asPieces, coClinic]],
])(
  "%s: a formula is the same in each pharmacy, whichever it comes from, and so is its copy",
  async (doctor, clinic, ...places) => {
    await signInAs(doctor, clinic);
    const bloc = await editorOf(await twoHerbs(clinic));
    // The first order at a place is the standard for later arrivals there. For places A, B and C
    // the way is A B A C A B C B C, which contains each step in both directions. Five places make
    // 25 moves, hence the long time limit.
    const orders = new Map<string, unknown>();
    // from each place to each other one
    const way = places.flatMap((place, index) => [
      place,
      ...places.slice(index + 1).flatMap((other) => [other, place]),
    ]);
    let before = "";
    for (const [name, goods, ...where] of way) {
      await move(bloc, ...where);
      const order = orderOf(bloc);
      // Compared with fixed goods and weights on every arrival, since the stored order alone
      // couldn't show that the first one was wrong.
      const found = bloc.currentState.items.map((line) => [line.goodsInfo?.id, dispensedOf(line)]);
      const expected = goods.map(([key, grams]) => [key && goodsId(key, clinic), grams]);
      expect(found, `${before} → ${name}`).toEqual(expected);
      if (orders.has(name)) expect(order, `${before} → ${name}`).toEqual(orders.get(name));
      else {
        orders.set(name, order);
        const copies = await copiedForms({ prescriptionChineseForms: [bloc.currentState.chineseForm!] });
        const [copy] = copies.prescriptionChineseForms!;
        // Chooses the vendor on the copy itself, because the comparison below includes vendorId
        // and the price.
        if (copy!.isAirPharmacy) await chooseVendor(copy!);
        const again = await editorOf(copy!);
        // The formula has 5 doses already. Setting them again serves to start a calculation, so
        // that the copy's total can be compared.
        await priced(again, () => again.requestUpdateChinesePrescriptionDosageAmount(5));
        expect(orderOf(again), `a copy of ${name}`).toEqual(order);
      }
      before = name;
    }
  },
  60_000,
);
