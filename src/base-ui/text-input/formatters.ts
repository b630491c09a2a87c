/** Answers the text to keep of an edit: the new one, the old one to refuse it, or another one in its place. */
export type TextFormatter = (oldText: string, newText: string) => string;

/**
 * Refuses what breaks the rule and never turns it into another number, which could pass unnoticed. A text that broke the
 * rule before, since the owner gave it so, can be edited until it fits.
 */
const only =
  (fits: (text: string) => boolean): TextFormatter =>
  (oldText, newText) =>
    fits(newText) || !fits(oldText) ? newText : oldText;

/** A number with at most so many decimals; 0 lets whole numbers pass only. */
export function PrecisionLimitFormatter(decimals: number): TextFormatter {
  const fraction = decimals > 0 ? `(\\.\\d{0,${decimals}})?` : "";
  const pattern = new RegExp(`^-?\\d*${fraction}$`);
  return only((text) => pattern.test(text));
}

/** Digits and one decimal point. */
export function NumberOnlyFormatter(): TextFormatter {
  return only((text) => /^\d*\.?\d*$/.test(text));
}

export function LengthLimitingTextInputFormatter(maxLength: number): TextFormatter {
  return only((text) => text.length <= maxLength);
}

/** Too small a number may still grow while it is typed: 1 is on the way to 12. */
export function MinMaxLimitFormat(min?: number, max?: number): TextFormatter {
  const lowest = min === undefined ? Number.NEGATIVE_INFINITY : Math.min(min, 0);
  const highest = max ?? Number.POSITIVE_INFINITY;
  return only((text) => !(Number(text) < lowest || Number(text) > highest));
}

export function ZeroForbidden(): TextFormatter {
  return only((text) => text === "" || Number(text) !== 0);
}
