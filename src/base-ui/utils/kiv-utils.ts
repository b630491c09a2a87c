import { NumberUtils } from "@/common-base-module/number-utils";
import config from "@/language/config";

/** Amounts can also be texts, as typed into an input. */
type Money = number | string | null | undefined;

const chineseDigits = "零一二三四五六七八九";
const chinesePlaces = ["", "十", "百", "千"];

export class KIVUtils {
  /** Whole numbers below 10000 in Chinese: 12 is 十二, 101 is 一百零一. Empty for larger ones. */
  static toChineseNum(num: number): string {
    if (num >= 10000) return "";
    const digits = [...String(num)].map(Number);
    const words = digits.map((digit, index) => {
      const isPlainTen = index === 0 && digit === 1 && digits.length === 2;
      return (isPlainTen ? "" : chineseDigits[digit]) + (digit > 0 ? chinesePlaces[digits.length - index - 1] : "");
    });
    return words.join("").replace(/零+/g, "零").replace(/零$/, "");
  }

  /** The title of one of several alike, such as 中药处方二. It has no number if there is only one. */
  static numbered(title: string, index: number, count: number): string {
    return count > 1 ? title + KIVUtils.toChineseNum(index + 1) : title;
  }

  /** Shows two decimals; without `toFixed2` up to five if the amount has them. */
  static formatMoney(num: Money, toFixed2 = true): string {
    const amount = readMoney(num);
    if (amount === undefined) return "";
    const size = Math.abs(amount);
    return (amount < 0 ? "-" : "") + (toFixed2 ? size.toFixed(2) : withAtLeastTwoDecimals(size));
  }

  /** A unit price with all its decimals, at least two. */
  static inventoryPriceWithRMB({ price = 0, showSymbols = true }: { price?: number; showSymbols?: boolean }): string {
    return (showSymbols ? config.t("¥") : "") + withAtLeastTwoDecimals(price);
  }

  static formatPriceWithRMB(
    price: number | null | undefined,
    showPlus = true,
    treatZeroAsPositive = true,
    scale = 2,
  ): string {
    const amount = price ?? 0;
    const isPositive = amount > 0 || (amount === 0 && treatZeroAsPositive);
    const sign = showPlus ? (isPositive ? "+" : "-") : amount < 0 ? "-" : "";
    return sign + config.t("¥") + NumberUtils.formatMaxFixed(Math.abs(amount), scale);
  }

  /** Shows two to five decimals; with `toFixed` exactly two. */
  static paddingMoney(money: Money, toFixed = false): string {
    const amount = readMoney(money);
    if (amount === undefined) return toFixed ? "0.00" : "0";
    return toFixed ? amount.toFixed(2) : amount.toFixed(5).replace(/0{1,3}$/, "");
  }

  static formatPrice(value: Money): string {
    return KIVUtils.paddingMoney(value, true);
  }

  /** 15.00, −6.41 */
  static formatSigned(amount = 0): string {
    return (amount < 0 ? "−" : "") + KIVUtils.formatPrice(Math.abs(amount));
  }

  /** ¥15.00, −¥6.41 */
  static formatAmount(amount = 0): string {
    return (amount < 0 ? "−" : "") + config.t("¥") + KIVUtils.formatPrice(Math.abs(amount));
  }

  static isEmpty(list: ArrayLike<unknown> | null | undefined): boolean {
    return !list?.length;
  }

  static isNotEmpty<T extends ArrayLike<unknown>>(list: T | null | undefined): list is T {
    return !KIVUtils.isEmpty(list);
  }

  static first<T>(list: readonly T[] | null | undefined): T | undefined {
    return list?.[0];
  }

  static last<T>(list: readonly T[] | null | undefined): T | undefined {
    return list?.at(-1);
  }
}

/** Rounds to five decimals, the most that an amount can have. Undefined if it is no number. */
function readMoney(value: Money): number | undefined {
  const amount = value == null || value === "" ? Number.NaN : Number(value);
  return Number.isNaN(amount) ? undefined : Number(amount.toFixed(5));
}

function withAtLeastTwoDecimals(value: number): string {
  const text = String(value);
  return /\.\d{3,}$/.test(text) ? text : value.toFixed(2);
}
