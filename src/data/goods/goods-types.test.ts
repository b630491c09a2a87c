/*
 * Checks that the codes of goods and their type ids convert into each other, and that a name of
 * herbal medicine leads to its kind. A table covers single lookups, some of which must find
 * nothing; a loop then takes each entry of `goodsTypeIds` through both conversions.
 */
import { describe, expect, test } from "vitest";
import {
  ChineseMedicineSpecType,
  GoodsSubType,
  GoodsType,
  GoodsTypeId,
  type GoodsTypeParams,
  goodsTypeIds,
} from "./goods-types";

describe("type ids", () => {
  const { medicine, material } = GoodsType;

  // Type, sub-type and spec must all match. A missing sub-type is looked up as 0 and a missing
  // spec as "", so the herb without its spec finds nothing; a missing type becomes NaN, which
  // equals no code.
  test.each<[string, GoodsTypeParams, GoodsTypeId | undefined]>([
    ["no spec", { type: medicine, subType: GoodsSubType.medicineWestern }, GoodsTypeId.medicineWest],
    [
      "a spec",
      { type: medicine, subType: GoodsSubType.medicineChinese, cMSpec: "中药颗粒" },
      GoodsTypeId.medicineChineseGranule,
    ],
    ["codes that came as texts", { type: "1", subType: "1", cMSpec: "" }, GoodsTypeId.medicineWest],
    ["a herb without its spec", { type: medicine, subType: GoodsSubType.medicineChinese }, undefined],
    ["a type without sub-types", { type: GoodsType.package }, GoodsTypeId.package],
    ["an unknown sub-type", { type: material, subType: 999 }, undefined],
    ["nothing", {}, undefined],
  ])("of %s", (_, params, id) => {
    expect(GoodsType.GoodsTypeAndSubType2TypeId(params)).toBe(id);
  });

  test("each can be converted to its codes and back", () => {
    // The lookup returns the first match, so two entries with the same codes would fail here.
    for (const entry of goodsTypeIds) {
      expect(GoodsType.GoodsTypeAndSubType2TypeId(entry)).toBe(entry.id);
      expect(GoodsType.typeIds2GoodsTypeAndSubType([entry.id])).toEqual([entry]);
    }
  });
});

test("the kind of herbal medicine is recognised by both forms of its name", () => {
  const { chinesePiece, chineseGranule, typeFromName, fullNames } = ChineseMedicineSpecType;
  for (const name of ["颗粒", "中药颗粒"]) expect(typeFromName(name), name).toBe(chineseGranule);
  for (const name of ["饮片", "中药饮片", "", undefined]) expect(typeFromName(name), name).toBe(chinesePiece);
  expect(fullNames()[chineseGranule]).toBe("中药颗粒");
});
