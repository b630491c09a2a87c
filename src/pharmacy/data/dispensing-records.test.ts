/*
 * Checks the values that sheets, forms, lines and history records derive from plain JSON, without
 * asking the service. The objects are built with `JsonMapper`, because getters and setters such as
 * `checked` and `doseCount` exist only on instances of the classes. Small builders supply the
 * members that a case doesn't care about. The cases go from single lines to whole forms, and end
 * with a sheet that is prepared for dispensing again.
 */
import { expect, test } from "vitest";
import { ChargeSourceFormType } from "@/charge/data/charge-codes";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { GoodsType } from "@/data/goods/goods-types";
import { DispensingForm } from "./dispensing-form";
import { DispensingFormItem } from "./dispensing-form-item";
import { DispensingSheet } from "./dispensing-sheet";
import { DrugOperationRecordDetailForm } from "./operation-records";
import { DispensingStatus, ProcessedStatus } from "./pharmacy-codes";

const { waiting, dispensed, unDispensed, sectional, canceled } = DispensingStatus;
const { chinesePrescription, westernPrescription } = ChargeSourceFormType;

const tablets = { id: "1", type: GoodsType.medicine, packageUnit: "盒", availablePackageCount: 5 };
/**
 * Has no defaults, for cases in which a missing member matters, such as a line without a product
 * or a price.
 */
const item = (members: object) => JsonMapper.deserialize(DispensingFormItem, members);
/**
 * `members` comes last and so overrides the defaults, even with `undefined`: that is how a case
 * gets a line without a product.
 */
const line = (members: object) => item({ unit: "盒", unitCount: 2, productInfo: tablets, status: waiting, ...members });
const form = (members: object) => JsonMapper.deserialize(DispensingForm, members);

// Five boxes are in stock and a line wants two unless the case says otherwise, so 6 is too many. A
// tick set by hand (`checked__`) outweighs the stock in both directions.
test.each<[boolean, string, object]>([
  [true, "enough", {}],
  [true, "the rest of it", { status: sectional }],
  [false, "too little", { unitCount: 6 }],
  [true, "too little, but ticked", { unitCount: 6, checked__: true }],
  [false, "enough, but not wanted", { checked__: false }],
  [true, "brought by the patient", { unitCount: 6, isSelfProvided: true }],
  [false, "handed over already", { status: dispensed }],
  [false, "unknown to the store", { productInfo: undefined }],
])("%s: a line is handed over next when there is %s", (isChecked, _, members) => {
  expect(line(members).checked).toBe(isChecked);
});

test("a package deal can be dispensed as long as one of its parts can", () => {
  // The package itself gets a product with enough stock from `line`, yet it stays unticked without
  // a ticked part: the parts decide.
  const pack = (...parts: object[]) => line({ productType: GoodsType.package, composeChildren: parts.map(line) });
  expect([pack(), pack({ checked__: false }), pack({ checked__: false }, {})].map(({ checked }) => checked)).toEqual([
    false,
    false,
    true,
  ]);
});

test("the stock is only checked for what is still to be dispensed", () => {
  expect(line({ unitCount: 6 }).stockInfo).toEqual({ stockEnough: false, tips: "库存不足，剩余5盒" });
  expect(line({ unitCount: 6, status: dispensed }).stockInfo).toEqual({ stockEnough: true });
  expect(item({ status: waiting }).stockInfo).toEqual({ stockEnough: false, tips: "不在库存中" });
});

test("for partly dispensed herbs, the next doses are those still open", () => {
  // Of 7 doses 4 are still open, so `doseCount` reads 4, and the 7 - 4 = 3 doses handed over can
  // be returned.
  const herb = item({ status: sectional, unitCount: 10, doseCount: 7, remainingDoseCount: 4 });
  expect([herb.doseCount, herb.canRefundDoseCount]).toEqual([4, 3]);
  // A typed number is kept, also in a copy, as long as it isn't above the 4 open doses; 6 is cut
  // to 4.
  herb.doseCount = 2;
  expect([herb.doseCount, JsonMapper.copy(herb).doseCount]).toEqual([2, 2]);
  herb.doseCount = 6;
  expect(herb.doseCount).toBe(4);
});

