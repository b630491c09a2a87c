import { UUIDGen } from "@/common-base-module/uuid";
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

/**
 * Names returns for the service, which makes only one of each name. A return that is sent again after a lost answer
 * keeps its name. If the user goes on with other goods instead, these are a return of their own.
 */
export function returnNames(): (lines: readonly InventoryInSheetPageDetailsItem[]) => string {
  const names: Record<string, string> = {};
  return (lines) => {
    const content = JSON.stringify(lines.map(({ id, returnCount }) => [id, returnCount]));
    names[content] ??= UUIDGen.generate();
    return names[content];
  };
}

/**
 * Creates a return in the stock-in list. Must be called once for each return, so that sending it again doesn't create
 * another order.
 */
export function stockInReturnRoad(): ReturnRoad {
  const nameOf = returnNames();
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
        localDraftId: nameOf(lines),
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
