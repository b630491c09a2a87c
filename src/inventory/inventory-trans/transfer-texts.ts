import { organName } from "@/inventory/orders/data/organ-name";
import type { OrderStatusTag } from "@/inventory/orders/list/order-row-view";
import { Colors } from "@/theme/colors";
import { InventoryTransMode, InventoryTransStatusType } from "./data/transfer-codes";
import type { InventoryTransOrderDetail } from "./data/transfer-orders";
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

/** Amber is what waits for us. */
export function statusTag({ order, waitsForUs }: Standpoint): OrderStatusTag {
  const { status = InventoryTransStatusType.waitConfirm } = order;
  const isDraft = status < InventoryTransStatusType.waitConfirm;
  return { text: statusNames[status], color: waitsForUs ? Colors.Y2 : isDraft ? Colors.mainColor : Colors.T2 };
}

/** From where to where. */
export function wayText({ isInStore, outPharmacy, inPharmacy, fromOrgan, toOrgan }: InventoryTransOrderDetail): string {
  const sides = isInStore ? [outPharmacy?.name, inPharmacy?.name] : [fromOrgan, toOrgan].map(organName);
  return sides.map((name) => name || "未选门店").join(" → ");
}
