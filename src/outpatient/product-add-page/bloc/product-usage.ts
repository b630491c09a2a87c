import type { GoodsInfo } from "@/data/goods/goods-info";
import { GoodsType } from "@/data/goods/goods-types";
import type { PharmacyListItem } from "@/data/goods/pharmacy";
import { multiply } from "@/data/goods/quantities";
import { takes } from "@/outpatient/data/medicine/medicine-amount";
import { MedicineUsage, ProductSupportDays } from "@/outpatient/data/medicine/medicine-usage-params";

// What a product's usage follows from.

export function newUsage(goods: GoodsInfo, pharmacyInfo: PharmacyListItem | undefined): MedicineUsage {
  return Object.assign(new MedicineUsage(), { unit: goods.sellUnits[0], unitCount: 1, pharmacyInfo });
}

/** It is done by a doctor or a nurse. Anything else a pharmacy hands out. */
export const isCarriedOut = ({ type }: GoodsInfo): boolean =>
  type !== GoodsType.material && type !== GoodsType.goods && type !== GoodsType.glasses;

/** Half a treatment can't be done, nor half a package sold. */
export const allowsDecimals = (goods: GoodsInfo, unit: string | undefined): boolean =>
  goods.canDismounting && goods.isGoods && unit === goods.pieceUnit;

/** Changes how long a treatment goes on, and how often it is done: as many are ordered. */
export function changeCourse(usage: MedicineUsage, change: { [field in keyof ProductSupportDays]?: unknown }): void {
  usage.supportInputDays = Object.assign(new ProductSupportDays(), usage.supportInputDays, change);
  usage.unitCount = countOfCourse(usage.supportInputDays) ?? usage.unitCount;
}

/** Once a day, or each time, unless it says more. Nothing while the course is open. */
function countOfCourse({ dailyDosage = 1, days, freq }: ProductSupportDays): number | undefined {
  const times = freq ? takes(freq, days) : days;
  return times ? multiply(times, dailyDosage) : undefined;
}

/** What of a usage the price depends on. */
export const orderOf = ({ unit, unitCount, pharmacyInfo }: MedicineUsage): string =>
  [unit, unitCount, pharmacyInfo?.no].join();

/** What was bargained before the list was opened was the price of another one. */
export function forgetBargain(usage: MedicineUsage): void {
  const { expectedUnitPrice, expectedTotalPrice, expectedTotalPriceRatio } = usage;
  if ((expectedUnitPrice ?? expectedTotalPrice ?? expectedTotalPriceRatio) !== undefined) forgetPrices(usage);
}

/** Prices were those of another amount, bargained ones too. */
export function forgetPrices(usage: MedicineUsage): void {
  const none = { unitPrice: undefined, totalPrice: undefined, fractionPrice: undefined };
  const wishes = { expectedUnitPrice: undefined, expectedTotalPrice: undefined, expectedTotalPriceRatio: undefined };
  Object.assign(usage, none, wishes);
}
