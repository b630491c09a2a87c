/*
 * Checks that an option must be a single positive bit contained in the scope: 4 is in 5 (4 + 1), 2
 * isn't.
 */
import { expect, test } from "vitest";
import { InventoryUtils } from "./inventory-utils";

test.each([
  [4, 5, true],
  ["4", "5", true],
  [2, 5, false],
  [3, 7, false],
  [0, 7, false],
  [1, -1, false],
])("option %j in scope %j: %j", (option, scope, isInScope) => {
  expect(InventoryUtils.checkScopeOptionIsInScope(option, scope)).toBe(isInScope);
});
