/*
 * Checks bags per dose: takes not measured in bags count as one, so 1日2剂 with 1日3次 gives 3 / 2 =
 * 1.5.
 */
import { expect, test } from "vitest";
import { bagsOfDose } from "./decoction-bags";

test.each([
  ["1日1剂", "1日3次", "每次150ml", 3],
  ["2日1剂", "1日2次", "每次1袋", 4],
  ["1日1剂", "1日2次", "每次2袋", 4],
  ["1日2剂", "1日3次", "", 1.5],
  ["", "1日3次", "每次9g", undefined],
  ["1日1剂", "必要时", "适量", undefined],
])("%s, %s, %s: %s bags a dose", (dailyDosage, freq, usageLevel, bags) => {
  expect(bagsOfDose({ dailyDosage, freq, usageLevel })).toBe(bags);
});
