/*
 * Checks that a herbal prescription depends on the pharmacy where it is now and not on those it
 * came from. One editor is moved between all places of a table row, and the order found on the
 * first visit to a place is the measure for later visits and for a copy. The moves go through the
 * real dialog bloc, while the pages and the navigator around it are replaced. Since prices are
 * calculated in the background, a move ends when the calculation has started and come to rest.
 */
import { type GoodsKey, goodsId } from "@service/world/goods/example-goods";
import type { ClinicKey, PersonKey } from "@service/world/people/example-people";
import { answers } from "@testing/answered-pages";
import { failOnLeaks } from "@testing/leaks";
import { signInAs, signOut } from "@testing/sign-in";
import { resetHost } from "@testing/toolkit";
import { filter, firstValueFrom } from "rxjs";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { GoodsAgent } from "@/data/goods/goods-agent";
import { ChineseMedicineSpecType, PharmacyType } from "@/data/goods/goods-types";
import { dispensedOf } from "@/data/medicine/herb-amount";
import { PrescriptionChineseForm, PrescriptionFormItem } from "@/outpatient/data/prescription/prescription-forms";
import { userCenter } from "@/user-center/user-center";
import { OutpatientInvoiceDetail } from "../../data/consultation-sheet";
import { MedicineAddType } from "../../data/outpatient-constants";
import { chooseVendor } from "../../orders/air-pharmacy-vendor";
import { copiedForms } from "../../orders/copied-forms";
import { type PharmacyChoiceOptions, SelectAirPharmacyDialogBloc } from "../pharmacy/select-air-pharmacy-dialog-bloc";
import { BaseMedicineAddPageBloc } from "./base-medicine-add-page-bloc";

/**
 * `vi.mock` is hoisted above the other statements, so an object that its factory uses must be
 * created by `vi.hoisted`.
 */
const { navigator } = vi.hoisted(() => ({ navigator: { pop: vi.fn() } }));
vi.mock("@/base-ui/navigator/kiv-navigator", () => ({ KIVNavigator: navigator }));
vi.mock("@/base-ui/toast/loading-dialog", () => import("@testing/unseen-loading-dialog"));
vi.mock("@/base-ui/widgets/medicine/medicine-usage-picker", () => ({ MedicineUsagePicker: {} }));
// This is the module that exports `answers`, so the function that `move` puts there answers when
// the editor opens its pharmacy dialog.
vi.mock("./editor-pages", () => import("@testing/answered-pages"));
vi.mock("../../invoice/bloc/sheet-pages", () => import("@testing/answered-pages"));

failOnLeaks();
const open: { dispose(): void }[] = [];
beforeEach(async () => {
  resetHost();
  vi.clearAllMocks();
  vi.spyOn(userCenter, "enableEqCoefficient", "get").mockReturnValue(true);
});
afterEach(async () => {
  // `splice(0)` hands over the blocs and empties the list in one step, so the next test doesn't
  // dispose them a second time.
  for (const bloc of open.splice(0)) bloc.dispose();
  vi.restoreAllMocks();
  await signOut();
});

const { chinesePiece, chineseGranule } = ChineseMedicineSpecType;
const { normal, air, virtual, coClinic } = PharmacyType;
type Editor = BaseMedicineAddPageBloc;

/** 黄芪 also comes as granules, 党参 doesn't. */
async function formula(clinic: ClinicKey): Promise<PrescriptionChineseForm> {
  const keys: GoodsKey[] = ["astragalus", "codonopsis"];
  const found = await GoodsAgent.searchGoodsByIds({ goodsIds: keys.map((key) => goodsId(key, clinic)) });
  const prescriptionFormItems = keys.map((key, index) => {
    // Looked up by id, so the order in which the search returns the goods doesn't matter.
    const productInfo = found.find(({ id }) => id === goodsId(key, clinic))!;
    const { displayName, cMSpec } = productInfo;
    const line = { keyId: key, goodsId: productInfo.id, productInfo, displayName, cMSpec, unit: "g" };
    // Gives 20 g for the first herb and 20 - 1 * 4 = 16 g for the second, the amounts that
    // `pieces` expects.
    return Object.assign(new PrescriptionFormItem(), line, { unitCount: 20 - index * 4, specialRequirement: "先煎" });
  });
  const form = { keyId: "form", specification: "中药饮片", doseCount: 5, usage: "煎服", prescriptionFormItems };
  return Object.assign(new PrescriptionChineseForm(), form);
}

async function edited(formDetail: PrescriptionChineseForm): Promise<Editor> {
  const outpatientSheetDetail = new OutpatientInvoiceDetail();
  const options = { title: "", disableAddPrescription: false, formDetail, outpatientSheetDetail };
  const bloc = new BaseMedicineAddPageBloc({ type: MedicineAddType.chinese, ...options });
  open.push(bloc);
  // The editor sets the form after its configuration has loaded, so an earlier request would find
  // no prescription.
  await when(() => expect(bloc.currentState.formDetail).toBeDefined());
  return bloc;
}

/**
 * Tries the check every 5 ms until it no longer throws, and gives up after 5 seconds.
 */
const when = (check: () => void) => vi.waitFor(check, { interval: 5, timeout: 5000 });

