/*
 * Checks the numbers and copies that pass between prescription lines and their editors. Lines are
 * built from plain JSON, then run through the calculations of quantity and price, or grouped for
 * an editor and compared with what they were before. Quantities are calculated both on the line
 * and on the editor's usage, which must agree. Only the last test signs in, because it loads stock
 * for the pharmacy of a form.
 */
import { goodsId } from "@service/world/goods/example-goods";
import { signInAs, signOut } from "@testing/sign-in";
import { resetHost } from "@testing/toolkit";
import { afterEach, beforeEach, expect, test } from "vitest";
import { maxGroupId } from "@/charge/data/charge-codes";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { GoodsInfo } from "@/data/goods/goods-info";
import { GoodsType, GoodsTypeId, PharmacyType } from "@/data/goods/goods-types";
import { selfProvidedRemark } from "../outpatient-codes";
import { acuPointsCount } from "../prescription/acupoints";
import {
  PrescriptionChineseForm,
  PrescriptionFormItem,
  PrescriptionWesternForm,
} from "../prescription/prescription-forms";
import { MedicineAddGroup } from "./medicine-add-group";
import { MedicineAddPageUtils } from "./medicine-add-page-utils";
import { MedicineUsage } from "./medicine-usage";

beforeEach(resetHost);
afterEach(signOut);

/**
 * The JSON has the goods as `productInfo`; the code under test reads them from the line as
 * `goodsInfo`.
 */
const line = (json: object) => JsonMapper.deserialize(PrescriptionFormItem, json);

// Points without a name don't count, and the result is at least 1. In the third case 合谷 on both
// sides gives 2 and 中脘 1, so 3; a position such as "3" doesn't multiply.
test.each([
  [undefined, 1],
  [[{ name: "" }, { position: "双" }], 1],
  [[{ name: "合谷", position: "双" }, { name: "中脘" }, { position: "双" }], 3],
  [[{ name: "夹脊", position: "3" }], 1],
])("%#: points on both sides are treated twice", (points, count) => {
  expect(acuPointsCount(points)).toBe(count);
});

/**
 * One capsule holds 0.25 g, so `orally` needs 2 capsules for each of 3 × 5 = 15 takes: 30 pieces,
 * or 2 boxes of 24 once rounded up.
 */
const capsules = { pieceUnit: "粒", packageUnit: "盒", pieceNum: 24, medicineDosageUnit: "g", medicineDosageNum: 0.25 };
const ampoules = { pieceUnit: "支", packageUnit: "支", pieceNum: 1, medicineDosageUnit: "g", medicineDosageNum: 1 };
const orally = { usage: "口服", dosage: "0.5", dosageUnit: "g", freq: "tid", days: 5, unit: "粒" };

// Rounding comes after adding up all takes, so 15 halves are 7.5 and make 8 capsules. Injections
// round for each take instead: 0.5 g opens a 1 g ampoule 15 times, where pooling would give 8. For
// "qod", 5 days contain 2.5 intervals of 48 hours, which round up to 3 takes of 2 capsules.
test.each([
  ["pieces by their content", capsules, orally, 30],
  ["whole packages", capsules, { ...orally, unit: "盒" }, 2],
  ["halves together", capsules, { ...orally, dosage: "0.5", dosageUnit: "粒" }, 8],
  ["doses without binary noise", { ...capsules, medicineDosageNum: 0.1 }, { ...orally, dosage: "0.3", days: 1 }, 9],
  ["every other day, the last one too", capsules, { ...orally, freq: "qod" }, 6],
  ["once, however many days", capsules, { ...orally, freq: "st" }, 2],
  ["a new ampoule for each injection", ampoules, { ...orally, usage: "静脉滴注", unit: "支" }, 15],
  ["a new ampoule for each shot too", ampoules, { ...orally, usage: "肌内注射", unit: "支" }, 15],
  ["what was typed while the days are open", capsules, { ...orally, days: undefined }, 99],
  ["what was typed when it is taken as needed", capsules, { ...orally, freq: "prn" }, 99],
  ["what was typed for a dose without measure", capsules, { ...orally, dosageUnit: "适量" }, 99],
])("a course takes %s", (_, productInfo, usage, unitCount) => {
  // No case that can be calculated results in 99, so finding it afterwards proves that the typed
  // count was kept.
  const item = line({ ...usage, productInfo, unitCount: 99 });
  // Taken before the line is recalculated, so that both calculations start from 99 and neither can
  // pass on the other's result.
  const edited = MedicineUsage.fromPrescriptionFormItem(item);
  edited.computeUnitCount({ goodsInfo: item.goodsInfo! });
  MedicineAddPageUtils.computeMedicineUnitCount(item);
  expect([item.unitCount, edited.unitCount]).toEqual([unitCount, unitCount]);
});

test("the days of an infusion apply to its lines, also when they are removed", () => {
  const goodsInfo = JsonMapper.deserialize(GoodsInfo, ampoules);
  const usage = MedicineUsage.fromPrescriptionFormItem(line({ ...orally, unit: "支", freq: "qd" }));
  // The 3 days passed in win over the line's own 5: 3 × 0.5 g is 1.5 g, hence 2 ampoules, whereas
  // 5 days would need 3.
  usage.computeUnitCount({ goodsInfo, days: 3 });
  expect(usage.unitCount).toBe(2);
  usage.unitCount = 7;
  // An explicit undefined must not fall back to the line's own days, or the typed 7 would be
  // overwritten.
  usage.computeUnitCount({ goodsInfo, days: undefined });
  expect(usage.unitCount).toBe(7);
});

const box = { unit: "盒", unitCount: 2, productInfo: { packageUnit: "盒", packagePrice: 15.5 } };

