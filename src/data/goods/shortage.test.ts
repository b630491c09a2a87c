/*
 * Checks which lines of a sale or a dispensing are reported as short of stock, and by how much.
 * The lines are built from goods that the development service returns, and the shortages are then
 * calculated from its batches. Most tests compare only the name and message of each short line.
 * Before each test the host is reset and a pharmacist signs in.
 */
import { goodsId } from "@service/world/goods/example-goods";
import { Catalogue } from "@service/world/goods/goods";
import { Stock } from "@service/world/stock/stock";
import { signInAs, signOut } from "@testing/sign-in";
import { answerHttp, developmentService, resetHost } from "@testing/toolkit";
import { afterEach, beforeEach, expect, test } from "vitest";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { GoodsBatchInfo } from "@/data/goods/goods-batch-info";
import { GoodsAgent } from "./goods-agent";
import { BatchesInsufficientInventory, type ShortageLine, type ShortageOptions } from "./shortage";

beforeEach(async () => {
  resetHost();
  await signInAs("pharmacist");
});
afterEach(signOut);

/**
 * The line carries no batches, so it has to go into `needQueryStockGoods`, unless a test adds a
 * `batchList` itself.
 */
const line = async (key: Parameters<typeof goodsId>[0], unitCount: number, unit: string): Promise<ShortageLine> => {
  const [goodsInfo] = await GoodsAgent.searchGoodsByIds({ goodsIds: [goodsId(key)] });
  return { goodsInfo: goodsInfo!, unitCount, unit };
};
const tips = async (options: ShortageOptions) =>
  (await BatchesInsufficientInventory.batchInsufficientList(options)).map(({ name, tips }) => `${name}：${tips}`);

test("lines are short when the batches that they share run out", async () => {
  // three boxes with seven tablets each
  const needQueryStockGoods = [
    await line("atorvastatin", 8, "片"),
    await line("atorvastatin", 1, "盒"),
    await line("atorvastatin", 1, "盒"),
    await line("astragalus", 10, "g"),
    await line("acupuncture", 99, "次"),
    await line("azithromycin", 1, "盒"),
  ];
  const options = { needQueryStockGoods, type: "charge" } as const;
  // Of 21 tablets, the first line takes 8 and leaves 13. The next takes a full box and leaves 6,
  // which is no longer a box, so the third line lacks one. The azithromycin has no batch at all
  // and lacks its whole quantity.
  expect(await tips(options)).toEqual([
    "阿托伐他汀钙片：批次库存不足，收费还差1盒",
    "阿奇霉素片：批次库存不足，收费还差1盒",
  ]);

  // A second call gives the same result, because what the lines use up is tracked per call.
  const [short, none] = await BatchesInsufficientInventory.batchInsufficientList(options);
  expect(short).toMatchObject({
    specification: "20mg*7片/盒",
    manufacture: "青山制药",
    batchId: short!.batchList![0]!.batchId,
  });
  expect(none!.batchList).toEqual([]);
  // without a batch there is no stock to correct
  expect(await BatchesInsufficientInventory.batchInsufficientListForAutoCheck(options)).toEqual([
    expect.objectContaining({ batchId: short!.batchId, beforePackageCount: 3, packageCount: 4, pieceCount: 0 }),
  ]);
});

test("reserved stock is there for the sheet that is dispensed, but not for another sale", async () => {
  const { world } = await developmentService();
  const goods = world.store(Catalogue).find(goodsId("atorvastatin"))!;
  // The lock is in pieces: 21 tablets are all three boxes.
  world.store(Stock).lock("sheet", { clinicId: "clinic-riverside", pharmacyNo: 0 }, [{ goods, pieces: 21 }]);
  const boxes = async (count: number) => [await line("atorvastatin", count, "盒")];
  expect(await tips({ needQueryStockGoods: await boxes(3), type: "pharmacy" })).toEqual([]);
  expect(await tips({ needQueryStockGoods: await boxes(4), type: "pharmacy" })).toEqual([
    "阿托伐他汀钙片：批次库存不足，发药还差1盒",
  ]);
  // Before the payment, reserved stock doesn't count, so even one box is missing.
  expect(await tips({ needQueryStockGoods: await boxes(1), type: "charge" })).toEqual([
    "阿托伐他汀钙片：批次库存不足，收费还差1盒",
  ]);
});

test("nothing is reported as short if the service doesn't list batches", async () => {
  const needQueryStockGoods = [await line("atorvastatin", 99, "盒")];
  // Replace the answers only after the line is built, since building it asks the service for the
  // goods.
  answerHttp(() => ({ text: JSON.stringify({ data: {} }) }));
  expect(await tips({ needQueryStockGoods, type: "charge" })).toEqual([]);
});

test("a line with a fixed batch takes from no other", async () => {
  const { items } = await GoodsAgent.searchGoodInfoWithBatch({ goodsIds: [goodsId("paracetamol")] });
  const batchList = items!.map((item) => JsonMapper.deserialize(GoodsBatchInfo, item));
  // With its batches attached, the line goes into `goodsInfoList` and nothing more is loaded. The
  // first batch covers 8 of the 10 boxes.
  const bound = { ...(await line("paracetamol", 10, "盒")), batchList, batchId: batchList[0]!.batchId };
  expect(await tips({ goodsInfoList: [bound], type: "pharmacy" })).toEqual([
    "对乙酰氨基酚片：批次库存不足，发药还差2盒",
  ]);
  // Without the fixed batch, the same line may draw on the other batches too, and they cover the 2
  // missing boxes.
  expect(await tips({ goodsInfoList: [{ ...bound, batchId: undefined }], type: "pharmacy" })).toEqual([]);
});
