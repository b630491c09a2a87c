/*
 * Builds example stock-in orders for two clinics, a return to the supplier, and a draft request.
 * Table rows are turned into orders whose lines come from batches already in stock; the stock
 * itself isn't changed. The return is made from the drugstore's delivery and also alters that
 * delivery, so that the two fit together. Catalogue, suppliers and stock must be filled before
 * these functions run.
 */
import { addMonths, subDays, subHours } from "date-fns";
import {
  InventoryInAndOutType,
  InventoryInDetailStatus,
} from "../../../src/inventory/inventory-in/data/stock-in-codes";
import { newId } from "../../ids";
import { type GoodsKey, goodsIdIn } from "../goods/example-goods";
import { Catalogue } from "../goods/goods";
import { Suppliers } from "../goods/suppliers";
import { type ClinicKey, exampleClinics, examplePeople } from "../people/example-people";
import { People } from "../people/people";
import type { World } from "../world";
import { Stock } from "./stock";
import type { StockInLine } from "./stock-in-lines";
import type { StockInOrder } from "./stock-in-orders";

const { waitAgree, waitConfirm, pass, refused, revoke } = InventoryInDetailStatus;

interface Example {
  status: InventoryInDetailStatus;
  daysAgo: number;
  /**
   * An index into the chain's list of suppliers, which must have an entry at this place.
   */
  supplier: number;
  outOrderNo: string;
  comment?: string;
  goods: GoodsKey[];
  /**
   * A further step after the creation, such as a refusal with its reason.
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

const drugstoreDelivery: Example = {
  status: pass,
  daysAgo: 3,
  supplier: 0,
  outOrderNo: "JN-21166",
  goods: ["isatis", "loratadine"],
};

/**
 * The number is left out, so whoever stores these orders has to supply it.
 */
type Order = Omit<StockInOrder, "orderNo">;

export function exampleStockInOrders(world: World): Order[] {
  // Kept in a variable because the return needs the very object that is listed, not a second one
  // with new ids.
  const delivery = ordersOf(world, "drugstore", [drugstoreDelivery])[0]!;
  // The delivery is listed before returnOf changes it, but the list holds the same object and so
  // shows the increased quantities.
  return [...ordersOf(world, "riverside", examples), delivery, returnOf(delivery, subDays(world.now(), 1))];
}

/** A return to the supplier of two packages that were delivered in addition. */
function returnOf(delivery: Order, created: Date): Order {
  const source = delivery.lines[0]!;
  const useCount = 2;
  // Must be calculated before the source changes. With 240 pieces in 10 packages, 2 packages are
  // 48 pieces.
  const pieces = (useCount * source.pieces) / source.useCount;
  // Copied before the source is marked, so the return's own line keeps returned at 0. The
  // stockInId links it to the delivered line.
  const line = { ...source, id: newId(), stockInId: source.id, useCount, pieces };
  // Raises the delivery by what goes back: 10 packages become 12 and 240 pieces become 288, of
  // which 48 are returned. The net quantity is still the 240 pieces of the batch.
  Object.assign(source, { useCount: source.useCount + useCount, pieces: source.pieces + pieces, returned: pieces });
  const comment = "外包装破损";
  return {
    ...delivery,
    id: newId(),
    type: InventoryInAndOutType.returnGoodsForDelivery,
    returnInOrderId: delivery.id,
    outOrderNo: "",
    comment,
    created,
    lastModified: created,
    lines: [line],
    logs: [{ ...delivery.logs[0]!, id: newId(), comment, createdDate: created }],
  };
}

/** A draft that the drugstore's manager has started. */
export function exampleStockInDraft(world: World) {
  // Author and goods belong to the drugstore, and the supplier is the first one of its chain. The
  // member must exist, because it is used without a check.
  const { clinicId, chainId } = exampleClinics.drugstore;
  const line = { goodsId: goodsIdIn(chainId, "paracetamol"), useUnit: "盒", useCount: 30, useUnitCostPrice: 2.6 };
  return {
    author: world.store(People).member(examplePeople.shopkeeper.id, clinicId)!,
    request: { supplierId: world.store(Suppliers).of(chainId)[0]!.id, pharmacyNo: 0, list: [line] },
  };
}

/**
 * Creates the orders. Booked ones refer to batches in the store room, so that these can be returned to the supplier.
 */
function ordersOf(world: World, clinic: ClinicKey, orders: Example[]): Order[] {
  const { clinicId, chainId } = exampleClinics[clinic];
  const keeper = clinic === "drugstore" ? examplePeople.shopkeeper : examplePeople.stockKeeper;
  const suppliers = world.store(Suppliers).of(chainId);

  // Gives one line, or none if the goods or a batch of them is missing. Even an unbooked line
  // needs an existing batch, since it borrows the batch's price and number.
  const line = (key: GoodsKey, isBooked: boolean): StockInLine[] => {
    const goods = world.store(Catalogue).find(goodsIdIn(chainId, key));
    // Takes the last batch in the list.
    const batch = world.store(Stock).batchesOf(goodsIdIn(chainId, key), { clinicId }).at(-1);
    if (!goods || !batch) return [];
    // A booked line covers what the batch holds today: 240 pieces at 24 per package give a
    // useCount of 10. An unbooked one asks for 20 packages, which would be 480 pieces.
    const pieces = isBooked ? batch.pieces : 20 * goods.pieceNum;
    // An unbooked delivery has no batch in stock yet, so it has no batchId. It gets a number of
    // its own with an added "A", a production date 40 days back and an expiry 22 months ahead.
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

  return orders.map(({ status, daysAgo, supplier, outOrderNo, comment = "", goods, log }) => {
    // The extra hour keeps an order with daysAgo 0 in the past.
    const created = subHours(subDays(world.now(), daysAgo), 1);
    // Booked orders and those in waitAgree come from the clinic's keeper; the other states come
    // from the manager.
    const creatorId = status === pass || status === waitAgree ? keeper.id : examplePeople.manager.id;
    // The creation always comes first and carries the order's comment; a step from the example
    // follows with its own text.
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
