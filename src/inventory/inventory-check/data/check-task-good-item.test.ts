/*
 * Pins down how a stock check line sets its count against the books, how it tracks books that move
 * after the count, which line a goods gets when it is added again, and how saved sheets are read
 * back. Sheets pass through `JsonMapper`, so `perBatch` and `fromDraft` are exercised along with
 * the display getters. `counted` returns a new line, so the tests chain results.
 */
import { expect, test } from "vitest";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { GoodsInfo } from "@/data/goods/goods-info";
import { GoodsSubType, GoodsType } from "@/data/goods/goods-types";
import { linesToCount, nextLine } from "../utils/batch-lines";
import { InventoryCheckDetail } from "./check-detail";
import { CheckTaskGoodItem, SymbolSign, type TypedCount, withBooks } from "./check-task-good-item";

const tablets = JsonMapper.deserialize(GoodsInfo, { id: "g1", pieceNum: 10, packageUnit: "盒", pieceUnit: "片" });
/**
 * With equal units `countFields` asks for packages alone, so the typed 0 pieces leave no trace in
 * 3瓶.
 */
const bottles = JsonMapper.deserialize(GoodsInfo, { id: "g2", packageUnit: "瓶", pieceUnit: "瓶" });
/**
 * Without a package unit only pieces are asked for. They can be fractions: 1.23456 stays as typed,
 * while the change is rounded to 1.2346.
 */
const herb = JsonMapper.deserialize(GoodsInfo, {
  id: "g3",
  pieceNum: 1,
  pieceUnit: "g",
  type: GoodsType.medicine,
  subType: GoodsSubType.medicineChinese,
});
/**
 * An absent number was not typed, whereas 0 is a count: 0 and 0 must read 0盒0片 and lose the whole
 * 1盒.
 */
const pair = (packageCount?: number, pieceCount?: number): TypedCount => ({ packageCount, pieceCount });
const { add, negative, nolossNogain } = SymbolSign;

// Changes are worked out in pieces and split afterwards: 2盒3片 are 23 and 1盒5片 are 15, so 8 are
// lost; 30 against 17 loses 13, which is 1盒3片.
test.each([
  [tablets, pair(2, 3), pair(1, 5), negative, "1盒5片", "-8片"],
  [tablets, pair(3), pair(1, 7), negative, "1盒7片", "-1盒3片"],
  [tablets, pair(1, 5), pair(3), add, "3盒", "+1盒5片"],
  [tablets, pair(1), pair(undefined, 10), nolossNogain, "10片", "0盒"],
  [tablets, pair(1), pair(0, 0), negative, "0盒0片", "-1盒"],
  [bottles, pair(5), pair(3, 0), negative, "3瓶", "-2瓶"],
  [herb, pair(0, 0.3), pair(undefined, 0.1), negative, "0.1g", "-0.2g"],
  [herb, pair(0, 0), pair(0, 1.23456), add, "1.23456g", "+1.2346g"],
])("books and count give the gain or loss (%#)", (goods, books, count, sign, counted, change) => {
  const line = CheckTaskGoodItem.of(goods, books).counted(count);
  expect([line.stockChangeMessage.sign, line.currentStockDisplay, line.stockChangeDisplay]).toEqual([
    sign,
    counted,
    change,
  ]);
});

test("a line remembers through a draft what the books said at its count, until it is counted again", () => {
  const at = (packageCount: number, pieceCount = 0) =>
    CheckTaskGoodItem.of(tablets, { batchId: "a", packageCount, pieceCount });
  // The count was made at 30 pieces; the books then say 29, and later 25. The 30 must outlast both
  // updates, so the move is -5 and not -4.
  const moved = withBooks(withBooks([at(3).counted(pair(3))], [at(2, 9)]), [at(2, 5)]);
  const [line] = JsonMapper.copy(Object.assign(new InventoryCheckDetail(), { list: moved })).list;
  expect([line!.draftLastStockDisplay, line!.beforeStockDisplay, line!.draftStockChangeDisplay]).toEqual([
    "3盒",
    "2盒5片",
    "-5片",
  ]);
  expect([line!.currentStockDisplay, line!.isDraftStockChange]).toEqual(["3盒", true]);
  // A new count takes the present 2盒5片 as its base, so nothing has moved since.
  expect(line!.counted(pair(2, 5)).isDraftStockChange).toBe(false);
  expect(withBooks([at(3)], [at(2)])[0]!.isDraftStockChange).toBe(false);
});

