/*
 * Feeds the list of requisitions: the service's orders come through the agent, and drafts from
 * this device and from the service are joined to them if they belong to the store room and fit the
 * type filter. The abstract base adds what both requisition lists share, namely the publisher that
 * announces changed orders and the right to see prices.
 */
import type { Filters } from "@/base-ui/widgets/filter/filters";
import { GoodsAgent } from "@/data/goods/goods-agent";
import type { PharmacyListItem } from "@/data/goods/pharmacy";
import { InventoryOutAgent } from "@/inventory/inventory-out/data/inventory-out-agent";
import { draftsOf, OrderListBloc, type OrderQuery } from "@/inventory/orders/list/order-list-bloc";
import { InventoryReceptionAgent } from "../data/inventory-reception-agent";
import { InventoryReceptionDraftManage } from "../data/inventory-reception-draft-manage";
import { returnTypes } from "../data/reception-codes";
import type { GetInventoryReceptionListRsp, InventoryReceptionOrderDetail } from "../data/reception-orders";
import { maySeePrices } from "../reception-rules";
import { filteredBy } from "./reception-filters";

/** The base of both lists of requisitions. */
export abstract class ReceptionListBloc extends OrderListBloc<GetInventoryReceptionListRsp> {
  protected override readonly orderChanges = InventoryOutAgent.inventoryOutStatusPublisher;

  get canViewPrice(): boolean {
    return maySeePrices(this.innerState.employeesMeConfig);
  }
}

export class InventoryReceptionListPageBloc extends ReceptionListBloc {
  /** the clinic's current pharmacies; undefined if they couldn't be loaded */
  pharmacyList: PharmacyListItem[] | undefined;

  protected override readonly drafts = draftsOf(
    InventoryReceptionDraftManage.inventoryReceptionDraftManageInstance,
    InventoryReceptionAgent.onlineDrafts,
    (draft) => this.isListed(draft),
  );

  protected override async loadOrders(query: OrderQuery, filters: Filters): Promise<GetInventoryReceptionListRsp> {
    // The pharmacies are loaded before the orders and then kept. If that fails, the orders are
    // still requested, and the next load tries again because the field is still undefined.
    this.pharmacyList ??= (await GoodsAgent.getPharmacyList().catchIgnore())?.rows;
    return InventoryReceptionAgent.getInventoryReceptionList({ ...query, ...filteredBy(filters) });
  }

  /** Whether a draft belongs in the list. If only returns are shown, there are none. */
  private isListed({ ownPharmacy }: InventoryReceptionOrderDetail): boolean {
    // The filter's type is a joined text such as "10,30,61,63", so this works as long as both
    // sides join the same `returnTypes`. Without a chosen type it is undefined, and drafts stay
    // listed.
    return this.isHere(ownPharmacy?.no) && filteredBy(this.innerState.filters).type !== returnTypes.join();
  }
}
