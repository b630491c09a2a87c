/*
 * Turns an order into the texts of its row, for the list of stock-in orders as well as for the
 * choice of an order to return.
 */
import { organName } from "@/inventory/orders/data/organ-name";
import type { OrderRowTexts } from "@/inventory/orders/list/order-row-view";
import { userCenter } from "@/user-center/user-center";
import { InventoryInAndOutType } from "../data/stock-in-codes";
import type { InventoryInListRows } from "../data/stock-in-orders";
import { statusTag } from "../stock-in-status";

const isReturn = ({ type }: InventoryInListRows) => type === InventoryInAndOutType.returnGoodsForDelivery;

/**
 * The amount of a return is shown as negative whichever sign it has: 120 and -120 both give -120.
 * Zero and undefined pass unchanged, which avoids -0 and NaN. Facts that don't apply are false or
 * undefined.
 */
export const describeOrder = (row: InventoryInListRows): OrderRowTexts => ({
  title: row.supplier || "未选供应商",
  status: statusTag(row.status),
  facts: [
    isReturn(row) && "退货",
    userCenter.clinic?.isChainAdminClinic && organName(row.toOrgan),
    row.kindCount !== undefined && `${row.kindCount}种`,
    row.createdUser?.name,
  ],
  amount: isReturn(row) && row.amount ? -Math.abs(row.amount) : row.amount,
  orderNo: row.orderNo,
  date: row.createdDate ?? row.lastModifiedDate,
});
