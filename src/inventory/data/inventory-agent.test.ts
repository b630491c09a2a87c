/*
 * Checks the stock requests of `InventoryAgent` against the service's example data: paging,
 * sorting, warnings, batches, the remembered store room and stock checks. Each test signs in
 * before its first request, as the answers depend on the employee's clinic. Expected figures such
 * as 43 packages are those of the example data, so a change there has to be followed here.
 */
import { goodsId } from "@service/world/goods/example-goods";
import { exampleClinics } from "@service/world/people/example-people";
import { signInAs } from "@testing/sign-in";
import { subDays } from "date-fns";
import { expect, test } from "vitest";
import { PharmacyListItem } from "@/data/goods/pharmacy";
import { OrderByType, WarnType } from "@/data/goods/stock-codes";
import { InventoryAgent } from "./inventory-agent";
import { InventoryInPublisher } from "./inventory-events";

test("goods in stock are loaded page by page, with the totals of all pages", async () => {
  await signInAs("stockKeeper");
  const first = await InventoryAgent.getGoodsInventoryInfo({ limit: 5, onlyStock: 1 });
  const second = await InventoryAgent.getGoodsInventoryInfo({
    limit: 5,
    offset: 5,
    onlyStock: 1,
    noNeedCalSummeryInfo: 1,
  });
  expect([first.rows!.length, second.rows!.length]).toEqual([5, 5]);
  // Offset 5 has to start right after the first page, so no goods may appear on both.
  expect(second.rows!.some(({ id }) => first.rows!.some((goods) => goods.id === id))).toBe(false);
  expect(first.totalPrice!).toBeGreaterThan(first.totalCostPrice!);
  expect(first.saleCount!).toBeLessThanOrEqual(first.total!);
  // The second request said that the sums are already known, so a caller has to keep those of the
  // first page.
  expect(second.totalPrice).toBeUndefined();

  const [goods] = (await InventoryAgent.getGoodsInventoryInfo({ keyword: "对乙酰氨基酚片" })).rows!;
  expect(goods).toMatchObject({ id: goodsId("paracetamol"), packageCount: 43, stockPackageCount: 38 });
});

test("goods can be sorted by each figure and filtered by warnings", async () => {
  await signInAs("stockKeeper");
  const list = async (query: object) => (await InventoryAgent.getGoodsInventoryInfo({ limit: 500, ...query })).rows!;
  // `flatMap` drops goods without a figure, since an empty array adds nothing, but keeps a 0.
  const profits = (await list({ orderBy: OrderByType.profitRat, orderType: "desc", onlyStock: 1 })).flatMap(
    ({ profitRat }) => profitRat ?? [],
  );
  expect(profits.length).toBeGreaterThan(5);
  // `sort` works in place; without the copy the list would be compared with itself and always
  // pass.
  expect(profits).toEqual([...profits].sort((a, b) => b - a));
  const expiring = await list({ warningType: WarnType.expired });
  expect(expiring.map(({ id }) => id)).toContain(goodsId("paracetamol"));
  expect(expiring.length).toBeLessThan((await list({})).length);
});

test("a clinic sees the batches of one pharmacy; a head office those of all clinics or of its own store room", async () => {
  const id = goodsId("isatis", "lakeside");
  const batches = async (pharmacyNo: number, clinicId?: string) =>
    (await InventoryAgent.getGoodsInfoBatches(id, false, clinicId, pharmacyNo))!;
  await signInAs("manager", "lakeside");
  const packages = [await batches(0), await batches(1)].map((rows) =>
    rows.map(({ outPackageCount }) => outPackageCount),
  );
  expect(packages).toEqual([[25], [15]]);
  await signInAs("manager", "headOffice");
  // For a head office the pharmacy number only filters batches of its own clinic, so those of
  // other clinics remain although 1 was asked for.
  const clinics = new Set((await batches(1)).map(({ clinicId }) => clinicId));
  expect(clinics.size).toBeGreaterThan(1);
  // With several rooms in one clinic, the agent itself has to drop the other room's batches,
  // because a head office's request carries no pharmacy number.
  const ownRooms = await Promise.all([0, 1].map((no) => batches(no, exampleClinics.headOffice.clinicId)));
  expect(ownRooms.map((rows) => rows.map(({ pharmacyNo }) => pharmacyNo))).toEqual([[0], [1]]);
  const inOneClinic = await InventoryAgent.getGoodsInventoryInfo({ keyword: "板蓝根", clinicId: "clinic-lakeside" });
  const inAll = await InventoryAgent.getGoodsInventoryInfo({ keyword: "板蓝根" });
  expect(inAll.rows![0]!.packageCount!).toBeGreaterThan(inOneClinic.rows![0]!.packageCount!);
});

test("the chosen store room is remembered for the clinic", async () => {
  await signInAs("stockKeeper");
  let reloads = 0;
  const subscription = InventoryInPublisher.subscribe(() => reloads++);
  InventoryAgent.setCurrentPharmacy(Object.assign(new PharmacyListItem(), { no: 1, name: "中药房" }));
  expect(InventoryAgent.getCurrentPharmacy()).toMatchObject({ no: 1, name: "中药房" });
  InventoryAgent.setCurrentPharmacy(undefined);
  // Each call of `setCurrentPharmacy` emits once, also the one that clears the choice, which makes
  // 2.
  expect([InventoryAgent.getCurrentPharmacy(), reloads]).toEqual([undefined, 2]);
  subscription.unsubscribe();
});

test("stock checks can be searched by day and goods, and show the differences", async () => {
  await signInAs("stockKeeper");
  const all = await InventoryAgent.getGoodsStocksCheckOrders({ limit: 1 });
  expect([all.count, all.rows!.length, all.coworkTasks![0]!.name]).toEqual([3, 1, "月末全盘"]);
  // `disableAmendmentOrder` is a getter, so this also proves that rows become class instances.
  expect(all.rows![0]).toMatchObject({ kindCount: 2, disableAmendmentOrder: false, comment: "货架抽盘" });
  expect(all.rows![0]!.organ!.displayName).toBe("滨江诊所");

  const withGoodsId = goodsId("paracetamol");
  const { rows, stat } = await InventoryAgent.getGoodsStocksCheckOrders({
    withGoodsId,
    begDate: subDays(new Date(), 20),
  });
  expect(rows!.map(({ countChange, costAmount, saleAmount }) => [countChange, costAmount, saleAmount])).toEqual([
    [-1, -2.6, -6.5],
  ]);
  // `count` is here the change in packages, -1 for the one row found, and not a number of orders.
  expect(stat).toEqual({ count: -1, costAmount: -2.6, saleAmount: -6.5 });
});
