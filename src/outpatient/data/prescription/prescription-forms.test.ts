/*
 * Checks what prescription forms and their lines derive from their stored members: totals, amounts
 * to show, usage texts, weights, stock and goods. Most tests build a form or line from JSON, read
 * a getter and compare exact values. Others change a record first, by a price request, a new
 * pharmacy or a usage copied from an editor, and check that nothing outdated remains.
 */
import { expect, test } from "vitest";
import { ChargeFormStatus, DispensingFormItemsSourceItemType } from "@/charge/data/charge-codes";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { GoodsInfo } from "@/data/goods/goods-info";
import { GoodsSubType, GoodsType, PharmacyType } from "@/data/goods/goods-types";
import { selfProvidedRemark } from "../outpatient-codes";
import { expectPrice, type PriceWish } from "./line-bargaining";
import {
  _localTotalCount,
  _localTotalPrice,
  ChinesePrescriptionUsage,
  InfusionPrescriptionUsage,
  PrescriptionChineseForm,
  PrescriptionFormItem,
  PrescriptionWesternForm,
} from "./prescription-forms";

/**
 * The mapper creates real instances, also for nested lines. The totals need this, because they
 * read getters such as `isSelfProvided` that a plain object doesn't have.
 */
const line = (json: object) => JsonMapper.deserialize(PrescriptionFormItem, json);
const western = (json: object) => JsonMapper.deserialize(PrescriptionWesternForm, json);
const herbal = (json: object) => JsonMapper.deserialize(PrescriptionChineseForm, json);

/**
 * One dose costs 10 × 0.5 = 5 for this herb and 6 × 1.2 = 7.2 for the next, 12.2 together.
 */
const herb = { unit: "g", unitCount: 10, unitPrice: 0.5 };
const dearHerb = { unit: "g", unitCount: 6, unitPrice: 1.2 };
const own = { specialRequirement: selfProvidedRemark };
const { charged, refunded } = ChargeFormStatus;

// Three doses make 12.2 × 3 = 36.6. As soon as one line has a total from the service, nothing is
// multiplied: 15 + 7.2 = 22.2. A line that the patient brings rules out `medicinePriceInfo`, so
// that row falls back to the lines and gives 5 instead of 20.
test.each([
  ["a dose times the doses", { doseCount: 3 }, [herb, dearHerb], 36.6],
  ["one dose while their number is open", {}, [herb, dearHerb], 12.2],
  ["nothing for what the patient brings", { doseCount: 3 }, [herb, { ...dearHerb, ...own }], 15],
  ["the service's totals, which are for all doses", { doseCount: 3 }, [{ ...herb, totalPrice: 15 }, dearHerb], 22.2],
  ["the form's total before that of its lines", { doseCount: 3, totalPrice: 30 }, [herb], 30],
  ["the medicines alone", { totalPrice: 30, medicinePriceInfo: { totalPrice: 20 } }, [herb], 20],
  [
    "no price of medicines that are partly the patient's own",
    { medicinePriceInfo: { totalPrice: 20 } },
    [herb, own],
    5,
  ],
  ["nothing without lines", { doseCount: 3 }, [], 0],
])("a herbal form comes to %s", (_, form, prescriptionFormItems, total) => {
  expect(herbal({ ...form, prescriptionFormItems }).localTotalPrice).toBe(total);
});

test("a line counts if it has a quantity and a price, also within a group", () => {
  const lines = [
    { unitCount: 3, unitPrice: 0.1, fractionPrice: 0.01 },
    { totalPrice: 12, unitCount: 1 },
    { unitCount: 1, unitPrice: 5, chargeType: DispensingFormItemsSourceItemType.noCharge },
    { unitCount: 0, unitPrice: 5 },
  ].map(line);
  // The group yields only 3 × 0.1 + 0.01 = 0.31: its second line has no unit price, the third
  // isn't charged and the fourth has no quantity. The single line adds its total of 2, which goes
  // before 1 × 3.
  expect(_localTotalPrice([lines, line({ totalPrice: 2, unitCount: 1, unitPrice: 3 }), undefined])).toBe(2.31);
  // The count ignores prices and quantities: four lines in the group and the empty one make 5,
  // while undefined adds nothing.
  expect(_localTotalCount([lines, line({}), undefined])).toBe(5);
});

/**
 * Settled, because 15 received and 5 refunded add up to the 20 receivable. Without the refund, 5
 * remain open.
 */
const paid = { receivableFee: 20, receivedPrice: 15, refundedFee: 5 };
const partlyPaid = { receivableFee: 20, receivedPrice: 15 };

