/*
 * Follows goods through transfers, requisitions, orders, write-offs and checks by calling the
 * service as the client would, then looks at the stock itself. The tests share the service and
 * stock variables, which the helpers read at the time of each call, so replacing them switches the
 * helpers to a new world. One group checks that no piece is lost or left locked. Another corrects
 * the size of a box from 20 to 10 at various moments and expects boxes to stay boxes and pieces to
 * stay pieces. The last ones check who is turned away.
 */
import { beforeEach, expect, test } from "vitest";
import { SubClinicPricePriceMode } from "../../../src/data/goods/goods-codes";
import { InventoryOutType } from "../../../src/inventory/inventory-out/data/stock-out-codes";
import { InventoryReceptionOrderType } from "../../../src/inventory/inventory-reception/data/reception-codes";
import { createService, type Service } from "../../app";
import type { Json } from "../../http";
import { signIn } from "../../testing";
import { goodsId } from "../../world/goods/example-goods";
import { Catalogue } from "../../world/goods/goods";
import { Suppliers } from "../../world/goods/suppliers";
import { type ClinicKey, exampleClinics, examplePeople } from "../../world/people/example-people";
import { People } from "../../world/people/people";
import { Stock } from "../../world/stock/stock";

const { receiveOut, receiveReIn, receiveReOut } = InventoryReceptionOrderType;
const [transfers, requisitions] = ["trans", "reception"].map((kind) => `goods/stocks/${kind}/orders`) as [
  string,
  string,
];
const { riverside, lakeside } = exampleClinics;
/**
 * The order fixes the meaning of each list of levels below: the two rooms of lakeside first, then
 * riverside with its rooms taken together.
 */
const rooms = [
  { clinicId: lakeside.clinicId, pharmacyNo: 0 },
  { clinicId: lakeside.clinicId, pharmacyNo: 1 },
  { clinicId: riverside.clinicId },
];
/** 20 capsules a box */
const id = goodsId("ibuprofen");
let service: Service;
let stock: Stock;

// Tests change stock and goods in place, so each needs a world of its own.
beforeEach(() => {
  service = createService({});
  stock = service.world.store(Stock);
});

const at = (clinic: ClinicKey = "lakeside") => signIn(service, "manager", clinic);
const list = (batch: Json) => [{ goodsId: id, applicationPackageCount: batch.packageCount, batchs: [batch] }];
const levels = () => rooms.map((room) => stock.levelOf(stock.batchesOf(id, room)));
/**
 * Turns the daily average back into pieces over 30 days, so that the table can state plain numbers
 * of pieces.
 */
const used = () => stock.dailyUse(id, {}) * 30;

/**
 * A person and one of their departments at lakeside, as the receiver of goods that are handed out
 * for use rather than moved to another room.
 */
function picker() {
  const { employee, departments } = service.world
    .store(People)
    .member(examplePeople.travellingDoctor.id, lakeside.clinicId)!;
  return { toUserId: employee.id, receiveDepartmentId: departments[0]!.id };
}

/**
 * Sends 3 boxes unless the batch says otherwise. The order is then read back from the list, where
 * the highest order number is the newest, because receiving it needs the row's id and modification
 * date.
 */
async function send(way: Json, batch: Json = {}): Promise<Json> {
  await at().post(transfers, { ...way, list: list({ packageCount: 3, ...batch }) });
  const { rows } = await at().get(`${transfers}?transType=${way.transType}`);
  return rows.reduce((latest: Json, row: Json) => (row.orderNo > latest.orderNo ? row : latest));
}
const toHerbRoom = { transType: 1, currentPharmacyNo: 0, transOutPharmacyNo: 0, transInPharmacyNo: 1 };
const toRiverside = { transType: 0, fromOrganId: lakeside.clinicId, toOrganId: riverside.clinicId };
const receive = ({ id, lastModifiedDate }: Json, clinic?: ClinicKey) =>
  at(clinic).put(`${transfers}/in-confirm/${id}`, { pass: true, lastModifiedDate });

const handOut = (to: Json) =>
  at().post(requisitions, { type: receiveOut, outPharmacyNo: 0, ...to, list: list({ packageCount: 3 }) });
/**
 * Requisitions call the modification date lastModified, whereas transfers call it
 * lastModifiedDate.
 */
const accept = ({ id, lastModified }: Json) => at().put(`${requisitions}/in-confirm/${id}`, { pass: 1, lastModified });
/**
 * A return names both the requisition and the batch line it came from. It gives back one box by
 * default.
 */
