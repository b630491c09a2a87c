/*
 * Sets up the general draft store for transfers, with their class, the name "stock_trans" and the
 * device's own status `draft` rather than `onlineDraft`.
 */
import { OrderDraftStore } from "@/inventory/orders/data/order-draft-store";
import { InventoryTransStatusType } from "./transfer-codes";
import { InventoryTransOrderDetail } from "./transfer-orders";

/** Transfers that were begun on this device. */
export class InventoryDraftManage extends OrderDraftStore<InventoryTransOrderDetail> {
  static readonly clinicInstance = new InventoryDraftManage(
    InventoryTransOrderDetail,
    "stock_trans",
    InventoryTransStatusType.draft,
  );
}
