/*
 * Tests the bloc in which a pharmacy is chosen, and the functions that turn an outside pharmacy's
 * order into prescription lines. The tests of the bloc start it with open, send it requests and
 * wait for its state with when. Its answer is what it passes to the navigator's pop, which is
 * mocked here and caught by nextAnswer. The variable bloc holds the one opened last, which the
 * helpers use, so open has to come first.
 */
import { failOnLeaks } from "@testing/leaks";
import { signInAs, signOut } from "@testing/sign-in";
import { resetHost } from "@testing/toolkit";
import { filter, firstValueFrom, startWith } from "rxjs";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { AirPharmacyOrderItem, AirPharmacyVendor } from "@/charge/data/air-pharmacy/air-pharmacy-records";
import { ChargeAgent } from "@/charge/data/charge-agent";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { GoodsAgent } from "@/data/goods/goods-agent";
import { ChineseMedicineSpecType, PharmacyType } from "@/data/goods/goods-types";
import { PharmacyListItem } from "@/data/goods/pharmacy";
import { MedicineScopeId } from "@/data/medicine/air-pharmacy-codes";
import { PrescriptionChineseForm, PrescriptionFormItem } from "@/outpatient/data/prescription/prescription-forms";
import { userCenter } from "@/user-center/user-center";
import { MedicineAddType } from "../../data/outpatient-constants";
import { placeOf } from "./herbal-pharmacy";
import type { AirPharmacyDetail, SelectAirPharmacy } from "./pharmacy-choice";
import { SelectAirPharmacyDialogBloc, type SelectAirPharmacyDialogState } from "./select-air-pharmacy-dialog-bloc";
import { linesFromVendor, takeOffered } from "./supplied-lines";

/**
 * Hoisted because vi.mock runs before the imports, when an ordinary constant would not be set yet.
 */
const navigator = vi.hoisted(() => ({ pop: vi.fn() }));
vi.mock("@/base-ui/navigator/kiv-navigator", () => ({ KIVNavigator: navigator }));
vi.mock("@/base-ui/dialog/confirm-dialog", () => ({ showConfirmDialog: vi.fn() }));
vi.mock("@/base-ui/toast/loading-dialog", () => import("@testing/unseen-loading-dialog"));

failOnLeaks();
let bloc: SelectAirPharmacyDialogBloc;
const opened: SelectAirPharmacyDialogBloc[] = [];

beforeEach(async () => {
  resetHost();
  // One test counts the calls of pop, so the count has to start at zero each time.
  vi.clearAllMocks();
  await signInAs("travellingDoctor", "lakeside");
});
afterEach(async () => {
  // Emptying the list while reading it keeps a bloc from being disposed again after the next test.
  // This comes before signing out, so that no bloc outlives its user.
  for (const one of opened.splice(0)) one.dispose();
  await signOut();
});

/**
 * Returns once the pharmacies are loaded, so that a test can send requests at once. The bloc
 * starts with pieces, whatever the kind of medicine.
 */
async function open(prescriptInfo: SelectAirPharmacy, medicineType = MedicineAddType.chinese): Promise<void> {
  const chineseMedicineSpecType = ChineseMedicineSpecType.chinesePiece;
  bloc = new SelectAirPharmacyDialogBloc({ prescriptInfo, medicineType, chineseMedicineSpecType });
  opened.push(bloc);
  await when(({ pharmacyInfoConfig }) => pharmacyInfoConfig);
}
/** Waits for a state instead of a time, because the first test has to wait for modules to load. */
const when = (isSo: (state: SelectAirPharmacyDialogState) => unknown) =>
  firstValueFrom(
    bloc.state.pipe(
      startWith(bloc.currentState),
      filter((state) => !!isSo(state)),
    ),
  );
/**
 * Catches one call of pop and has to be called before it happens; an earlier answer is missed.
 */
const nextAnswer = () => new Promise<AirPharmacyDetail>((resolve) => navigator.pop.mockImplementationOnce(resolve));
function confirmed(): Promise<AirPharmacyDetail> {
  // The listener is set right after the request, in the same turn, so this relies on the bloc
  // answering later.
  bloc.requestConfirmVendor();
  return nextAnswer();
}
/**
 * Shortens each line to name, specification and amount. A line without goods has undefined in the
 * middle.
 */
const specsIn = ({ prescriptForms }: AirPharmacyDetail) =>
  prescriptForms?.map(({ displayName, productInfo, unitCount }) => [displayName, productInfo?.cMSpec, unitCount]);

