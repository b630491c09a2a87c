/*
 * Turns a table of sample rows into transfer orders whose times are counted back from the world's
 * clock. Each row's package counts are converted to pieces through the catalogue, and a batch is
 * looked up in the issuing side's stock when the status calls for one. The row's steps become the
 * log, and its type decides which side owns the order. The results carry no order number, so the
 * caller has to supply one.
 */
import { subHours } from "date-fns";
import {
  awaitsIssuer,
  InventoryTransStatusType,
  InventoryTransType,
} from "../../../src/inventory/inventory-trans/data/transfer-codes";
import { newId } from "../../ids";
import { type GoodsKey, goodsIdIn } from "../goods/example-goods";
import { Catalogue } from "../goods/goods";
import { exampleClinics, examplePeople } from "../people/example-people";
import type { World } from "../world";
import { Stock } from "./stock";
import type { TransferLine, TransferSide } from "./transfer-lines";
import type { TransferOrder } from "./transfer-orders";

const { waitConfirm, waitConfirmI, waitVerify, waitInStock, complete, refuse, withDraw } = InventoryTransStatusType;
const { transIn, transOut, correction } = InventoryTransType;

const { chainId } = exampleClinics.headOffice;
const headOffice = { clinicId: chainId };
const riverside = { clinicId: exampleClinics.riverside.clinicId };
const lakeside = { clinicId: exampleClinics.lakeside.clinicId };
/**
 * A side with a `pharmacyNo` means one store room, so two sides can lie in the same clinic.
 */
const westernRoom = { ...lakeside, pharmacyNo: 0 };
const herbRoom = { ...lakeside, pharmacyNo: 1 };

type Step = [action: string, comment?: string];
/**
 * `packages` counts whole packages, not pieces. `steps` leaves out the creation, which is added to
 * every order.
 */
type Example = [
  type: InventoryTransType,
  status: InventoryTransStatusType,
  hoursAgo: number,
  way: [from: TransferSide, to: TransferSide],
  packages: Partial<Record<GoodsKey, number>>,
  remark: string,
  ...steps: Step[],
];

const examples: Example[] = [
  [transOut, complete, 290, [headOffice, riverside], { metformin: 20, amlodipine: 30 }, "季度配货", ["确认入库"]],
  [correction, complete, 260, [headOffice, riverside], { metformin: 2 }, "补记两盒"],
  [transOut, complete, 200, [westernRoom, herbRoom], { smectite: 3 }, "", ["确认入库"]],
  [transIn, refuse, 120, [lakeside, riverside], { atorvastatin: 3 }, "", ["驳回", "本店也只剩三盒"]],
  [transOut, withDraw, 70, [riverside, lakeside], { omeprazole: 5 }, "", ["撤回"]],
  [transIn, waitVerify, 26, [westernRoom, riverside], { amlodipine: 10 }, "慢病复诊用量大", ["确认调出"]],
  [transOut, waitInStock, 5, [headOffice, riverside], { smectite: 6, omeprazole: 4 }, "总部配货"],
  [transIn, waitConfirmI, 4, [riverside, headOffice], { metformin: 2 }, "总部留样"],
  [transIn, waitConfirm, 3, [westernRoom, herbRoom], { omeprazole: 2 }, ""],
  [transOut, waitInStock, 2, [westernRoom, herbRoom], { metformin: 5 }, "中药房窗口备药"],
  [transIn, waitConfirm, 1, [riverside, westernRoom], { amoxicillin: 10, atorvastatin: 5 }, "周末备药"],
];

/** The goods of completed transfers are already in their new place in the example stock. */
export function exampleTransfers(world: World): Omit<TransferOrder, "orderNo">[] {
  const creatorId = examplePeople.manager.id;
  return examples.map(([type, status, hoursAgo, [from, to], packages, remark, ...steps]) => {
    const created = subHours(world.now(), hoursAgo);
    // Refused orders, and those for which `awaitsIssuer` holds, name no batch.
    const namesBatches = !awaitsIssuer(status) && status !== refuse;
    // A key that the catalogue doesn't know yields an empty list, so its line is dropped and the
    // order stays.
    const lines = Object.entries(packages).flatMap(([key, count]): TransferLine[] => {
      const goods = world.store(Catalogue).find(goodsIdIn(chainId, key));
      if (!goods) return [];
      // Takes the last batch listed for the issuing side. If there is none, `batchId` stays
      // undefined.
      const batch = namesBatches ? world.store(Stock).batchesOf(goods.id, from).at(-1) : undefined;
      return [{ id: newId(), goodsId: goods.id, pieces: count * goods.pieceNum, batchId: batch?.batchId }];
    });
    const history: Step[] = [["创建单据"], ...steps];
    // All entries share the creation time and the manager as their author, even the later steps.
    const logs = history.map(([action, comment = ""]) => ({
      id: newId(),
      action,
      comment,
      creatorId,
      createdDate: created,
    }));
    // The receiving side owns a `transIn`, the issuing side all others. The refused `transIn` from
    // lakeside to riverside thus belongs to riverside.
    const { clinicId } = type === transIn ? to : from;
    const origin = { id: newId(), chainId, clinicId, createdUserId: creatorId, created, lastModified: created };
    // `asked` and `lines` are the same array here, so changing one in place also changes the
    // other.
    return { ...origin, type, status, from, to, remark, asked: lines, lines, logs };
  });
}
