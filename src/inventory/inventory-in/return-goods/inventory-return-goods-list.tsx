/*
 * Lists the orders by which goods were received and starts a return with the one that is tapped.
 * Depending on the type filter the query goes to one of two agents, but both answer with the same
 * kind of response, so rows and summary don't have to distinguish them. A tap opens the order in a
 * panel, and when a return has been created from there, this list closes as well.
 */
import { closePageOf } from "@/base-ui/navigator/close-page-of";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { CommonFilterId, Filters } from "@/base-ui/widgets/filter/filters";
import type { PharmacyListItem } from "@/data/goods/pharmacy";
import { InventoryOutAgent } from "@/inventory/inventory-out/data/inventory-out-agent";
import { clinicGroup } from "@/inventory/orders/list/clinic-filter";
import { choiceOf, oneOf, periodGroup } from "@/inventory/orders/list/order-filters";
import { OrderListBloc, type OrderQuery, searchWithoutStock } from "@/inventory/orders/list/order-list-bloc";
import { OrderListPage } from "@/inventory/orders/list/order-list-page";
import type { OrderRowTexts } from "@/inventory/orders/list/order-row-view";
import { userCenter } from "@/user-center/user-center";
import { InventoryInAgent } from "../data/inventory-in-agent";
import { InventoryInAndOutType, InventoryInDetailStatus } from "../data/stock-in-codes";
import type { GetInventoryInRsp, InventoryInListRows } from "../data/stock-in-orders";
import { describeOrder } from "../list/stock-in-row";
import { InventoryInDetailSelectDialog } from "./inventory-in-detail-select-dialog";
import type { ReturnRoad } from "./return-road";

interface Props {
  /**
   * Only its number is used, as the store room for the BLoC. Without it the BLoC gets undefined.
   */
  pharmacy?: PharmacyListItem | undefined;
  /**
   * Passed on unchanged to the panel that a tap opens.
   */
  road?: ReturnRoad | undefined;
}

/** The types of order by which goods are received. */
const deliveryTypes = [
  ["采购入库", InventoryInAndOutType.purchaseWarehousing],
  ["商城入库", InventoryInAndOutType.MALL_IN],
  ["随货单入库", InventoryInAndOutType.GOODS_IN_SHIP],
  ["导入入库", InventoryInAndOutType.JENKINS],
  ["一键入库", InventoryInAndOutType.ONE_KEY_TAKE_IN_ORDER],
  ["一键验收", InventoryInAndOutType.ONE_KEY_RECEIVE_IN_ORDER],
  ["入库修正", InventoryInAndOutType.CORRECT_IN_ORDER_ADD_MORE],
] as const;

/**
 * Only the admin clinic of a chain can narrow the list to a clinic. The added 10 gives that group
 * an id different from the one of the type group.
 */
export const deliveryFilters = () =>
  Filters.createFilters([
    periodGroup(),
    oneOf("type", "类型", CommonFilterId.others, deliveryTypes),
    ...(userCenter.clinic?.isChainAdminClinic ? [clinicGroup("clinic", CommonFilterId.others + 10)] : []),
  ]);

export class InventoryReturnGoodsListBloc extends OrderListBloc<GetInventoryInRsp> {
  protected override readonly orderChanges = InventoryInAgent.InventoryInPublisher;

  protected override goodsSearch() {
    return searchWithoutStock;
  }

  protected override loadOrders(query: OrderQuery, filters: Filters): Promise<GetInventoryInRsp> {
    // Without a type the outgoing side's agent supplies the orders. With one, such as `MALL_IN`,
    // the general list is asked, and since that also holds orders in other states, the query is
    // limited to `pass`.
    const type = choiceOf(filters, "type");
    // Where the filters have no clinic group, there is no choice to read and the query isn't
    // narrowed to a clinic.
    const returnable = { ...query, clinicId: choiceOf<string>(filters, "clinic") };
    // only the list of all orders can be narrowed to a type
    return type === undefined
      ? InventoryOutAgent.getInventoryInOrderForOut(returnable)
      : InventoryInAgent.getInventoryIn({ ...returnable, type, status: InventoryInDetailStatus.pass });
  }
}

/** The first step of a return to the supplier: choosing the order with which the goods were delivered. */
export class InventoryReturnGoodsList extends OrderListPage<GetInventoryInRsp, InventoryReturnGoodsListBloc, Props> {
  /**
   * Has to be initialized before `bloc`, which takes over this filter object.
   */
  protected override filter = deliveryFilters();
  protected override readonly emptyText = "没有可退货的入库单";
  override bloc = new InventoryReturnGoodsListBloc(this.filter, this.props.pharmacy?.no);

  /**
   * Resolves when the list is closed, without telling whether a return was created.
   */
  static async show(options: Props = {}): Promise<void> {
    await KIVNavigator.navigateToPage(<InventoryReturnGoodsList {...options} />);
  }

  override getAppBarTitle(): string {
    return "选择入库单";
  }

  /**
   * Uses the same texts as the list of stock-in orders, so an order looks alike in both.
   */
  protected override describe(row: InventoryInListRows): OrderRowTexts {
    return describeOrder(row);
  }

  protected override async open({ id }: InventoryInListRows): Promise<void> {
    // A row without an id can't be opened. If the panel closes without a created return, the list
    // stays, so that the user can choose another order.
    if (id && (await InventoryInDetailSelectDialog.show(id, this.props.road))) closePageOf(this);
  }

  /**
   * A response without totals gives zeros instead of gaps in the text.
   */
  protected override summary({ count = 0, stat }: GetInventoryInRsp): string {
    return `共 ${count} 条入库单，数量 ${stat?.count ?? 0}，金额 ${stat?.amount ?? 0}`;
  }
}
