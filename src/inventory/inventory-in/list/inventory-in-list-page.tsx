/*
 * Shows the list of stock-in orders and returns, and leads from it to the pages for creating,
 * continuing and viewing them. The base page uses the methods here for the title, the row texts,
 * the summary and the reaction to a tap, while the BLoC loads the data. Page and BLoC share one
 * filter object.
 */
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { showOptionsBottomSheet } from "@/base-ui/sheet/options-sheet";
import { choiceOf } from "@/inventory/orders/list/order-filters";
import { OrderListPage } from "@/inventory/orders/list/order-list-page";
import type { OrderRowTexts } from "@/inventory/orders/list/order-row-view";
import { URLProtocols } from "@/url-dispatcher/url-protocols";
import { InventoryInCreatePage } from "../create/inventory-in-create-page";
import { InventoryInType } from "../data/stock-in-codes";
import type { GetInventoryInRsp, InventoryInListRows } from "../data/stock-in-orders";
import { InventoryReturnGoodsList } from "../return-goods/inventory-return-goods-list";
import { mayWriteOrders } from "../stock-in-rights";
import { InventoryInListPageBloc, inAndOutStorageTypeList, stockInFilters } from "./inventory-in-list-page-bloc";
import { describeOrder } from "./stock-in-row";

interface Props {
  /** the number of the store room from a link; undefined means the one in which the employee works */
  pharmacyNo?: string | undefined;
}

export class InventoryInListPage extends OrderListPage<GetInventoryInRsp, InventoryInListPageBloc, Props> {
  /**
   * Has to stand before `bloc`, whose initializer reads it.
   */
  protected override filter = stockInFilters();
  protected override readonly emptyText = "没有入库单";
  /**
   * The number comes from a link as text: "2" becomes 2. A missing or empty one becomes undefined
   * rather than 0, which `Number("")` would give.
   */
  override bloc = new InventoryInListPageBloc(
    this.filter,
    this.props.pharmacyNo ? Number(this.props.pharmacyNo) : undefined,
  );

  /**
   * The title follows the type filter: choosing returns gives "退货出库", and without a choice it is
   * "采购入库".
   */
  override getAppBarTitle(): string {
    const chosen = choiceOf(this.bloc.currentState.filters, "type");
    return inAndOutStorageTypeList.find(({ type }) => type === chosen)?.name ?? "采购入库";
  }

  protected override mayCreate(): boolean {
    return mayWriteOrders(this.bloc.currentState.rooms);
  }

  protected override async handleCreateInvoice(): Promise<void> {
    // Read before the sheet opens, so that each of the ways starts with the room that was current
    // at the tap.
    const pharmacy = this.bloc.currentState.rooms.here;
    const write = (createType: InventoryInType) => InventoryInCreatePage.show({ createType, pharmacyNo: pharmacy?.no });
    const ways = [
      { name: "扫码入库", begin: () => write(InventoryInType.scan) },
      { name: "手动入库", begin: () => write(InventoryInType.manual) },
      { name: "退货出库", begin: () => InventoryReturnGoodsList.show({ pharmacy }) },
    ];
    // Closing the sheet without a choice leads to the index -1, for which there is no way, so
    // nothing begins. The second option gives 1 and starts the manual entry.
    const [index = -1] = (await showOptionsBottomSheet({ title: "新建", options: ways.map(({ name }) => name) })) ?? [];
    await ways[index]?.begin();
  }

  protected override describe(row: InventoryInListRows): OrderRowTexts {
    return describeOrder(row);
  }

  protected override open({ id, __draftId, isOnlineDraft }: InventoryInListRows): void {
    // This has to be checked first: a draft on the service also has an `id` and would otherwise be
    // opened as an order. A draft on the device is recognized by `__draftId`, and only what
    // remains goes to the detail page.
    if (isOnlineDraft) void InventoryInCreatePage.show({ createType: InventoryInType.onlineDraft, draftId: id });
    else if (__draftId) void InventoryInCreatePage.show({ createType: InventoryInType.manual, draftId: __draftId });
    else if (id) void KIVNavigator.navigateToPage(`${URLProtocols.INVENTORY_IN_DETAIL}?orderId=${id}`);
  }

  /**
   * Figures that the response lacks are shown as 0.
   */
  protected override summary({ count = 0, stat }: GetInventoryInRsp): string {
    return `共 ${count} 条入库单，数量 ${stat?.count ?? 0}，含税金额 ${stat?.amount ?? 0}`;
  }
}