const giveBack = (type: number, order: Json, packageCount = 1) =>
  at().post(requisitions, {
    type,
    receptSourceOrderId: order.id,
    list: list({ receptSourceId: order.list[0].batchs[0].id, packageCount }),
  });

// Each case gives a name, the action, the change in pieces for each of the rooms, and the pieces
// that count as used. Three boxes are 60 pieces; returning one brings the change to -40, and if a
// department keeps the other two, these 40 pieces count as used. A move between rooms or clinics
// uses nothing.
test.each<[string, () => Promise<unknown>, number[], number]>([
  ["a transfer between store rooms", async () => receive(await send(toHerbRoom)), [-60, 60, 0], 0],
  ["a transfer between clinics", async () => receive(await send(toRiverside), "riverside"), [-60, 0, 60], 0],
  ["a requisition between store rooms", async () => accept(await handOut({ inPharmacyNo: 1 })), [-60, 60, 0], 0],
  [
    "its return",
    async () => accept(await giveBack(receiveReIn, await accept(await handOut({ inPharmacyNo: 1 })))),
    [-40, 40, 0],
    0,
  ],
  ["what a department keeps", async () => giveBack(receiveReOut, await handOut(picker())), [-40, 0, 0], 40],
  [
    "production",
    () =>
      at().post("goods/stocks/out/orders", {
        type: InventoryOutType.produce,
        fromOrganId: lakeside.clinicId,
        list: [{ goodsId: id, pieceCount: 7 }],
      }),
    [-7, 0, 0],
    7,
  ],
])("%s leaves every piece accounted for, and only what is gone counts as used", async (_, run, changes, use) => {
  // The levels are taken before and after, so the cases don't depend on the example stock. The
  // locked pieces must be back at their old number, which shows that a finished move holds nothing
  // in reserve.
  const before = { levels: levels(), used: used() };
  await run();
  expect(levels().map(({ total }, room) => total - before.levels[room]!.total)).toEqual(changes);
  expect(levels().map(({ locked }) => locked)).toEqual(before.levels.map(({ locked }) => locked));
  expect(used() - before.used).toBeCloseTo(use);
});

test("a transfer at another cost leaves the chain's selling price alone", async () => {
  const goods = service.world.store(Catalogue).find(id)!;
  // The goods are changed in place in the catalogue, and the price is read as a number beforehand.
  // With a markup on the purchase cost, a batch arriving at 99 could otherwise raise it.
  const { packagePrice } = Object.assign(goods, {
    priceType: SubClinicPricePriceMode.purchaseMarkup,
    priceMakeupPercent: 10,
  });
  await receive(await send(toRiverside, { outPackageCostPrice: 99 }), "riverside");
  expect(stock.batchesOf(id, rooms[2]).find(({ packageCostPrice }) => packageCostPrice === 99)?.pieces).toBe(60);
  expect(goods.packagePrice).toBe(packagePrice);
});

test("the number of boxes stays the same if their size is corrected during a move", async () => {
  // Both moves begin while a box still holds 20 pieces: 3 boxes are on their way to the other room
  // and 3 have been handed to a person.
  const [sent, handed] = [await send(toHerbRoom), await handOut(picker())];
  await giveBack(receiveReOut, handed);
  stock.repack(id, 20, 10);
  service.world.store(Catalogue).find(id)!.pieceNum = 10;
  await receive(sent);
  // The 3 boxes arrive as 3 * 10 pieces instead of the 60 that were sent. One of the handed boxes
  // has already come back, so returning 3 more is refused while the remaining 2 are accepted.
  expect(levels()[1]!.total).toBe(30);
  await expect(giveBack(receiveReOut, handed, 3)).rejects.toThrow("超过可退数量");
  await giveBack(receiveReOut, handed, 2);
});

test("what is ordered by the piece arrives as many pieces, however many are in a box by then", async () => {
  const headOffice = at("headOffice");
  const supplierId = service.world.store(Suppliers).of(riverside.chainId)[0]!.id;
  const line = { goodsId: id, useUnit: "粒", useCount: 25, useUnitCostPrice: 0.5 };
  const { clinicId } = riverside;
  const order = await headOffice.post("goods/stocks/in/orders", { clinicId, supplierId, list: [line] });
  stock.repack(id, 20, 10);
  service.world.store(Catalogue).find(id)!.pieceNum = 10;
  // Measured after the correction, so the difference consists of the delivery alone. The 25 pieces
  // must not be halved along with the boxes.
  const before = stock.levelOf(stock.batchesOf(id, { clinicId })).total;
  await at("riverside").put(`goods/stocks/in/orders/${order.id}/confirm`, { pass: 1 });
  expect(stock.levelOf(stock.batchesOf(id, { clinicId })).total).toBe(before + 25);
});

