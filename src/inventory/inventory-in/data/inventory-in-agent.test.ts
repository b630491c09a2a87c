/*
 * Runs the stock-in calls against the development service and checks them by their effect: which
 * batches lie in stock, which state an order has and which refusal comes back. Tests start as the
 * stock keeper with chain reviews off, and some change the employee midway to play both sides of a
 * review or confirmation. `order` builds a valid request that a test spoils or extends, `batch`
 * finds the goods again by batch number, and `refusal` describes the expected error. The batch
 * numbers differ from test to test, so that one order isn't mistaken for another.
 */
import { goodsId } from "@service/world/goods/example-goods";
import { exampleClinics } from "@service/world/people/example-people";
import { ChainReviews } from "@service/world/stock/chain-reviews";
import { signInAs } from "@testing/sign-in";
import { developmentService } from "@testing/toolkit";
import { addDays, addYears, subDays } from "date-fns";
import { beforeEach, expect, test, vi } from "vitest";
import { JsonMapper } from "@/common-base-module/json-mapper";
import type { InventoryInItem } from "@/data/goods/stock-in-request";
import { InventoryAgent } from "@/inventory/data/inventory-agent";
import { InventoryApiErrorCode } from "@/inventory/data/inventory-codes";
import { KIVApiNetwork } from "@/net/kiv-api-network";
import { InventoryInAgent } from "./inventory-in-agent";
import { InventoryInDraftManage } from "./inventory-in-draft-manage";
import { InventoryInAndOutType, InventoryInDetailStatus } from "./stock-in-codes";
import { InventoryInDraftDetail } from "./stock-in-drafts";
import type { InventoryInReq } from "./stock-in-orders";

const ibuprofen = goodsId("ibuprofen");
const { waitAgree, waitConfirm, pass, refused, revoke } = InventoryInDetailStatus;

/**
 * Builds an order with one valid line of 10 packages at 8.35, so its amount is 83.5. `line`
 * overrides fields of that line and `others` fields of the order; a `list` in `others` would
 * replace the line altogether.
 */
async function order(line: Partial<InventoryInItem> = {}, others: Partial<InventoryInReq> = {}) {
  const [supplier] = await InventoryInAgent.getSupplierList({ status: "1" });
  const goods = (await InventoryAgent.getGoodsInventoryInfo({ keyword: "布洛芬" })).rows!.find(
    ({ id }) => id === ibuprofen,
  )!;
  const request: InventoryInReq = {
    supplierId: supplier!.id!,
    pharmacyNo: 0,
    list: [
      {
        goodsId: ibuprofen,
        useUnit: goods.packageUnit!,
        useCount: 10,
        useUnitCostPrice: 8.35,
        batchNo: "T-1",
        productionDate: subDays(new Date(), 30),
        expiryDate: addYears(new Date(), 2),
        ...line,
      },
    ],
    ...others,
  };
  return request;
}

/**
 * Without `detail` the key is left out, not set to undefined, so that `toMatchObject` checks the
 * code alone and accepts whatever details the service adds.
 */
const refusal = (code: number, detail?: object) => ({ detail: { error: { code, ...(detail && { detail }) } } });

/**
 * Looks in the riverside clinic only. Undefined means that nothing was booked under that number,
 * which several tests rely on.
 */
const batch = async (batchNo: string) =>
  (await InventoryAgent.getGoodsInfoBatches(ibuprofen, true, exampleClinics.riverside.clinicId))!.find(
    (each) => each.batchNo === batchNo,
  );

beforeEach(async () => {
  // Set anew each time, because one test turns reviews on and its orders would otherwise change
  // how later ones are booked.
  (await developmentService()).world.store(ChainReviews).stockInChainReview = 0;
  await signInAs("stockKeeper");
});

