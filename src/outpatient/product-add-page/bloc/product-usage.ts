import type { GoodsInfo } from "@/data/goods/goods-info";
import { GoodsType } from "@/data/goods/goods-types";
import type { PharmacyListItem } from "@/data/goods/pharmacy";
import { multiply } from "@/data/goods/quantities";
import { takes } from "@/outpatient/data/medicine/medicine-amount";
import { MedicineUsage, ProductSupportDays } from "@/outpatient/data/medicine/medicine-usage";

// Rules for the usage of products.

export function newUsage(goods: GoodsInfo, pharmacyInfo: PharmacyListItem | undefined): MedicineUsage {
  return Object.assign(new MedicineUsage(), { unit: goods.sellUnits[0], unitCount: 1, pharmacyInfo });
}

/** Whether a doctor or nurse carries it out. All other products are handed out by a pharmacy. */
export const isCarriedOut = ({ type }: GoodsInfo): boolean =>
  type !== GoodsType.material && type !== GoodsType.goods && type !== GoodsType.glasses;

/** Whether a fraction can be ordered, which isn't possible for treatments and whole packages. */
export const allowsDecimals = (goods: GoodsInfo, unit: string | undefined): boolean =>
  goods.canDismounting && goods.isGoods && unit === goods.pieceUnit;

/** Changes how long and how often a treatment is done, and calculates the quantity. */
export function changeCourse(usage: MedicineUsage, change: { [field in keyof ProductSupportDays]?: unknown }): void {
  usage.supportInputDays = Object.assign(new ProductSupportDays(), usage.supportInputDays, change);
  usage.unitCount = countOfCourse(usage.supportInputDays) ?? usage.unitCount;
}

/** The quantity for the course, by default one each time. Undefined while the number of days is missing. */
function countOfCourse({ dailyDosage = 1, days, freq }: ProductSupportDays): number | undefined {
  const times = freq ? takes(freq, days) : days;
  return times ? multiply(times, dailyDosage) : undefined;
}

/** Everything about a usage on which its price depends. */
export const orderOf = ({ unit, unitCount, pharmacyInfo }: MedicineUsage): string =>
  [unit, unitCount, pharmacyInfo?.no].join();

/** Clears a price that was bargained before the list was opened, since the list may change. */
export function forgetBargain(usage: MedicineUsage): void {
  const { expectedUnitPrice, expectedTotalPrice, expectedTotalPriceRatio } = usage;
  if ((expectedUnitPrice ?? expectedTotalPrice ?? expectedTotalPriceRatio) !== undefined) forgetPrices(usage);
}

/** Clears all prices, also bargained ones, because they were for another amount. */
export function forgetPrices(usage: MedicineUsage): void {
  const none = { unitPrice: undefined, totalPrice: undefined, fractionPrice: undefined };
  const wishes = { expectedUnitPrice: undefined, expectedTotalPrice: undefined, expectedTotalPriceRatio: undefined };
  Object.assign(usage, none, wishes);
}
