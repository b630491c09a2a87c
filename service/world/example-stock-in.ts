/*
 * Turns the examples into purchase orders of one clinic, in different states of approval. The
 * catalogue, the stock and the suppliers must be filled beforehand, because the lines borrow
 * goods, batches and prices from them. The order number is left to the caller.
 */
import { addMonths, subDays, subHours } from "date-fns";
import { InventoryInAndOutType, InventoryInDetailStatus } from "../../src/inventory/inventory-in/data/stock-in-codes";
import { newId } from "../ids";
import { type GoodsKey, goodsIdIn } from "./example-goods";
import { exampleClinics, examplePeople } from "./example-people";
import { Catalogue } from "./goods";
import { Stock } from "./stock";
import type { StockInLine } from "./stock-in-lines";
import type { StockInOrder } from "./stock-in-orders";
import { Suppliers } from "./suppliers";
import type { World } from "./world";

const { waitAgree, waitConfirm, pass, refused, revoke } = InventoryInDetailStatus;

interface Example {
  status: InventoryInDetailStatus;
  daysAgo: number;
  /**
   * A position in the chain's list of suppliers, not an id; a position beyond its end makes
   * building the orders fail.
   */
  supplier: number;
  outOrderNo: string;
  comment?: string;
  goods: GoodsKey[];
  /**
   * The one step that followed the creation, if there was any.
   */
  log?: [action: string, comment?: string];
}

const examples: Example[] = [
  {
    status: pass,
    daysAgo: 21,
    supplier: 0,
    outOrderNo: "JN-20817",
    goods: ["ibuprofen", "paracetamol", "loratadine"],
  },
  {
    status: refused,
    daysAgo: 9,
    supplier: 0,
    outOrderNo: "JN-21044",
    goods: ["atorvastatin"],
    log: ["确认不通过", "到货数量与送货单不符"],
  },
  {
    status: revoke,
    daysAgo: 6,
    supplier: 0,
    outOrderNo: "",
    comment: "重复下单",
    goods: ["loratadine"],
    log: ["撤回"],
  },
  { status: pass, daysAgo: 2, supplier: 0, outOrderNo: "JN-21190", comment: "周二送货", goods: ["atorvastatin"] },
  { status: waitAgree, daysAgo: 1, supplier: 0, outOrderNo: "JN-21207", goods: ["paracetamol"] },
  {
    status: waitConfirm,
    daysAgo: 0,
    supplier: 0,
    outOrderNo: "JN-21233",
    comment: "总部统一采购",
    goods: ["ibuprofen", "loratadine"],
  },
];

/** Those that are booked brought what lies in the store room: it can go back to the supplier. */
export function exampleStockInOrders(world: World): Omit<StockInOrder, "orderNo">[] {
  const { clinicId, chainId } = exampleClinics.riverside;
  const suppliers = world.store(Suppliers).of(chainId);

  // Gives an array so that goods without a catalogue entry or a batch in this clinic simply drop
  // out of the order.
  const line = (key: GoodsKey, isBooked: boolean): StockInLine[] => {
    const goods = world.store(Catalogue).find(goodsIdIn(chainId, key));
    // Always the last batch of the goods, so two booked orders that name the same goods would both
    // claim it. The booked examples share none.
    const batch = world.store(Stock).batchesOf(goodsIdIn(chainId, key), { clinicId }).at(-1);
    if (!goods || !batch) return [];
    const pieces = isBooked ? batch.pieces : 20 * goods.pieceNum;
    // A line that is not booked has no batch yet: it gets no batchId, a batch number ending in A
    // and dates of its own, but still the cost price of the existing batch.
    return [
      {
        id: newId(),
        goodsId: goods.id,
        batchId: isBooked ? batch.batchId : undefined,
        batchNo: isBooked ? batch.batchNo : `${batch.batchNo}A`,
        productionDate: isBooked ? batch.productionDate : subDays(world.now(), 40),
        expiryDate: isBooked ? batch.expiryDate : addMonths(world.now(), 22),
        useUnit: goods.packageUnit,
        useCount: pieces / goods.pieceNum,
        useUnitCostPrice: batch.packageCostPrice,
        pieces,
        returned: 0,
      },
    ];
  };

  return examples.map(({ status, daysAgo, supplier, outOrderNo, comment = "", goods, log }) => {
    // The hour taken off keeps even the order from today in the past.
    const created = subHours(subDays(world.now(), daysAgo), 1);
    const creatorId = status === pass || status === waitAgree ? examplePeople.stockKeeper.id : examplePeople.manager.id;
    // All steps share one time and one creator, so only their order in the array tells which came
    // first. The revoked order yields 创建单据 with its comment, then 撤回 with an empty one.
    const steps: [string, string?][] = [["创建单据", comment], ...(log ? [log] : [])];
    return {
      id: newId(),
      chainId,
      clinicId,
      pharmacyNo: 0,
      type: InventoryInAndOutType.purchaseWarehousing,
      status,
      supplierId: suppliers[supplier]!.id,
      outOrderNo,
      comment,
      createdUserId: creatorId,
      created,
      lastModified: created,
      lines: goods.flatMap((key) => line(key, status === pass)),
      logs: steps.map(([action, text = ""]) => ({
        id: newId(),
        action,
        comment: text,
        creatorId,
        createdDate: created,
      })),
    };
  });
}
