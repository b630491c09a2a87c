/*
 * Checks how numbers are rounded and turned into texts.
 */
import { expect, test } from "vitest";
import { NumberUtils } from "./number-utils";

test("numbers show the decimals that they have, up to the limit", () => {
  expect(NumberUtils.formatMaxFixed(1.005, 2)).toBe("1"); // the binary value of 1.005 is slightly below it
  expect(NumberUtils.formatMaxFixed(0.125, 2)).toBe("0.13");
  expect(NumberUtils.formatMaxFixed(-0.125, 2)).toBe("-0.13");
  // `toFixed` gives "-0.00", which `Number` turns into -0 and `String` into "0", so no minus sign
  // is left.
  expect(NumberUtils.formatMaxFixed(-0.001, 2)).toBe("0");
  expect(NumberUtils.formatMaxFixed(0.1 + 0.2)).toBe("0.3");
  expect(NumberUtils.toFixedWithoutZero(undefined, 2, "-")).toBe("-");
  expect(NumberUtils.formatPriceToFixedWithoutZero(0.0315)).toBe("0.0315");
  expect(NumberUtils.percent(33.3333)).toBe("33.33%");
  // `map` passes the method without its class, so it can't rely on `this`.
  expect([0.35, 3, Number.NaN].map(NumberUtils.isFloat)).toEqual([true, false, false]);
});
