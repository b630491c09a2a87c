/*
 * Drives the service's goods routes to check who may change a price, within which limits, and how
 * a branch's prices relate to those of its chain. A test signs in as a clinic's manager or as the
 * stock keeper, saves changes on top of the record just read, and looks at the rejection or at
 * what the clinics read afterwards. Where the session isn't enough, a test sets the stage in the
 * service's world directly, by replacing a permission getter or changing a store, so that has to
 * happen before the save it affects.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { SubClinicPricePriceMode } from "../../../src/data/goods/goods-codes";
import { PermittedTo } from "../../../src/data/settings/setting-codes";
import { createService, type Service } from "../../app";
import type { Json } from "../../http";
import { signIn } from "../../testing";
import { type GoodsKey, goodsId } from "../../world/goods/example-goods";
import { Catalogue } from "../../world/goods/goods";
import { PriceChanges } from "../../world/goods/price-changes";
import { type ClinicKey, exampleClinics, examplePeople } from "../../world/people/example-people";
import { People } from "../../world/people/people";
import { dataPermissionsOf } from "../people/data-permissions";

let service: Service;
// The tests change prices, packages and a switch in the service's world, so they start from a new
// service instead of from each other's results.
beforeEach(() => {
  service = createService({ log: () => undefined });
});
// Takes the getter mocks off the permission settings again, so that the rights given in one test
// don't reach the next.
afterEach(() => vi.restoreAllMocks());

const manager = (clinic: ClinicKey) => signIn(service, "manager", clinic);
const read = (clinic: ClinicKey, goods: GoodsKey) => manager(clinic).get(`goods/${goodsId(goods)}`);
/**
 * The route takes a whole record, so the changes are laid over the one read before. A change given
 * as undefined still replaces the value read, which is how the tests below clear a price.
 */
async function save(api: ReturnType<typeof signIn>, goods: GoodsKey, changes: Json): Promise<Json> {
  const path = `goods/${goodsId(goods)}`;
  return api.put(path, { ...(await api.get(`${path}?withMemberTypeInfo=1`)), ...changes });
}
const markup = (priceMakeupPercent: number) => ({
  priceType: SubClinicPricePriceMode.purchaseMarkup,
  priceMakeupPercent,
});

// A row breaks one rule each. The message need only contain the given text, so part of it is
// enough. The first price, 15.37, is one cent above the highest allowed one, 15.36. The riverside
// markup of 20 lies inside the range of 0 to 150, so it's the clinic that is refused there and not
// the number.
test.each<[ClinicKey, GoodsKey, Json, string]>([
  ["riverside", "amoxicillin", { packagePrice: 15.37 }, "零售价不能高于最高售价 (￥15.36)"],
  ["riverside", "amoxicillin", { piecePrice: 0.42 }, "拆零价不能低于最低售价"],
  ["riverside", "astragalus", { piecePrice: 0.15 }, "零售价不能高于最高售价"],
  ["riverside", "amoxicillin", { packagePrice: null }, "请输入零售价"],
  ["riverside", "amoxicillin", markup(20), "只能由总部修改"],
  ["headOffice", "amoxicillin", markup(151), "加成率应在0%至150%之间"],
  ["headOffice", "ibuprofen", { packagePrice: 19 }, "未完成的调价单"],
  ["headOffice", "budesonide", { packagePrice: 19 }, "审批中"],
])("%s can't save %s with %j", async (clinic, goods, changes, message) => {
  await expect(save(manager(clinic), goods, changes)).rejects.toThrow(message);
});

test("without the price right all but the prices can be changed, the package too", async () => {
  const clinic = service.world.store(People).clinic(exampleClinics.riverside.clinicId)!;
  const right = dataPermissionsOf(clinic).inventory.goodsAdjustPriceConfig;
  // The right is read through a getter, so the mock has to replace the getter. The stock keeper is
  // no manager and loses the price right by this.
  vi.spyOn(right, "goodsAdjustPrice", "get").mockReturnValue(PermittedTo.isManager);
  const keeper = signIn(service, "stockKeeper");
  const special = { multiPriceList: [{ memberTypeId: "gold", discountType: 1, discountValue: 1 }] };
  // Stopping the sale and setting a price for members count as price changes too and need the same
  // right.
  for (const changes of [{ packagePrice: 13 }, { isSell: 0 }, special])
    await expect(save(keeper, "amoxicillin", changes)).rejects.toThrow("403");
  // The new package price is 32 × 0.4 = 12.8. `force` passes the question that a change of package
  // raises while there is stock.
  const repacked = { pieceNum: 32, piecePrice: 0.4, force: true };
  expect(await save(keeper, "amoxicillin", repacked)).toMatchObject({ packagePrice: 12.8, piecePrice: 0.4 });
});

