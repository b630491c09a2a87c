import { OrderDraftStore } from "@/inventory/orders/data/order-draft-store";
import { userCenter } from "@/user-center/user-center";
import { InventoryInDetailStatus } from "./stock-in-codes";
import { InventoryDraft } from "./stock-in-drafts";

/** The one draft that goods are scanned into. */
export const inventoryInTypeScanDraftFileName = "scan";

/** Stock-in orders that were begun on this device. */
export class InventoryInDraftManage extends OrderDraftStore<InventoryDraft> {
  static readonly inventoryInDraftManageInstance = new InventoryInDraftManage(
    InventoryDraft,
    "stock_in",
    InventoryInDetailStatus.draft,
  );

  /** An id without a draft opens an empty one to scan into. */
  async loadInventoryInDraft(id: string): Promise<InventoryDraft> {
    const empty = { clinicId: userCenter.clinic?.clinicId, __draftId: inventoryInTypeScanDraftFileName };
    return (await this.load(id)) ?? Object.assign(new InventoryDraft(), empty);
  }
}