test("what is stocked in lies in the store room, and can go back to the supplier once", async () => {
  let changes = 0;
  const listener = InventoryInAgent.InventoryInPublisher.subscribe(() => changes++);
  const { id } = await InventoryInAgent.addInventory(await order({ batchNo: "T-back" }));
  expect(changes).toBe(1);
  expect(await batch("T-back")).toMatchObject({ packageCount: 10, packageCostPrice: 8.35 });

  const detail = await InventoryInAgent.getInventoryInSheetDetails({ id, withReturnLeft: "1" });
  expect(detail).toMatchObject({ status: pass, isPurchaseWarehousing: true, amount: 83.5, kindCount: 1 });
  const line = detail.list![0]!;
  expect(line).toMatchObject({ returnLeft: 10, canReturn: true, calCostPriceTotal: 83.5 });

  // A return is an order too: it names the order, the line and the batch from which the goods
  // came.
  const giveBack = (packageCount: number) =>
    InventoryInAgent.addInventory({
      type: InventoryInAndOutType.returnGoodsForDelivery,
      returnInOrderId: id,
      list: [{ stockInId: line.id!, batchId: String(line.batchId), packageCount }],
    });
  const back = await giveBack(4);
  // 10 came in and 4 went back, which leaves 6. Returning 7 more must therefore fail.
  expect(await batch("T-back")).toMatchObject({ packageCount: 6 });
  await expect(giveBack(7)).rejects.toMatchObject(refusal(InventoryApiErrorCode.goodsStockRevertNotEnough));
  // One announcement for the order and one for the return that succeeded. The refused return isn't
  // announced.
  expect(changes).toBe(2);
  listener.unsubscribe();

  const { rows } = await InventoryInAgent.getInventoryIn({ begDate: new Date(), withGoodsId: ibuprofen, limit: 50 });
  // 4 packages at 8.35 make 33.4, the amount of the return order.
  expect(rows!.find((row) => row.id === back.id)).toMatchObject({ type: 10, amount: 33.4, status: pass });
});

test("an order with faults is refused with all of them, one with expired goods until it is forced", async () => {
  // Two faults in one line: no quantity, and a production date three years ahead while the goods
  // expire in two. Both messages must arrive in a single refusal.
  const wrong = await order({ useCount: 0, productionDate: addYears(new Date(), 3) });
  await expect(InventoryInAgent.addInventory(wrong)).rejects.toMatchObject(
    refusal(InventoryApiErrorCode.goodsStockSummaryErrorCode, {
      errorList: [{ msgs: ["入库数量有误", "生产日期晚于有效期"] }],
    }),
  );
  // Expired yesterday. This is an objection that can be overruled: the same request is refused
  // first, leaves no batch behind, and is booked once `forceSubmit` is 1.
  const expired = await order({ batchNo: "T-expired", expiryDate: subDays(new Date(), 1) });
  await expect(InventoryInAgent.addInventory(expired)).rejects.toThrow("商品已过有效期");
  expect(await batch("T-expired")).toBeUndefined();
  await InventoryInAgent.addInventory({ ...expired, forceSubmit: 1 });
  expect(await batch("T-expired")).toMatchObject({ packageCount: 10 });
});

test("a chain that reviews books an order once the head office has passed it", async () => {
  // Has to be set before the orders are made, since they are to wait for a verdict instead of
  // being booked at once.
  (await developmentService()).world.store(ChainReviews).stockInChainReview = 1;
  const { id, status } = await InventoryInAgent.addInventory(await order({ batchNo: "T-review" }));
  const second = await InventoryInAgent.addInventory(await order({ batchNo: "T-refused" }));
  const third = await InventoryInAgent.addInventory(await order({ batchNo: "T-revoked" }));
  expect(status).toBe(waitAgree);
  // The employee who wrote the order can't pass it; that takes the sign-in at the head office
  // further down.
  await expect(InventoryInAgent.reviewStockInOrder(id, true)).rejects.toThrow("没有处理该单据的权限");
  await InventoryInAgent.putInStockOrderRevoke(third.id);
  expect(await batch("T-review")).toBeUndefined();

  await signInAs("manager", "headOffice");
  await InventoryInAgent.reviewStockInOrder(id, true);
  // A second verdict on the same order is refused, even though it agrees with the first.
  await expect(InventoryInAgent.reviewStockInOrder(id, true)).rejects.toMatchObject(
    refusal(InventoryApiErrorCode.alreadyUpdate),
  );
  await InventoryInAgent.reviewStockInOrder(second.id, false, "价格过高");
  // Back to the clinic's own employee, as the stock is looked up from there. Only the passed order
  // has become a batch.
  await signInAs("stockKeeper");
  expect(await batch("T-review")).toMatchObject({ packageCount: 10 });
  expect(await batch("T-refused")).toBeUndefined();
  // The results keep the order of the ids, so the states can be compared as passed, refused and
  // revoked.
  const states = await Promise.all(
    [id, second.id, third.id].map((id) => InventoryInAgent.getInventoryInSheetDetails({ id })),
  );
  expect(states.map(({ status }) => status)).toEqual([pass, refused, revoke]);
  expect(states[1]!.logs!.at(-1)).toMatchObject({ action: "审核不通过", comment: "价格过高" });
});

