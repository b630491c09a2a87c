/*
 * Checks the refusal text on variations of one decocted order with 100 g a dose and a minimum of
 * 500 g. Three doses make 300 g and fall short, five make exactly 500 g and pass. A missing dose
 * count is treated like too few doses.
 */
import { expect, test } from "vitest";
import { ChineseMedicineSpecType } from "@/data/goods/goods-types";
import { MedicineScopeId } from "@/data/medicine/air-pharmacy-codes";
import { type HerbalOrder, smallestOrderText } from "./smallest-order";

const decoction: HerbalOrder = {
  isAirPharmacy: true,
  chineseSpecType: ChineseMedicineSpecType.chinesePiece,
  medicineStateScopeId: MedicineScopeId.daiJian,
  dosageWeight: 100,
  minimum: 500,
};

test.each([
  [{ doseCount: 2 }, "3剂起煎"],
  [{}, "3剂起煎"],
  [{ doseCount: 3 }, "起做量500g"],
  [{ doseCount: 5 }, undefined],
  [{ doseCount: 1, chineseSpecType: ChineseMedicineSpecType.chineseGranule, minimum: undefined }, undefined],
  [{ doseCount: 1, isAirPharmacy: false }, undefined],
])("an order of %j", (order, text) => {
  expect(smallestOrderText({ ...decoction, ...order })).toBe(text);
});
