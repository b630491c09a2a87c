/*
 * Builds riverside's example stock-out orders in different states from a compact table. Each
 * quantity in packages is converted to pieces, and booked orders also record the batch from which
 * the pieces came. Catalogue, stock and people are only read, so no quantity is deducted here.
 */
import { subDays, subHours } from "date-fns";
import { InventoryOutStatus, InventoryOutType } from "../../../src/inventory/inventory-out/data/stock-out-codes";
import { newId } from "../../ids";
import { type GoodsKey, goodsIdIn } from "../goods/example-goods";
import { Catalogue } from "../goods/goods";
import { exampleClinics, examplePeople } from "../people/example-people";
import { People } from "../people/people";
import type { World } from "../world";
import { Stock } from "./stock";
import type { StockOutLine } from "./stock-out-lines";
import type { StockOutOrder } from "./stock-out-orders";

const { waitConfirm, waitAgree, pass, refused, revoke } = InventoryOutStatus;
const { picking, frmLoss, produce, fixLossOutOrder } = InventoryOutType;
const { stockKeeper, manager, nurse } = examplePeople;

/**
 * A tuple, so the position decides the meaning. The optional last element is a step after the
 * creation, with the employee who took it.
 */
type Example = [
  type: InventoryOutType,
  status: InventoryOutStatus,
  daysAgo: number,
  packages: Partial<Record<GoodsKey, number>>,
  remark: string,
  log?: [creatorId: string, action: string, comment?: string],
];

const examples: Example[] = [
  [frmLoss, pass, 12, { loratadine: 2 }, "包装破损"],
  [fixLossOutOrder, pass, 11, { loratadine: 1 }, "补报一盒"],
  [produce, pass, 8, { paracetamol: 3 }, "分装急救包"],
  [frmLoss, refused, 5, { atorvastatin: 4 }, "受潮", [manager.id, "审核不通过", "请先联系供应商换货"]],
  [picking, revoke, 3, { ibuprofen: 5 }, "", [stockKeeper.id, "撤回"]],
  [picking, pass, 1, { ibuprofen: 2, loratadine: 1 }, "治疗室备药"],
  [picking, waitAgree, 0, { atorvastatin: 1 }, "义诊用药"],
  [frmLoss, waitConfirm, 0, { ibuprofen: 2, loratadine: 1 }, "总部抽检留样"],
];

/** The quantities of booked orders are already missing in the example stock. */
export function exampleStockOutOrders(world: World): Omit<StockOutOrder, "orderNo">[] {
  const { clinicId, chainId } = exampleClinics.riverside;
  // Stays undefined if the nurse has no membership or no department; picking orders then have no
  // toOrganId.
  const department = world.store(People).member(nurse.id, clinicId)?.departments[0];

  const line = (key: string, packages: number, isBooked: boolean): StockOutLine[] => {
    const goods = world.store(Catalogue).find(goodsIdIn(chainId, key));
    // The last batch stands for the goods; goods without one give no line.
    const batch = goods && world.store(Stock).batchesOf(goods.id, { clinicId }).at(-1);
    if (!goods || !batch) return [];
    const pieces = packages * goods.pieceNum;
    // Cuts name the batches from which the pieces were taken. A booked line has a single cut with
    // its whole quantity, such as 2 packages of 24 as 48 pieces. Before booking nothing has been
    // taken, so there are none.
    return [{ id: newId(), goodsId: goods.id, pieces, cuts: isBooked ? [{ batch, pieces }] : undefined }];
  };

  return examples.map(([type, status, daysAgo, packages, remark, log]) => {
    const created = subHours(subDays(world.now(), daysAgo), 1);
    // Orders in waitConfirm were created by the manager, the others by the stock keeper.
    const createdUserId = status === waitConfirm ? manager.id : stockKeeper.id;
    // The creation comes first, by the order's creator; the example's own step may name somebody
    // else, as when the manager refuses an order.
    const steps: NonNullable<typeof log>[] = [[createdUserId, "创建单据"], ...(log ? [log] : [])];
    // Only picking orders have a recipient. For other types the spread of false adds no fields at
    // all.
    return {
      id: newId(),
      chainId,
      clinicId,
      type,
      status,
      remark,
      ...(type === picking && { toOrganId: department?.id, toUserId: nurse.id }),
      createdUserId,
      created,
      lastModified: created,
      lines: Object.entries(packages).flatMap(([key, count]) => line(key, count, status === pass)),
      logs: steps.map(([creatorId, action, comment = ""]) => ({
        id: newId(),
        action,
        comment,
        creatorId,
        createdDate: created,
      })),
    };
  });
}