test("a clinic confirms what the head office ordered for it; until then lines may change", async () => {
  await signInAs("manager", "headOffice");
  const { clinicId } = exampleClinics.riverside;
  // Written by the head office for another clinic, hence `clinicId`. The order waits until that
  // clinic confirms it.
  const { id, status } = await InventoryInAgent.addInventory(await order({ batchNo: "T-central" }, { clinicId }));
  expect(status).toBe(waitConfirm);
  await signInAs("stockKeeper");
  const detail = await InventoryInAgent.getInventoryInSheetDetails({ id });
  await InventoryInAgent.putInStockOrderMedicine({ orderId: id, medicineId: detail.list![0]!.id!, useCount: 8 });
  // `detail` was read before the line was changed to 8, so the request made from it is outdated
  // and is refused. What the clinic confirms below is the changed quantity.
  await expect(InventoryInAgent.putInStockOrderDetail(detail.toPutInStockOrderDetailReq())).rejects.toMatchObject(
    refusal(InventoryApiErrorCode.alreadyUpdate),
  );
  await InventoryInAgent.confirmStockInOrder(id, true);
  expect(await batch("T-central")).toMatchObject({ packageCount: 8 });
  // Order details such as the delivery number can still be changed after the goods are booked.
  await InventoryInAgent.updateInventoryInOrderInfo({ id, outOrderNo: "JN-1" });
  expect((await InventoryInAgent.getInventoryInSheetDetails({ id })).outOrderNo).toBe("JN-1");
});

test("a draft at the service is finished once, by whoever comes first", async () => {
  let changes = 0;
  const { draftObserver } = InventoryInDraftManage.inventoryInDraftManageInstance;
  const listener = draftObserver.subscribe(() => changes++);
  const { list = [], ...others } = await order({ batchNo: "T-draft", expiryDate: addDays(new Date(), 90) });
  const { id } = await InventoryInAgent.createStockInDraft({ ...others, list });
  expect(await InventoryInAgent.getStockInDrafts(0)).toMatchObject([{ id, isOnlineDraft: true, amount: 83.5 }]);

  const draft = (await InventoryInAgent.getStockInDraftDetail(id!)).toInventoryDraft();
  expect(draft).toMatchObject({ __draftId: id, totalCost: 83.5, medicines: [{ batchNumber: "T-draft" }] });
  const request = draft.toInventoryReq(true);
  await InventoryInAgent.addInventory(request);
  // The first submission uses up the draft, so sending the same request again is refused as
  // deleted instead of booking the goods twice.
  await expect(InventoryInAgent.addInventory(request)).rejects.toMatchObject(refusal(InventoryApiErrorCode.deleted));
  expect(await InventoryInAgent.getStockInDrafts()).toEqual([]);
  // Only the creation of the draft was told to the observer; submitting it adds no second event.
  expect(changes).toBe(1);
  listener.unsubscribe();
});

test("a draft that names supplier, inspector, store room and goods only by their ids can be gone on with", async () => {
  const list = [{ goodsId: ibuprofen, useUnit: "盒", useCount: 2, useUnitCostPrice: 8.35 }];
  const reply = { id: "d", supplierId: "s", supplier: "江南医药配送", inspectBy: "e", pharmacyNo: 1, list };
  // Only the next `get` is answered from `reply`. Later calls reach the service again, which the
  // lookup of the goods needs.
  vi.spyOn(KIVApiNetwork, "get").mockResolvedValueOnce(JsonMapper.deserialize(InventoryInDraftDetail, reply));
  const draft = (await InventoryInAgent.getStockInDraftDetail("d")).toInventoryDraft();
  // The supplier's name comes from the plain string in the reply, the name of the goods from the
  // lookup by id.
  expect([draft.supplier?.name, draft.medicines[0]!.goodsInfo?.displayName]).toEqual([
    "江南医药配送",
    "布洛芬缓释胶囊(舒宁)",
  ]);
  expect(draft.pharmacy).toMatchObject({ no: 1 });
  expect(draft.toInventoryReq(true)).toMatchObject({ supplierId: "s", inspectBy: "e", list: [{ goodsId: ibuprofen }] });
});

test("a supplier is known by one name and one licence", async () => {
  const add = (name: string) =>
    InventoryInAgent.addNewSupplier({ name, license: "3301-9", contact: "吴敏", mobile: "", mark: "", status: 1 });
  const added = await add("城东药业");
  expect(await InventoryInAgent.getSupplierList({ keyword: "城东" })).toMatchObject([{ id: added.id, status: 1 }]);
  expect(await InventoryInAgent.checkRepeatSupplier("城东药业")).toHaveLength(1);
  expect(await InventoryInAgent.checkRepeatLicense("3301-9")).toHaveLength(1);
  // An empty licence matches nobody, so suppliers without one don't count as repeated.
  expect(await InventoryInAgent.checkRepeatLicense("")).toEqual([]);
  await expect(add("城东药业")).rejects.toThrow("该供应商已存在");
  await signInAs("doctor");
  // A new name, so that the refusal is about the doctor's missing right and not about a repeated
  // supplier.
  await expect(add("别家")).rejects.toThrow("没有库存管理的权限");
});
