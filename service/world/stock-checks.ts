/*
 * Provides example stock checks for one clinic, built once in the constructor: a shared task that
 * has not started, and finished orders with their counted batches. The orders are calculated
 * backwards from the stock at that moment, which is only read. Stock must therefore hold its
 * batches before this class is created.
 */
import { startOfDay, subDays } from "date-fns";
import { ExecuteCountInventoryItemStatus, InventoryCheckDetailStatus } from "../../src/inventory/data/inventory-codes";
import { newId } from "../ids";
import { type GoodsKey, goodsIdIn } from "./example-goods";
import { exampleClinics, examplePeople } from "./example-people";
import { Stock, type StoreRoom } from "./stock";
import type { World } from "./world";

export interface StockCheckTask {
  taskId: string;
  clinicId: string;
  taskName: string;
  status: number;
  statusName: string;
  create: Date;
}

/** What was counted in one batch; all quantities are pieces. */
export interface CountedBatch {
  goodsId: string;
  batchId: string;
  packageCostPrice: number;
  /**
   * The pieces in the books before the check; the difference to the counted pieces is the gain or
   * loss.
   */
  before: number;
  after: number;
}

export interface StockCheckOrder extends StoreRoom {
  id: string;
  orderNo: string;
  status: InventoryCheckDetailStatus;
  comment: string;
  createdUserId: string;
  created: Date;
  counted: CountedBatch[];
}

/** Each with the pieces that were found beyond what the books said. */
const exampleOrders: { daysAgo: number; comment: string; found: [GoodsKey, number][] }[] = [
  {
    daysAgo: 3,
    comment: "货架抽盘",
    found: [
      ["ibuprofen", -20],
      ["loratadine", 6],
    ],
  },
  { daysAgo: 12, comment: "", found: [["paracetamol", -12]] },
  {
    daysAgo: 33,
    comment: "月末盘点",
    found: [
      ["atorvastatin", 0],
      ["paracetamol", 24],
      ["loratadine", -6],
    ],
  },
];

/** Stock checks: those that are booked, and those that several employees share. */
export class StockChecks {
  /**
   * The list can't be replaced, but its entries and its content can still be changed by whoever
   * holds it.
   */
  readonly tasks: StockCheckTask[];
  /** the latest first */
  readonly orders: StockCheckOrder[];

  constructor(world: World) {
    this.tasks = [
      {
        taskId: newId(),
        clinicId: exampleClinics.riverside.clinicId,
        taskName: "月末全盘",
        status: ExecuteCountInventoryItemStatus.notStarted,
        statusName: "未开始",
        create: startOfDay(world.now()),
      },
    ];
    const { clinicId, chainId } = exampleClinics.riverside;
    // The examples run from the latest to the oldest, so the numbers count down: with three
    // examples the first gets PD000003 and the last PD000001.
    this.orders = exampleOrders.map(({ daysAgo, comment, found }, index) => ({
      id: newId(),
      orderNo: `PD${String(exampleOrders.length - index).padStart(6, "0")}`,
      clinicId,
      pharmacyNo: 0,
      status: InventoryCheckDetailStatus.finish,
      comment,
      createdUserId: examplePeople.stockKeeper.id,
      created: subDays(world.now(), daysAgo),
      counted: found.flatMap(([key, change]) => {
        // The first batch stands for the goods; further batches are not counted.
        const [batch] = world.store(Stock).batchesOf(goodsIdIn(chainId, key), { clinicId });
        // Goods without a batch in this clinic are left out of the order instead of failing.
        if (!batch) return [];
        const { goodsId, batchId, packageCostPrice, pieces } = batch;
        // Today's stock is taken as the result of the check. With 100 pieces now and a change of
        // -20, the books said 120 before.
        return [{ goodsId, batchId, packageCostPrice, before: pieces - change, after: pieces }];
      }),
    }));
  }
}
