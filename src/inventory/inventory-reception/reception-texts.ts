/*
 * Turns a requisition into the Chinese texts that lists and sheets show. Status, store rooms,
 * department and picker come from the order. The store room from which the user looks goes to
 * waitsForUs, whose answer feeds the status tag and also silences the standstill text. Nothing
 * here changes an order; describeOrder alone reads shared state, the signed-in clinic in
 * userCenter.
 */
import { stockText } from "@/data/goods/goods-stock";
import { organName } from "@/inventory/orders/data/organ-name";
import { kindsText, type OrderRowTexts, type OrderStatusTag, orderTag } from "@/inventory/orders/list/order-row-view";
import { refusalText } from "@/inventory/orders/sheet/order-sheet-views";
import { userCenter } from "@/user-center/user-center";
import { InventoryReceptionOrderStatus, isCorrectionType } from "./data/reception-codes";
import type { InventoryReceptionOrderDetail, InventoryReceptionOrderLine } from "./data/reception-orders";
import { type Here, waitsForUs } from "./reception-rules";

const Status = InventoryReceptionOrderStatus;

/**
 * The Record type demands a name for each status, so a status added to the enum doesn't compile
 * until it gets one here.
 */
const statusNames: Record<InventoryReceptionOrderStatus, string> = {
  [Status.onlineDraft]: "草稿",
  [Status.draft]: "本地草稿",
  [Status.waitOutConfirm]: "待出库",
  [Status.waitInConfirmed]: "待入库",
  [Status.completed]: "已完成",
  [Status.waitAudit]: "待审核",
  [Status.refused]: "已驳回",
  [Status.revoke]: "已撤回",
  [Status.refund]: "已退回",
};

export function statusTag(order: InventoryReceptionOrderDetail, here: Here): OrderStatusTag {
  // An order without a status is shown as an online draft.
  const { status = Status.onlineDraft } = order;
  return orderTag(statusNames[status], status, waitsForUs(order, here));
}

/**
 * Missing names are dropped before joining, so a department without a picker stands alone, without
 * a dash, and an order with neither gives an empty string.
 */
export const pickerText = ({ receiveDepartment, toUser }: InventoryReceptionOrderDetail): string =>
  [receiveDepartment?.name, toUser?.name].filter(Boolean).join(" - ");

/** What an order is waiting for, shown to employees who can't do anything about it. */
export function standstillText(order: InventoryReceptionOrderDetail, here: Here): string {
  // The refusal comes first, so its text appears whatever waitsForUs would say. The later texts
  // are only for users who have to wait for someone else.
  const { status, outPharmacy, inPharmacy } = order;
  if (status === Status.refused) return refusalText(order);
  if (waitsForUs(order, here)) return "";
  if (status === Status.waitOutConfirm) return `待${outPharmacy?.name ?? "出库方"}确认出库`;
  if (status === Status.waitInConfirmed) return `库存已锁定，待${inPharmacy?.name ?? "入库方"}确认入库`;
  return status === Status.waitAudit ? "待总部审核" : "";
}

/** The requested quantity, if it differs from the one handed out. */
export function applicationText(line: InventoryReceptionOrderLine): string | undefined {
  const { goods, applicationPackageCount: packageCount, applicationPieceCount: pieceCount } = line;
  // Both quantities are compared as displayed text. If 5 boxes were requested and 4 handed out,
  // the result is "申请5盒"; equal texts, missing goods or two zero counts give undefined.
  const asked = goods && (packageCount || pieceCount) && stockText(goods, { packageCount, pieceCount });
  return asked && asked !== line.currentStockDisplay ? `申请${asked}` : undefined;
}

export function describeOrder(row: InventoryReceptionOrderDetail, here: Here, canViewPrice: boolean): OrderRowTexts {
  // Stands in for whichever side has no store room, as when a department takes the goods.
  const department = row.receiveDepartment?.name ?? "科室";
  // An order with a number is dated by its creation, one without by its last change. Without a
  // number there is no amount either, even for users who may see prices.
  return {
    title: `${row.outPharmacy?.name ?? department} → ${row.inPharmacy?.name ?? department}`,
    status: statusTag(row, here),
    facts: [
      userCenter.clinic?.isChainAdminClinic && organName(row.organ),
      `${row.isReturn ? "领用退回" : "领用"}${isCorrectionType(row.type) ? "修正" : ""}`,
      kindsText(row.kindCount),
      (row.toUser ?? row.createdBy)?.name,
    ],
    amount: canViewPrice && row.orderNo ? row.amount : undefined,
    orderNo: row.orderNo,
    date: (row.orderNo ? row.created : undefined) ?? row.lastModified ?? row.created,
  };
}
