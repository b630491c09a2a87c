import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { Filters } from "@/base-ui/widgets/filter/filters";
import type { PharmacyListItem } from "@/data/goods/pharmacy";
import { periodGroup } from "@/inventory/orders/list/order-filters";
import { OrderListBloc, type OrderQuery, searchWithoutStock } from "@/inventory/orders/list/order-list-bloc";
import { OrderListPage } from "@/inventory/orders/list/order-list-page";
import type { OrderRowTexts } from "@/inventory/orders/list/order-row-view";
import { InventoryInAgent } from "../data/inventory-in-agent";
import type { GetInventoryInRsp, InventoryInListRows } from "../data/stock-in-orders";
import { describeOrder } from "../list/stock-in-row";
import { InventoryInDetailSelectDialog } from "./inventory-in-detail-select-dialog";
import { type ReturnRoad, stockInReturnRoad } from "./return-road";

interface Props {
  pharmacy?: PharmacyListItem | undefined;
  road?: ReturnRoad | undefined;
}

class InventoryReturnGoodsListBloc extends OrderListBloc<GetInventoryInRsp> {
  protected override readonly orderChanges = InventoryInAgent.InventoryInPublisher;

  constructor(
    filters: Filters,
    private readonly options: Props,
  ) {
    super(filters, options.pharmacy?.no);
  }

  protected override goodsSearch() {
    return searchWithoutStock;
  }

  protected override loadOrders(query: OrderQuery): Promise<GetInventoryInRsp> {
    return (this.options.road ?? stockInReturnRoad()).loadOrders(query);
  }
}

/** The first step of a return to the supplier: with which order did the goods come? */
export class InventoryReturnGoodsList extends OrderListPage<GetInventoryInRsp, InventoryReturnGoodsListBloc, Props> {
  protected override filter = Filters.createFilters([periodGroup()]);
  protected override readonly emptyText = "没有可退货的入库单";
  override bloc = new InventoryReturnGoodsListBloc(this.filter, this.props);

  static async show(options: Props = {}): Promise<void> {
    await KIVNavigator.navigateToPage(<InventoryReturnGoodsList {...options} />);
  }

  override getAppBarTitle(): string {
    return "选择入库单";
  }

  protected override describe(row: InventoryInListRows): OrderRowTexts {
    return describeOrder(row);
  }

  protected override async open({ id }: InventoryInListRows): Promise<void> {
    if (id && (await InventoryInDetailSelectDialog.show(id, this.props.road))) KIVNavigator.pop();
  }

  protected override summary({ count = 0, stat }: GetInventoryInRsp): string {
    return `共 ${count} 条入库单，数量 ${stat?.count ?? 0}，金额 ${stat?.amount ?? 0}`;
  }
}
