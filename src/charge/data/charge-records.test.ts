/*
 * Builds charge sheets and lines from plain JSON through `JsonMapper`, then checks how nested
 * records are typed and copied, and how keys, processing forms, searches, deletion and locks
 * behave. Records are real and nothing is sent over the network, so getters read the same objects
 * that the methods change in place. Tests share only constants and small helpers and can run in
 * any order. Within a test the order counts wherever a record is filled or changed and then read
 * again.
 */
import { expect, test } from "vitest";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { DecoctionProductInfo, IngredientProductInfo } from "@/data/goods/fee-products";
import { GoodsInfo } from "@/data/goods/goods-info";
import { GoodsType, PharmacyType } from "@/data/goods/goods-types";
import { DeliveryInfo } from "@/data/patient/delivery-info";
import { AirPharmacyOrderItem } from "./air-pharmacy/air-pharmacy-records";
import { ChargeInvoiceType, ChargeSourceFormType, ChargeStatus } from "./charge-codes";
import { ChargeFormItem, ChargeInvoiceDetailData } from "./charge-records";
import { ChargeRegistrationInfo } from "./payment/payment-records";

/**
 * Takes plain JSON as well as a finished sheet; the copy test passes a record back in to duplicate
 * it.
 */
const sheetOf = (json: object) => JsonMapper.deserialize(ChargeInvoiceDetailData, json);
const { airPharmacy, airPharmacyAndVirtual, chinesePrescription, decoction, delivery, treatment } =
  ChargeSourceFormType;

test.each([
  [GoodsType.registration, { registrationFormId: "1" }, ChargeRegistrationInfo],
  // anything with a registration's id is a registration, whatever the line's type is
  [GoodsType.medicine, { registrationFormId: "1" }, ChargeRegistrationInfo],
  [GoodsType.registration, { registrationFormId: "" }, GoodsInfo],
  [GoodsType.deliveryFee, { addressDetail: "文一路 1 号" }, DeliveryInfo],
  [GoodsType.decoctionFee, { vendorId: "1" }, DecoctionProductInfo],
  [GoodsType.ingredient, { perUnit: "g" }, IngredientProductInfo],
  [GoodsType.medicine, { medicineCadn: "阿莫西林胶囊" }, GoodsInfo],
])("a line of goods type %s reads what it charges: %o", (productType, productInfo, clazz) => {
  const item = JsonMapper.deserialize(ChargeFormItem, { productInfo, productType });
  // `toMatchObject` would also accept a raw object, so the class needs its own check.
  expect(item.productInfo).toBeInstanceOf(clazz);
  expect(item.productInfo).toMatchObject(productInfo);
  // `goodsInfo` must be the same object as `productInfo`, since stock is changed through it. For
  // registrations, deliveries and fees it is undefined, and callers have to handle that.
  expect(item.goodsInfo).toBe(clazz === GoodsInfo ? item.productInfo : undefined);
});

test("a copy of a sheet has its own forms, lines, usages and goods, and is complete", () => {
  const json = {
    id: "1",
    dataSignature: "x",
    chargeForms: [
      {
        usageInfo: { freq: "1日3次" },
        processInfo: { type: 1 },
        chargeFormItems: [
          {
            productType: GoodsType.package,
            usageInfo: { days: 3 },
            composeChildren: [{ productType: GoodsType.medicine, productInfo: { id: "7", stockPieceCount: 5 } }],
          },
        ],
      },
    ],
  };
  const sheet = sheetOf(json);
  const copy = sheetOf(sheet);
  const form = copy.chargeForms![0]!;
  const item = form.chargeFormItems![0]!;
  // These four writes each hit a different nested record, down to the goods inside a package deal.
  // If the mapper handed over one of them by reference, the write would reach `sheet` too.
  form.usageInfo!.doseCount__ = 7;
  form.processInfo!.type = 2;
  item.usageInfo!.days = 5;
  item.composeChildren![0]!.goodsInfo!.stockPieceCount = 0;
  // Comparing the original, not the copy, exposes shared records. It also shows that reading
  // neither dropped nor added members, apart from undefined ones, which JSON leaves out.
  expect(JSON.parse(JSON.stringify(sheet))).toEqual(json);
});

