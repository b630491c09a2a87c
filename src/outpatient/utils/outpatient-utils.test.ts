/*
 * Checks the shared helpers of the outpatient editors through `OutpatientUtils`, the class by
 * which callers reach them. Sheets and forms start as plain JSON and pass through `JsonMapper`, so
 * the helpers receive real records with their getters. The price helpers change a record in place,
 * which is why the tests look at the same objects after the call. The other helpers are judged by
 * what they return.
 */
import { expect, test } from "vitest";
import { ChargeFormItemStatus, ChargeFormStatus, ChargeStatus } from "@/charge/data/charge-codes";
import { ChargeInvoiceDetailData } from "@/charge/data/charge-records";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { GoodsTypeId, goodsTypeIds } from "@/data/goods/goods-types";
import { OutpatientInvoiceDetail } from "../data/consultation-sheet";
import { PrescriptionWesternForm } from "../data/prescription/prescription-forms";
import { OutpatientUtils } from "./outpatient-utils";

// Text that only denies allergies gives no warning, however the denials are joined or punctuated.
// Whatever remains beside a denial does: a named allergen, "不详", a question mark, or an exception
// such as "否认青霉素以外的药物过敏史", which begins like a denial.
test.each([
  [undefined, false],
  ["", false],
  ["无", false],
  ["否认", false],
  ["无特殊。", false],
  ["-", false],
  ["否认药物过敏史", false],
  ["否认食物过敏史", false],
  ["无药物、食物过敏史", false],
  ["否认明确药物及食物过敏史；", false],
  ["否认药物过敏史，否认食物过敏史", false],
  ["药物过敏史：无", false],
  ["青霉素过敏", true],
  ["否认药物过敏史，海鲜过敏", true],
  ["否认食物过敏史 青霉素过敏", true],
  ["无食物过敏史，药物过敏史不详", true],
  ["否认青霉素以外的药物过敏史", true],
  ["否认药物过敏史？", true],
  ["不详", true],
])("the allergic history %j deserves a warning: %j", (text, isWarned) => {
  expect(OutpatientUtils.allergicHistoryWaring(text)).toBe(isWarned);
});

const sheet = (json: object) => JsonMapper.deserialize(OutpatientInvoiceDetail, json);

/**
 * A line bargained down from 10 to 8. The same values go into an open and a charged form, so that
 * only the form's status can explain a different result.
 */
const bargained = {
  unitPrice: 8,
  sourceUnitPrice: 10,
  currentUnitPrice: 8,
  totalPrice: 16,
  fractionPrice: 0.01,
  expectedUnitPrice: 8,
  isUnitPriceChanged: 1,
  formFlatPrice: -1,
  sheetFlatPrice: -2,
};

test("a new price request replaces all others, but doesn't change paid prices", () => {
  const priced = sheet({
    expectedTotalPrice: 100,
    prescriptionWesternForms: [
      { expectedTotalPrice: 30, isTotalPriceChanged: 1, sheetFlatPrice: 2, prescriptionFormItems: [bargained] },
      { chargeStatus: ChargeFormStatus.charged, prescriptionFormItems: [bargained] },
    ],
    productForms: [{ productFormItems: [{ unitPrice: 5, expectedTotalPriceRatio: 0.9, isTotalPriceChanged: 1 }] }],
  });
  // Both forms are picked before the call and show its effect afterwards, because the sheet is
  // changed in place.
  const [open, charged] = priced.prescriptionWesternForms!;
  OutpatientUtils.clearOutpatientDetailAllExpectedPrice(priced);
  const clean = { isUnitPriceChanged: 0, isTotalPriceChanged: 0 };
  // JSON text drops undefined members and writes an undefined array element as null, so the
  // expectation names everything that is left. The bargained line returns from 8 to its source
  // price 10 while its total stays 16; the product line has no source price and keeps 5.
  expect(JSON.parse(JSON.stringify([priced.expectedTotalPrice, open, priced.productForms]))).toEqual([
    null,
    { prescriptionFormItems: [{ unitPrice: 10, sourceUnitPrice: 10, totalPrice: 16, ...clean }] },
    [{ productFormItems: [{ unitPrice: 5, ...clean }] }],
  ]);
  expect(charged!.prescriptionFormItems![0]).toMatchObject(bargained);
  expect(OutpatientUtils.checkPrescriptionFormHasExpected(open!)).toBe(false);
  OutpatientUtils.clearOutpatientDetailAllExpectedPrice(undefined);
});

