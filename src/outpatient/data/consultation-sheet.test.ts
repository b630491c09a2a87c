/*
 * Pins down the rules of a visit's sheet: what its getters derive, that storing and copying lose
 * or share nothing, and which pharmacy its lines get. The sheets are made from plain JSON through
 * the mapper, as getters and nested records exist only on real instances. The pharmacy tests also
 * need a signed-in clinic whose inventory configuration has been loaded, so they sign in and fetch
 * it first.
 */
import { signInAs, signOut } from "@testing/sign-in";
import { resetHost } from "@testing/toolkit";
import { afterEach, beforeEach, expect, test } from "vitest";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { GoodsSubType, GoodsType, GoodsTypeId, PharmacyType } from "@/data/goods/goods-types";
import { userCenter } from "@/user-center/user-center";
import { OutpatientInvoiceDetail } from "./consultation-sheet";
import { OutpatientInvoiceStatus } from "./outpatient-codes";

beforeEach(resetHost);
afterEach(signOut);

const sheetOf = (json: object) => JsonMapper.deserialize(OutpatientInvoiceDetail, json);

// A year other than 0 decides alone: 14 is a child, 15 isn't. With year 0 or none, any month or
// day above 0 makes a child, so 0 years and 3 months counts. An age of all zeros is treated like
// an unknown one and gives false.
test.each([
  [{ year: 14 }, true],
  [{ year: 15, month: 2 }, false],
  [{ year: 0, month: 3 }, true],
  [{ day: 5 }, true],
  [{ year: 0, month: 0, day: 0 }, false],
  [undefined, false],
])("a patient of age %o is a child: %s", (age, isChildren) => {
  expect(sheetOf({ patient: { age } }).isChildren).toBe(isChildren);
});

// The first row has no status and still counts as waiting. In the second row the draft id is
// present too, but the service's `id` means that it is no longer a purely local draft.
test.each([
  [{ draftId: "1" }, { isLocalDraft: true, isWaitVisit: true, isVisited: false, getRevisitStatusName: "" }],
  [
    { draftId: "1", id: "2", status: OutpatientInvoiceStatus.waitVisit, revisitStatus: 1 },
    { isLocalDraft: false, isWaitVisit: true, isVisited: false, getRevisitStatusName: "初诊" },
  ],
  [
    { id: "2", status: OutpatientInvoiceStatus.visited, revisitStatus: 2 },
    { isLocalDraft: false, isWaitVisit: false, isVisited: true, getRevisitStatusName: "复诊" },
  ],
])("%#: where a visit stands", (json, expected) => {
  const { isLocalDraft, isWaitVisit, isVisited, getRevisitStatusName } = sheetOf(json);
  expect({ isLocalDraft, isWaitVisit, isVisited, getRevisitStatusName }).toEqual(expected);
});

test("a stored sheet keeps all members, including those unknown to this client", () => {
  // The same lines and forms are used in several places below, with an `unknown` member at
  // different depths, so a record class that drops members it doesn't declare makes the comparison
  // fail.
  const lines = [{ keyId: "l", productInfo: { id: "7" }, externalGoodsItems: [{ unitCount: 3 }], unknown: [1] }];
  const forms = [{ keyId: "f", prescriptionFormItems: lines, unknown: 1 }];
  const json = {
    draftId: "1",
    unknown: { a: 1 },
    created: "2024-05-01T02:03:04.000Z",
    patient: { name: "王芳", age: { year: 3 } },
    patientGuardian: { name: "王强", mobiles: ["13800000000"] },
    medicalRecord: { diagnosis: "感冒", disposals: [{ toothNos: [11], value: "洁牙" }] },
    prescriptionWesternForms: forms,
    prescriptionInfusionForms: forms,
    prescriptionChineseForms: [{ ...forms[0], doseCount: 3, vendor: { vendorId: "v" }, medicinePriceInfo: {} }],
    prescriptionExternalForms: forms,
    productForms: [{ keyId: "p", productFormItems: [{ composeChildren: lines, surgeryDetail: { name: "缝合" } }] }],
    consultationSheet: { id: "c", historyConsultationSheets: [{ startTime: "2024-05-01T02:03:04.000Z" }] },
  };
  const sheet = sheetOf(json);
  // Going through JSON turns dates back into ISO strings, which makes the result comparable with
  // the input, milliseconds included.
  expect(JSON.parse(JSON.stringify(sheet))).toEqual(json);

  // Mapping an existing sheet has to copy nested records as well. The changes below go deep into a
  // prescription line and a component of a product, and the first sheet must not show them.
  const copy = sheetOf(sheet);
  // `goodsInfo` exists here although the JSON gave the line only `productInfo`.
  copy.prescriptionChineseForms![0]!.prescriptionFormItems![0]!.goodsInfo!.id = "8";
  copy.productForms![0]!.productFormItems![0]!.composeChildren![0]!.keyId = "changed";
  expect(JSON.parse(JSON.stringify(sheet))).toEqual(json);
});

