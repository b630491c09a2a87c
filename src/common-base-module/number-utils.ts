/** Decimals to keep: enough for any price or dose, few enough to cut off the noise of binary fractions. */
const defaultPlaces = 6;
const pricePlaces = 5;

/**
 * Numbers as texts. Rounds like `toFixed`: by the exact binary value, ties away from zero. Add up prices with big.js
 * and pass the result here as a number, because big.js's own texts round differently.
 */
export class NumberUtils {
  /** Shows at most `places` decimals and no trailing zeros. */
  static formatMaxFixed(value: number, places = defaultPlaces): string {
    return String(Number(value.toFixed(places)));
  }

  static toFixedWithoutZero(value: number | null | undefined, places: number, textIfMissing = ""): string {
    return value == null ? textIfMissing : NumberUtils.formatMaxFixed(value, places);
  }

  static formatPriceToFixedWithoutZero(price: number | null | undefined): string {
    return NumberUtils.toFixedWithoutZero(price ?? 0, pricePlaces);
  }

  /** The value is in percent already: 12.5 gives "12.5%". */
  static percent(value: number): string {
    return `${NumberUtils.formatMaxFixed(value, 2)}%`;
  }

  static isFloat(value: number): boolean {
    return Number.isFinite(value) && !Number.isInteger(value);
  }
}
