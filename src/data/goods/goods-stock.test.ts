/*
 * Checks the stock arithmetic behind GoodsInfo by mapping small JSON records to goods and reading
 * the computed counts. Different counts are kept apart: what can be taken out is the total less
 * the locked part, while what can be sold comes from stockPackageCount and stockPieceCount if
 * either is sent. A line's demand is compared with the sellable stock unless the caller passes an
 * available amount or reserved batches. The tests share only constant records, which they spread
 * into new ones, so they can run in any order.
 */
import { describe, expect, test } from "vitest";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { GoodsInfo } from "./goods-info";
import { DispensingFormItemBatch } from "./goods-records";
import { GoodsSubType, GoodsType, PharmacyType } from "./goods-types";

const { medicine } = GoodsType;
/**
 * The mapper makes a real GoodsInfo, whose computed members the tests read; a plain object would
 * have none of them.
 */
const goods = (json: object): GoodsInfo => JsonMapper.deserialize(GoodsInfo, json);
const western = { type: medicine, subType: GoodsSubType.medicineWestern, packageUnit: "盒", pieceUnit: "片" };
const herb = { type: medicine, subType: GoodsSubType.medicineChinese, pieceUnit: "g" };

describe("stock that can be taken out", () => {
  // In pieces this is 3 × 10 + 5 = 35 in total and 1 × 10 + 8 = 18 locked. The 17 left split into
  // 1 package and 7 pieces, although subtracting packages and pieces separately would give 2 and
  // -3.
  const stock = {
    ...western,
    pieceNum: 10,
    packageCount: 3,
    pieceCount: 5,
    lockingPackageCount: 1,
    lockingPieceCount: 8,
  };

  // The last two numbers are packages and pieces. With 5 pieces and 8 locked, the remainder is -3
  // pieces, and the package count is lowered to -1 because not even zero whole packages are free.
  // At exactly -20 pieces nothing is left over, so -2 packages isn't lowered further.
  test.each<[string, object, number, number]>([
    ["is the total less what is locked", stock, 1, 7],
    ["is what the service says", { ...stock, availablePackageCount: 2, availablePieceCount: 4 }, 2, 4],
    ["is computed where the service says 0", { ...stock, availablePackageCount: 0, availablePieceCount: 0 }, 1, 7],
    ["is all in pieces for herbs", { ...herb, pieceNum: 1, pieceCount: 500, lockingPieceCount: 20 }, 0, 480],
    ["keeps the fractions of herbs", { ...herb, pieceNum: 1, pieceCount: 0.3, lockingPieceCount: 0.1 }, 0, 0.2],
    [
      "is below 0 when more is locked than there is",
      { ...western, pieceNum: 10, pieceCount: 5, lockingPieceCount: 8 },
      -1,
      -3,
    ],
    ["has whole packages below 0", { ...western, pieceNum: 10, packageCount: 1, lockingPackageCount: 3 }, -2, 0],
    ["is there without pieceNum", { ...western, packageCount: 7, lockingPackageCount: 2 }, 5, 0],
    ["is 0 for an empty record", {}, 0, 0],
  ])("%s", (_, json, packages, pieces) => {
    const { outPackageCount, outPieceCount } = goods(json);
    expect([outPackageCount, outPieceCount]).toEqual([packages, pieces]);
  });

  // The sent 4 survives under the name with two underscores, while the sent 0 gives way to the
  // computed 7. Mapping twice proves that copying a goods doesn't replace the sent 4 with the
  // computed 1.
  test("keeps the service's own count separately, also in a copy", () => {
    const copy = goods(goods({ ...stock, outPackageCount: 4, outPieceCount: 0 }));
    expect([copy.outPackageCount, copy.outPieceCount]).toEqual([1, 7]);
    expect([copy.__outPackageCount, copy.__outPieceCount]).toEqual([4, 7]);
  });
});

describe("stock that can be sold", () => {
  // Sold by the piece, this is 2 × 12 + 5 = 29; sold by the package it is 2, as the 5 loose pieces
  // don't make another one.
  const box = { ...western, pieceNum: 12, stockPackageCount: 2, stockPieceCount: 5 };

  // A sent stockPackageCount of 0 is a known value, so it wins over a total of 9; only a record
  // with neither sellable count falls back to the total.
  test.each<[string, object, string | undefined, number]>([
    ["whole packages", box, "盒", 2],
    ["packages only, unless they may be opened", box, "片", 2],
    ["all pieces of goods sold by the piece", { ...box, dismounting: 1 }, "片", 29],
    ["packages of the same", { ...box, dismounting: 1 }, "盒", 2],
    ["packages where a piece is called the same", { ...box, pieceUnit: "盒", dismounting: 1 }, "盒", 2],
    [
      "herbs in their one unit, whatever dismounting says",
      { ...herb, dismounting: 0, stockPieceCount: 80.5 },
      "g",
      80.5,
    ],
    ["the total where nothing else is sent", { ...western, packageCount: 3 }, "盒", 3],
    ["no more than the service lets go", { ...box, packageCount: 9, pieceCount: 9, stockPackageCount: 0 }, "盒", 0],
    ["no end of what is done", { type: GoodsType.treatment, subType: GoodsSubType.treatment }, "次", Infinity],
    ["no end of fees", { type: GoodsType.decoctionFee }, undefined, Infinity],
    ["the packages of a nursing item", { type: GoodsType.nurseProduct, packageCount: 4 }, "次", 4],
  ])("counts %s", (_, json, unit, count) => {
    expect(goods(json).stockCountWithUnit(unit)).toBe(count);
  });

  // A nursing item's packages are counted by stockCountWithUnit, yet the amount that can be sold
  // must stay unlimited, even for a record without any counts.
  test("doesn't limit the sale of services", () => {
    const nursing = goods({ type: GoodsType.nurseProduct });
    expect(nursing.hasStock).toBe(true);
    expect(nursing.canSellCountWithUnit("次")).toBe(Infinity);
  });

  test("can exist although nothing can be taken out", () => {
    // Both the total and the locked part come to 29 pieces, so nothing is free, but the sellable 2
    // packages and 5 pieces remain.
    const locked = goods({ ...box, packageCount: 2, pieceCount: 5, lockingPackageCount: 2, lockingPieceCount: 5 });
    expect([locked.hasStock, locked.hasInventoryStock]).toEqual([true, false]);
  });
});