// The numbers are the line's price, the form's price and the price of seven herbal doses. An
// expected or total price already covers all doses and stays the same; only a price worked out
// from the goods is multiplied, as in 2 × 15.5 × 7 = 217.
test.each([
  ["the goods' price, not the line's", { ...box, unitPrice: 1, totalPrice: 2, fractionPrice: 0.01 }, 31.01, 2, 2],
  ["nothing when the patient brings it", { ...box, specialRequirement: selfProvidedRemark }, 0, 31, 217],
  ["what was bargained", { ...box, expectedTotalPrice: 20, totalPrice: 25 }, 31, 20, 20],
  ["nothing without a unit", { ...box, unit: undefined }, 0, 0, 0],
])("before bargaining a line costs %s", (_, json, single, whole, sevenDoses) => {
  const item = line(json);
  const form = JsonMapper.deserialize(PrescriptionWesternForm, { prescriptionFormItems: [item] });
  expect(MedicineAddPageUtils.computeMedicineSingleTotalPrice(item)).toBe(single);
  expect(MedicineAddPageUtils.computeFormSingleTotalPrice(form)).toBe(whole);

  const herbal = JsonMapper.deserialize(PrescriptionChineseForm, form);
  // Without a number of doses a herbal form costs 0, even if its lines have prices.
  expect(MedicineAddPageUtils.computeFormSingleTotalPrice(herbal)).toBe(0);
  herbal.doseCount = 7;
  expect(MedicineAddPageUtils.computeFormSingleTotalPrice(herbal)).toBe(sevenDoses);
});

test("an editor gets the lines in groups, with copies of goods and usages", () => {
  const productInfo = { id: "7", packageUnit: "支" };
  const items = [
    { keyId: "a", groupId: 2, productInfo, freq: "qd", ivgtt: 40, dosage: "0.5", specialRequirement: "慢滴" },
    { keyId: "b", productInfo, toothNos: [11], pharmacyNo: 0, doctorId: "d" },
    { keyId: "c", groupId: 2, productInfo },
    { keyId: "d", type: GoodsType.treatment, productInfo, dosage: "2", days: 5, freq: "bid", remark: "热敷" },
    { keyId: "e" },
  ].map(line);
  const groups = MedicineAddGroup.fromFormItems(items);
  // Groups keep the order of first appearance, lines without a group share `maxGroupId`, and "e"
  // is dropped as it has no goods. All the goods have the same id, so only the `keyId` taken from
  // the line tells them apart.
  expect(
    groups.map(({ groupId, selectedMedicines }) => [groupId, selectedMedicines.map(({ keyId }) => keyId)]),
  ).toEqual([
    [2, ["a", "c"]],
    [maxGroupId, ["b", "d"]],
  ]);
  const [infusion, others] = groups;
  // The group takes these from its first line, "a"; "c" has neither value and must not clear them.
  expect(infusion!.infusionPrescriptionUsage).toMatchObject({ freq: "qd", ivgtt: 40 });
  const usageOf = (group: MedicineAddGroup, index: number) => group.inputUsages.get(group.selectedMedicines[index]!);
  expect(usageOf(infusion!, 0)).toMatchObject({
    dosage: { count: 0.5 },
    freq: { en: "qd", time: 1 },
    specialRequirement: { id: -1, name: "慢滴" },
  });
  expect(usageOf(others!, 0)).toMatchObject({ toothNos: [11], pharmacyInfo: { no: 0 }, doctorId: "d" });
  // For a treatment, dosage, days and frequency are gathered in `supportInputDays`, and the remark
  // takes the place of the special requirement.
  expect(usageOf(others!, 1)).toMatchObject({
    supportInputDays: { dailyDosage: 2, days: 5, freq: { en: "bid" } },
    specialRequirement: { name: "热敷" },
  });

  // Changes a nested array as well as a plain member, since a shallow copy would still share the
  // array with the line.
  usageOf(others!, 0)!.toothNos!.push(12);
  infusion!.selectedMedicines[0]!.packageUnit = "盒";
  expect(items[1]!.toothNos).toEqual([11]);
  expect(items[0]!.goodsInfo!.packageUnit).toBe("支");
});

test("when a form changes its pharmacy, its lines get the stock there", async () => {
  await signInAs("travellingDoctor", "lakeside");
  const productInfo = { id: goodsId("astragalus", "lakeside"), typeId: GoodsTypeId.medicineChinesePiece };
  const item = line({ keyId: "k", productInfo: { ...productInfo, keyId: "k" }, pharmacyNo: 1 });
  const form = Object.assign(new PrescriptionChineseForm(), { prescriptionFormItems: [item], pharmacyNo: 1 });

  await MedicineAddPageUtils.computeFormGoodsItemStockInfoWithPharmacy(form);
  expect(item.stockPieceCount).toBeGreaterThan(0);
  // The name wasn't in the line's goods, so it shows that they were replaced by those found. The
  // `keyId` has to survive this, as it links the goods to their line.
  expect(item.goodsInfo).toMatchObject({ keyId: "k", displayName: "黄芪", pharmacyNo: 1 });

  form.pharmacyNo = 0;
  await MedicineAddPageUtils.computeFormGoodsItemStockInfoWithPharmacy(form);
  // A stock of 0 must replace the earlier amount, not leave it standing.
  expect(item).toMatchObject({ pharmacyNo: 0, stockPieceCount: 0 });

  Object.assign(form, { pharmacyNo: 9, pharmacyType: PharmacyType.air });
  await MedicineAddPageUtils.computeFormGoodsItemStockInfoWithPharmacy(form);
  // For an outside pharmacy nothing is loaded or changed, so the line keeps pharmacy 0 although
  // the form now has 9.
  expect(item.pharmacyNo).toBe(0);
});
