import type { OrdersOfKind } from "@/inventory/orders/data/sent-order";
import { InventoryInAgent } from "../data/inventory-in-agent";
import { InventoryInAndOutType } from "../data/stock-in-codes";
import type { InventoryInSheetPageDetails, InventoryInSheetPageDetailsItem } from "../data/stock-in-orders";

/**
 * The requests for a return to the supplier. They differ between the stock-in list and the stock-out list, but the
 * pages are the same.
 */
export interface ReturnRoad {
  /** Makes the order. Each line has a `returnPackageCount` or a `returnPieceCount`, never both. */
  send(
    order: InventoryInSheetPageDetails,
    lines: readonly InventoryInSheetPageDetailsItem[],
    comment: string | undefined,
  ): Promise<unknown>;
  /** where to look for the order after a lost answer */
  orders: OrdersOfKind;
}

/** An order with what is left of each line now. All of it is chosen for return. */
export async function loadWhatIsLeft(id: string): Promise<InventoryInSheetPageDetails> {
  const order = await InventoryInAgent.getInventoryInSheetDetails({ id, withReturnLeft: "1", withStockId: "1" });
  for (const line of order.list ?? []) line.countReturnLeft();
  return order;
}

/** Creates a return in the stock-in list. */
export function stockInReturnRoad(): ReturnRoad {
  const type = InventoryInAndOutType.RETURN_OUT;
  return {
    orders: {
      type,
      latest: (query) => InventoryInAgent.getInventoryIn({ ...query, type }),
      load: (id) => InventoryInAgent.getInventoryInSheetDetails({ id }),
      changes: InventoryInAgent.InventoryInPublisher,
    },
    send: (order, lines, comment) =>
      InventoryInAgent.addInventory({
        type,
        returnInOrderId: order.id,
        clinicId: order.toOrganId,
        supplierId: order.supplierId,
        pharmacyNo: order.pharmacy?.no,
        pharmacyType: order.pharmacy?.type,
        comment,
        list: lines.map(({ id, goods, batchId, returnPackageCount, returnPieceCount }) => ({
          stockInId: id,
          batchId: batchId === undefined ? undefined : String(batchId),
          goodsId: goods?.id,
          packageCount: returnPackageCount,
          pieceCount: returnPieceCount,
        })),
      }),
  };
}