test("doses that are still open or already returned can't be returned", () => {
  const herbs = (...dispensingFormItems: object[]) =>
    form({ canFormUndispenseByDose: 1, remainingDoseCount: 7, dispensingFormItems }).canRefundDoseCount;
  expect(herbs()).toBe(0);
  expect(herbs({ status: dispensed, doseCount: 7 })).toBe(7);
  expect(herbs({ status: dispensed, doseCount: 7 }, { status: unDispensed, doseCount: 2 })).toBe(5);
  // Both lines belong to the same 7 doses, of which 3 were handed over. The result is 3 and not 6,
  // since doses count for the form as a whole.
  const begun = { status: sectional, doseCount: 7, remainingDoseCount: 4 };
  expect(herbs(begun, begun)).toBe(3);
  expect(form({ remainingDoseCount: 2 }).canRefundDoseCount).toBe(2);
});

test("texts of lines and forms", () => {
  const usageInfo = {
    usage: "口服",
    freq: "qd",
    dosage: "2",
    dosageUnit: "片",
    days: 0,
    ivgtt: 40,
    ivgttUnit: "滴/分钟",
  };
  // A line leaves out `days` when it is 0, whereas a form prints it as "0天" and gives the dosage
  // without "每次".
  expect(item({ usageInfo }).displayUsageInfo()).toBe("口服，qd，每次2片，40滴/分钟");
  expect(item({ usageInfo }).displayUsageInfo({ ivgtt: false, dosage: false, separator: " " })).toBe("口服 qd");
  expect(form({ usageInfo }).displayUsageInfo()).toBe("口服，qd，2片，0天，40滴/分钟");
  expect([item({ unitPrice: 3.5, unit: "盒" }).priceSpec, item({}).priceSpec]).toEqual(["¥3.50/盒", "¥0.00/次"]);

  const herbs = {
    sourceFormType: chinesePrescription,
    usageInfo: { freq: "1日3次", usage: "煎服", requirement: "饭后" },
  };
  expect(form(herbs).__prescriptionUsageInfo).toBe("1日3次，饭后");
  // 10 herbs in each of the 3 remaining doses make 30.
  expect(form({ ...herbs, remainingDoseCount: 3, dispenseItemCount: 10 }).__formCompoundSummaryInfo).toBe(
    "味数x剂数 30",
  );
  // The total is 1.1 + 2.2: a line without a price adds nothing and the canceled 9 is left out,
  // but all four lines count as kinds.
  const prices = [{ totalPrice: 1.1 }, { totalPrice: 2.2 }, {}, { totalPrice: 9, status: canceled }];
  const western = form({ sourceFormType: westernPrescription, dispensingFormItems: prices });
  expect([western.formTotalPrice, western.__formCompoundSummaryInfo]).toEqual(["3.30", "4种"]);

  const detail = JsonMapper.deserialize(DrugOperationRecordDetailForm, {
    sourceFormTypeName: "中药处方",
    operationFormItems: [{ name: "当归", unitCount: 0.1, doseCount: 3, unit: "g" }, { name: "陈皮" }],
  });
  expect(detail.defaultSourceForm).toBe("中药处方：当归0.3g、陈皮1<br />");
});

test("returned lines are dispensed again as the original lines; the contents of package deals stay unchanged", () => {
  const returned = { id: "2", associateFormItemId: "1", status: unDispensed, supportReDispense: 3 };
  const pack = { id: "3", status: unDispensed, composeChildren: [returned] };
  const sheet = JsonMapper.deserialize(DispensingSheet, {
    status: unDispensed,
    dispensingForms: [{ canFormUndispenseByDose: 1, dispensingFormItems: [returned, pack] }],
  });
  sheet.setReDispensingStatus();
  const [first, packed] = sheet.dispensingForms![0]!.dispensingFormItems!;
  // The returned line takes the id of its original, and its 3 returned units become the open
  // quantity. The package has no `associateFormItemId` and keeps its own id.
  const again = { id: "1", status: waiting, remainingUnitCount: 3 };
  expect(sheet).toMatchObject({
    status: waiting,
    isReDispense: 1,
    dispensingForms: [{ formSupportDispenseByDose: 1 }],
  });
  expect([first, packed]).toMatchObject([again, { id: "3", status: waiting, composeChildren: [returned] }]);
});

test("counts the herbal prescriptions of a sheet that must be processed", () => {
  const { wait, finish, none } = ProcessedStatus;
  const dispensingForms = [wait, finish, none].map((processedStatus) => ({
    processedStatus,
    sourceFormType: chinesePrescription,
  }));
  const sheet = JsonMapper.deserialize(DispensingSheet, { dispensingForms });
  expect(sheet.count).toEqual({ allUnfinishStatus: 2, finishStatus: 1 });
});