/**
 * Buys 30 of the given unit, either boxes (盒) or single pieces (粒), at the same unit cost.
 */
const supply = async (useUnit: string) => {
  const supplierId = service.world.store(Suppliers).of(riverside.chainId)[0]!.id;
  return at().post("goods/stocks/in/orders", {
    supplierId,
    list: [{ goodsId: id, useUnit, useCount: 30, useUnitCostPrice: 0.5 }],
  });
};
const writeOff = (counts: Json) =>
  at().post("goods/stocks/out/orders", {
    type: InventoryOutType.produce,
    fromOrganId: lakeside.clinicId,
    list: [{ goodsId: id, ...counts }],
  });
test.each<[string, () => Promise<unknown>]>([
  ["boxes are bought", () => supply("盒")],
  ["pieces are bought", () => supply("粒")],
  ["boxes are used", () => writeOff({ packageCount: 2 })],
  ["pieces are used", () => writeOff({ pieceCount: 33 })],
  ["boxes and pieces are used", () => writeOff({ packageCount: 2, pieceCount: 5 })],
  ["pieces move", () => send(toHerbRoom, { packageCount: 0, pieceCount: 25 }).then((order) => receive(order))],
])("%s: the stock and its cost are the same whether a box's size is corrected before or after", async (_, run) => {
  // The two steps belong together: repack converts the stock, and pieceNum is the size that the
  // catalogue goes by from then on.
  const correct = () => {
    stock.repack(id, 20, 10);
    service.world.store(Catalogue).find(id)!.pieceNum = 10;
  };
  const result = () =>
    rooms.flatMap((room) =>
      stock.batchesOf(id, room).map(({ pieces, packageCostPrice }) => [pieces, packageCostPrice]),
    );
  await run();
  correct();
  const late = result();
  // The second run starts from a fresh world with the same examples. The first result has to be
  // stored before this, since the function that reads it looks at whichever stock is current.
  service = createService({});
  stock = service.world.store(Stock);
  correct();
  await run();
  expect(late).toEqual(result());
});

test("a check that waits for approval finds as many boxes missing when their size is corrected", async () => {
  const shopkeeper = signIn(service, "shopkeeper");
  // Hides the outer id, because this test uses the drugstore's own goods.
  const id = goodsId("ibuprofen", "drugstore");
  const room = { clinicId: exampleClinics.drugstore.clinicId };
  const total = () => stock.levelOf(stock.batchesOf(id, room)).total;
  // The check reports two boxes fewer than there are. If there were 10 boxes, the correction would
  // turn 200 pieces into 100, and approving the check would have to leave 8 boxes, or 80 pieces.
  const boxes = total() / 20;
  const count = { goodsId: id, beforePackageCount: boxes, packageCount: boxes - 2 };
  await shopkeeper.post("goods/stocks/check/orders", { list: [count] });
  const { rows } = await shopkeeper.get("goods/stocks/check/orders");
  stock.repack(id, 20, 10);
  service.world.store(Catalogue).find(id)!.pieceNum = 10;
  await shopkeeper.put(`goods/stocks/check/orders/${rows[0].id}/review`, { pass: 1 });
  expect(total()).toBe((boxes - 2) * 10);
});

test.each(["out", "trans", "reception"])("drafts (%s) are for stock keepers only", async (kind) => {
  await expect(signIn(service, "doctor").get(`goods/stocks/${kind}/orders/draft`)).rejects.toThrow("403");
});

test("who only counts the goods can't move them", async () => {
  const assistant = signIn(service, "shopAssistant");
  // Must succeed, to show that the assistant can use the stock routes at all and is refused just
  // for the moves. The empty bodies below mean that the permission has to be checked before the
  // content, as otherwise another error would appear.
  await assistant.get("goods/stocks/check/orders");
  for (const path of ["goods/stocks/in/orders", "goods/stocks/out/orders", transfers, requisitions])
    await expect(assistant.post(path, {})).rejects.toMatchObject({ status: 403 });
});
