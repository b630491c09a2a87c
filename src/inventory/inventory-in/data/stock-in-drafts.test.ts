/*
 * Checks the arithmetic of stock-in lines and the keeping of drafts on the device. The line tests
 * build a line from plain data and read its computed counts, costs and return amounts. The draft
 * tests sign in first, then work through the one shared draft manager, going from saving to
 * listing, loading and removing, and end with an index that can't be parsed.
 */
import { signInAs } from "@testing/sign-in";
import { expect, test, vi } from "vitest";
import { PathUtils } from "@/base-business/path-utils";
import { FileUtils } from "@/common-base-module/file-utils";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { InventoryInDraftManage, inventoryInTypeScanDraftFileName } from "./inventory-in-draft-manage";
import { InventoryInDetailStatus } from "./stock-in-codes";
import { InventoryDraft } from "./stock-in-drafts";
import { InventoryInSheetPageDetailsItem } from "./stock-in-orders";

/**
 * Deserializing gives a real class instance, so the getters work. A `pieceNum` passed in lands on
 * the line and leaves the 10 of the goods alone.
 */
const lineOf = (line: object) =>
  JsonMapper.deserialize(InventoryInSheetPageDetailsItem, {
    goods: { packageUnit: "盒", pieceUnit: "片", pieceNum: 10 },
    ...line,
  });

test("a line's count and cost", () => {
  expect(lineOf({ useUnit: "片", useCount: 30 }).countWithPackageUnit).toBe(3);
  // The line's own package size goes before that of the goods: 30 / 15 = 2.
  expect(lineOf({ useUnit: "片", useCount: 30, pieceNum: 15 }).countWithPackageUnit).toBe(2);
  // A unit that is neither the package nor the piece counts as 0 packages.
  expect(lineOf({ useUnit: "瓶", useCount: 30 }).countWithPackageUnit).toBe(0);
  // Prices with a fraction are rounded to five decimals: 0.000015 × 100000 = 1.5, rounded to 2,
  // gives 0.00002. A whole price skips the rounding.
  const costs = [
    [0.1, 3],
    [0.35, 3],
    [0.000015, 1],
    [3, 0.3333],
  ].map(([useUnitCostPrice, useCount]) => lineOf({ useUnitCostPrice, useCount }).calCostPriceTotal);
  expect(costs).toEqual([0.3, 1.05, 0.00002, 0.9999]);
  expect(lineOf({}).calCostPriceTotal).toBe(0);
  expect(lineOf({ packageCount: 2, pieceCount: 10 }).currentStockDisplay).toBe("2盒10片");
  expect(lineOf({}).returnLeftStockDisplay).toBe("0盒");
});

test("what went back earlier isn't counted when the rest goes back too", () => {
  const earlier = { returnPackageCount: 4, returnPieceCount: 0 };
  const line = lineOf({ useUnit: "盒", returnLeft: 6, ...earlier });
  line.countReturnLeft();
  // The earlier 0 pieces must be cleared, since `returnCount` takes pieces first and would give 0
  // instead of 6.
  expect([line.returnCount, line.returnPackageCount, line.returnPieceCount]).toEqual([6, 6, undefined]);
});

test("goods go back in today's units when theirs got other names since the delivery", () => {
  const delivered = (useCount: number, packageCount: number, pieceCount: number) => {
    // "包" is neither unit of the goods, so the stock counts decide: 2 packages and 5 pieces are 25
    // pieces. A `useCount` of 25 therefore means pieces, 2.5 means packages.
    const line = lineOf({ useUnit: "包", useCount, packageCount, pieceCount, returnLeft: 1 });
    line.countReturnLeft();
    return [line.returnPackageCount, line.returnPieceCount];
  };
  expect([delivered(2.5, 2, 5), delivered(25, 2, 5)]).toEqual([
    [1, undefined],
    [undefined, 1],
  ]);
});

test("drafts on this device come back as they were left, last saved first", async () => {
  await signInAs("stockKeeper");
  const manager = InventoryInDraftManage.inventoryInDraftManageInstance;
  expect(await manager.getAllDrafts()).toEqual([]);
  const draft = (id: string) =>
    JsonMapper.deserialize(InventoryDraft, {
      __draftId: id,
      status: InventoryInDetailStatus.onlineDraft,
      supplier: { id: "s", name: "江南医药配送" },
      medicines: [{ useCount: 2, useUnitCostPrice: 0.15, expiredTime: new Date(0) }],
    });
  // Saving "a" again moves it to the front without listing it twice.
  for (const id of ["a", "b", "a"]) await manager.saveDraft(draft(id));
  const all = await manager.getAllDrafts();
  expect(all.map(({ __draftId, status }) => [__draftId, status])).toEqual([
    ["a", -20],
    ["b", -20],
  ]);
  expect(all[0]!.toInventoryInListRows()).toMatchObject({ amount: 0.3, supplier: "江南医药配送", status: -20 });
  const loaded = await manager.loadInventoryInDraft("a");
  // The listing reports status -20, yet the opened draft still has its own `onlineDraft`.
  expect(loaded).toEqual(draft("a"));
  expect(loaded.toInventoryReq(false)).toMatchObject({ supplierId: "s", list: [{ expiryDate: new Date(0) }] });

  const announce = vi.fn();
  manager.draftObserver.subscribe(announce);
  await manager.removeDraft("unknown");
  expect(announce).not.toHaveBeenCalled();
  // Only the next deletion fails; the removal is still announced, and "a" no longer opens.
  vi.spyOn(FileUtils, "deleteFile").mockRejectedValueOnce(new Error("busy"));
  await manager.removeDraft("a");
  expect(announce).toHaveBeenCalledOnce();
  expect(await manager.loadInventoryInDraft("a")).toMatchObject({
    __draftId: inventoryInTypeScanDraftFileName,
    clinicId: "clinic-riverside",
    medicines: [],
  });
});

test("a damaged index doesn't keep the draft that is scanned into from opening", async () => {
  await signInAs("manager", "lakeside");
  const manager = InventoryInDraftManage.inventoryInDraftManageInstance;
  const directory = `${await PathUtils.getInventoryDir()}/stock_in`;
  await FileUtils.createDir(directory);
  await FileUtils.writeAsString(`${directory}/index.json`, '{"allDra');
  const open = () => manager.loadInventoryInDraft(inventoryInTypeScanDraftFileName);
  expect(await open()).toMatchObject({ medicines: [] });
  // The index is still cut short here, so the lines must come from the draft's own file.
  await FileUtils.writeAsString(`${directory}/scan.dat`, '{"medicines":[{"useCount":2}]}');
  expect(await open()).toMatchObject({ medicines: [{ useCount: 2 }] });
});
