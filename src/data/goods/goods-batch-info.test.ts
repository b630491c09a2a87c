/*
 * Checks how a batch built from JSON turns its total, reserved and service-sent counts into the
 * amounts that can be taken out and into display texts.
 */
import { expect, test } from "vitest";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { GoodsTypeId } from "@/data/goods/goods-types";
import { GoodsBatchInfo } from "./goods-batch-info";

const boxes = { pieceNum: 10, packageUnit: "盒", pieceUnit: "片" };
/**
 * Later keys win, so a case can replace a default, as `pieceNum: undefined` does.
 */
const batch = (json: object) => JsonMapper.deserialize(GoodsBatchInfo, { ...boxes, ...json });

// In the first case 34 pieces less 16 reserved leave 18, so 1 box and 8 pieces. In the second,
// packages and pieces fall back separately: the sent 3 stands beside a computed 5.
test.each([
  ["less what is locked", { packageCount: 3, pieceCount: 4, lockingPackageCount: 1, lockingPieceCount: 6 }, 1, 8],
  [
    "the service's count, but not its 0",
    { packageCount: 2, pieceCount: 5, outPackageCount: 3, outPieceCount: 0 },
    3,
    5,
  ],
  ["fractions of herbs", { pieceNum: 1, pieceCount: 12.5 }, 12, 0.5],
  ["without a package size", { pieceNum: undefined, pieceCount: 7, lockingPieceCount: 2 }, 5, 0],
  ["never less than nothing", { packageCount: 1, lockingPackageCount: 1, lockingPieceCount: 3 }, 0, 0],
])("what can leave the store: %s", (_, json, packages, pieces) => {
  const { outPackageCount, outPieceCount } = batch(json);
  expect([outPackageCount, outPieceCount]).toEqual([packages, pieces]);
});

test("for herbs only the service knows how much can be taken out", () => {
  const { medicineChinesePiece, medicineWest } = GoodsTypeId;
  const counted = batch({ packageCount: 2, pieceCount: 5 });
  // No count was sent, so a herb gets 0 although 5 loose pieces are free.
  expect(counted.comprehensiveOutPieceCount(medicineChinesePiece)).toBe(0);
  expect(counted.comprehensiveOutPieceCount(medicineWest)).toBe(5);
  expect(batch({ outPieceCount: 80 }).comprehensiveOutPieceCount(medicineChinesePiece)).toBe(80);
});

test("shows stock and reserved stock as texts", () => {
  const stocked = batch({ packageCount: 3, pieceCount: 4, lockingPackageCount: 1, lockingPieceCount: 6 });
  // The sellable counts are fields of their own, unset here.
  expect(stocked.displayStockInfo()).toBe("0盒");
  expect(stocked.displayStockInfo("canOut")).toBe("1盒8片");
  expect(stocked.displayStockInfo("total")).toBe("3盒4片");
  expect(stocked.displayLockTotalStock).toBe("1盒6片");
  expect(batch({}).displayLockTotalStock).toBe("0盒");
  // Without a package unit the reserve becomes pieces: 1 × 10 + 6.
  expect(batch({ ...stocked, packageUnit: undefined }).displayLockTotalStock).toBe("16片");
  expect(batch({ ...stocked, dispLockingGoodsCount: "2箱" }).displayLockTotalStock).toBe("2箱");
});