test("forms and lines get their keys only once, and contents of a package deal get none", () => {
  const sheet = sheetOf({
    chargeForms: [{ keyId: "kept", chargeFormItems: [{ composeChildren: [{ id: "1" }] }, {}] }, {}],
  });
  sheet.fillKeyIds();
  const [form, other] = sheet.chargeForms!;
  // One generated form key and two line keys, so three distinct values are expected. The preset
  // key is checked separately because it isn't in the generated format.
  const keys = [other!.keyId, ...form!.chargeFormItems!.map(({ keyId }) => keyId)];
  expect(form!.keyId).toBe("kept");
  expect(new Set(keys).size).toBe(3);
  for (const key of keys) expect(key).toMatch(/^[0-9a-f]{32}$/);
  expect(form!.chargeFormItems![0]!.composeChildren![0]!.keyId).toBeUndefined();

  const filled = JSON.stringify(sheet);
  sheet.fillKeyIds();
  // A second run must change nothing, so it can be repeated after new lines are added without
  // altering keys already in use.
  expect(JSON.stringify(sheet)).toBe(filled);
});

test("a line without an id keeps the key with which it was first shown", () => {
  const [one, other] = [new ChargeFormItem(), new ChargeFormItem()];
  // The first call creates the key and stores it on the line. It has to come before the copy
  // below, which can only carry over a key that already exists.
  const key = one.compareKey();
  expect(key).not.toBe(other.compareKey());
  expect(one.compareKey()).toBe(key);
  expect(JsonMapper.deserialize(ChargeFormItem, one).compareKey()).toBe(key);
});

test("the processing of each herbal form is charged on one form", () => {
  const sheet = sheetOf({ chargeForms: [{ id: "herbs", sourceFormType: chinesePrescription }] });
  const form = sheet.createDecoctionForm("herbs");
  // The new form is appended, so the positions of existing forms stay the same.
  expect(sheet.chargeForms).toEqual([expect.anything(), form]);
  expect(form).toMatchObject({ sourceFormType: decoction, processInfo: { chargeFormId: "herbs" } });
  const fee = { name: "加工费", productType: GoodsType.decoctionFee, unitCount: 1, checked: true };
  expect(form.chargeFormItems).toMatchObject([fee]);

  expect(sheet.createDecoctionForm("herbs")).toBe(form);
  // The returned record belongs to the form itself; setting `type` here therefore shows up in
  // `form.processInfo` without writing anything back.
  sheet.getProcessInfo("herbs").type = 2;
  expect(form.processInfo?.type).toBe(2);
  // herbs that the service doesn't know yet use the first one
  expect(sheet.createDecoctionForm()).toBe(form);
  expect(sheet.createDecoctionForm("others")).not.toBe(form);
  // The herbal form plus one processing form each for "herbs" and "others"; the repeated calls in
  // between added none.
  expect(sheet.chargeForms).toHaveLength(3);
  expect(new ChargeInvoiceDetailData().createDecoctionForm("herbs").isDecoction).toBe(true);
});

test("finds forms and lines by their source", () => {
  const sheet = sheetOf({
    chargeForms: [
      { id: "own", sourceFormType: chinesePrescription, pharmacyType: PharmacyType.normal },
      { id: "virtual", sourceFormType: chinesePrescription, pharmacyType: PharmacyType.virtual },
      { id: "air", sourceFormType: airPharmacy, pharmacyType: PharmacyType.air },
      { id: "delivery", sourceFormType: delivery, chargeFormItems: [] },
      { id: "other", sourceFormType: delivery, chargeFormItems: [{ productType: GoodsType.deliveryFee }] },
    ],
  });
  const idsOf = (source: ChargeSourceFormType) => sheet.getFilterChargeForm(source)?.map(({ id }) => id);
  // This source is a search value covering air pharmacy forms and herbal forms of a virtual
  // pharmacy. The first match in list order wins, here "virtual" before "air".
  expect(sheet.getChargeForm(airPharmacyAndVirtual)?.id).toBe("virtual");
  expect(idsOf(airPharmacyAndVirtual)).toEqual(["virtual", "air"]);
  // A plain source ignores the pharmacy type, so "virtual" is found by this search as well as by
  // the combined one.
  expect(idsOf(chinesePrescription)).toEqual(["own", "virtual"]);
  // No match gives an empty list, whereas a sheet without `chargeForms` gives undefined, as
  // checked at the end.
  expect(idsOf(treatment)).toEqual([]);
  // only the first form with that source is searched
  expect(sheet.getChargeFormItem(delivery, GoodsType.deliveryFee)).toBeUndefined();
  expect(new ChargeInvoiceDetailData().getFilterChargeForm(treatment)).toBeUndefined();
});