// A requested price of 0 is still a request, so presence counts and not truthiness. A flag of 0
// and an ordinary total are none.
test.each([
  [{}, false],
  [{ prescriptionFormItems: [{}, { expectedTotalPrice: 0 }] }, true],
  [{ prescriptionFormItems: [{ isUnitPriceChanged: 1 }] }, true],
  [{ expectedTotalPrice: 0 }, true],
  [{ isTotalPriceChanged: 1 }, true],
  [{ isTotalPriceChanged: 0, prescriptionFormItems: [{ isTotalPriceChanged: 0, totalPrice: 3 }] }, false],
])("%j is bargained: %j", (form, hasExpected) => {
  const record = JsonMapper.deserialize(PrescriptionWesternForm, form);
  expect(OutpatientUtils.checkPrescriptionFormHasExpected(record)).toBe(hasExpected);
});

test("what is new or not charged can be changed", () => {
  const open = [undefined, ChargeStatus.unCharged, ChargeStatus.draft];
  const closed = [ChargeFormStatus.charged, ChargeFormItemStatus.refunded, ChargeFormStatus.partCharged];
  // The function is passed without its class, so it must not depend on `this`. One comparison
  // covers both lists: the open ones pass in order and the closed ones drop out.
  expect([...open, ...closed].filter(OutpatientUtils.canEditWithChargeStatus)).toEqual(open);
});

test("the kinds of treatment on a sheet, and whether it has a prescription", () => {
  const kind = (id: GoodsTypeId) => goodsTypeIds.find((known) => known.id === id);
  const western = { productInfo: kind(GoodsTypeId.medicineWest) };
  // The line without goods adds no kind and the repeated western medicine counts once, which
  // leaves two kinds with the examination.
  const forms = {
    prescriptionInfusionForms: [{ prescriptionFormItems: [western, {}, western] }],
    productForms: [{ productFormItems: [{ productInfo: kind(GoodsTypeId.examination) }] }],
  };
  const options = OutpatientUtils.treatmentOptions(sheet(forms));
  expect(options).toHaveLength(2);
  // The second charge form has no list of items and must count as empty.
  const charge = JsonMapper.deserialize(ChargeInvoiceDetailData, { chargeForms: [{ chargeFormItems: [western] }, {}] });
  expect(OutpatientUtils.treatmentOptionsFromChargeData(charge)).toEqual(options.slice(0, 1));

  // A form without lines is enough for a prescription, an empty list of forms isn't.
  expect(OutpatientUtils.hasPrescription(sheet({ prescriptionWesternForms: [{}] }))).toBe(true);
  expect(OutpatientUtils.hasPrescription(sheet({ prescriptionWesternForms: [] }))).toBe(false);
});

test("every application for an operation is a record of its own, for the given day", () => {
  // Months count from 0, so 2 is March. Shortly before midnight, a date taken in UTC would be a
  // day late in zones behind it.
  const request = OutpatientUtils.getInitSurgeryReq(new Date(2026, 2, 5, 23, 30));
  expect(request).toMatchObject({
    isInit: true,
    isDaytimeSurgery: 0,
    surgeryArrangement: { surgeryDate: "2026-03-05" },
  });
  // Changing the list of one request must not show in the next one.
  request.assistantEmployeeIds!.push("x");
  expect(OutpatientUtils.getInitSurgeryReq().assistantEmployeeIds).toEqual([]);
});