// A charged western form without any fees counts as settled (0 = 0) but has no received price, so
// its total of 20 is shown. A received price of 0 is a real value and is shown as 0. A herbal form
// is judged by `medicinePriceInfo`; if that is absent, a charged form counts as partly paid.
test.each([
  [western({ totalPrice: 20 }), false, 20],
  [western({ chargeStatus: charged, totalPrice: 20 }), false, 20],
  [western({ chargeStatus: charged, totalPrice: 20, ...paid }), false, 15],
  [western({ chargeStatus: charged, totalPrice: 20, ...partlyPaid }), true, 20],
  [western({ chargeStatus: refunded, totalPrice: 20, receivedPrice: 0 }), false, 0],
  [herbal({ chargeStatus: charged, totalPrice: 20, medicinePriceInfo: paid }), false, 15],
  [herbal({ chargeStatus: charged, totalPrice: 20, receivedPrice: 15 }), true, 20],
])("%#: a form shows what was received once all of it is settled", (form, isPartChargeFee, price) => {
  expect([form.isPartChargeFee, form.displayTotalPrice]).toEqual([isPartChargeFee, price]);
});

// A requested total of 0 is still a request and sets its flag; only undefined means that nothing
// is requested.
test.each<[string, PriceWish, object]>([
  ["unit price", { unitPrice: 3 }, { expectedUnitPrice: 3, isUnitPriceChanged: 1, isTotalPriceChanged: 0 }],
  ["total", { totalPrice: 0 }, { expectedTotalPrice: 0, isUnitPriceChanged: 0, isTotalPriceChanged: 1 }],
  ["discount", { ratio: 0.9 }, { expectedTotalPriceRatio: 0.9, isUnitPriceChanged: 0, isTotalPriceChanged: 1 }],
  ["nothing", {}, { isUnitPriceChanged: 0, isTotalPriceChanged: 0 }],
])("asking for another %s takes back what was asked for before", (_, wish, expected) => {
  for (const earlier of [{ unitPrice: 1 }, { totalPrice: 1 }, { ratio: 1 }]) {
    const item = new PrescriptionFormItem();
    expectPrice(item, earlier);
    expectPrice(item, wish);
    // Serialising leaves out undefined members, so a value left over from the earlier request
    // would appear as an extra key. The employee's id isn't expected either, which relies on the
    // session having none here.
    expect(JSON.parse(JSON.stringify(item))).toEqual(expected);
  }
});

test("shows usages without missing parts", () => {
  const infusion = {
    usage: "静脉滴注",
    freq: "qd",
    dosage: "0.5",
    dosageUnit: "g",
    days: 3,
    ivgtt: 40,
    ivgttUnit: "滴/分钟",
  };
  expect(line(infusion).displayUsageInfo()).toBe("静脉滴注，qd，0.5g，3天，40滴/分钟");
  // A dose without its unit is left out completely, not shown as a bare 0.5.
  expect(line({ ...infusion, dosageUnit: undefined }).displayUsageInfo(true, " ")).toBe("静脉滴注 qd 3天");
  expect(line({ ivgtt: 40 }).displayUsageInfo()).toBe("");
  expect(line({ dosage: "3", freq: "1日1次" }).externalUsageDisplay).toBe("共3次，1日1次");
  expect(line({ dosage: "0" }).externalUsageDisplay).toBeUndefined();
  // The empty `freq` must not leave a doubled separator.
  expect(herbal({ doseCount: 7, usage: "煎服", freq: "", usageLevel: "每次150ml" }).usageInfoDisplay).toBe(
    "共7剂，煎服，每次150ml",
  );
  expect(herbal({ doseCount: 0 }).usageInfoDisplay).toBeUndefined();
});

test("the weight of a dose is the sum of the herbs in grams", () => {
  // Only the first herb counts: the filter accepts just the unit "g", which drops the 5 克, and 适量
  // isn't a number and adds no grams.
  const prescriptionFormItems = [herb, { unit: "克", unitCount: 5 }, { unit: "g", unitCount: "适量" }];
  expect(herbal({ prescriptionFormItems }).computePrescriptionDosageWeight()).toBe(10);
});