test("tooth positions are offered only once, and reading them changes nothing", () => {
  const sheet = sheetOf({
    medicalRecord: { disposals: [{ toothNos: [21, 11] }, { toothNos: [] }], treatmentPlans: [{}] },
    productForms: [{ productFormItems: [{ toothNos: [11, 21] }, { toothNos: [36] }, {}] }, {}],
  });
  // [21, 11] is sorted to [11, 21], which equals the first product's list, so it is offered once.
  // Empty and absent lists drop out, and [36] remains.
  expect(sheet.canCopyToothList).toEqual([[11, 21], [36]]);
  // The getter sorts a copy, so the record keeps the order in which the teeth were entered.
  expect(sheet.medicalRecord!.disposals![0]!.toothNos).toEqual([21, 11]);
  expect(sheetOf({}).canCopyToothList).toEqual([]);
});

const { medicineWest, medicineChinesePiece } = GoodsTypeId;

test("new lines use the pharmacy for their type of goods, or the chosen one", async () => {
  const sheet = sheetOf({});
  const nameOf = (initGoodsTypeId?: GoodsTypeId, pharmacyNo?: number) =>
    sheet.initPrescriptionPharmacyInfo({ initGoodsTypeId, pharmacyNo })?.name;

  await signInAs("travellingDoctor", "lakeside");
  // Until the inventory configuration has been fetched there is no pharmacy to offer.
  expect(nameOf(medicineWest)).toBeUndefined();
  await userCenter.getInventoryChainConfig();
  expect([nameOf(medicineWest), nameOf(medicineChinesePiece), nameOf()]).toEqual(["西药房", "中药房", "西药房"]);
  // A chosen pharmacy beats the rule for the type: number 0 gives "西药房" even for Chinese pieces.
  // Number 7 ends with the same pharmacy that the type alone would give.
  expect([nameOf(medicineChinesePiece, 0), nameOf(medicineWest, 7)]).toEqual(["西药房", "西药房"]);
  userCenter.inventoryClinicConfig!.pharmacyRuleList = [];
  expect(nameOf(medicineChinesePiece)).toBe("西药房");
  // without a rule, it comes from where it was found
  expect(sheet.initPrescriptionPharmacyInfo({ initGoodsTypeId: medicineWest, stockedIn: 1 })?.name).toBe("中药房");
});

test("resetting to the default pharmacies doesn't change outside pharmacies", async () => {
  await signInAs("travellingDoctor", "lakeside");
  await userCenter.getInventoryChainConfig();
  // The type marks this as an outside pharmacy; `moved` has the same number 5 but the normal type,
  // so the number can't be what tells them apart.
  const elsewhere = { pharmacyNo: 5, pharmacyType: PharmacyType.air };
  const moved = { pharmacyNo: 5, pharmacyType: PharmacyType.normal, pharmacyInfo: { no: 5 } };
  // Pharmacy 0 has 1 piece and pharmacy 1 has 2, so a line's `stockPieceCount` shows which
  // pharmacy its stock was read from after the reset.
  const pharmacyGoodsStockList = [0, 1].map((pharmacyNo) => ({ pharmacyNo, stockPieceCount: pharmacyNo + 1 }));
  // The line itself names the outside pharmacy, yet its form decides: in a form that is reset the
  // line moves along, in one that is skipped it stays.
  const prescriptionFormItems = [{ ...elsewhere, productInfo: { pharmacyGoodsStockList } }];
  // Product lines have no prescription form to tell the type of goods, so it is derived from this
  // product information and leads to "中药房".
  const herbs = { type: GoodsType.medicine, subType: GoodsSubType.medicineChinese, cMSpec: "中药饮片" };
  const sheet = sheetOf({
    prescriptionWesternForms: [{ ...moved, prescriptionFormItems }],
    prescriptionInfusionForms: [moved],
    prescriptionChineseForms: [
      { ...moved, prescriptionFormItems },
      { ...elsewhere, prescriptionFormItems },
    ],
    prescriptionExternalForms: [{ ...elsewhere, prescriptionFormItems }],
    productForms: [{ productFormItems: [{ productInfo: { ...herbs, pharmacyGoodsStockList } }] }],
  });
  const untouched = [sheet.prescriptionChineseForms![1], sheet.prescriptionExternalForms![0]];
  // Taken as text because the reset changes records in place; a reference would change along with
  // them.
  const before = JSON.stringify(untouched);

  sheet.clearFormItemPharmacyInfo();
  const western = { pharmacyNo: 0, pharmacyType: PharmacyType.normal };
  const herbal = { pharmacyNo: 1, pharmacyType: PharmacyType.normal };
  // `toMatchObject` wants arrays of equal length, so `{}` holds the place of the outside Chinese
  // form, whose contents are compared as text at the end.
  expect(sheet).toMatchObject({
    prescriptionWesternForms: [
      { ...western, pharmacyName: "西药房", prescriptionFormItems: [{ ...western, stockPieceCount: 1 }] },
    ],
    prescriptionInfusionForms: [{ ...western, pharmacyName: "西药房", pharmacyInfo: { no: 0 } }],
    prescriptionChineseForms: [
      { ...herbal, pharmacyName: "中药房", prescriptionFormItems: [{ ...herbal, stockPieceCount: 2 }] },
      {},
    ],
    productForms: [{ productFormItems: [{ ...herbal, stockPieceCount: 2 }] }],
  });
  expect(JSON.stringify(untouched)).toBe(before);
});
