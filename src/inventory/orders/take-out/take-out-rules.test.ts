/*
 * Checks the conversion between a line's counts and the single unit of the dialog, and the limits
 * on what can be taken out.
 */
import { expect, test } from "vitest";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { GoodsBatchInfo } from "@/data/goods/goods-batch-info";
import { GoodsInfo } from "@/data/goods/goods-info";
import { GoodsSubType, GoodsType } from "@/data/goods/goods-types";
import { availablePieces, countsOf, unitCountOf } from "./take-out-rules";

const goods = (members: object) => JsonMapper.deserialize(GoodsInfo, { type: GoodsType.medicine, ...members });
const tablets = goods({ packageUnit: "盒", pieceUnit: "片", pieceNum: 10 });
const herb = goods({ subType: GoodsSubType.medicineChinese, packageUnit: "g", pieceUnit: "g", pieceNum: 1 });

// In the third case, 1 package and 4 pieces become 14 pieces: the split may change, but not the
// amount. The herb has the same name for both units, and its quantity must still end up in
// `pieceCount`.
test.each([
  [tablets, { packageCount: 2 }, "盒", { packageCount: 2, pieceCount: 0 }],
  [tablets, { packageCount: 0, pieceCount: 4 }, "片", { packageCount: 0, pieceCount: 4 }],
  [tablets, { packageCount: 1, pieceCount: 4 }, "片", { packageCount: 0, pieceCount: 14 }],
  [herb, { pieceCount: 2.5 }, "g", { packageCount: 0, pieceCount: 2.5 }],
])("a line that is opened and confirmed keeps its amount (%#)", (goods, line, unit, counts) => {
  const typed = unitCountOf(goods, line);
  expect([typed.unit, countsOf(goods, typed)]).toEqual([unit, counts]);
});

test("expired goods are only available if their batch is chosen, and reserved ones never", () => {
  const batches = [
    { batchId: "expired", pieceNum: 10, packageCount: 5, lockingPackageCount: 1, stockPackageCount: 0 },
    { batchId: "fresh", pieceNum: 10, packageCount: 2, stockPackageCount: 2 },
    // the same in another store room
    { batchId: "fresh", pieceNum: 10, packageCount: 1, stockPackageCount: 1 },
  ].map((batch) => JsonMapper.deserialize(GoodsBatchInfo, batch));
  // Without a batch, the stock counts give 0 + 20 + 10 = 30. The expired batch has 5 packages with
  // 1 locked, which leaves 40 pieces. The fresh one is added up over both rooms, and an unknown
  // batch gives 0.
  const limits = [undefined, "expired", "fresh", "gone"].map((batchId) => availablePieces(tablets, batches, batchId));
  expect(limits).toEqual([30, 40, 30, 0]);
});
