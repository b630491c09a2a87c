/*
 * Checks the rules for lines, forms and sheets mostly through the members of the records, which
 * pass the work on to the rule functions; `changeAmount` is called directly. Each case starts as a
 * plain object holding just the fields its rule reads, and is deserialised into a record first.
 * Most rules are tables of input and expected result, where neighbouring rows differ in the one
 * field that decides.
 */
import { expect, test } from "vitest";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { GoodsSubType, GoodsType, PharmacyType } from "@/data/goods/goods-types";
import { ChargeFormItemStatus, ChargeSourceFormType } from "./charge-codes";
import { ChargeForm, ChargeFormItem, ChargeInvoiceDetailData } from "./charge-records";
import { changeAmount } from "./charge-rules";

/**
 * Plain objects wouldn't do, as the getters and methods under test exist on class instances only.
 */
const itemOf = (json: object) => JsonMapper.deserialize(ChargeFormItem, json);
const formOf = (json: object) => JsonMapper.deserialize(ChargeForm, json);

/**
 * 24 capsules at 1.2 cost 28.8, not the 24 of a box, so a piece price wrongly derived from the box
 * price would show up.
 */
const goods = {
  id: "1",
  type: GoodsType.medicine,
  subType: GoodsSubType.medicineWestern,
  medicineCadn: "阿莫西林胶囊",
  packageUnit: "盒",
  pieceUnit: "粒",
  pieceNum: 24,
  packagePrice: 24,
  piecePrice: 1.2,
  dismounting: 1,
};
const medicine = { productType: GoodsType.medicine, productInfo: goods };

// The name "x" shows where a line's own name is ignored: registration and delivery have fixed
// texts, and a medicine takes the name of its goods. A decoction fee prefers its own name, and a
// family doctor fee without one stays empty.
test.each([
  [{ productType: GoodsType.registration, name: "x" }, "挂号费"],
  [{ productType: GoodsType.decoctionFee }, "煎药费"],
  [{ productType: GoodsType.decoctionFee, name: "加工费" }, "加工费"],
  [{ productType: GoodsType.deliveryFee, name: "x" }, "快递费"],
  [{ productType: GoodsType.familyDoctorFee }, ""],
  [{ ...medicine, name: "x" }, "阿莫西林胶囊"],
  [{ productType: GoodsType.treatment, name: "针灸" }, "针灸"],
])("the line %o is shown as %j", (json, name) => {
  expect(itemOf(json).displayName).toBe(name);
});

// The agreed total comes first, then the calculated one, then price times count. An agreed 0 must
// count as a price, so the rule can't test for truthiness. Plain floating-point arithmetic would
// give 0.30000000000000004 for 0.1 * 3.
test.each([
  [{ expectedTotalPrice: 0, totalPrice: 5 }, 0],
  [{ totalPrice: 5, unitPrice: 1, unitCount: 2 }, 5],
  [{ unitPrice: 0.1, unitCount: 3 }, 0.3],
  [{}, 0],
])("of %o the total %d is shown", (json, total) => {
  expect(itemOf(json)._displayTotalPrice).toBe(total);
});

// A unit other than the package unit gets the piece price. Examinations and lines without goods
// change their unit but keep the price of 9, even where the goods have one of their own.
test.each([
  [medicine, "盒", { unitPrice: 24, useDismounting: 0 }],
  [medicine, "粒", { unitPrice: 1.2, useDismounting: 1 }],
  [{ ...medicine, productType: GoodsType.examination, unitPrice: 9 }, "盒", { unitPrice: 9 }],
  [{ unitPrice: 9 }, "盒", { unitPrice: 9 }],
])("a line %o in the unit %s", (json, unit, expected) => {
  const item = itemOf(json);
  item.setUnit(unit);
  expect(item).toMatchObject({ unit, ...expected });
});

const usageInfo = {
  usage: "静脉滴注",
  freq: "qd",
  dosage: "2",
  dosageUnit: "支",
  days: 3,
  ivgtt: 40,
  ivgttUnit: "滴/分钟",
};

test("shows how a medicine is taken", () => {
  const item = itemOf({ usageInfo });
  expect(item.displayUsageInfo()).toBe("静脉滴注，qd，2支，3天，40滴/分钟");
  // The arguments leave out the drip rate, set the separator and leave out the dosage, in this
  // order.
  expect(item.displayUsageInfo(true, " ", true)).toBe("静脉滴注 qd 3天");
  expect(itemOf({ usageInfo: { ivgtt: 40 } }).displayUsageInfo()).toBe("");
  expect(itemOf({}).displayUsageInfo()).toBe("");

  // The text has a fixed order that differs from the order of the members here. A form of another
  // type gets no text, even with the same usage.
  const herbs = { usageInfo: { usage: "水煎服", freq: "1日3次", dailyDosage: "1日1剂", usageLevel: "每次150ml" } };
  const { chinesePrescription, airPharmacy } = ChargeSourceFormType;
  const text = formOf({ ...herbs, sourceFormType: chinesePrescription }).displayUsageInfo();
  expect(text).toBe("1日3次，1日1剂，水煎服，每次150ml");
  expect(formOf({ ...herbs, sourceFormType: airPharmacy }).displayUsageInfo()).toBe("");
});

