import { KIVUtils } from "@/base-ui/utils/kiv-utils";
import { NumberUtils } from "@/common-base-module/number-utils";
import config from "@/language/config";
import type { GoodsInfo } from "./goods-info";
import { multiply } from "./quantities";

/** Services have a single price, or none as long as nobody has set one. */
function isService(goods: GoodsInfo): boolean {
  const { isTreatment, isPhysiotherapy, isTreatmentOther, isExamination, isExaminationTest, isPackage } = goods;
  return isTreatment || isPhysiotherapy || isTreatmentOther || isExamination || isExaminationTest || isPackage;
}

/** The name of the field with the price for one `unit`. */
export function priceFieldOf(goods: GoodsInfo, unit: string | undefined): "packagePrice" | "piecePrice" {
  if (isService(goods)) return "packagePrice";
  // some herbs have the price of their only unit in `packagePrice`
  if (goods.isChineseMedicine) return goods.piecePrice == null ? "packagePrice" : "piecePrice";
  return goods.canDismounting && unit !== goods.packageUnit ? "piecePrice" : "packagePrice";
}

export function unitPriceWithUnit(goods: GoodsInfo, unit: string | undefined): number | undefined {
  const price = goods[priceFieldOf(goods, unit)];
  return isService(goods) ? price : price || 0;
}

/**
 * The price with its unit, such as "¥12.5/盒". Without a package unit all decimals are shown, since a gram may cost less
 * than a cent.
 */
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

/** Rounds an amount to five decimals at most. */
const toMoney = (amount: number): number => Number(KIVUtils.paddingMoney(amount));

/** The range of selling prices: cost plus markup if the batches' cost prices are known, else the record's own. */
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

/** Such as "￥12.50-￥25.00/盒". */
export function priceRangeText(min: number, max: number, unit: string | undefined): string {
  const [from, to] = [min, max].map((price) => config.t("￥") + KIVUtils.paddingMoney(price));
  return `${from}-${to}${unit ? `/${unit}` : ""}`;
}

/** Such as "12.50-25.00", or a single price if both are equal. */
export function pureRangeText(min: number, max: number): string {
  const from = KIVUtils.paddingMoney(min);
  return min === max ? from : `${from}-${KIVUtils.paddingMoney(max)}`;
}
