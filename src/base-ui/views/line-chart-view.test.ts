/*
 * Checks `linePath` in a box of 100 by 104, where y must stay between 2 and 102.
 */
import { expect, test } from "vitest";
import { linePath } from "./line-chart-view";

test.each([
  [[0, 10, 5], "M0 102L50 2L100 52"],
  [[-10, 10], "M0 102L100 2"],
  [[0, 0], "M0 102L100 102"],
  [[7], "M0 2L100 2"],
  [[], ""],
])("the line of %j stays in its box", (values, path) => {
  expect(linePath(values, 100, 104)).toBe(path);
});
