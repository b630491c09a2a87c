import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { organName } from "@/inventory/orders/data/organ-name";
import { choiceOf } from "@/inventory/orders/order-filters";
import { OrderListPage } from "@/inventory/orders/order-list-page";
import type { OrderRowTexts } from "@/inventory/orders/order-row-view";
import { URLProtocols } from "@/url-dispatcher/url-protocols";
import { userCenter } from "@/user-center/user-center";
import { InventoryInAndOutType } from "../data/stock-in-codes";
import type { GetInventoryInRsp, InventoryInListRows } from "../data/stock-in-orders";
import { statusTag } from "../stock-in-status";
import { InventoryInListPageBloc, inAndOutStorageTypeList, stockInFilters } from "./inventory-in-list-page-bloc";

export class InventoryInListPage extends OrderListPage<GetInventoryInRsp, InventoryInListPageBloc> {
  protected override filter = stockInFilters();
  protected override readonly emptyText = "没有入库单";
  override bloc = new InventoryInListPageBloc(this.filter);

  override getAppBarTitle(): string {
    const chosen = choiceOf(this.bloc.currentState.filters, "type");
    return inAndOutStorageTypeList.find(({ type }) => type === chosen)?.name ?? "采购入库";
  }

  protected override mayCreate(): boolean {
    return !this.bloc.currentState.currentPharmacy?.enablePurchaseInOnlyView;
  }

  protected override describe(row: InventoryInListRows): OrderRowTexts {
    return {
      title: row.supplier || "未选供应商",
      status: statusTag(row.status),
      facts: [
        row.type === InventoryInAndOutType.returnGoodsForDelivery && "退货",
        userCenter.clinic?.isChainAdminClinic && organName(row.toOrgan),
        row.kindCount !== undefined && `${row.kindCount}种`,
        row.createdUser?.name,
      ],
      amount: row.amount,
      orderNo: row.orderNo,
      date: row.createdDate ?? row.lastModifiedDate,
    };
  }

  protected override open({ id }: InventoryInListRows): void {
    if (id) void KIVNavigator.navigateToPage(`${URLProtocols.INVENTORY_IN_DETAIL}?orderId=${id}`);
  }

  protected override summary({ count = 0, stat }: GetInventoryInRsp): string {
    return `共 ${count} 条入库单，数量 ${stat?.count ?? 0}，含税金额 ${stat?.amount ?? 0}`;
  }
}
