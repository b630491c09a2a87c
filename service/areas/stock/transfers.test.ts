/*
 * Drives transfers through the service's calls as managers of several example clinics, and checks
 * who may take which step, when stock is locked and moved, which cost applies and what is refused.
 * Every test gets a new service, so changes to stock or settings don't reach the next one. write
 * submits an order and returns its row, step moves an order on and returns its detail, and level
 * reads the stock directly from the world. Pass the result of one step into the next, because its
 * lastModifiedDate is sent along.
 */
import { beforeEach, expect, test } from "vitest";
import { InventoryApiErrorCode } from "../../../src/inventory/data/inventory-codes";
import { InventoryTransStatusType } from "../../../src/inventory/inventory-trans/data/transfer-codes";
import { createService, type Service } from "../../app";
import type { Json } from "../../http";
import { signIn } from "../../testing";
import { goodsId } from "../../world/goods/example-goods";
import { Catalogue } from "../../world/goods/goods";
import { type ClinicKey, exampleClinics } from "../../world/people/example-people";
import { ChainReviews } from "../../world/stock/chain-reviews";
import { Stock, stockIdOf } from "../../world/stock/stock";

const root = "goods/stocks/trans/orders";
const { waitConfirmI, waitVerify, waitInStock } = InventoryTransStatusType;
let service: Service;

beforeEach(() => {
  service = createService({});
  // With this setting an order from riverside to lakeside starts at waitVerify, on which the first
  // test relies.
  service.world.store(ChainReviews).stockTransChainReview = 1;
});

const at = (clinic: ClinicKey) => signIn(service, "manager", clinic);
/**
 * The requested quantity repeats that of the single batch, so a test gives it only once.
 */
const list = (batch: Json) => [
  { goodsId: goodsId("ibuprofen"), applicationPackageCount: batch.packageCount, batchs: [batch] },
];

/**
 * others is spread last, so a list given there replaces the default of 30 packages entirely.
 */
async function write(author: ClinicKey, from: ClinicKey, to: ClinicKey, others: Json = {}): Promise<Json> {
  await at(author).post(root, {
    transType: 0,
    fromOrganId: exampleClinics[from].clinicId,
    toOrganId: exampleClinics[to].clinicId,
    list: list({ packageCount: 30 }),
    ...others,
  });
  // The list is fetched without a transType, which the service takes as 0. write therefore can't
  // return a transfer of mode 1; the one test that sends 1 expects a refusal before this point.
  const { rows } = await at(author).get(root);
  // The highest orderNo marks the order just written. Without an initial value, reduce throws if
  // the list is empty.
  return rows.reduce((latest: Json, row: Json) => (row.orderNo > latest.orderNo ? row : latest));
}

async function step(clinic: ClinicKey, name: string, order: Json, others: Json = {}): Promise<Json> {
  const { id, lastModifiedDate } = order;
  await at(clinic).put(`${root}/${name}/${id}`, { pass: true, lastModifiedDate, ...others });
  return at(clinic).get(`${root}/${id}`);
}

/**
 * Gives total and locked in packages of 20 pieces, so 700 pieces read as 35. No pharmacyNo is
 * passed, so the result isn't tied to the store room chosen on receipt.
 */
function level(clinic: ClinicKey) {
  const stock = service.world.store(Stock);
  const { total, locked } = stock.levelOf(
    stock.batchesOf(goodsId("ibuprofen"), { clinicId: exampleClinics[clinic].clinicId }),
  );
  return [total / 20, locked / 20];
}

test("stock is locked from the issuing side's yes on, and moves once, when it is reviewed and received", async () => {
  const sent = await write("riverside", "riverside", "lakeside");
  expect([sent.status, level("riverside")]).toEqual([waitVerify, [35, 30]]);
  // Of the 35 packages 30 are locked by the first order, and the remaining 5 don't cover another
  // 30.
  await expect(write("riverside", "riverside", "lakeside")).rejects.toThrow("库存不足");
  // The receiver is refused with 400 because the review is still due, the issuer with 403 because
  // reviewing isn't its part.
  await expect(step("lakeside", "in-confirm", sent)).rejects.toThrow("400");
  await expect(step("riverside", "review", sent)).rejects.toThrow("403");

  const reviewed = await step("headOffice", "review", sent);
  await expect(step("riverside", "in-confirm", reviewed)).rejects.toThrow("403");
  await expect(step("lakeside", "revoke", reviewed)).rejects.toThrow("403");
  const received = await step("lakeside", "in-confirm", reviewed, { transInPharmacyNo: 1 });
  await expect(step("lakeside", "in-confirm", received)).rejects.toThrow("400");
  await expect(step("riverside", "revoke", received)).rejects.toThrow("400");
  // The 30 packages have left riverside (35 to 5) and reached lakeside (35 to 65), and the lock is
  // gone.
  expect([level("riverside"), level("lakeside"), received.inPharmacy.name]).toEqual([[5, 0], [65, 0], "中药房"]);
});