test("prices and archives have rights of their own", async () => {
  const clinic = service.world.store(People).clinic(exampleClinics.riverside.clinicId)!;
  const { goodsArchivesConfig, goodsAdjustPriceConfig } = dataPermissionsOf(clinic).inventory;
  vi.spyOn(goodsArchivesConfig, "goodsArchives", "get").mockReturnValue(PermittedTo.isManager);
  vi.spyOn(goodsAdjustPriceConfig, "goodsAdjustPrice", "get").mockReturnValue(PermittedTo.mustReserveEmployee);
  vi.spyOn(goodsAdjustPriceConfig, "employees", "get").mockReturnValue([
    { id: examplePeople.stockKeeper.id, name: "" },
  ]);
  const keeper = signIn(service, "stockKeeper");
  // The keeper has the price right but not the one for archives. The save goes through with the
  // new price, and the remark is dropped without an error.
  const saved = await save(keeper, "amoxicillin", { packagePrice: 13, remark: "新价" });
  expect([saved.packagePrice, saved.remark]).toEqual([13, undefined]);
});

test("a branch may have a markup of its own, within the chain's range, and its price follows the cost", async () => {
  await save(manager("headOffice"), "amoxicillin", markup(100));
  await expect(save(manager("lakeside"), "amoxicillin", markup(151))).rejects.toThrow("加成率应在0%至150%之间");
  await save(manager("lakeside"), "amoxicillin", markup(50));
  const chain = await read("riverside", "amoxicillin");
  expect(chain.priceMakeupPercent).toBe(100);
  const own = await read("lakeside", "amoxicillin");
  // The price of 10.35 is a cost of 6.90 with the branch's 50% on top, while riverside stays with
  // the chain's 100%.
  expect([own.priceMakeupPercent, own.packagePrice]).toEqual([50, 10.35]);
  const { world } = service;
  // One new cost moves both clinics, each by its own markup: 10 × 1.5 = 15 and 10 × 2 = 20.
  world.store(Catalogue).followCost(world.store(Catalogue).find(goodsId("amoxicillin"))!, 10);
  expect([await read("lakeside", "amoxicillin"), await read("riverside", "amoxicillin")]).toMatchObject([
    { packagePrice: 15 },
    { packagePrice: 20 },
  ]);
});

test("a branch that may not set prices keeps its other rights, and none sets tax rates", async () => {
  service.world.store(PriceChanges).subClinicPrice.subSetPrice = 0;
  await expect(save(manager("lakeside"), "amoxicillin", { packagePrice: 13 })).rejects.toThrow("不支持门店自主定价");
  // The saved record contains the prices as they were read. Unchanged prices pass although the
  // branch may not set any, and the tax rate is left out of the answer without an error.
  const saved = await save(manager("lakeside"), "amoxicillin", { remark: "已核对", outTaxRat: 1 });
  expect([saved.remark, saved.outTaxRat]).toEqual(["已核对", undefined]);
});

test("a branch's own price follows what the head office makes of the package", async () => {
  // The branch gets neither the head office's 1.07 nor a package price for the old size: its own
  // 1.15 × 12 pieces gives 13.8.
  await save(manager("headOffice"), "amoxicillin", { pieceNum: 12, piecePrice: 1.07, force: true });
  expect(await read("lakeside", "amoxicillin")).toMatchObject({ packagePrice: 13.8, piecePrice: 1.15 });

  // The branch has only a package price here. When the chain allows single pieces, the branch's
  // piece price comes from its own 30 and not from the chain's 5. The division needn't end at
  // whole cents, hence the comparison with a tolerance.
  await save(manager("lakeside"), "cefixime", { packagePrice: 30, piecePrice: undefined, dismounting: 0 });
  const { pieceNum } = await save(manager("headOffice"), "cefixime", { dismounting: 1, piecePrice: 5 });
  expect((await read("lakeside", "cefixime")).piecePrice).toBeCloseTo(30 / pieceNum);

  // A markup set by the chain replaces the branch's fixed price.
  const { packagePrice } = await save(manager("headOffice"), "amoxicillin", markup(100));
  expect((await read("lakeside", "amoxicillin")).packagePrice).toBe(packagePrice);
});

test("a branch that stopped selling a goods doesn't give it away once the chain sells it again", async () => {
  // The branch leaves no price of its own behind, so the later read must fall back to the chain's
  // 14.
  await save(manager("lakeside"), "amoxicillin", { isSell: 0, packagePrice: undefined, piecePrice: undefined });
  await save(manager("headOffice"), "amoxicillin", { isSell: 1, packagePrice: 14 });
  expect((await read("lakeside", "amoxicillin")).packagePrice).toBe(14);
});
