/*
 * Puts the codes of stock-out orders into words and decides whose turn an order is. `waitsForUs`
 * is the shared rule behind the status tag and the standstill text.
 */
import { organName } from "@/inventory/orders/data/organ-name";
import { type OrderStatusTag, orderTag } from "@/inventory/orders/list/order-row-view";
import { refusalText } from "@/inventory/orders/sheet/order-sheet-views";
import { userCenter } from "@/user-center/user-center";
import { InventoryOutStatus, InventoryOutType } from "./data/stock-out-codes";
import type { InventoryOutSheetDetails } from "./data/stock-out-orders";

/**
 * The `Record` type makes the compiler demand a name for every type code. Callers use `all` when
 * an order has no type.
 */
export const typeNames: Record<InventoryOutType, string> = {
  [InventoryOutType.all]: "出库",
  [InventoryOutType.picking]: "领料出库",
  [InventoryOutType.frmLoss]: "报损出库",
  [InventoryOutType.revert]: "退货出库",
  [InventoryOutType.produce]: "生产出库",
  [InventoryOutType.fixLossOutOrder]: "报损修正",
  [InventoryOutType.FIX_PRODUCTION_OUT_ORDER]: "生产出库修正",
};

export const statusNames: Record<InventoryOutStatus, string> = {
  [InventoryOutStatus.onlineDraft]: "草稿",
  [InventoryOutStatus.draft]: "本地草稿",
  [InventoryOutStatus.waitConfirm]: "待确认",
  [InventoryOutStatus.waitAgree]: "待审核",
  [InventoryOutStatus.pass]: "已出库",
  [InventoryOutStatus.refused]: "已驳回",
  [InventoryOutStatus.revoke]: "已撤回",
};

/** Whether the order is waiting for this clinic. The head office approves orders, its clinics confirm them. */
export const waitsForUs = (status: InventoryOutStatus | undefined): boolean =>
  status === (userCenter.clinic?.isChainAdminClinic ? InventoryOutStatus.waitAgree : InventoryOutStatus.waitConfirm);

/**
 * An undefined status is shown as 待确认, and also counts as `waitConfirm` when deciding whether the
 * order waits for this clinic.
 */
export const statusTag = (status = InventoryOutStatus.waitConfirm): OrderStatusTag =>
  orderTag(statusNames[status], status, waitsForUs(status));

/** What an order is waiting for, shown to employees who can't do anything about it. */
export function standstillText(order: InventoryOutSheetDetails): string {
  const { id, status, fromOrgan } = order;
  // Whoever has to act gets no text, nor does an order without an id.
  if (!id || waitsForUs(status)) return "";
  if (status === InventoryOutStatus.refused) return refusalText(order);
  // Only the head office gets here, because for other clinics `waitConfirm` has already returned
  // above. In the same way, only they read 待总部审核 below.
  if (status === InventoryOutStatus.waitConfirm) return `待${organName(fromOrgan)}确认出库`;
  return status === InventoryOutStatus.waitAgree ? "待总部审核" : "";
}

/** The department and employee who receive the goods. */
export const receiverText = ({ toOrgan, toUser }: InventoryOutSheetDetails): string =>
  [toOrgan?.name, toUser?.name].filter(Boolean).join(" - ");
