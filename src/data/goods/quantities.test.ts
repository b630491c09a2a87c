/*
 * Checks the arithmetic on stock quantities: converting between packages and pieces, adding and
 * multiplying decimals, and deciding which quantities can exist. The conversions run in both
 * directions, so a total that is split must come back unchanged. The last test feeds the same
 * goods to `canExist` and to `countFormat`, so that the check of a finished number and the filter
 * while typing can't drift apart.
 */
import { expect, test } from "vitest";
import { GoodsSubType, GoodsType } from "./goods-types";
import { add, canExist, countFormat, multiply, splitPieces, subtract, toPieces } from "./quantities";

test.each([
  // columns: pieces, pieceNum, packageCount, pieceCount
  [24, 12, 2, 0],
  [25, 12, 2, 1],
  [11, 12, 0, 11],
  [0, 12, 0, 0],
  [7, 1, 7, 0],
  // grams of herbs, and packages with a fractional content
  [12.5, 1, 12, 0.5],
  [0.3, 0.1, 3, 0],
  [7.1, 2.5, 2, 2.1],
  // differences of a stock check that found less than recorded
  [-25, 12, -2, -1],
  [-24, 12, -2, 0],
  [1_000_000_007, 100, 10_000_000, 7],
])(
  "%d pieces, %d to a package, are %d packages and %d pieces, and back",
  (pieces, pieceNum, packageCount, pieceCount) => {
    expect(splitPieces(pieces, pieceNum)).toEqual({ packageCount, pieceCount });
    expect(toPieces(packageCount, pieceCount, pieceNum)).toBe(pieces);
  },
);

test("splitting into packages loses no piece, whatever the size of a package", () => {
  for (const pieceNum of [1, 3, 7, 12, 0.5, 0.7, 2.25]) {
    // Counting in whole tenths keeps the steps exact; adding 0.1 again and again would pile up
    // rounding errors and test other numbers than intended.
    for (let tenths = -500; tenths <= 500; tenths++) {
      const pieces = tenths / 10;
      const { packageCount, pieceCount } = splitPieces(pieces, pieceNum);
      expect(toPieces(packageCount, pieceCount, pieceNum), `${pieces} by ${pieceNum}`).toBe(pieces + 0);
      expect(Number.isInteger(packageCount) && Math.abs(pieceCount) < pieceNum, `${pieces} by ${pieceNum}`).toBe(true);
    }
  }
});

test("missing or invalid counts are 0", () => {
  expect(toPieces(undefined, 5, 10)).toBe(5);
  expect(toPieces(3, null, undefined)).toBe(3);
  expect(splitPieces(5, undefined)).toEqual({ packageCount: 5, pieceCount: 0 });
  // A package size of 0 is treated as 1, like a missing one, which avoids a division by zero.
  expect(splitPieces(5, 0)).toEqual({ packageCount: 5, pieceCount: 0 });
  expect(add(Number.NaN, 1)).toBe(1);
});

test("sums and products are exact for decimal numbers", () => {
  // `toBe` allows no tolerance: plain addition gives 0.30000000000000004 here and would fail.
  expect(add(0.1, 0.2)).toBe(0.3);
  expect(add(0.7, 0.1)).toBe(0.8);
  expect(subtract(0.3, 0.1)).toBe(0.2);
  expect(multiply(1.1, 3)).toBe(3.3);
  expect(multiply(0.035, 7, 14)).toBe(3.43);
});

const medicine = { type: GoodsType.medicine, subType: GoodsSubType.medicineWestern };
const tablets = { ...medicine, pieceNum: 24, pieceUnit: "片", packageUnit: "盒", dismounting: 1 };
const closed = { ...tablets, dismounting: 0 };
/**
 * Piece and package share one unit, so the unit can't mark a loose piece, and only whole numbers
 * pass unless `held` permits a fraction.
 */
const ampoules = { ...medicine, pieceNum: 1, pieceUnit: "支", packageUnit: "支", dismounting: 0 };
const herbs = { type: GoodsType.medicine, subType: GoodsSubType.medicineChinese, pieceUnit: "g" };
const tea = { ...closed, type: GoodsType.goods, pieceUnit: "g", packageUnit: "罐", dismounting: 1 };

test.each([
  ["tablets", { goods: tablets, unit: "片" }, [1, 30], [3.5, 0.5]],
  ["packages that may be opened", { goods: tablets, unit: "盒" }, [2, 0.5, 1.25], [0.3, 0.01]],
  ["packages that may not", { goods: closed, unit: "盒" }, [2], [0.5, 0.3]],
  ["packages of seven", { goods: { ...tablets, pieceNum: 7 }, unit: "盒" }, [4], [1.5, 0.14]],
  ["what is weighed", { goods: herbs, unit: "g" }, [7.5, 0.25], []],
  ["loose goods", { goods: tea, unit: "g" }, [12.5], []],
  ["half an ampoule that was given", { goods: ampoules, unit: "支", held: 2.5 }, [2.5, 0.5, 1], [0.3, 2.4, 3.5]],
  ["treatments", { goods: { type: GoodsType.treatment }, unit: "次" }, [3], [1.5]],
])("of %s, only what exists passes, also while it is typed", (_name, counted, possible, impossible) => {
  const format = countFormat(counted);
  // Types the number key by key; a refused key leaves the text as it was. For 1.25 boxes of 24,
  // "1.2" must pass although it makes 28.8 tablets, because 1.25 makes 30.
  const typed = (count: number) => [...String(count)].reduce((text, key) => format(text, text + key), "");
  expect(possible.filter((count) => !canExist(count, counted) || Number(typed(count)) !== count)).toEqual([]);
  // A refused digit leaves a smaller number: 3.5 tablets end as "3.", which reads as 3.
  expect(impossible.filter((count) => canExist(count, counted) || Number(typed(count)) >= count)).toEqual([]);
});