const paid = { status: ChargeFormItemStatus.charged, canRefundUnitCount: 2, canRefundDoseCount: 1 };

// Units and doses must both be above 0. With the deduct tag, the deducted count takes the place of
// the unit count, so the last row is refundable although no units are left.
test.each([
  [paid, true],
  [{ ...paid, status: ChargeFormItemStatus.partRefund }, true],
  [{ ...paid, status: ChargeFormItemStatus.refunded }, false],
  [{ ...paid, canRefundDoseCount: 0 }, false],
  [{ ...paid, chargeType: 1 }, false],
  [{ ...paid, specialRequirement: "【自备】" }, false],
  [{ ...paid, isShowDeductTag: true, canRefundDeductCount: 0 }, false],
  [{ ...paid, isShowDeductTag: true, canRefundDeductCount: 1, canRefundUnitCount: 0 }, true],
])("%o can be refunded: %s", (json, expected) => {
  expect(itemOf(json).canRefund).toBe(expected);
});

// A missing `executeStatus` counts as 1, which allows execution; 0 and 2 don't. A line with status
// 2 isn't reported as begun either, despite its executed unit. A package ignores its own fields
// for this and needs a child that both requires execution and has executed units.
test.each([
  [{ needExecutive: 1, executedUnitCount: 1 }, true, true],
  [{ needExecutive: 1, executeStatus: 1 }, true, false],
  [{ needExecutive: 1, executeStatus: 2, executedUnitCount: 1 }, false, false],
  [{ needExecutive: 1, executeStatus: 0 }, false, false],
  [{ executedUnitCount: 1 }, false, false],
  [{ productType: GoodsType.package, composeChildren: [{ needExecutive: 1, executedUnitCount: 1 }] }, false, true],
  [{ productType: GoodsType.package, composeChildren: [{ executedUnitCount: 1 }] }, false, false],
])("%o can be carried out: %s, was begun: %s", (json, canExecute, begun) => {
  const item = itemOf(json);
  expect([item.drugsCanExecutive, item.drugsHasBeenExecuted]).toEqual([canExecute, begun]);
});

test("knows which usages nurses carry out, and how often", () => {
  const usages = ["肌内注射", "外用", "口服", "静脉滴注"].map((usage) => itemOf({ usageInfo: { usage } }));
  expect(usages.map((item) => item.drugsUsageExecutive)).toEqual([true, true, false, false]);
  // Of 3 planned times, 0 or 2 leave something to do; at 3 the limit is reached, as the comparison
  // is strict.
  const counts = [0, 2, 3].map((executedUnitCount) =>
    itemOf({ executedUnitCount, usageInfo: { executedTotalCount: 3 } }),
  );
  expect(counts.map((item) => item.drugsExecutiveCount)).toEqual([true, true, false]);
  // 12 units at 2 per treatment make 6 treatments. The dosage, also 6, plays no part in it.
  const plaster = itemOf({ unitCount: 12, usageInfo: { dosage: "6", externalUnitCount: 2 } });
  expect(plaster.externalPrescriptionUnitCount).toBe(6);
});

// The goods have no stock figures, so a single box is already too much for a normal pharmacy. The
// other cases return before the stock is looked at.
test("only goods from the clinic's store rooms can be out of stock", () => {
  const line = { ...medicine, unit: "盒", unitCount: 1, doseCount: 1 };
  expect(itemOf(line).stockInfo(PharmacyType.normal).stockEnough).toBe(false);
  expect(itemOf(line).stockInfo(PharmacyType.virtual).stockEnough).toBe(true);
  expect(itemOf({ ...line, productType: GoodsType.treatment }).stockInfo().stockEnough).toBe(true);
  expect(itemOf({ ...line, chargeType: 1 }).stockInfo().stockEnough).toBe(true);
});

