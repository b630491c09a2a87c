import { GoodsCheckOrdersItem } from "@/inventory/data/check-orders";
import { InventoryCheckDetailStatus } from "@/inventory/data/inventory-codes";
import { OnlineDrafts } from "@/inventory/orders/data/online-drafts";
import { OrderDraftStore } from "@/inventory/orders/data/order-draft-store";
import { InventoryCheckDetail } from "./check-detail";
import { CoCheckTaskData } from "./co-check-task-data";

/** Sheets that were begun on this device. */
export class InventoryCheckDraftManage extends OrderDraftStore<InventoryCheckDetail> {
  static readonly inventoryCheckDraftManageInstance = new InventoryCheckDraftManage(
    InventoryCheckDetail,
    "stock_check",
    InventoryCheckDetailStatus.draft,
  );
}

class CheckTaskDraftManager extends OrderDraftStore<CoCheckTaskData> {}

/** What was counted for parts of full checks and hasn't reached the service, under the ids of the parts. */
export const checkTaskDraftManager = new CheckTaskDraftManager(
  CoCheckTaskData,
  "stock_check_task",
  InventoryCheckDetailStatus.draft,
);

const onlineDraftPath = "goods/stocks/check/orders/draft";

/** The service's drafts as sheets, and as rows of the list. */
export const onlineCheckDrafts = new OnlineDrafts(onlineDraftPath, InventoryCheckDetail, { isUpdated: true });
export const onlineCheckDraftRows = new OnlineDrafts(onlineDraftPath, GoodsCheckOrdersItem);
