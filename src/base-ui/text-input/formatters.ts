import { Toast } from "../toast/toast";

/** Decides what an edit ends in: returns the new text, the old one to refuse the edit, or another text. */
export type TextFormatter = (oldText: string, newText: string) => string;

/**
 * Refuses an edit that breaks the rule. A text that the owner set against the rule can be edited until it fits. Where a
 * refused digit would leave another number that looks right, such as 1 of 12, `limit` takes the place of what was typed,
 * and the user is told.
 */
const only =
  (fits: (text: string) => boolean, limit?: { hint: string; text?: string }): TextFormatter =>
  (oldText, newText) => {
    if (fits(newText) || !fits(oldText)) return newText;
    if (limit) void Toast.show(limit.hint, { warning: true });
    return limit?.text ?? oldText;
  };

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
  return only((text) => text.length <= maxLength, { hint: `最多${maxLength}位` });
}

/**
 * Accepts numbers up to `max`, which takes the place of a greater one. One below `min` is accepted too, because it may
 * still grow while typing: 1 on the way to 12.
 */
export function MinMaxLimitFormat(min = Number.NEGATIVE_INFINITY, max = Number.POSITIVE_INFINITY): TextFormatter {
  const lowest = Math.min(min, 0);
  const atLeast = only((text) => !(Number(text) < lowest));
  const atMost = only((text) => !(Number(text) > max), { hint: `最多${max}`, text: String(max) });
  return (oldText, newText) => atMost(oldText, atLeast(oldText, newText));
}

export function ZeroForbidden(): TextFormatter {
  return only((text) => text === "" || Number(text) !== 0);
}