test("when a form changes its pharmacy, its lines get the stock there", () => {
  const pharmacyGoodsStockList = [
    { pharmacyNo: 2, pharmacyName: "二楼药房", stockPackageCount: 7, stockPieceCount: 3 },
  ];
  const item = { ...medicine, pharmacyName: "一楼药房", productInfo: { ...goods, pharmacyGoodsStockList } };
  const form = formOf({ chargeFormItems: [item] });
  const [line] = form.chargeFormItems!;

  form.handleChangePharmacy({ type: PharmacyType.normal, no: 2, name: "二楼药房" });
  expect(form).toMatchObject({ pharmacyType: 0, pharmacyNo: 2, pharmacyName: "二楼药房" });
  expect(line).toMatchObject({ pharmacyNo: 2, pharmacyName: "二楼药房", stockPackageCount: 7, stockPieceCount: 3 });
  expect(line!.goodsInfo).toMatchObject({ pharmacyNo: 2, stockPackageCount: 7 });

  // The stock list has no pharmacy 5, so the counts drop to 0 and the goods lose their pharmacy
  // instead of keeping the figures of number 2. Without a name in the choice, the form's name is
  // cleared but the line keeps its last one.
  form.handleChangePharmacy({ type: PharmacyType.normal, no: 5 });
  expect(form.pharmacyName).toBeUndefined();
  expect(line).toMatchObject({ pharmacyNo: 5, pharmacyName: "二楼药房", stockPackageCount: 0 });
  expect(line!.goodsInfo).toMatchObject({ pharmacyNo: undefined, pharmacyName: "", stockPieceCount: 0 });
});

test("the number of doses is taken from medicines, not from fees", () => {
  const fees = [
    { productType: GoodsType.decoctionFee, doseCount: 1, unitPrice: 0.1 },
    { productType: GoodsType.deliveryFee },
  ];
  // Both fee lines are skipped, even the one with a dose count of 1, so the form's own 7 applies
  // until a medicine is added.
  const form = formOf({ doseCount__: 7, chargeFormItems: fees });
  expect(form.doseCount).toBe(7);
  form.chargeFormItems!.push(itemOf({ ...medicine, doseCount: 5 }));
  expect(form.doseCount).toBe(5);

  const processing = {
    sourceFormType: ChargeSourceFormType.decoction,
    chargeFormItems: [...fees, { ...fees[0], unitPrice: 0.2 }],
  };
  const sheet = JsonMapper.deserialize(ChargeInvoiceDetailData, {
    chargeForms: [processing, { chargeFormItems: fees }],
  });
  // 0.1 + 0.2 from the processing form, added without a floating-point error. The same fee in the
  // second form isn't counted, because that form has another type.
  expect(sheet.decoctionFee).toBe(0.3);
});

// The delivery fee's address is a fallback: once the form has a delivery of its own, the fee isn't
// consulted.
test("a form's delivery is its own or that of its delivery fee", () => {
  const fee = { productType: GoodsType.deliveryFee, productInfo: { addressDetail: "文一路 1 号" } };
  expect(formOf({ chargeFormItems: [fee] }).getDeliveryInfo()?.addressDetail).toBe("文一路 1 号");
  expect(formOf({ chargeFormItems: [fee], deliveryInfo: { id: "1" } }).getDeliveryInfo()?.id).toBe("1");
  expect(formOf({}).getDeliveryInfo()).toBeUndefined();
});

test("refunding a herbal form counts the lines that can be refunded", () => {
  // of the last herb, the patient hasn't got anything yet
  const items = [
    { __allCanRefundDoseCount: 9 },
    ...[2, 4].map((doses) => ({ ...paid, __allCanRefundDoseCount: doses })),
  ];
  // The first line has no paid status, so its 9 doses are ignored: 2 lines remain, and the larger
  // of 2 and 4 doses counts.
  const form = formOf({ totalPrice: 30.3, totalDiscountPrice: -0.1, chargeFormItems: items });
  expect([form.__ChinesePrescriptionDispensedUnit, form.currentCanRefundDoseCount]).toEqual([2, 4]);
  expect(form.totalRealPayPrice).toBe(30.2);
});

// The bargain is 20 for 2 boxes at 10 each. An unchanged count keeps the total; a new count of
// units or doses drops it and fixes the unit price of 10 instead. A new unit clears both.
test.each([
  [{ unitCount: 2 }, [undefined, 20]],
  [{ unitCount: 3 }, [10, undefined]],
  [{ doseCount: 7 }, [10, undefined]],
  // the price agreed for a box doesn't apply to a capsule
  [{ unit: "粒" }, [undefined, undefined]],
])("after a change to %o the bargained prices of a unit and in all are %j", (amount, prices) => {
  const bargained = { unit: "盒", unitCount: 2, doseCount: 1, unitPrice: 10, expectedTotalPrice: 20 };
  const item = itemOf({ ...medicine, ...bargained });
  changeAmount(item, amount);
  expect(item).toMatchObject(amount);
  expect([item.expectedUnitPrice, item.expectedTotalPrice]).toEqual(prices);
});
