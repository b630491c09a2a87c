/*
 * Connects the shared return flow to stock-out orders: `send` posts the return, and `orders` lets
 * the flow list, load and follow such orders.
 */
import type { ReturnRoad } from "@/inventory/inventory-in/return-goods/return-road";
import { InventoryOutAgent } from "./data/inventory-out-agent";
import { InventoryOutType } from "./data/stock-out-codes";
import { inSheetListTransRevertReqList } from "./data/stock-out-requests";

/** Creates a return to a supplier in the stock-out list. */
export function stockOutReturnRoad(): ReturnRoad {
  const type = InventoryOutType.revert;
  return {
    orders: {
      type,
      latest: (query) => InventoryOutAgent.getInventoryOutList({ ...query, type }),
      load: InventoryOutAgent.getInventoryOutSheetOrderDetails,
      changes: InventoryOutAgent.inventoryOutStatusPublisher,
    },
    // The goods travel backwards, so the organ that received the delivery, `toOrganId`, becomes
    // the return's `fromOrganId`.
    send: (order, lines, content) =>
      InventoryOutAgent.postFinishRevert({
        type,
        inOrderId: order.id,
        fromOrganId: order.toOrganId,
        pharmacyNo: order.pharmacy?.no,
        comment: [{ content }],
        list: inSheetListTransRevertReqList(lines),
      }),
  };
}
