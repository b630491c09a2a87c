/*
 * Lists the requisitions that can be returned and leads the user through the remaining steps. The
 * bloc supplies the orders and the kind of goods search, while the page describes the rows and
 * opens the chosen one. A tap first shows the requisition in a dialog, then the page for choosing
 * goods. The list closes itself only when a return was created, so a user who backs out can pick
 * another requisition.
 */
import { closePageOf } from "@/base-ui/navigator/close-page-of";
import type { Filters } from "@/base-ui/widgets/filter/filters";
import { type OrderQuery, searchWithoutStock } from "@/inventory/orders/list/order-list-bloc";
import { OrderListPage } from "@/inventory/orders/list/order-list-page";
import type { OrderRowTexts } from "@/inventory/orders/list/order-row-view";
import { InventoryReceptionAgent } from "../data/inventory-reception-agent";
import type { GetInventoryReceptionListRsp, InventoryReceptionOrderDetail } from "../data/reception-orders";
import { ReceptionListBloc } from "../list/inventory-reception-list-page-bloc";
import { filteredBy, revertFilters } from "../list/reception-filters";
import type { Here } from "../reception-rules";
import { describeOrder } from "../reception-texts";
import { InventoryReceptionDetailSelectDialog } from "./inventory-reception-detail-select-dialog";
import { InventoryReceptionRevertSelectMedicinePage } from "./inventory-reception-revert-select-medicine-page";

class InventoryReceptionRevertListPageBloc extends ReceptionListBloc {
  protected override goodsSearch() {
    return searchWithoutStock;
  }

  protected override loadOrders(query: OrderQuery, filters: Filters): Promise<GetInventoryReceptionListRsp> {
    // The filters are spread last, so they win over a query field of the same name.
    return InventoryReceptionAgent.getInventoryReceptionOrderForStockOutList({ ...query, ...filteredBy(filters) });
  }
}

/** The first step of a return: choosing the requisition by which the goods were received. */
export class InventoryReceptionRevertListPage extends OrderListPage<
  GetInventoryReceptionListRsp,
  InventoryReceptionRevertListPageBloc,
  { pharmacy: Here }
> {
  /**
   * Has to stay above bloc: fields are initialised in order, and the bloc's constructor receives
   * this filter.
   */
  protected override filter = revertFilters();
  protected override readonly emptyText = "没有可退回的领用单";
  protected override readonly placeholder = "药品物资名称";
  override bloc = new InventoryReceptionRevertListPageBloc(this.filter, this.props.pharmacy?.no);

  override getAppBarTitle(): string {
    return "选择领用单";
  }

  protected override describe(row: InventoryReceptionOrderDetail): OrderRowTexts {
    return describeOrder(row, this.props.pharmacy, this.bloc.canViewPrice);
  }

  protected override async open({ id }: InventoryReceptionOrderDetail): Promise<void> {
    // Read once here, so that the dialog and the page after it agree on whether prices are shown.
    const { canViewPrice } = this.bloc;
    const { pharmacy } = this.props;
    const inInfo = await InventoryReceptionDetailSelectDialog.show({ infoId: id!, canViewPrice });
    // The dialog gives undefined if it is dismissed, and the second page is then never opened. Its
    // result is true only after a successful submission.
    if (inInfo && (await InventoryReceptionRevertSelectMedicinePage.show({ inInfo, pharmacy, canViewPrice })))
      closePageOf(this);
  }

  /**
   * A response without a count is shown as 0 orders.
   */
  protected override summary({ count = 0 }: GetInventoryReceptionListRsp): string {
    return `共 ${count} 条领用单`;
  }
}
