/*
 * Pins down how a line is priced under a bargaining wish and how an amount is split by weights,
 * using two tables of inputs and expected results.
 */
import { expect, test } from "vitest";
import { type PriceWish, priceOfLine, shareOut } from "./bargains";

// In the second row 0.045 × 3 is 0.135, which becomes 0.14 and leaves a fraction of 0.005.
test.each<[number, number, PriceWish, object]>([
  [0.12, 105, {}, { unitPrice: 0.12, totalPrice: 12.6, fractionPrice: 0, totalPriceRatio: 1 }],
  [0.045, 3, {}, { unitPrice: 0.045, totalPrice: 0.14, fractionPrice: 0.005 }],
  [5, 3, { isUnitPriceChanged: 1, expectedUnitPrice: 4 }, { unitPrice: 4, totalPrice: 12, totalPriceRatio: 0.8 }],
  [
    5,
    3,
    { isTotalPriceChanged: 1, expectedTotalPrice: 10 },
    { unitPrice: 3.3333, totalPrice: 10, fractionPrice: 0.0001 },
  ],
  [5, 3, { isTotalPriceChanged: 1, expectedTotalPriceRatio: 0.9 }, { unitPrice: 4.5, totalPrice: 13.5 }],
  [5, 3, { isTotalPriceChanged: 1, expectedTotalPrice: 0 }, { unitPrice: 0, totalPrice: 0, totalPriceRatio: 0 }],
  // the wish was taken back
  [5, 3, { isUnitPriceChanged: 0, expectedUnitPrice: 4, isTotalPriceChanged: 0 }, { unitPrice: 5, totalPrice: 15 }],
  [5, 0, { isTotalPriceChanged: 1, expectedTotalPrice: 10 }, { unitPrice: 0, totalPrice: 10 }],
])("%f × %f with %o", (regularPrice, quantity, wish, price) => {
  // Compares only the fields that a row names, so rows may omit the rest.
  expect(priceOfLine(regularPrice, quantity, wish)).toMatchObject(price);
});

// Rounding is carried along: two thirds of 10, less the 3.33 already given, makes 3.34.
test.each([
  [10, [1, 1, 1], [3.33, 3.34, 3.33]],
  [-0.01, [5, 5], [-0.01, 0]],
  [7, [0, 0], [0, 7]],
  [7, [], []],
])("%f is shared out by %j to the cent", (amount, weights, shares) => {
  expect(shareOut(amount, weights)).toEqual(shares);
});
