/*
 * Pins down padding, shortened years, the quarter, and that only the first run of a letter is
 * replaced.
 */
import { expect, test } from "vitest";
import { formatDateTokens } from "./date-format";

test.each([
  ["yyyy-MM-dd HH:mm:ss", "2024-03-05 09:07:03"],
  ["yy年M月d日 H:m:s", "24年3月5日 9:7:3"],
  ["yyy y", "024 y"],
  ["第q季度 qq", "第1季度 qq"],
  ["MMM MM S SS", "03 MM 8 SS"],
])("%s", (pattern, text) => {
  expect(formatDateTokens(new Date(2024, 2, 5, 9, 7, 3, 8), pattern)).toBe(text);
});
