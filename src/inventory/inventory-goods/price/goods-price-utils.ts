import Big from "big.js";
import { KIVUtils } from "@/base-ui/utils/kiv-utils";
import { SubClinicPricePriceMode } from "@/data/goods/goods-codes";
import type { GoodsInfo } from "@/data/goods/goods-info";
import { multiply } from "@/data/goods/quantities";
import config from "@/language/config";
import { userCenter } from "@/user-center/user-center";

export interface Validate {
  validate: boolean;
  /** the reason if it isn't valid */
  message?: string;
}

/** The highest cost of a package in stock, and the clinic that paid it. */
export interface MaxCostInfo {
  packageCostPrice?: number;
  clinicName?: string;
}

/** A limit for a price; an empty text means no limit. */
export type PriceBound = number | "";

const highestPrice = 9_999_999;
const valid: Validate = { validate: true };
const invalid = (message: string): Validate => ({ validate: false, message });
const isNumber = (value: unknown): value is number => Number.isFinite(value);

export const isPricedByMarkup = (goods: GoodsInfo): boolean =>
  goods.priceType === SubClinicPricePriceMode.purchaseMarkup;

/** Herbs need more decimals, because a gram may cost less than a cent. */
export const priceDecimals = (goods: GoodsInfo): number => (goods.isChineseMedicine ? 4 : 2);

/** The prices when that of a piece is changed: some herbs also have one for a package, which must follow. */
export function pricesWithPiece(opened: GoodsInfo, piecePrice: number | undefined): Partial<GoodsInfo> {
  const hasPackagePrice = opened.isChineseMedicine && opened.packagePrice != null;
  return { piecePrice, ...(hasPackagePrice && { packagePrice: multiply(piecePrice, opened.pieceNum || 1) }) };
}

/** Checks and formats sale prices. Checks only return a result and show nothing. */
export class GoodsPriceUtils {
  /** `hintText` is the name of the price. `isHeBeiShebaoGoods`: the medical insurance requires a price above 0. */
  static validatePrice(
    value: number | undefined,
    maxPackagePrice: PriceBound | undefined,
    minPackagePrice: PriceBound | undefined,
    hintText: string,
    isHeBeiShebaoGoods = false,
  ): Validate {
    if (isHeBeiShebaoGoods && !value) return invalid("医保要求售价必填且不能0");
    if (!isNumber(value)) return invalid(`输入${hintText}`);
    if (userCenter.clinic?.isChainAdminClinic) return valid;
    if (value > highestPrice) return invalid(`${hintText}最多7位数`);
    const sign = config.t("￥");
    if (maxPackagePrice && value > maxPackagePrice)
      return invalid(`${hintText}不能高于最高售价 (${sign}${maxPackagePrice})`);
    if (minPackagePrice && value < minPackagePrice)
      return invalid(`${hintText}不能低于最低售价 (${sign}${minPackagePrice})`);
    return valid;
  }

  static validatePriceWithCost(goodsInfo: GoodsInfo, maxCostInfo: MaxCostInfo | undefined): Validate {
    const { packageCostPrice, clinicName } = maxCostInfo ?? {};
    const price = (goodsInfo.isChineseMedicine ? goodsInfo.piecePrice : goodsInfo.packagePrice) ?? 0;
    if (!clinicName || !(Number(packageCostPrice) > price)) return valid;
    const where = userCenter.clinic?.isChainAdminClinic ? `，${clinicName}` : "";
    return invalid(`销售价低于进价（${config.t("￥")}${packageCostPrice}${where}）`);
  }

  static priceRange(maxPrice: PriceBound | undefined, minPrice: PriceBound | undefined): string {
    const [max, min] = [maxPrice, minPrice].map((price) => isNumber(price) && KIVUtils.formatPrice(price));
    if (max && min) return ` ${min} - ${max} `;
    if (max) return ` 不高于${max}`;
    return min ? ` 不低于${min}` : "";
  }

  /** Formats a price with two to four decimals. */
  static inventoryMedicineBaseInfoPriceWithRMB(options: { price: number; showSymbols?: boolean }): string {
    const { price, showSymbols = true } = options;
    const decimals = new Big(price).toFixed().split(".")[1]?.length ?? 0;
    return (showSymbols ? config.t("¥") : "") + new Big(price).toFixed(Math.min(Math.max(decimals, 2), 4));
  }

  /** Reads the price from an input; undefined if there is no number. */
  static readPrice(text: string | undefined): number | undefined {
    const price = Number.parseFloat(text ?? "");
    return isNumber(price) ? price : undefined;
  }
}

/** The prices with their units, like ¥12.50/盒，¥0.52/片. */
export function pricesText(goods: GoodsInfo, packagePrice: number | undefined, piecePrice: number | undefined): string {
  const text = (price: number | undefined, unit: string | undefined) =>
    price == null ? "" : GoodsPriceUtils.inventoryMedicineBaseInfoPriceWithRMB({ price }) + (unit ? `/${unit}` : "");
  if (goods.isChineseMedicine) return text(piecePrice ?? packagePrice, goods.pieceUnit);
  const piece = goods.canDismounting && text(piecePrice, goods.pieceUnit);
  return [text(packagePrice, goods.packageUnit), piece].filter(Boolean).join("，");
}
