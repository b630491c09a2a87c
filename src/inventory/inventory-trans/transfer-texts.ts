/*
 * Turns the state of a transfer into the texts that employees read: the status tag, the line
 * naming both sides, and the sentence about what is awaited. A Standpoint says whose turn it is,
 * while the order supplies the names, which are store rooms within a clinic and clinics otherwise.
 * Store rooms known only by number are looked up in the configuration that userCenter holds.
 */
import { organName } from "@/inventory/orders/data/organ-name";
import { type OrderStatusTag, orderTag } from "@/inventory/orders/list/order-row-view";
import { refusalText } from "@/inventory/orders/sheet/order-sheet-views";
import { userCenter } from "@/user-center/user-center";
import { awaitsIssuer, InventoryTransMode, InventoryTransStatusType } from "./data/transfer-codes";
import type { InventoryTransOrderDetail, PharmacySide } from "./data/transfer-orders";
import type { Standpoint } from "./standpoint";

export const modeNames: Record<InventoryTransMode, string> = {
  [InventoryTransMode.interStoreTransfer]: "店间调拨",
  [InventoryTransMode.inStoreTransfer]: "店内调拨",
};

export const statusNames: Record<InventoryTransStatusType, string> = {
  [InventoryTransStatusType.onlineDraft]: "草稿",
  [InventoryTransStatusType.draft]: "本地草稿",
  [InventoryTransStatusType.waitConfirm]: "待调出",
  [InventoryTransStatusType.waitConfirmI]: "待调出",
  [InventoryTransStatusType.waitVerify]: "待审核",
  [InventoryTransStatusType.refuse]: "已驳回",
  [InventoryTransStatusType.waitInStock]: "待入库",
  [InventoryTransStatusType.complete]: "已完成",
  [InventoryTransStatusType.withDraw]: "已撤回",
};

export function statusTag({ order, waitsForClinic }: Standpoint): OrderStatusTag {
  // An order whose status is undefined is shown as waitConfirm, so its tag reads 待调出.
  const { status = InventoryTransStatusType.waitConfirm } = order;
  return orderTag(statusNames[status], status, waitsForClinic);
}

/** Instead of a store room's name, if none was chosen. */
export const anyRoom = { outPharmacy: "全部库房", inPharmacy: "按药品类型入库" };

/** The name of a side's store room. Orders may contain only its number, by which the clinic's own ones are known. */
export function roomName(order: InventoryTransOrderDetail, side: PharmacySide): string | undefined {
  const { no, name } = order[side] ?? {};
  const { clinic, inventoryClinicConfig } = userCenter;
  const organ = side === "outPharmacy" ? order.fromOrgan : order.toOrgan;
  // The list searched below is that of the employee's clinic, and numbers can repeat between
  // clinics, so another clinic's room stays unnamed. Without an organ, only an in-store order
  // counts as ours.
  const isOurs = organ ? organ.id === clinic?.clinicId : order.isInStore;
  return name ?? (isOurs ? inventoryClinicConfig?.pharmacyList?.find((room) => room.no === no)?.name : undefined);
}

function sideNames(order: InventoryTransOrderDetail): string[] {
  if (order.isInStore) return [roomName(order, "outPharmacy") ?? "", roomName(order, "inPharmacy") ?? ""];
  // `||` also replaces an empty name: a sender A without a receiver gives "A → 未选门店".
  return [order.fromOrgan, order.toOrgan].map((organ) => organName(organ) || "未选门店");
}

/** The sending and the receiving side. */
export const wayText = (order: InventoryTransOrderDetail): string => sideNames(order).join(" → ");

/** What an order is waiting for, shown to employees who can't do anything about it. */
export function standstillText({ order, waitsForUs, waitsForRoom }: Standpoint): string {
  const { refuse, waitVerify, waitInStock } = InventoryTransStatusType;
  const [from, to] = sideNames(order);
  if (waitsForUs) return "";
  if (order.status === refuse) return refusalText(order);
  // This must precede the general status texts, which would hide that switching rooms helps. A
  // reviewer has already left through waitsForUs, so only issuing or receiving remains: from A to
  // B, waitInStock names B, otherwise A.
  if (waitsForRoom) return `请先在库存首页切换到${order.status === waitInStock ? to : from}，再处理此单`;
  if (awaitsIssuer(order.status)) return `待${from}确认调出`;
  if (order.status === waitVerify) return "库存已锁定，待总部审核";
  return order.status === waitInStock ? `库存已锁定，待${to}确认入库` : "";
}
