/*
 * Plays one sequence of taps on a single choice, in which each step builds on the state left by
 * the step before, so the order matters.
 */
import { expect, test } from "vitest";
import { IndeterminateCheckboxStatus } from "@/base-ui/buttons/kiv-checkbox";
import { GoodsTypeId } from "@/data/goods/goods-types";
import { GoodsTypeClassificationItem } from "./goods-type-choice";

const { none, some, all } = IndeterminateCheckboxStatus;
const pieces = {
  id: GoodsTypeId.medicineChinesePiece,
  name: "",
  customTypes: ["a", "b"].map((id) => ({ id, name: id })),
};
/**
 * Has no custom types, so it counts as fully chosen as soon as it is selected.
 */
const granules = { id: GoodsTypeId.medicineChineseGranule, name: "" };

test("a type is selected with all or some of its custom types, and only removed while it is open", () => {
  const choice = new GoodsTypeClassificationItem();
  choice.onCheckedGoodsType(pieces);
  expect(choice.checkStatus(pieces)).toBe(all);
  choice.onCheckedCustomGoodsType("a");
  choice.onCheckedGoodsType(granules);
  // Granules were open, so this tap only opens the pieces again and keeps "b" as the one custom
  // type left.
  choice.onCheckedGoodsType(pieces);
  expect(choice.checkStatus(pieces)).toBe(some);
  expect(choice.toScope()).toEqual({ typeId: [String(granules.id)], customTypeId: ["b"] });
  choice.onCheckedCustomGoodsType("b");
  expect(choice.checkStatus(pieces)).toBe(all);
  // The pieces are still open here, so this tap removes them and closes their list.
  choice.onCheckedGoodsType(pieces);
  expect([choice.checkStatus(pieces), choice.editing]).toEqual([none, undefined]);
});
