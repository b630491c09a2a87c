/*
 * Checks how the stock chooses batches, reserves, returns and converts quantities, and how the
 * catalogue prices them. The tests run on the example goods of one clinic's store room, and
 * expected figures depend on those examples. Quantities go in as pieces through `demand` and are
 * mostly read back as packages and pieces through `levelOf`.
 */
import { beforeEach, expect, test } from "vitest";
import { goodsId } from "../goods/example-goods";
import { Catalogue, countsOf, piecesOf } from "../goods/goods";
import { exampleClinics } from "../people/example-people";
import { World } from "../world";
import { Stock } from "./stock";

const room = { clinicId: exampleClinics.riverside.clinicId, pharmacyNo: 0 };
let catalogue: Catalogue;
let stock: Stock;

// Tests change the stock, so each gets a new world. The fixed clock keeps expiry dates and the
// 30-day consumption window stable.
beforeEach(() => {
  const world = new World({ now: () => Date.parse("2026-03-10T02:00:00Z"), log: () => {}, sendSms: () => {} });
  catalogue = world.store(Catalogue);
  stock = world.store(Stock);
});

const goods = (key: Parameters<typeof goodsId>[0]) => catalogue.find(goodsId(key))!;
const demand = (key: Parameters<typeof goodsId>[0], unitCount: number, unit?: string) => ({
  goods: goods(key),
  pieces: piecesOf(goods(key), { unitCount, unit }),
});
/**
 * Gives total, locked and sellable in this order. Locks of `owner` don't count as locked.
 */
const levelOf = (key: Parameters<typeof goodsId>[0], owner?: string) => {
  const { total, locked, sellable } = stock.levelOf(stock.batchesOf(goodsId(key), room), owner);
  return [total, locked, sellable].map((pieces) => countsOf(goods(key), pieces));
};

test("a quantity comes from the batch that expires first, never from an expired one, and returns to where it was", () => {
  // 5 packages expired, 8 about to expire, 30 fresh ones; 12 tablets each
  const [cuts] = stock.take(room, [demand("paracetamol", 9, "盒")]);
  // 9 packages are 108 tablets: 96 from the 8 packages that expire soon, 12 from the fresh batch.
  expect(cuts!.map(({ pieces }) => pieces / 12)).toEqual([8, 1]);
  expect(levelOf("paracetamol")[2]).toEqual({ packageCount: 29, pieceCount: 0 });

  // The last cut is returned first: 12 tablets go back to the fresh batch and 5 to the other,
  // which leaves 96 - 5 = 91 out.
  const stillOut = stock.putBack(cuts!, 17);
  expect(stillOut.map(({ pieces }) => pieces)).toEqual([91]);
  expect(stock.putBack(stillOut)).toEqual([]);
  expect(levelOf("paracetamol")[2]).toEqual({ packageCount: 38, pieceCount: 0 });
  // Returned pieces count as negative consumption, so only the 18 packages sold in the examples
  // remain.
  expect(stock.dailyUse(goodsId("paracetamol"), room) * 30).toBeCloseTo(18 * 12);
});

test("a sheet's goods are taken out together or not at all, even if several lines need the same goods", () => {
  // 2 packages of 7 and 8 tablets make 22, one more than the 21 in stock, though each line alone
  // could be met.
  const lines = [demand("astragalus", 0.1), demand("atorvastatin", 2, "盒"), demand("atorvastatin", 8, "片")];
  expect(() => stock.take(room, lines)).toThrow("阿托伐他汀钙片库存不足");
  expect(levelOf("astragalus")[0]).toEqual({ packageCount: 0, pieceCount: 8000 });

  stock.take(room, [...lines.slice(0, 2), demand("atorvastatin", 7, "片"), demand("acupuncture", 5)]);
  stock.take(room, [demand("astragalus", 0.2)]);
  // 0.1 and 0.2 must come off without a floating-point remainder.
  expect(levelOf("astragalus")[0]).toEqual({ packageCount: 0, pieceCount: 7999.7 });
  expect(levelOf("atorvastatin")[0]).toEqual({ packageCount: 0, pieceCount: 0 });
});

test("what is locked for one sheet is there for nobody else", () => {
  const [plan] = stock.lock("sheet", room, [demand("atorvastatin", 5, "盒")]);
  // 35 tablets are wanted and 21 are there, so 14 are missing and all 21 are locked.
  expect(plan!.missing).toBe(14);
  // Replaces the first reservation instead of adding to it, so 2 packages are locked, not 3.
  stock.lock("sheet", room, [demand("atorvastatin", 2, "盒")]);
  expect(levelOf("atorvastatin").map(({ packageCount }) => packageCount)).toEqual([3, 2, 1]);
  expect(levelOf("atorvastatin", "sheet")[2]!.packageCount).toBe(3);
  expect(() => stock.take(room, [demand("atorvastatin", 2, "盒")])).toThrow("库存不足");

  // Taking as the owner uses up the reservation as well: total and locked both fall by one, and
  // what others can buy stays at 1.
  stock.take(room, [demand("atorvastatin", 1, "盒")], "sheet");
  expect(levelOf("atorvastatin").map(({ packageCount }) => packageCount)).toEqual([2, 1, 1]);
  stock.unlock("sheet");
  stock.take(room, [demand("atorvastatin", 2, "盒")]);
});

test("packages keep their number, locked ones too, when they turn out to hold more", () => {
  stock.lock("sheet", room, [demand("atorvastatin", 2, "盒")]);
  stock.repack(goodsId("atorvastatin"), 7, 10);
  const { total, locked } = stock.levelOf(stock.batchesOf(goodsId("atorvastatin"), room));
  // 3 packages in stock and 2 locked, now with 10 pieces each.
  expect([total, locked]).toEqual([30, 20]);
});

test("a clinic's price of a quantity is exact to the cent", () => {
  const price = (key: Parameters<typeof goodsId>[0], clinic: "riverside" | "lakeside", quantity: object) =>
    catalogue.priceOf(exampleClinics[clinic].clinicId, goods(key), { unitCount: 1, ...quantity });
  // 15 g in 7 doses are 105 g, at 0.12 per gram.
  expect(price("astragalus", "riverside", { unit: "g", unitCount: 15, doseCount: 7 }).totalPrice).toBe(12.6);
  expect(price("amoxicillin", "riverside", { unit: "粒", unitCount: 6 })).toEqual({
    unitPrice: 0.53,
    totalPrice: 3.18,
  });
  expect(price("amoxicillin", "lakeside", { unit: "盒", unitCount: 3 })).toEqual({ unitPrice: 13.8, totalPrice: 41.4 });
});
