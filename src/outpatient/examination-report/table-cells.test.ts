/*
 * Pins down how cells are gathered into columns and how a cell's value becomes text.
 */
import { expect, test } from "vitest";
import { cellText, headerCellsOf } from "./table-cells";

test("rows that leave a column out, or turn the order round, share the columns of the others", () => {
  const left = { name: "左", colStyle: { width: 80 } };
  const configs = [
    { children: [{ children: [{ name: "右" }] }] },
    {},
    { children: [{ children: [left, { name: "右" }] }] },
  ];
  // 右 comes first because the first config has it, though 左 leads in the last one.
  expect(headerCellsOf(configs).map(({ name, width }) => [name, width])).toEqual([
    ["右", undefined],
    ["左", 80],
  ]);
});

// A measured 0 is kept, while an empty value shows no unit either.
test.each([
  [{ valueQuantity: 0, unit: "mm" }, "0mm"],
  [{ valueQuantity: 1, constraints: { scale: 2, unit: "mV" } }, "1.00mV"],
  [{ value: "2", options: [{ value: "2", label: "不齐" }] }, "不齐"],
  [{ value: "", unit: "ms" }, ""],
])("the cell %j reads %j", (item, text) => {
  expect(cellText(item)).toBe(text);
});
