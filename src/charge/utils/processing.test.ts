/*
 * Checks how the processing of herbs is looked up, stored on a sheet and used to choose the
 * pharmacy. The sheets are built from JSON and then changed in place, so within a test the later
 * expectations depend on the calls before them. This matters most in the last test, where one
 * processing record is altered step by step.
 */
import { expect, test, vi } from "vitest";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { GoodsTypeId } from "@/data/goods/goods-types";
import { InventoryClinicConfig } from "@/data/goods/inventory-clinic-config";
import { ChargeSourceFormType } from "../data/charge-codes";
import { ChargeForm, ChargeInvoiceDetailData } from "../data/charge-records";
import { getWithdrawalTimeStr } from "../data/withdrawal-time";
import {
  getProcessRule,
  processingOf,
  setDecoctionInfo,
  updateChargeChineseFormPharmacyWithProcess,
} from "./processing";

const { chinesePrescription, decoction, treatment } = ChargeSourceFormType;

test("the rule nearest to the top is found", () => {
  const deep = { name: "deep", type: 2, subType: 1 };
  const rules = [
    { type: 1, children: [{ type: 1, subType: 1, children: [deep] }] },
    { type: 3, subType: 1 },
  ];
  expect(getProcessRule(rules, 2, 1)).toBe(deep);
  expect(getProcessRule(rules, 3, 1)).toBe(rules[1]);
  // The added rule stands after the branch with the deep one and still wins, since a whole level
  // is compared before its children.
  expect(getProcessRule([...rules, { name: "top", type: 2, subType: 1 }], 2, 1)?.name).toBe("top");
  // Both numbers have to match; a rule with the right type alone isn't enough.
  expect(getProcessRule(rules, 2, 2)).toBeUndefined();
});

test("the text for when the medicine is collected", () => {
  vi.useFakeTimers({ now: new Date(2026, 2, 3, 8) });
  expect(getWithdrawalTimeStr(new Date(2026, 2, 3, 9, 5))).toBe("今天 09:05");
  // This is less than a day before the fixed time, but the calendar day decides, so the date is
  // shown. Months count from 0 in the constructor, hence "03".
  expect(getWithdrawalTimeStr(new Date(2026, 2, 2, 14, 30))).toBe("03-02 14:30");
  vi.useRealTimers();
});

test("processing forms are replaced, and stand last", () => {
  const sheet = JsonMapper.deserialize(ChargeInvoiceDetailData, {
    chargeForms: [{ sourceFormType: decoction }, { sourceFormType: treatment }],
  });
  const form = Object.assign(new ChargeForm(), { sourceFormType: decoction });
  setDecoctionInfo(sheet, "13900000001", [form]);
  expect(sheet).toMatchObject({ contactMobile: "13900000001", chargeForms: [{ sourceFormType: treatment }, form] });
  // Without forms, the processing is removed. The mobile is passed again because the call
  // overwrites it in any case.
  setDecoctionInfo(sheet, sheet.contactMobile);
  expect(sheet.chargeForms).toHaveLength(1);
  // the herbs have got an id after saving, but kept their key
  const herbs = Object.assign(new ChargeForm(), { id: "1", keyId: "key", sourceFormType: chinesePrescription });
  // herbsId now gives "1", so the form is found only through the second comparison, with the key.
  Object.assign(form, { processInfo: { chargeFormId: "key" } });
  sheet.chargeForms = [herbs, form];
  expect(processingOf(sheet, herbs)).toBe(form);
});

test("herbs move to the pharmacy for their way of processing, and back", () => {
  const rule = (no: number, others: object) => ({ status: 1, pharmacy: { no, pharmacyType: 0 }, ...others });
  const byDefault = rule(0, { innerFlag: 1 });
  const config = JsonMapper.deserialize(InventoryClinicConfig, {
    pharmacyRuleList: [
      byDefault,
      rule(3, { processInfos: [{ type: 1, subType: 2 }] }),
      rule(4, { processInfos: [{ type: 2 }] }),
    ],
  });
  // The goods need a typeId, as forms without one are skipped.
  const herb = { productInfo: { typeId: GoodsTypeId.medicineChinesePiece } };
  const sheet = JsonMapper.deserialize(ChargeInvoiceDetailData, {
    chargeForms: [
      { id: "1", sourceFormType: chinesePrescription, pharmacyNo: 7, chargeFormItems: [herb] },
      { id: "2", sourceFormType: chinesePrescription, status: 1, pharmacyNo: 7, chargeFormItems: [herb] },
      { sourceFormType: decoction, processInfo: { chargeFormId: "1" } },
    ],
  });
  const [form, paid, { processInfo }] = sheet.chargeForms as [ChargeForm, ChargeForm, ChargeForm];
  const pharmacyFor = (processing: object, settings = config) => {
    // The record is shared by all steps and keeps what a step doesn't set, so the last one still
    // has type 2.
    Object.assign(processInfo!, processing);
    updateChargeChineseFormPharmacyWithProcess(sheet, settings);
    return form.pharmacyNo;
  };
  const alike = JsonMapper.deserialize(InventoryClinicConfig, { pharmacyRuleList: [byDefault] });
  // No rule here names a way of processing, so the herbs stay at 7 and don't even move to the
  // default pharmacy.
  expect(pharmacyFor({ type: 1, subType: 2 }, alike)).toBe(7);
  expect(pharmacyFor({ type: 1, subType: 2 })).toBe(3);
  expect(form.chargeFormItems![0]!.pharmacyNo).toBe(3);
  // Only subtype 2 has a rule for type 1, so the default pharmacy 0 is taken.
  expect(pharmacyFor({ type: 1, subType: 1 })).toBe(0);
  // The rule for pharmacy 4 names no subtype and so accepts 5.
  expect(pharmacyFor({ type: 2, subType: 5 })).toBe(4);
  // Unchecked processing counts as none, although its type would still lead to 4.
  expect(pharmacyFor({ checked: false })).toBe(0);
  // A form with a status other than 0 is never moved.
  expect(paid.pharmacyNo).toBe(7);
});
