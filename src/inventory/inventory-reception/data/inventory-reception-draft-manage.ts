/*
 * Binds the general draft store to requisitions and holds the one instance that the requisition
 * list reads together with the service's drafts.
 */
import { OrderDraftStore } from "@/inventory/orders/data/order-draft-store";
import { InventoryReceptionOrderStatus } from "./reception-codes";
import { InventoryReceptionOrderDetail } from "./reception-orders";

/** Requisitions that were begun on this device. */
export class InventoryReceptionDraftManage extends OrderDraftStore<InventoryReceptionOrderDetail> {
  static readonly inventoryReceptionDraftManageInstance = new InventoryReceptionDraftManage(
    InventoryReceptionOrderDetail,
    "reception",
    InventoryReceptionOrderStatus.draft,
  );
}