test.each([
  [{}, true],
  [{ status: ChargeStatus.draft }, true],
  [{ status: ChargeStatus.partCharged }, false],
  [{ type: ChargeInvoiceType.therapy }, false],
  [{ isNetworkDraft: false }, false],
  [{ lockStatus: 8 }, false],
  [{ reCharge__: true }, false],
])("a sale on hold with %o can be deleted: %s", (changes, expected) => {
  // This base meets every condition for deletion, so each row that overrides one member shows that
  // this member alone decides the result.
  const held = { status: ChargeStatus.unCharged, type: ChargeInvoiceType.retail, isNetworkDraft: true, lockStatus: 0 };
  expect(sheetOf({ ...held, ...changes }).canDelete()).toBe(expected);
});

// An empty form list and the patient's sex don't count, but a single form does, even without
// lines. An age counts through its displayed text.
test.each([
  [{ patient: { sex: "男" }, chargeForms: [] }, false],
  [{ sellerId: "1" }, true],
  [{ patient: { age: { year: 3 } } }, true],
  [{ patient: { mobile: "13800000000" } }, true],
  [{ chargeForms: [{}] }, true],
])("a new draft with %o is worth keeping: %s", (json, expected) => {
  expect(sheetOf(json).hasContent()).toBe(expected);
});

/**
 * Makes a sheet with one visit lock. The default key is the one that concerns charging; another
 * key must leave the sheet editable.
 */
const lock = (status?: number, businessScene?: number, businessKey = "charge.sheet") => ({
  copyPatientOrderLocks: [{ businessKey, status, value: { businessScene } }],
});

// `lockStatus` is tested bit by bit, so holders can overlap: 20 is 16 + 4 and counts as both a
// patient's and a refund's lock. Visit locks only count with a status other than 0, and their
// scene tells a refund from a payment.
test.each([
  { sheet: {}, byPatient: false, locked: false, refunding: false },
  { sheet: { lockStatus: 6 }, byPatient: true, locked: false, refunding: false },
  { sheet: { lockStatus: 8 }, byPatient: false, locked: true, refunding: false },
  { sheet: { lockStatus: 20 }, byPatient: true, locked: true, refunding: true },
  { sheet: lock(1, 1), byPatient: false, locked: true, refunding: false },
  { sheet: lock(1, 2), byPatient: false, locked: true, refunding: true },
  { sheet: lock(0, 2), byPatient: false, locked: false, refunding: false },
  { sheet: lock(1, 2, "outpatient.sheet"), byPatient: false, locked: false, refunding: false },
])("tells who works on the sheet: $sheet", ({ sheet, byPatient, locked, refunding }) => {
  const record = sheetOf(sheet);
  expect(record.quorinOrSelfServiceMachines).toBe(byPatient);
  expect(record.orderIsLocking).toBe(locked);
  expect(record.isRefundLocking).toBe(refunding);
  // Holds because no row sets `isDisabledOperate`, which would also block editing.
  expect(record.canEditChargeSheet).toBe(!byPatient && !locked);
});

test("distinguishes failed payments by the social insurance from others", () => {
  // 5 is 4 + 1, so both kinds of failure are reported at once. The second getter masks out the
  // insurance bit and looks at what remains: 5 leaves 4, 1 leaves 0.
  const abnormal = [0, 1, 4, 5].map((queryExceptionType) => sheetOf({ queryExceptionType }));
  expect(abnormal.map((sheet) => sheet.isSheBaoAbnormal)).toEqual([false, true, false, true]);
  expect(abnormal.map((sheet) => sheet.isNotSheBaoAbnormal)).toEqual([false, false, true, true]);
});

test("when a sale on hold is loaded, the dose count of outside pharmacies' orders is restored", () => {
  const herb = { productType: GoodsType.medicine, doseCount: 5 };
  const sheet = sheetOf({ chargeForms: [{ sourceFormType: airPharmacy, chargeFormItems: [herb] }] });
  sheet.fixAirPharmacyPrescriptionInfo();
  const form = sheet.chargeForms![0]!;
  // Removing the lines proves that the 5 was stored on the form, because it can no longer be read
  // from a line.
  form.chargeFormItems = [];
  expect(form.doseCount).toBe(5);
});

// The generic name goes first and is trimmed; if only blanks remain, the trimmed `name` is used,
// and finally an empty string.
test.each([
  [{ medicineCadn: " 黄芪 ", name: "黄芪片" }, "黄芪"],
  [{ medicineCadn: "", name: " 当归" }, "当归"],
  [{ medicineCadn: " ", name: "  " }, ""],
])("an outside pharmacy's medicine %o is shown as %j", (json, name) => {
  expect(JsonMapper.deserialize(AirPharmacyOrderItem, json).displayName).toBe(name);
});
