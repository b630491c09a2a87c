/*
 * Fixes how Chinese numerals and money amounts are written, by comparing static methods with
 * tables of expected texts. The two money tables run each amount through both settings of the
 * rounding flag, so a row shows the fixed and the longer form together.
 */
import { expect, test } from "vitest";
import { KIVUtils } from "./kiv-utils";

test("whole numbers in Chinese", () => {
  const numbers = [0, 1, 10, 12, 20, 101, 110, 1001, 1010, 9999, 10000];
  expect(numbers.map(KIVUtils.toChineseNum)).toEqual([
    "",
    "一",
    "十",
    "十二",
    "二十",
    "一百零一",
    "一百一十",
    "一千零一",
    "一千零一十",
    "九千九百九十九",
    "",
  ]);
});

// Rounding to five decimals comes before the sign: -0.000001 turns into -0, which isn't below 0,
// and loses its minus, whereas -0.004 keeps it even when shown as -0.00.
test.each([
  [undefined, "", ""],
  ["abc", "", ""],
  [1.2, "1.20", "1.20"],
  ["1.2345", "1.23", "1.2345"],
  [1.234567, "1.23", "1.23457"],
  [-0.004, "-0.00", "-0.004"],
  [-0.000001, "0.00", "0.00"],
  [1.005, "1.00", "1.005"],
  [12.345, "12.35", "12.345"],
])("the amount %s", (amount, twoDecimals, all) => {
  expect(KIVUtils.formatMoney(amount)).toBe(twoDecimals);
  expect(KIVUtils.formatMoney(amount, false)).toBe(all);
});

// The padded form strips at most three zeros from five decimals: 100.00000 ends as 100.00, and
// 2.00010 as 2.0001.
test.each([
  ["", "0", "0.00"],
  [Number.NaN, "0", "0.00"],
  [12, "12.00", "12.00"],
  ["12.5", "12.50", "12.50"],
  [2.0001, "2.0001", "2.00"],
  [0.12345, "0.12345", "0.12"],
  [2.000001, "2.00", "2.00"],
  [-3.1, "-3.10", "-3.10"],
  [100, "100.00", "100.00"],
])("%s padded to two decimals at least", (amount, padded, fixed) => {
  expect(KIVUtils.paddingMoney(amount)).toBe(padded);
  expect(KIVUtils.paddingMoney(amount, true)).toBe(fixed);
});

test("prices with the currency sign", () => {
  expect([3, 1.5, 1.2345].map((price) => KIVUtils.inventoryPriceWithRMB({ price }))).toEqual([
    "¥3.00",
    "¥1.50",
    "¥1.2345",
  ]);
  expect([2.5, 0, -2.5].map((price) => KIVUtils.formatPriceWithRMB(price))).toEqual(["+¥2.5", "+¥0", "-¥2.5"]);
  expect([2.5, 0, -2.5].map((price) => KIVUtils.formatPriceWithRMB(price, false))).toEqual(["¥2.5", "¥0", "-¥2.5"]);
  expect(KIVUtils.formatPriceWithRMB(0, true, false)).toBe("-¥0");
});
