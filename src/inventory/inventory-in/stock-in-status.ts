/*
 * Turns the status of a stock-in order into the label and colour of its tag. The names cover the
 * whole enum, so a status added there won't compile until it has a name here.
 */
import type { OrderStatusTag } from "@/inventory/orders/list/order-row-view";
import { Colors } from "@/theme/colors";
import { userCenter } from "@/user-center/user-center";
import { InventoryInDetailStatus } from "./data/stock-in-codes";

export const statusNames: Record<InventoryInDetailStatus, string> = {
  [InventoryInDetailStatus.onlineDraft]: "草稿",
  [InventoryInDetailStatus.draft]: "本地草稿",
  [InventoryInDetailStatus.waitAgree]: "待审核",
  [InventoryInDetailStatus.waitConfirm]: "待确认",
  [InventoryInDetailStatus.pass]: "已完成",
  [InventoryInDetailStatus.refused]: "已驳回",
  [InventoryInDetailStatus.revoke]: "已撤回",
};

/** Statuses in which the order is waiting for this clinic are amber. */
export function statusTag(status: InventoryInDetailStatus | undefined): OrderStatusTag {
  const { waitAgree, waitConfirm } = InventoryInDetailStatus;
  const text = statusNames[status ?? waitAgree];
  if ((status ?? waitAgree) < waitAgree) return { text, color: Colors.mainColor };
  // A head office acts on waitAgree, other clinics on waitConfirm: an order in waitAgree gets Y2
  // at the head office and T2 elsewhere.
  const ours = userCenter.clinic?.isChainAdminClinic ? waitAgree : waitConfirm;
  return { text, color: status === ours ? Colors.Y2 : Colors.T2 };
}
