/** Decides what an edit ends in: returns the new text, the old one to refuse the edit, or another text. */
export type TextFormatter = (oldText: string, newText: string) => string;

/**
 * Refuses an edit that breaks the rule, and never corrects the number, because the user could miss that. A text that
 * the owner set against the rule can be edited until it fits.
 */
const only =
  (fits: (text: string) => boolean): TextFormatter =>
  (oldText, newText) =>
    fits(newText) || !fits(oldText) ? newText : oldText;

/**
 * Accepts numbers with at most `decimals` decimals. The point is accepted even before none: if it were refused, 2.5 would
 * end in 25.
 */
export function PrecisionLimitFormatter(decimals: number): TextFormatter {
  const pattern = new RegExp(`^-?\\d*(\\.\\d{0,${decimals}})?$`);
  return only((text) => pattern.test(text));
}

/** For numbers that are no amounts, such as those of phones. */
export function DigitsOnlyFormatter(): TextFormatter {
  return only((text) => /^\d*$/.test(text));
}

/** Accepts digits and one decimal point. */
export function NumberOnlyFormatter(): TextFormatter {
  return only((text) => /^\d*\.?\d*$/.test(text));
}

export function LengthLimitingTextInputFormatter(maxLength: number): TextFormatter {
  return only((text) => text.length <= maxLength);
}

/**
 * Accepts numbers up to `max`. One below `min` is accepted too, because it may still grow while typing: 1 on the way to
 * 12.
 */
export function MinMaxLimitFormat(min?: number, max?: number): TextFormatter {
  const lowest = min === undefined ? Number.NEGATIVE_INFINITY : Math.min(min, 0);
  const highest = max ?? Number.POSITIVE_INFINITY;
  return only((text) => !(Number(text) < lowest || Number(text) > highest));
}

export function ZeroForbidden(): TextFormatter {
  return only((text) => text === "" || Number(text) !== 0);
}