test("the books of a sheet that was never a draft have moved only since it was written", () => {
  // Without draft figures `selectBatch` takes the 3盒 as the books at the count, so the move is 0
  // until today's 2盒 arrive. The numeric id still matches the text "12", because `compareKey`
  // builds a string.
  const batchs = [{ batchId: 12, packageCount: 1, beforePackageCount: 3 }];
  const sheet = JsonMapper.deserialize(InventoryCheckDetail, {
    list: [{ goods: tablets, batchId: null, batchs }] as never,
  });
  const today = CheckTaskGoodItem.of(tablets, { batchId: "12", packageCount: 2 });
  expect([sheet.list[0], withBooks(sheet.list, [today])[0]].map((line) => line!.draftStockChangeDisplay)).toEqual([
    "0盒",
    "-1盒",
  ]);
});

test("a goods that is added again offers what isn't counted, and never a second line for the same pieces", () => {
  const batches = [
    { batchId: "empty" },
    { batchId: "a", packageCount: 1, pieceCount: 6 },
    { batchId: "b", pieceCount: 7 },
  ];
  // One line for all batches: 16 and 7 pieces make 23, hence 2盒3片.
  const whole = nextLine(tablets, batches, [], false);
  expect([whole.batchId, whole.beforeStockDisplay]).toEqual([undefined, "2盒3片"]);
  const first = nextLine(tablets, batches, [], true).counted(pair(1));
  expect([first.batchId, nextLine(tablets, batches, [first], false).batchId]).toEqual(["a", "b"]);
  // A count for the whole goods leaves a single line, as batch lines beside it would cover the
  // same pieces again.
  expect(linesToCount(tablets, batches, [first]).map((line) => line.currentStockDisplay)).toEqual(["", "1盒", ""]);
  expect(linesToCount(tablets, batches, [whole.counted(pair(4))]).map((line) => line.currentStockDisplay)).toEqual([
    "4盒",
  ]);
});

test("a draft in the older form opens with its scope, its books and its trace codes, which travel on", () => {
  const codes = [{ no: "8100", count: 2 }];
  // The `batchId` on the entry itself marks it as a line, so it goes through `fromDraft`, which
  // keeps the matching batch and drops "13".
  const draft = JsonMapper.deserialize(InventoryCheckDetail, {
    __searchParams: { typeId: ["12"], customTypeId: [] },
    list: [
      {
        id: "line",
        goods: tablets,
        batchId: 12,
        packageCount: 3,
        traceableCodeList: codes,
        beforePackageCount: 2,
        _draftBeforePackageCount: 4,
        batchs: [{ batchId: "12", batchNo: "A", id: "entry" }, { batchId: "13" }],
        __batchInfo: { batchId: 12, packageCount: 2 },
      },
    ],
  });
  expect([draft.stockCheckScope, draft.list.length]).toEqual([{ typeIdList: ["12"], customTypeIdList: [] }, 1]);
  // The remembered 4盒 win over the 2盒 in `beforePackageCount`.
  expect([draft.list[0]!.draftLastStockDisplay, draft.list[0]!.currentStockDisplay]).toEqual(["4盒", "3盒"]);
  // The batch's id goes before the line's own, and `pieceNum` falls back to that of the goods.
  expect(draft.list[0]!.counted(pair(5)).toRequest()).toMatchObject({
    id: "entry",
    pieceNum: 10,
    packageCount: 5,
    traceableCodeList: codes,
  });
});
