/*
 * Feeds formatters one key at a time, as typing does, and compares the text that is left. The
 * result for one key is the old text for the next, so a refused key simply has no effect on what
 * follows.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { Toast } from "../toast/toast";
import {
  DigitsOnlyFormatter,
  LengthLimitingTextInputFormatter,
  MinMaxLimitFormat,
  NumberOnlyFormatter,
  PrecisionLimitFormatter,
  type TextFormatter,
  ZeroForbidden,
} from "./formatters";

/** The text that is left after pressing the keys in turn; "<" deletes. */
const type = (keys: string, formatter: TextFormatter, text = "") =>
  [...keys].reduce((old, key) => formatter(old, key === "<" ? old.slice(0, -1) : old + key), text);

const tell = vi.spyOn(Toast, "show").mockResolvedValue(true);
// `void` matters: `mockClear` returns the mock, and vitest would call a function returned from
// `beforeEach` as a cleanup.
beforeEach(() => void tell.mockClear());

// With no decimals, "1.5x" keeps "1." because the point passes and only 5 and x are refused.
test.each([
  ["two decimals", PrecisionLimitFormatter(2), "12.345", "12.34"],
  ["whole numbers", PrecisionLimitFormatter(0), "1.5x", "1."],
  ["digits", DigitsOnlyFormatter(), "1.5x", "15"],
  ["an amount below zero", PrecisionLimitFormatter(2), "-0.5", "-0.5"],
  ["one decimal point, no letters", NumberOnlyFormatter(), "1.2.e5", "1.25"],
  ["length", LengthLimitingTextInputFormatter(4), "12345", "1234"],
  ["at least 5, on the way there", MinMaxLimitFormat(5, 20), "12", "12"],
  ["no zero", ZeroForbidden(), "010", "10"],
])("%s: refuses a key and changes none", (_name, formatter, keys, kept) => {
  expect(type(keys, formatter)).toBe(kept);
});

test("what is too much becomes the most that is possible, and the user is told", () => {
  // 1 passes, then 12 exceeds 10 and becomes "10"; likewise 76 becomes "7.5".
  expect([type("12", MinMaxLimitFormat(1, 10)), type("76", MinMaxLimitFormat(0, 7.5))]).toEqual(["10", "7.5"]);
  expect(tell.mock.calls.map(([text]) => text)).toEqual(["最多10", "最多7.5"]);
});

test("a text that broke the rule from the start can be corrected", () => {
  // 120 is still above 50, but it passes because the old text broke the rule as well.
  expect(type("<<", MinMaxLimitFormat(1, 50), "1200")).toBe("12");
  expect(type("<<3", PrecisionLimitFormatter(2), "适量")).toBe("3");
});
