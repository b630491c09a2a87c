import type { Filters } from "@/base-ui/widgets/filter/filters";
import type { GoodsInfo } from "@/data/goods/goods-info";
import { InventoryMedicineSearchPage } from "@/inventory/inventory-goods/list/inventory-medicine-search-page";
import { InventoryOutAgent } from "@/inventory/inventory-out/data/inventory-out-agent";
import { OrderListBloc, type OrderQuery } from "@/inventory/orders/list/order-list-bloc";
import { InventoryReceptionAgent } from "../data/inventory-reception-agent";
import { InventoryReceptionDraftManage } from "../data/inventory-reception-draft-manage";
import { returnTypes } from "../data/reception-codes";
import type { GetInventoryReceptionListRsp, InventoryReceptionOrderDetail } from "../data/reception-orders";
import { maySeePrices } from "../reception-rules";
import { filteredBy } from "./reception-filters";

/** What both lists of requisitions share. */
export abstract class ReceptionListBloc extends OrderListBloc<GetInventoryReceptionListRsp> {
  protected override readonly orderChanges = InventoryOutAgent.inventoryOutStatusPublisher;

  get canViewPrice(): boolean {
    return maySeePrices(this.innerState.employeesMeConfig);
  }

  protected override pickGoods(): Promise<GoodsInfo | undefined> {
    return InventoryMedicineSearchPage.show({ placeholder: "输入药品名称/条形码搜索" });
  }
}

export class InventoryReceptionListPageBloc extends ReceptionListBloc {
  private readonly _draftManager = InventoryReceptionDraftManage.inventoryReceptionDraftManageInstance;

  protected override readonly drafts = {
    changes: this._draftManager.draftObserver,
    load: () =>
      [this._draftManager.getAllDrafts(), InventoryReceptionAgent.onlineDrafts.list(undefined)].map(async (drafts) =>
        (await drafts).filter((draft) => this.isListed(draft)),
      ),
    remove: ({ id, __draftId }: InventoryReceptionOrderDetail) =>
      __draftId ? this._draftManager.removeDraft(__draftId) : InventoryReceptionAgent.onlineDrafts.remove(id!),
  };

  protected override loadOrders(query: OrderQuery, filters: Filters): Promise<GetInventoryReceptionListRsp> {
    return InventoryReceptionAgent.getInventoryReceptionList({ ...query, ...filteredBy(filters) });
  }

  /** Returns have no drafts. */
  private isListed({ ownPharmacy }: InventoryReceptionOrderDetail): boolean {
    return this.isHere(ownPharmacy?.no) && filteredBy(this.innerState.filters).type !== returnTypes.join();
  }
}
