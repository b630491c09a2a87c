/*
 * Builds example stock checks for several clinics in different states, from a table of differences
 * per goods. Each example becomes an order with counted batches and a log that fits its state.
 * Stock is only read: a finished check is calculated so that it ends at today's quantity, while
 * the others start from it. The result keeps the order of the table.
 */
import { subDays } from "date-fns";
import { GOODS_OTHER_ORDER_TYPE, InventoryCheckDetailStatus } from "../../../src/inventory/data/inventory-codes";
import { newId } from "../../ids";
import { type GoodsKey, goodsIdIn } from "../goods/example-goods";
import { type ClinicKey, exampleClinics, examplePeople } from "../people/example-people";
import type { World } from "../world";
import { Stock } from "./stock";
import { type Count, StockCounts } from "./stock-counts";

const { waitVerify, refused, finish, revoke } = InventoryCheckDetailStatus;

/** The difference between counted and recorded stock, in pieces. */
type Found = Partial<Record<GoodsKey, number>>;

/**
 * One row of the table below. A missing comment becomes empty and a missing type becomes 0.
 */
interface Example {
  clinic: ClinicKey;
  daysAgo: number;
  status: InventoryCheckDetailStatus;
  comment?: string;
  type?: number;
  /**
   * Negative numbers are losses; 0 means that the goods were counted and matched the books.
   */
  found: Found;
}

/** The oldest first. */
const examples: Example[] = [
  {
    clinic: "riverside",
    daysAgo: 33,
    status: finish,
    comment: "月末盘点",
    found: { atorvastatin: 0, paracetamol: 24, loratadine: -6 },
  },
  { clinic: "riverside", daysAgo: 12, status: finish, found: { paracetamol: -12 } },
  {
    clinic: "lakeside",
    daysAgo: 5,
    status: finish,
    type: GOODS_OTHER_ORDER_TYPE.GOODS_CHECK,
    comment: "修正",
    found: { smectite: 2 },
  },
  { clinic: "lakeside", daysAgo: 4, status: revoke, found: { metformin: -20 } },
  { clinic: "riverside", daysAgo: 3, status: finish, comment: "货架抽盘", found: { ibuprofen: -20, loratadine: 6 } },
  { clinic: "lakeside", daysAgo: 2, status: refused, comment: "临期药品", found: { omeprazole: -28, amlodipine: 0 } },
  {
    clinic: "lakeside",
    daysAgo: 0,
    status: waitVerify,
    comment: "交班盘点",
    found: { ibuprofen: -3, paracetamol: 12 },
  },
  { clinic: "drugstore", daysAgo: 0, status: waitVerify, comment: "闭店盘点", found: { ibuprofen: -20 } },
];

/** Counts of the first batch of some goods. If the check is booked, its result is today's stock. */
export function exampleCounts(world: World, clinic: ClinicKey, found: Found, isBooked = false): Count[] {
  const { clinicId, chainId } = exampleClinics[clinic];
  // Examples are counted in pharmacy 0, the same one that the orders name.
  const room = { clinicId, pharmacyNo: 0 };
  return Object.entries(found).flatMap(([key, change]) => {
    const [batch] = world.store(Stock).batchesOf(goodsIdIn(chainId, key), room);
    // Goods without a batch in this room are dropped, so a check can have fewer lines than its
    // example.
    if (!batch) return [];
    // With 60 pieces today and a difference of 6, a booked check runs from 54 to 60. An unbooked
    // one with -20 runs from 60 to 40 and leaves the stock at 60.
    const before = isBooked ? batch.pieces - change : batch.pieces;
    // The two quantities come after the spread, so they win over fields of the same name from the
    // books.
    return [{ ...world.store(StockCounts).inBooks(room, batch), before, after: before + change }];
  });
}

export function exampleStockChecks(world: World) {
  const { stockKeeper, manager, shopAssistant } = examplePeople;
  // Clinics that are not listed here fall back to the manager.
  const counters: Partial<Record<ClinicKey, { id: string }>> = { riverside: stockKeeper, drugstore: shopAssistant };
  return examples.map(({ clinic, daysAgo, status, comment = "", type = 0, found }) => {
    const created = subDays(world.now(), daysAgo);
    const createdUserId = (counters[clinic] ?? manager).id;
    // The order and its log entries share one date and one creator. The inner comment hides the
    // order's own, so a step without a text gets an empty comment instead of the order's.
    const step = (action: string, comment = "") => ({
      id: newId(),
      action,
      comment,
      creatorId: createdUserId,
      createdDate: created,
    });
    // Only the finished state counts as booked. The log starts with the creation and gets a second
    // step if the check was refused or revoked.
    return {
      id: newId(),
      chainId: exampleClinics[clinic].chainId,
      clinicId: exampleClinics[clinic].clinicId,
      pharmacyNo: 0,
      type,
      status,
      comment,
      createdUserId,
      created,
      lastModified: created,
      counted: exampleCounts(world, clinic, found, status === finish),
      logs: [
        step("创建单据"),
        ...(status === refused ? [step("审核驳回", "盘亏较多，请复盘")] : []),
        ...(status === revoke ? [step("撤回")] : []),
      ],
    };
  });
}