// A missing noStocks counts as in stock. The id is tested first, so even goods that need no stock
// would fail without one.
test.each<[string, object, boolean]>([
  ["without an id", { ...western }, false],
  ["a medicine", { ...western, id: "1" }, true],
  ["a medicine that is used up", { ...western, id: "1", noStocks: true }, false],
  ["a treatment", { id: "1", noStocks: true, type: GoodsType.treatment }, true],
  ["nursing", { id: "1", noStocks: true, type: GoodsType.nurseProduct }, true],
])("in stock: %s", (_, json, inStock) => {
  expect(goods(json).inStock).toBe(inStock);
});

describe("the stock check of a line", () => {
  // Holds 2 × 12 + 6 = 30 pieces, the limit around which the rows below are set.
  const tablets = { ...western, dismounting: 1, pieceNum: 12, stockPackageCount: 2, stockPieceCount: 6 };

  // The demand lists unit, count and doses, then the available pieces before the available
  // packages, then the text's prefix and the pharmacy type. A dose count of 0 is taken as 1, so 31
  // pieces still fail. Plain floating point makes 0.1 × 3 slightly more than 0.3, so that row
  // fails if the product isn't rounded.
  test.each<[string, object, Parameters<GoodsInfo["stockInfo"]>, string | undefined]>([
    ["exactly enough", tablets, ["片", 30, 1], undefined],
    ["one piece short", tablets, ["片", 31, 1], "库存不足，剩余2盒6片"],
    ["short with its doses", tablets, ["盒", 1, 3], "库存不足，剩余2盒6片"],
    ["not counted in doses", tablets, ["片", 31, 0], "库存不足，剩余2盒6片"],
    ["nothing left", western, ["盒", 1], "库存不足，剩余0盒"],
    ["pieces of goods that are no longer sold by the piece", { ...tablets, dismounting: 0 }, ["片", 30], undefined],
    ["fractions that add up", { ...herb, stockPieceCount: 0.3 }, ["g", 0.1, 3], undefined],
    ["more than may go out", tablets, ["片", 10, 1, 4, 0, "缺货："], "缺货：剩余4片"],
    [
      "another pharmacy's goods",
      western,
      ["盒", 1, 1, undefined, undefined, undefined, PharmacyType.virtual],
      undefined,
    ],
    ["nursing", { type: GoodsType.nurseProduct }, ["次", 5], undefined],
  ])("%s", (_, json, demand, tips) => {
    expect(goods(json).stockInfo(...demand)).toEqual({ stockEnough: tips === undefined, tips });
  });

  test("counts the batches reserved for the line, even if nothing else is available", () => {
    // The reserve is 0.7 × 2 + 0.1 × 2 = 1.6, which exactly covers 0.8 × 2. Unrounded, the sum
    // would fall just below 1.6 and the line would be refused.
    const batches = [0.7, 0.1].map((unitCount) =>
      Object.assign(new DispensingFormItemBatch(), { unitCount, doseCount: 2 }),
    );
    // The two zeros say that nothing is available, so a pass can only come from the batches. The
    // empty prefix replaces the default one, which applies only to undefined.
    const check = (unitCount: number) => goods(herb).stockInfo("g", unitCount, 2, 0, 0, "", undefined, batches);
    expect(check(0.8).stockEnough).toBe(true);
    expect(check(0.9)).toEqual({ stockEnough: false, tips: "剩余1.6g" });
  });

  test("multiplies the goods in a package deal by the number of packages sold", () => {
    // composeUseDismounting selects the 10 pieces, so the 99 packages must have no effect;
    // counted, they would exceed the stock at once.
    const item = goods({ ...tablets, composeUseDismounting: 1, composePieceCount: 10, composePackageCount: 99 });
    expect(item.stockInfoForPackageItem(3).stockEnough).toBe(true);
    // The second argument multiplies as well: 10 × 2 × 2 = 40 exceeds 30, whereas 10 × 2 = 20
    // would have fitted.
    expect(item.stockInfoForPackageItem(2, 2)).toEqual({ stockEnough: false, tips: "剩余2盒6片" });
  });
});

test("two goods are equal if their line keys are, or without keys their ids", () => {
  const [a, b] = [goods({ id: "1" }), goods({ id: "1" })];
  expect(a.equals(b)).toBe(true);
  // Keys differ even for two objects with the same id, so comparing compareKey results can't
  // replace equals.
  expect(a.compareKey()).not.toBe(b.compareKey());
  a.keyId = "x";
  b.keyId = "y";
  expect(a.equals(b)).toBe(false);
  // Two goods with neither key nor id are different, though their undefined ids would match under
  // a plain comparison.
  expect(goods({}).equals(goods({}))).toBe(false);
});
