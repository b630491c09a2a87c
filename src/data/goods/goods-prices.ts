import { KIVUtils } from "@/base-ui/utils/kiv-utils";
import { NumberUtils } from "@/common-base-module/number-utils";
import config from "@/language/config";
import type { GoodsInfo } from "./goods-info";
import { multiply } from "./quantities";

/** What is done by times has one price, and none while nobody has set it. */
function isService(goods: GoodsInfo): boolean {
  const { isTreatment, isPhysiotherapy, isTreatmentOther, isExamination, isExaminationTest, isPackage } = goods;
  return isTreatment || isPhysiotherapy || isTreatmentOther || isExamination || isExaminationTest || isPackage;
}

/** The field that holds the price of one `unit`. */
export function priceFieldOf(goods: GoodsInfo, unit: string | undefined): "packagePrice" | "piecePrice" {
  if (isService(goods)) return "packagePrice";
  // some herbs come with the price of their one unit as package price only
  if (goods.isChineseMedicine) return goods.piecePrice == null ? "packagePrice" : "piecePrice";
  return goods.canDismounting && unit !== goods.packageUnit ? "piecePrice" : "packagePrice";
}

export function unitPriceWithUnit(goods: GoodsInfo, unit: string | undefined): number | undefined {
  const price = goods[priceFieldOf(goods, unit)];
  return isService(goods) ? price : price || 0;
}

/** The price with its unit: ¥12.5/盒. A gram may cost less than a cent. */
export function priceSpec(goods: GoodsInfo): string {
  const { packageUnit, pieceUnit, packagePrice, piecePrice } = goods;
  const unitPrice = goods.isChineseMedicine ? unitPriceWithUnit(goods, pieceUnit) : (packagePrice ?? piecePrice);
  const price = packageUnit ? NumberUtils.formatMaxFixed(packagePrice ?? 0, 2) : KIVUtils.paddingMoney(unitPrice ?? 0);
  return `${config.t("¥")}${price}/${packageUnit || pieceUnit || "次"}`;
}

export interface PriceRange {
  maxPackagePrice: number;
  minPackagePrice: number;
  maxPiecePrice: number;
  minPiecePrice: number;
}

/** Money has at most five decimals. */
const toMoney = (amount: number): number => Number(KIVUtils.paddingMoney(amount));

/** The range of selling prices: that of the record or, where the batches' cost prices are known, cost plus markup. */
export function purchasePriceRange(goods: GoodsInfo): PriceRange {
  const { minPackageCostPrice, maxPackageCostPrice, priceMakeupPercent, pieceNum } = goods;
  let maxPackagePrice = goods.maxPackagePrice || 0;
  let minPackagePrice = goods.minPackagePrice || 0;
  if (minPackageCostPrice != null && maxPackageCostPrice != null) {
    const percent = 100 + Number(priceMakeupPercent ?? 0);
    maxPackagePrice = toMoney(multiply(maxPackageCostPrice, percent, 0.01));
    minPackagePrice = toMoney(multiply(minPackageCostPrice, percent, 0.01));
  }
  const pieceOf = (packagePrice: number) => (goods.dismounting ? toMoney(packagePrice / (pieceNum || 1)) : 0);
  return {
    maxPackagePrice,
    minPackagePrice,
    maxPiecePrice: pieceOf(maxPackagePrice),
    minPiecePrice: pieceOf(minPackagePrice),
  };
}

/** ￥12.50-￥25.00/盒 */
export function priceRangeText(min: number, max: number, unit: string | undefined): string {
  const [from, to] = [min, max].map((price) => config.t("￥") + KIVUtils.paddingMoney(price));
  return `${from}-${to}${unit ? `/${unit}` : ""}`;
}

/** 12.50-25.00, or the one price that there is */
export function pureRangeText(min: number, max: number): string {
  const from = KIVUtils.paddingMoney(min);
  return min === max ? from : `${from}-${KIVUtils.paddingMoney(max)}`;
}