// The columns are the final step, the receiving clinic and the clinic that takes the step. An
// order to the head office goes to in-confirm without a separate review.
test.each<[string, ClinicKey, ClinicKey]>([
  ["review", "lakeside", "headOffice"],
  ["in-confirm", "headOffice", "headOffice"],
  ["revoke", "lakeside", "riverside"],
])("an order that ends at %s frees its stock", async (name, to, by) => {
  await step(by, name, await write("riverside", "riverside", to), { pass: false, comment: "不需要" });
  expect([level("riverside"), level(to)]).toEqual([
    [35, 0],
    [35, 0],
  ]);
});

test("the requesting side can't set prices, and quantities requested by the head office can't be changed", async () => {
  // The price is 0 rather than missing, to show that even a given price is ignored: the amount
  // below is 2 packages at the stock's 9.8, which is 19.6.
  const asked = await write("headOffice", "riverside", "headOffice", {
    list: list({ packageCount: 2, outPackageCostPrice: 0 }),
  });
  expect(asked.status).toBe(waitConfirmI);
  // The issuing side offers 1 package, yet the count stays at the 2 that the head office asked
  // for.
  const sent = await step("riverside", "out-confirm", asked, { list: list({ id: "any", packageCount: 1 }) });
  expect(sent).toMatchObject({ status: waitInStock, count: 2, amount: 19.6 });
});

test("a chain that allows no other cost transfers at the stock's", async () => {
  // Has to be set before write, as the order is priced on submission; the 99 then gives way to
  // 9.8.
  service.world.store(ChainReviews).stockTransDiffPrice = 0;
  const sent = await write("riverside", "riverside", "lakeside", {
    list: list({ packageCount: 1, outPackageCostPrice: 99 }),
  });
  expect(sent.amount).toBe(9.8);
});

// Each row gives the two sides, the fields that differ from the default request, and the expected
// message. The author is riverside throughout, so the first row is a transfer between two other
// clinics.
test.each<[ClinicKey, ClinicKey, Json, string]>([
  ["lakeside", "headOffice", {}, "不能为其他诊所调拨"],
  ["single", "riverside", {}, "门店不存在"],
  ["riverside", "riverside", {}, "不能选择相同的门店"],
  ["riverside", "riverside", { transType: 1, transOutPharmacyNo: 0, transInPharmacyNo: 0 }, "不能选择相同的库房"],
  ["riverside", "lakeside", { list: list({ packageCount: -1 }) }, "数量有误"],
  ["riverside", "lakeside", { list: list({ packageCount: 1, outPackageCostPrice: -1 }) }, "调拨成本有误"],
])("from %s to %s with %j is refused", async (from, to, others, message) => {
  await expect(write("riverside", from, to, others)).rejects.toThrow(message);
});

test("goods that were disabled meanwhile aren't sent", async () => {
  service.world.store(Catalogue).find(goodsId("ibuprofen"))!.v2DisableStatus = 1;
  await expect(write("riverside", "riverside", "lakeside")).rejects.toMatchObject({
    error: { code: InventoryApiErrorCode.goodsDisabled },
  });
});

test("goods in a virtual pharmacy are only taken if its store room is chosen", async () => {
  const stock = service.world.store(Stock);
  const { clinicId } = exampleClinics.lakeside;
  const astragalus = goodsId("astragalus");
  const { batchId } = stock.batchesOf(astragalus, { clinicId, pharmacyNo: 20 })[0]!;
  // Asking for this whole total without naming a room is refused below, and so is a single piece
  // if its batch lies in room 20.
  const all = stock.levelOf(stock.batchesOf(astragalus, { clinicId })).total;
  const ask = (pieceCount: number, stockId?: string) =>
    write("lakeside", "lakeside", "riverside", {
      list: [{ goodsId: astragalus, applicationPackageCount: 0, batchs: [{ packageCount: 0, pieceCount, stockId }] }],
    });
  await expect(ask(all)).rejects.toThrow("库存不足");
  await expect(ask(1, stockIdOf(batchId))).rejects.toThrow("库存不足");
  const { rows } = await at("lakeside").get(`goods/${astragalus}/stocks/batches?clinicId=${clinicId}`);
  expect(rows.map((batch: Json) => batch.pharmacyNo)).not.toContain(20);
});
