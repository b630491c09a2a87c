/*
 * Supplies the list of stock-in orders with its filters, its query and its drafts, while the base
 * class runs the loading. Drafts come from two places, the device and the service, and both are
 * tied to the observer of the draft manager, so one notice from it concerns both. The chosen
 * filters go into the query for orders, but the loaders of the drafts don't read them.
 */
import { CommonFilterId, Filters } from "@/base-ui/widgets/filter/filters";
import { choiceOf, oneOf, periodGroup } from "@/inventory/orders/list/order-filters";
import { OrderListBloc, type OrderQuery } from "@/inventory/orders/list/order-list-bloc";
import { InventoryInAgent } from "../data/inventory-in-agent";
import { InventoryInDraftManage } from "../data/inventory-in-draft-manage";
import { InventoryInAndOutType, InventoryInDetailStatus } from "../data/stock-in-codes";
import type { GetInventoryInRsp, InventoryInListRows } from "../data/stock-in-orders";
import { statusNames } from "../stock-in-status";

/**
 * The names serve both as choices of the type filter and as titles of the list page.
 */
export const inAndOutStorageTypeList = [
  { type: InventoryInAndOutType.purchaseWarehousing, name: "采购入库" },
  { type: InventoryInAndOutType.returnGoodsForDelivery, name: "退货出库" },
];

/**
 * Builds a new set on each call, so that every list has its own. The pairs are in the order name,
 * code, and the states are offered in the order in which they are listed here.
 */
export function stockInFilters(): Filters {
  const { waitAgree, waitConfirm, pass, refused, revoke } = InventoryInDetailStatus;
  const types = inAndOutStorageTypeList.map(({ type, name }) => [name, type] as const);
  const states = [waitAgree, waitConfirm, pass, refused, revoke].map((code) => [statusNames[code], code] as const);
  return Filters.createFilters([
    periodGroup(),
    oneOf("type", "类型", CommonFilterId.others, types),
    oneOf("status", "状态", CommonFilterId.allStatus, states),
  ]);
}

/** The list of deliveries from suppliers and returns to them. */
export class InventoryInListPageBloc extends OrderListBloc<GetInventoryInRsp> {
  private readonly draftManager = InventoryInDraftManage.inventoryInDraftManageInstance;

  protected override readonly orderChanges = InventoryInAgent.InventoryInPublisher;

  protected override readonly drafts = {
    places: [
      { changes: this.draftManager.draftObserver, load: () => this.localDrafts() },
      {
        changes: this.draftManager.draftObserver,
        // The store room is read when the drafts are loaded, not when the BLoC is created, so a
        // later load follows a change of room.
        load: () => InventoryInAgent.getStockInDrafts(this.innerState.rooms.queriedNo()),
      },
    ],
    // A draft on the device is known by its `__draftId` and is removed there. A row without one is
    // a draft on the service and is deleted by its `id`, which it must have.
    remove: ({ id, __draftId }: InventoryInListRows) =>
      __draftId ? this.draftManager.removeDraft(__draftId) : InventoryInAgent.deleteStockInDraft(id!),
  };

  protected override loadOrders(query: OrderQuery, filters: Filters): Promise<GetInventoryInRsp> {
    return InventoryInAgent.getInventoryIn({
      ...query,
      type: choiceOf(filters, "type"),
      status: choiceOf(filters, "status"),
    });
  }

  /**
   * The manager returns drafts of all store rooms, so those that don't belong here are left out
   * before the rest are turned into rows.
   */
  private async localDrafts(): Promise<InventoryInListRows[]> {
    const drafts = await this.draftManager.getAllDrafts();
    return drafts.filter(({ pharmacy }) => this.isHere(pharmacy?.no)).map((draft) => draft.toInventoryInListRows());
  }
}