/**
 * Takes the first hit for each name. The amounts 10 and 11 and the keys line-0 and line-1 differ,
 * so that a test can tell which line became which.
 */
async function herbs(): Promise<PrescriptionFormItem[]> {
  const found = await Promise.all(["黄芪", "陈皮"].map((name) => GoodsAgent.searchChineseMedicine(name)));
  return found.map(([goods], index) => {
    const { id: goodsId, displayName } = goods!;
    const line = { keyId: `line-${index}`, displayName, goodsId, productInfo: goods, unit: "g", unitCount: 10 + index };
    return Object.assign(new PrescriptionFormItem(), line);
  });
}

test("moving a prescription replaces its herbs by those of the new pharmacy", async () => {
  // No pharmacy is given, and the clinic's own is selected.
  await open({ prescriptForms: await herbs(), doseCount: 5 });
  expect(bloc.currentState.selectMultiplePharmacy?.name).toBe("中药房");
  bloc.requestLoadVendorList(PharmacyType.air);
  await when(({ vendorsList }) => vendorsList);
  expect(bloc.currentState.selectCategory?.moxDisplayName).toBe("煎药");
  const granules = bloc.currentState.usageList!.find(({ moxDisplayName }) => moxDisplayName === "颗粒")!;
  bloc.requestChangeCategory(granules);
  // Both conditions are needed: the list of the former category was already there, so waiting for
  // a list alone could end too early.
  await when(({ vendorsList, selectCategory }) => vendorsList && selectCategory === granules);

  const outside = await confirmed();
  expect(outside).toMatchObject({ pharmacyType: PharmacyType.air, usageScopeName: "颗粒", prescriptFormType: 1 });
  // The second herb isn't supplied as granules. Its line stays, with name and amount but without
  // goods.
  expect(specsIn(outside)).toEqual([
    ["黄芪", "中药颗粒", 10],
    ["陈皮", undefined, 11],
  ]);

  // On the way back the granules are not kept: both herbs are pieces again, including the one that
  // had lost its goods.
  bloc.requestLoadVendorList(PharmacyType.normal);
  const inside = await confirmed();
  expect(inside).toMatchObject({ pharmacyType: PharmacyType.normal, pharmacyNo: 1, prescriptFormType: 0 });
  expect(specsIn(inside)).toEqual([
    ["黄芪", "中药饮片", 10],
    ["陈皮", "中药饮片", 11],
  ]);
  // The keys are those given to open, so a caller can match the lines to its own.
  expect(inside.prescriptForms!.map(({ keyId }) => keyId)).toEqual(["line-0", "line-1"]);
});

test("western medicines return to the clinic without another question", async () => {
  await open({ pharmacyType: PharmacyType.air }, MedicineAddType.western);
  await when(({ vendorsList }) => vendorsList);
  // Loading the offers must not answer by itself.
  expect(navigator.pop).not.toHaveBeenCalled();
  bloc.requestLoadVendorList(PharmacyType.normal);
  // Nothing was confirmed here: choosing the clinic answers at once. The answer is empty, and
  // placeOf reads a missing pharmacy type as the normal one.
  expect(await nextAnswer()).toEqual({});
  expect(navigator.pop).toHaveBeenCalledOnce();
});

test("a partner gets pieces, whatever was chosen at the clinic", async () => {
  const partner = Object.assign(new PharmacyListItem(), { no: 30, name: "仁和药店", type: 10, status: 1 });
  // Added after signing in and before the bloc is opened, so that the partner is there when the
  // bloc loads its pharmacies.
  (await userCenter.getInventoryChainConfig())!.pharmacyList!.push(partner);
  await open({ prescriptForms: await herbs() });
  // This choice is for the clinic's own pharmacy and must not reach the partner, whose answer has
  // type 0 as for pieces above.
  bloc.requestChangeMultiplePharmacyType(ChineseMedicineSpecType.chineseGranule);
  bloc.requestLoadVendorList(PharmacyType.coClinic);
  expect(await confirmed()).toMatchObject({ pharmacyNo: 30, multiplePharmacyInfo: partner, prescriptFormType: 0 });
});