test("a line has the stock of its pharmacy, or none if the goods isn't kept there", () => {
  const pharmacyGoodsStockList = [{ pharmacyNo: 1, pharmacyName: "中药房", stockPackageCount: 2 }];
  const item = line({ pharmacyNo: 1, productInfo: { pharmacyGoodsStockList } });
  item.resetStockByPharmacyNo();
  const stock = { stockPackageCount: 2, stockPieceCount: 0 };
  expect(item).toMatchObject({ ...stock, productInfo: { ...stock, pharmacyNo: 1, pharmacyName: "中药房" } });

  // Setting the number alone leaves the old stock in place. The second call finds no entry for
  // pharmacy 4 and has to overwrite the 2 packages with 0, in the line and in its goods.
  item.pharmacyNo = 4;
  item.resetStockByPharmacyNo();
  const none = { stockPackageCount: 0, stockPieceCount: 0 };
  expect(item).toMatchObject({ ...none, productInfo: { ...none, pharmacyNo: 4, pharmacyName: "" } });
});

test("a line always answers the same goods record; in a template it is made from the line", () => {
  const kind = { type: GoodsType.medicine, subType: GoodsSubType.medicineChinese };
  // There is no `productInfo`, so the getter builds the goods from these members; an id or a
  // `medicineCadn` is enough for that.
  const item = line({ ...kind, keyId: "k", goodsId: "7", medicineCadn: "黄芪", pieceUnit: "g", piecePrice: 0.4 });
  expect(item.goodsInfo).toMatchObject({ id: "7", keyId: "k", displayName: "黄芪" });
  expect(item.goodsInfo!.unitPriceWithUnit("g")).toBe(0.4);
  const goods = new GoodsInfo();
  item.goodsInfo = goods;
  expect(item.productInfo).toBe(goods);
  // The mapper also assigns `goodsInfo` through its setter, so goods sent under that name end up
  // in `productInfo`.
  expect(line({ goodsInfo: { medicineCadn: "甘草" } }).productInfo!.displayName).toBe("甘草");
  expect(line({}).goodsInfo).toBeUndefined();
});

test("the usage from an editor is stored in a form and can be restored completely", () => {
  const form = herbal({
    specification: "中药颗粒",
    doseCount: 5,
    contactMobile: "13800000000",
    usage: "冲服",
    dailyDosage: "1日1剂",
    freq: "1日2次",
    usageLevel: "每次1袋",
    usageDays: "约服5天",
    requirement: "饭后温服",
    pharmacyType: PharmacyType.air,
    pharmacyNo: 3,
    vendorId: "v",
    vendorUsageScopeId: "s",
    medicineStateScopeId: "8",
    processBagUnitCount: 2,
    totalProcessCount: 10,
    deliveryInfo: { deliveryName: "王芳" },
  });
  const usage = ChinesePrescriptionUsage.fromPrescriptionForm(form);
  expect(usage.displaySpecification).toBe("颗粒");
  // Filling has to replace `requirement` and also clear `vendorName`, which the source form
  // doesn't have; otherwise the forms would differ.
  const other = herbal({ vendorName: "taken away", requirement: "taken away" });
  usage.fillPrescriptionChineseForm(other);
  expect(other).toEqual(form);
  expect(other.vendorInfo).toMatchObject({ pharmacyType: PharmacyType.air, vendorId: "v", vendorUsageScopeId: "s" });

  const infusion = { usage: "静脉滴注", freq: "qd", days: 3, ivgtt: 40, ivgttUnit: "滴/分钟" };
  const shared = InfusionPrescriptionUsage.fromPrescriptionFormItem(line({ ...infusion, unitCount: 2 }));
  expect(shared.ivgttDisplay).toBe("40 滴/分钟");
  // The shared usage replaces the 9 days with 3, but the quantity stays the line's own: 1, not the
  // 2 of the line it was taken from.
  const item = line({ unitCount: 1, days: 9 });
  shared.fillPrescriptionInfusionFormItem(item);
  expect(item).toMatchObject({ ...infusion, unitCount: 1 });
});

test("the number of bags for a dose is only used if the clinic processes the herbs itself", () => {
  const form = { usageType: 1, processBagUnitCount: 2, totalProcessCount: 10, processName: "煎药" };
  // Without a pharmacy type the form counts as local and keeps its 2 bags for a dose.
  // `isDecoction` isn't set and follows from the nonzero `usageType`.
  expect(herbal(form).processInfo).toMatchObject({ ...form, isDecoction: true });
  // An explicit false wins over `usageType`. The total of 10 bags is kept for an outside pharmacy
  // too.
  const outside = herbal({ ...form, pharmacyType: PharmacyType.air, isDecoction: false }).processInfo;
  expect(outside).toMatchObject({ isDecoction: false, processBagUnitCount: undefined, totalProcessCount: 10 });
});
