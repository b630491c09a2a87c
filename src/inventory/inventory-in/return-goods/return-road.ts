import { UUIDGen } from "@/common-base-module/uuid";
import type { OrdersOfKind } from "@/inventory/orders/data/sent-order";
import { InventoryInAgent } from "../data/inventory-in-agent";
import { InventoryInAndOutType } from "../data/stock-in-codes";
import type { InventoryInSheetPageDetails, InventoryInSheetPageDetailsItem } from "../data/stock-in-orders";

/** Goods go back to the supplier from the stock-in list or from the stock-out list: the same pages, other calls. */
export interface ReturnRoad {
  /** Makes the order. Each line has a `returnPackageCount` or a `returnPieceCount`, never both. */
  send(
    order: InventoryInSheetPageDetails,
    lines: readonly InventoryInSheetPageDetailsItem[],
    comment: string | undefined,
  ): Promise<unknown>;
  /** among which the order is, once it is made */
  orders: OrdersOfKind;
}

/** For one return, however often it is sent. It becomes an order in the stock-in list. */
export function stockInReturnRoad(): ReturnRoad {
  const localDraftId = UUIDGen.generate();
  const type = InventoryInAndOutType.RETURN_OUT;
  return {
    orders: {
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
        comment,
        localDraftId,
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
