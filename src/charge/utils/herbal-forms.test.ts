/*
 * Checks the sums made for herbal orders: the weight of the doses, the fewest doses allowed and
 * the days that the medicine lasts. The tables lay each case over common defaults, so a row shows
 * only what differs. The last test runs these steps together, from the herbs' weight through the
 * usual usage to the text for the days.
 */
import { expect, test } from "vitest";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { GoodsType } from "@/data/goods/goods-types";
import { MedicineScopeId, UsageScopeId } from "@/data/medicine/air-pharmacy-codes";
import { ChargeSourceFormType } from "../data/charge-codes";
import { ChargeForm } from "../data/charge-records";
import { calcUsageDays } from "../data/usage-days";
import {
  calcMinDosageCount,
  computePrescriptionDosageUnitWeight,
  computePrescriptionDosageWeight,
  refreshAirAirPharmacyUsageInfo,
  refreshUsageDays,
} from "./herbal-forms";

const { airPharmacy, chinesePrescription } = ChargeSourceFormType;
const formOf = (json: object) => JsonMapper.deserialize(ChargeForm, { sourceFormType: airPharmacy, ...json });

const powder = { usageScopeId: UsageScopeId.daFen };
const bottled = { medicineStateScopeId: MedicineScopeId.pingZhuang };
const taken = (usageLevel: string, freq: string) => ({ usageInfo: { usageLevel, freq } });

// The default is 300 g × 0.8 = 240 g. Three times 10 g a day gives 8 days; twice 7 g gives 17.1,
// which is rounded up to 18. An empty text and undefined differ: refreshUsageDays stores the empty
// text, but keeps the former days on undefined.
test.each([
  [{ ...powder, ...taken("每次10g", "1日3次") }, "约服8天"],
  [{ ...bottled, ...taken("每次10g", "1日2次") }, "约服12天"],
  [{ ...bottled, ...taken("每次7g", "1日2次") }, "约服18天"],
  // 110 g × 0.9 must be exactly 99 g, without a rounding error
  [{ ...powder, ...taken("每次9g", "1日1次"), totalDoseWeight: 110, finishedRate: 0.9 }, "约服11天"],
  [{ ...powder, ...taken("每次7.5g", "1日2次") }, ""],
  [{ ...powder, ...taken("每次10g", "每日2次") }, ""],
  [{ ...powder, ...taken("每次10g", "1日3次"), totalDoseWeight: 0 }, ""],
  [powder, ""],
  [{ medicineStateScopeId: MedicineScopeId.daiJian, ...taken("每次10g", "1日3次") }, undefined],
  [{ ...powder, ...taken("每次10g", "1日3次"), finishedRate: undefined }, undefined],
  [{ ...powder, ...taken("每次10g", "1日3次"), isAirPharmacy: false }, undefined],
])("medicine made as %o lasts %s", (medicine, days) => {
  // The row comes last, so its explicit undefined also replaces the default rate.
  expect(calcUsageDays({ totalDoseWeight: 300, finishedRate: 0.8, isAirPharmacy: true, ...medicine })).toBe(days);
});

const herbs = [
  { unit: "g", unitCount: 10.1, doseCount: 7 },
  { unit: "g", unitCount: 5.2, doseCount: 7 },
  { unit: "袋", unitCount: 3, doseCount: 7 },
  { unit: "g" },
  { unit: "g", unitCount: 1, productType: GoodsType.decoctionFee },
];

// 10.1 + 5.2 = 15.3 g, and 7 doses make 107.1 g. The bags, the line without a count and the fee
// add nothing.
test("only what is counted in grams has a weight", () => {
  const form = formOf({ chargeFormItems: herbs });
  expect([computePrescriptionDosageUnitWeight(form), computePrescriptionDosageWeight(form)]).toEqual([15.3, 107.1]);
});

const { daiJian, zhiJian } = MedicineScopeId;

// The second row shows that an order without a specification counts as pieces.
test.each([
  [{ specification: "中药饮片", medicineStateScopeId: daiJian }, 3],
  [{ medicineStateScopeId: daiJian }, 3],
  [{ specification: "中药颗粒", medicineStateScopeId: daiJian }, 1],
  [{ specification: "中药饮片", medicineStateScopeId: zhiJian }, 1],
  [{ specification: "中药饮片", medicineStateScopeId: daiJian, sourceFormType: chinesePrescription }, 1],
])("an order of %o has at least %i doses", (json, count) => {
  expect(calcMinDosageCount(formOf(json))).toBe(count);
});

test("the usage and the days of an order depend on what is made from the herbs", () => {
  const order = { chargeFormItems: herbs, vendor__: { finishedRate: 1 }, usageInfo: { usageDays: "3天", days: 9 } };
  const pills = formOf({ ...order, usageScopeId: UsageScopeId.zhiWan, usageScopeName__: "制丸" });
  refreshAirAirPharmacyUsageInfo(pills);
  // 107.1 g at three times 9 g a day is 3.97 days, hence 4. The calculated text replaces "3天",
  // while the number in days stays.
  expect(pills.usageInfo).toMatchObject({ usage: "制丸", usageLevel: "每次9g", days: 9, usageDays: "约服4天" });
  const granules = formOf({ ...order, specification: "中药颗粒" });
  refreshAirAirPharmacyUsageInfo(granules);
  // No days can be calculated for granules, so the text from before is kept.
  expect(granules.usageInfo).toMatchObject({ usage: "冲服", usageDays: "3天" });
  // Without a usage there is nothing to refresh, and the call must simply return.
  refreshUsageDays(formOf({}));
});