test("what can't be loaded can be asked for again", async () => {
  // Only the first call fails; later ones reach the real method again.
  const scopes = vi.spyOn(ChargeAgent, "getUsageScopes").mockRejectedValueOnce(new Error("no network"));
  await open({ pharmacyType: PharmacyType.virtual });
  await when(({ loadError }) => loadError);
  // The same request serves as the second attempt, and its success has to clear the error too.
  bloc.requestLoadVendorList(PharmacyType.virtual);
  await when(({ vendorsList, loadError }) => vendorsList?.length && !loadError);
  expect(bloc.currentState.usageList?.map(({ name }) => name)).toEqual(["煎药"]);
  // A prescription without lines is answered with an empty list, not with undefined.
  expect((await confirmed()).prescriptForms).toEqual([]);
  scopes.mockRestore();
});

test("a pharmacy that doesn't say in which states it hands medicines over can be chosen for all", async () => {
  // This vendor has no vendorAvailableMedicalStates, which must mean no restriction instead of no
  // state at all.
  const vendor = Object.assign(new AirPharmacyVendor(), { vendorId: "1", vendorName: "代煎中心" });
  const vendors = vi.spyOn(ChargeAgent, "getVirtualVendorList").mockResolvedValue({ vendors: [vendor] });
  await open({ pharmacyType: PharmacyType.virtual });
  await when(({ selectVendor }) => selectVendor);
  expect(bloc.currentState.usageList).toEqual(await ChargeAgent.getUsageScopes(true));
  // With no list to compare with, placeOf keeps the chosen state instead of taking the first one
  // offered.
  expect(placeOf(await confirmed())).toMatchObject({ vendorId: "1", medicineStateScopeId: MedicineScopeId.daiJian });
  vendors.mockRestore();
});

test("a herb that comes as two becomes two lines, one that is missing keeps its name", () => {
  const line = (displayName: string) =>
    Object.assign(new PrescriptionFormItem(), { keyId: displayName, displayName, goodsId: "1", unitCount: 9 });
  // The orders share a name and differ in product, which is how one herb comes as two.
  const order = (productId: string) => Object.assign(new AirPharmacyOrderItem(), { name: "黄芪", productId });
  const vendor = Object.assign(new AirPharmacyVendor(), { orderItems: [order("7"), order("8")] });
  const lines = linesFromVendor([line("当归"), line("黄芪")], vendor);
  // The first product takes over the key of the line, and the second line needs a new one.
  expect(lines).toMatchObject([{ displayName: "当归" }, { goodsId: "7", keyId: "黄芪" }, { goodsId: "8" }]);
  expect(lines[0]!.goodsInfo).toBeUndefined();
  // Two lines went in and three came out, and no key may occur twice among them.
  expect(new Set(lines.map(({ keyId }) => keyId)).size).toBe(3);

  // Now the herb itself is on two lines. Two products are shared out, one to each line, while a
  // single product serves both, so neither line ends up without goods.
  const twice = [line("黄芪"), Object.assign(line("黄芪"), { keyId: "granules" })];
  const ids = (vendors: AirPharmacyVendor) => linesFromVendor(twice, vendors).map(({ goodsId }) => goodsId);
  expect(ids(vendor)).toEqual(["7", "8"]);
  expect(ids(Object.assign(new AirPharmacyVendor(), { orderItems: [order("7")] }))).toEqual(["7", "7"]);
});

test("herbs of the clinic on an outside pharmacy's order become its own, at its prices", async () => {
  const prescriptionFormItems = await herbs();
  const [astragalus, tangerine] = prescriptionFormItems as [PrescriptionFormItem, PrescriptionFormItem];
  // The same herb under the pharmacy's own id. Its price of 9 differs from the 0.5 of the order,
  // which shows below which of them is used.
  const productInfo = { ...astragalus.productInfo, id: "theirs", piecePrice: 9 };
  const vendor = JsonMapper.deserialize(AirPharmacyVendor, {
    orderItems: [{ name: "黄芪", productId: "theirs", unitPrice: 0.5, productInfo }],
  });
  // Remembered beforehand because takeOffered changes the lines of the form in place.
  const before = tangerine.goodsId;
  takeOffered(Object.assign(new PrescriptionChineseForm(), { prescriptionFormItems }), vendor);
  // Goods and price come from the order; key and amount stay those of the doctor's line.
  expect(astragalus).toMatchObject({ goodsId: "theirs", keyId: "line-0", unitCount: 10, unitPrice: 0.5 });
  // A herb that isn't on the order keeps the clinic's goods.
  expect(tangerine.goodsId).toBe(before);
});
