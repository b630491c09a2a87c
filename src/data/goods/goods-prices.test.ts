/*
 * Checks the selling units, unit prices and price ranges that a goods works out from its record.
 * The cases build a `GoodsInfo` from plain JSON with `JsonMapper`, as spread copies of a few
 * shared base records plus the fields under test, so no case changes the input of another.
 * Expected arrays and numbers are exact: the order of units counts, and so does the difference
 * between a price of 0 and none.
 */
import { describe, expect, test } from "vitest";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { GoodsInfo } from "./goods-info";
import { GoodsSubType, GoodsType } from "./goods-types";
import { GoodsUtils } from "./goods-utils";

const { medicine } = GoodsType;
const goods = (json: object): GoodsInfo => JsonMapper.deserialize(GoodsInfo, json);
const box = { type: medicine, subType: GoodsSubType.medicineWestern, packageUnit: "盒", pieceUnit: "片" };
/**
 * `box` has no `dismounting`, so its packages stay closed; the 1 here is what makes the price per
 * piece apply.
 */
const opened = { ...box, dismounting: 1 };
const herb = { type: medicine, subType: GoodsSubType.medicineChinese, pieceUnit: "g" };
const treatment = { type: GoodsType.treatment, subType: GoodsSubType.treatment };

test.each<[string, object, Partial<Record<"sellUnits" | "stockInUnits" | "canUseUnits", string[]>>]>([
  ["in pieces", opened, { sellUnits: ["片", "盒"], stockInUnits: ["盒", "片"], canUseUnits: ["盒", "片"] }],
  ["in packages", box, { sellUnits: ["盒"], stockInUnits: ["盒"], canUseUnits: ["盒", "片"] }],
  ["by weight", herb, { sellUnits: ["g"], stockInUnits: ["g", "Kg"], canUseUnits: ["g"] }],
  ["by times", treatment, { sellUnits: ["次"], stockInUnits: ["次"], canUseUnits: [] }],
  ["without a unit", { type: GoodsType.material }, { sellUnits: [], stockInUnits: ["次"] }],
])("units of goods sold %s", (_, json, units) => {
  // Only the listed members are compared, so the row without `canUseUnits` makes no statement
  // about it.
  expect(goods(json)).toMatchObject(units);
});

test("the units for a dose contain no duplicates", () => {
  const units = { medicineDosageUnit: "mg", pieceUnit: "片", componentContentUnit: "mg" };
  // "mg" is both the dosage and the content unit; it appears once, ahead of "片".
  expect(goods(units).usageUnits).toEqual(["mg", "片"]);
});

describe("the price of one unit", () => {
  const prices = { packagePrice: 24, piecePrice: 2.5 };

  // A missing price reads as 0 for stock goods but stays `undefined` for services, where it means
  // that nobody has set one.
  test.each<[string, object, string, number | undefined]>([
    ["a package", { ...opened, ...prices }, "盒", 24],
    ["a piece", { ...opened, ...prices }, "片", 2.5],
    ["a piece without a price", { ...opened, packagePrice: 24 }, "片", 0],
    ["a package that must not be opened", { ...box, ...prices }, "片", 24],
    ["a gram, whatever dismounting says", { ...herb, dismounting: 0, packagePrice: 250, piecePrice: 0.5 }, "g", 0.5],
    ["a gram that has a package price only", { ...herb, packagePrice: 0.5 }, "g", 0.5],
    ["a treatment", { ...treatment, packagePrice: 80 }, "次", 80],
    ["a treatment without a price", treatment, "次", undefined],
  ])("%s", (_, json, unit, price) => {
    expect(goods(json).unitPriceWithUnit(unit)).toBe(price);
  });

  test.each([
    ["盒", opened],
    ["片", opened],
    ["片", box],
    ["g", { ...herb, packagePrice: 3 }],
    ["次", treatment],
  ])("can be changed per %s, in a copy", (unit, json) => {
    const before = goods({ ...json, children: [{ id: "1" }] });
    // 0 is tried as well because it is falsy: a truthiness test on the new price would lose it.
    for (const unitPrice of [0, 1.25]) {
      const after = GoodsUtils.changeGoodsUnitPriceWithUnit(before, { unitPrice, unit });
      expect(after.unitPriceWithUnit(unit)).toBe(unitPrice);
      // A shallow copy would share its children with the original, and a later change to one would
      // show in both.
      expect(after.children?.[0]).not.toBe(before.children?.[0]);
    }
    // The comparison is with a newly built goods, as `before` itself would carry along any
    // accidental change.
    expect(before).toEqual(goods({ ...json, children: [{ id: "1" }] }));
  });

  // The herb shows 0.045 rather than 45 because its piece price takes precedence, and all three
  // decimals survive since it has no package unit.
  test.each<[object, string]>([
    [{ ...box, packagePrice: 12.345 }, "¥12.35/盒"],
    [{ pieceUnit: "g", packagePrice: 0.5 }, "¥0.50/g"],
    [{ pieceUnit: "g", piecePrice: 0.5 }, "¥0.50/g"],
    [{ ...herb, packagePrice: 45, piecePrice: 0.045 }, "¥0.045/g"],
    [{ packagePrice: 80 }, "¥80.00/次"],
  ])("is written with its unit: %o", (json, text) => {
    expect(goods(json).priceSpec).toBe(text);
  });
});

describe("the range of selling prices", () => {
  // With 25 % markup, cost 10 gives 10 × 125 × 0.01 = 12.5 and cost 20 gives 25; ten pieces to a
  // package make that 1.25 and 2.5 each.
  const costs = { minPackageCostPrice: 10, maxPackageCostPrice: 20, priceMakeupPercent: 25 };

  test.each<[string, object, [number, number], [number, number]]>([
    ["is cost plus markup", { ...opened, ...costs, pieceNum: 10 }, [12.5, 25], [1.25, 2.5]],
    ["has no prices of pieces that are not sold", { ...box, ...costs, pieceNum: 10 }, [12.5, 25], [0, 0]],
    [
      "is the record's own while a cost is unknown",
      { ...box, ...costs, maxPackageCostPrice: undefined, minPackagePrice: 3, maxPackagePrice: 4 },
      [3, 4],
      [0, 0],
    ],
    [
      "has five decimals at most",
      { ...opened, minPackagePrice: 10, maxPackagePrice: 20, pieceNum: 3 },
      [10, 20],
      [3.33333, 6.66667],
    ],
    [
      "has no noise",
      { ...opened, minPackageCostPrice: 1.1, maxPackageCostPrice: 2.3, priceMakeupPercent: 15, pieceNum: 1 },
      [1.265, 2.645],
      [1.265, 2.645],
    ],
    ["is 0 when nothing is known", opened, [0, 0], [0, 0]],
  ])("%s", (_, json, [minPackagePrice, maxPackagePrice], [minPiecePrice, maxPiecePrice]) => {
    expect(goods(json).purchasePriceRange()).toEqual({
      minPackagePrice,
      maxPackagePrice,
      minPiecePrice,
      maxPiecePrice,
    });
  });

  test("prices are shown as texts", () => {
    const record = goods({ ...opened, ...costs, pieceNum: 10 });
    expect(record.retailPriceRangeStr).toBe("￥12.50-￥25.00/盒");
    expect(record.dismountPriceRangeStr).toBe("￥1.25-￥2.50/片");
    expect(record.retailPricePureRange).toBe("12.50-25.00");
    // Both costs are now 10, so both ends become 12.50 and the text shrinks to one price; the
    // range is worked out anew on reading.
    record.maxPackageCostPrice = 10;
    expect(record.retailPricePureRange).toBe("12.50");
  });
});
