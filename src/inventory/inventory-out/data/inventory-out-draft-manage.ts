/*
 * Provides the shared store for stock-out drafts on this device, which sets up the general draft
 * store with the order class, a name and the draft status.
 */
import { OrderDraftStore } from "@/inventory/orders/data/order-draft-store";
import { InventoryOutStatus } from "./stock-out-codes";
import { InventoryOutSheetDetails } from "./stock-out-orders";

/** Stock-out orders that were begun on this device. */
export class InventoryOutDraftManage extends OrderDraftStore<InventoryOutSheetDetails> {
  static readonly inventoryOutDraftManageInstance = new InventoryOutDraftManage(
    InventoryOutSheetDetails,
    "stock_out",
    InventoryOutStatus.draft,
  );
}