/** Moves the prescription by the dialog: to a pharmacy, and there to pieces, granules or another preparation. */
async function move(bloc: Editor, place: PharmacyType, kind?: string | number): Promise<void> {
  // Must be in place before the request at the end of `move`, which makes the editor ask for this
  // answer.
  answers.pharmacy = async (given: PharmacyChoiceOptions) => {
    const dialog = new SelectAirPharmacyDialogBloc(given);
    open.push(dialog);
    const state = () => dialog.currentState;
    await when(() => expect(state().pharmacyInfoConfig).toBeDefined());
    dialog.requestLoadVendorList(place);
    // A number chooses pieces or granules; a name chooses a category of an outside pharmacy and
    // its last vendor. A partner's pharmacy needs neither.
    if (typeof kind === "number") dialog.requestChangeMultiplePharmacyType(kind);
    if (typeof kind === "string") {
      // The category is looked up by name in the dialog's list, so the state must first have
      // arrived at the new place.
      await when(() => expect(state()).toMatchObject({ pharmacyType: place, vendorsList: expect.anything() }));
      dialog.requestChangeCategory(state().usageList!.find(({ name }) => name === kind)!);
      await when(() => expect(state()).toMatchObject({ selectCategory: { name: kind } }));
      await when(() => expect(state().vendorsList).toBeDefined());
      dialog.requestChangeVendor(state().vendorsList!.at(-1)!);
    }
    return new Promise((resolve) => {
      // The dialog closes by `pop`, and what it passes there becomes the answer. The catch holds
      // for one call and is set before the confirmation that triggers it.
      navigator.pop.mockImplementationOnce(resolve);
      dialog.requestConfirmVendor();
    });
  };
  await priced(bloc, () => bloc.requestNewModifyPharmacyType());
}

async function priced(bloc: Editor, change: () => void): Promise<void> {
  // Subscribed before the change, because a short calculation could otherwise be over before
  // anyone looks.
  const isAsked = firstValueFrom(bloc.state.pipe(filter(({ calculating }) => calculating)));
  change();
  await isAsked;
  await when(() => expect(bloc.currentState).toMatchObject({ calculating: false, calculateFailed: undefined }));
}

/** What the patient gets, from where, and what it costs. */
function orderOf(bloc: Editor) {
  const { chineseForm: form, items, totalPrice } = bloc.currentState;
  const { specification, pharmacyType, pharmacyNo, vendorId, usage, medicineStateScopeId } = form!;
  // Goods are compared by id and stock, since a move must also bring the stock of the new
  // pharmacy. A line without goods has undefined for both.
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
 * Undefined goods stand for a herb that isn't to be had in this form. The last two entries are the
 * arguments for `move`.
 */
type Place = [name: string, goods: [GoodsKey | undefined, grams: number][], PharmacyType, (string | number)?];
/**
 * 20 g of the first herb become 5 g of granules, a ratio of 4 to 1. The second has no granules and
 * keeps its 16 g.
 */
const granules: Place[1] = [
  ["astragalusGranule", 5],
  [undefined, 16],
];
const pieces: Place[1] = [
  ["astragalus", 20],
  ["codonopsis", 16],
];
const ownPieces: Place = ["the clinic's pieces", pieces, normal, chinesePiece];
const ownGranules: Place = ["the clinic's granules", granules, normal, chineseGranule];
const granulesElsewhere: Place = ["an outside pharmacy's granules", granules, air, "颗粒"];

test.each<[PersonKey, ClinicKey, ...Place[]]>([
  [
    "travellingDoctor",
    "lakeside",
    ownPieces,
    ownGranules,
    granulesElsewhere,
    ["an outside pharmacy's decoction", pieces, air, "煎药"],
    ["a decoction elsewhere", pieces, virtual, "煎药"],
  ],
  ["owner", "single", ownPieces, granulesElsewhere, ["a partner's pieces", pieces, coClinic]],
])(
  "%s: a formula is the same in each pharmacy, whichever it comes from, and so is its copy",
  async (doctor, clinic, ...places) => {
    await signInAs(doctor, clinic);
    const bloc = await edited(await formula(clinic));
    // The order found on the first visit to each place, by the name of the place.
    const orders = new Map<string, unknown>();
    // from each place to each other one
    const way = places.flatMap((place, index) => [
      place,
      ...places.slice(index + 1).flatMap((other) => [other, place]),
    ]);
    // For places A, B and C the way is A, B, A, C, A, B, C, B, C, which contains each step from
    // one to another in both directions. Five places make 25 moves, hence the long timeout.
    let before = "";
    for (const [name, goods, ...where] of way) {
      await move(bloc, ...where);
      const order = orderOf(bloc);
      // The amounts are compared as dispensed, in grams of what is handed out.
      const found = bloc.currentState.items.map((line) => [line.goodsInfo?.id, dispensedOf(line)]);
      const expected = goods.map(([key, grams]) => [key && goodsId(key, clinic), grams]);
      expect(found, `${before} → ${name}`).toEqual(expected);
      if (orders.has(name)) expect(order, `${before} → ${name}`).toEqual(orders.get(name));
      else {
        orders.set(name, order);
        const copies = await copiedForms({ prescriptionChineseForms: [bloc.currentState.chineseForm!] });
        const [copy] = copies.prescriptionChineseForms!;
        // A copy for an outside pharmacy needs a vendor before it is opened.
        if (copy!.isAirPharmacy) await chooseVendor(copy!);
        const again = await edited(copy!);
        // The formula already has 5 doses, so the order stays the same, but the request has the
        // copy priced. Opening asks for prices just where a line was bargained.
        await priced(again, () => again.requestUpdateChinesePrescriptionDosageAmount(5));
        expect(orderOf(again), `a copy of ${name}`).toEqual(order);
      }
      before = name;
    }
  },
  60_000,
);
