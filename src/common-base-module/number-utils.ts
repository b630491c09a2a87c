/** Clears the noise of binary fractions and keeps every digit that a price or a dose has. */
const defaultPlaces = 6;
const pricePlaces = 5;

/**
 * Numbers as texts. Rounding is that of `toFixed`: the exact binary value decides, a tie goes away from zero. Sums of
 * prices are formed with big.js and turned into a number before they come here, since its own texts round otherwise.
 */
export class NumberUtils {
  /** At most so many decimals, none of them a trailing zero. */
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
