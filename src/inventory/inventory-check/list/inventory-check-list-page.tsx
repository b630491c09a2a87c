/*
 * Draws the list of stock checks: the running shared checks on top, then a row for each order or
 * draft, and a line with the totals. The base page asks the hooks below for texts and reactions,
 * and they read the state of the bloc that is created here. A tapped row leads to the check sheet
 * or, for a shared check, to its task page. Who sees cost prices is decided by canViewPrice, for
 * the rows and the totals alike.
 */
import type { ReactNode } from "react";
import { KivPopMenu, MenuItem } from "@/base-ui/menu/pop-menu";
import { KIVUtils } from "@/base-ui/utils/kiv-utils";
import { pxToDp } from "@/base-ui/utils/ui-utils";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import type { GetGoodsStocksCheckOrdersRsp, GoodsCheckOrdersItem } from "@/inventory/data/check-orders";
import { organName } from "@/inventory/orders/data/organ-name";
import { OrderListPage } from "@/inventory/orders/list/order-list-page";
import { kindsText, type OrderRowTexts, OrderRowView } from "@/inventory/orders/list/order-row-view";
import { sourceOf } from "@/inventory/orders/sheet/order-sheet-bloc";
import { Colors } from "@/theme/colors";
import { Sizes } from "@/theme/sizes";
import { userCenter } from "@/user-center/user-center";
import { InventoryFullCheckTaskInvoicePage } from "../full-check/inventory-full-check-task-invoice-page";
import { InventoryCheckCreatePage } from "../sheet/inventory-check-create-page";
import { canViewPrice, statusTag } from "../utils/check-status";
import { InventoryCheckListPageBloc, stockCheckFilters } from "./inventory-check-list-page-bloc";

export class InventoryCheckListPage extends OrderListPage<GetGoodsStocksCheckOrdersRsp, InventoryCheckListPageBloc> {
  /**
   * Must stay above the bloc field: initialisers run from top to bottom, and the bloc is built
   * with this filter object.
   */
  protected override filter = stockCheckFilters();
  protected override readonly emptyText = "没有盘点单";
  override bloc = new InventoryCheckListPageBloc(this.filter);

  override getAppBarTitle(): string {
    return "盘点单";
  }

  /**
   * Asks for the same right that the check sheet uses when it picks a store room for a new check.
   */
  protected override mayCreate(): boolean {
    return this.bloc.currentState.rooms.mayWrite("enableCheckInOnlyView");
  }

  /**
   * Each menu item carries a function as its value. It is called only after the menu has answered,
   * and closing the menu without a choice starts nothing.
   */
  protected override handleCreateInvoice(): void {
    const items = [
      new MenuItem({ text: "临时盘点", value: () => this.bloc.requestTemporaryCheck() }),
      new MenuItem({ text: "全量盘点", value: () => this.bloc.requestWholeCheck() }),
    ];
    void KivPopMenu.show(items, { x: Sizes.dp8, y: Sizes.dp44 }, { x: Sizes.dp22 }).then((begin) => begin?.());
  }

  /** Shows the running full checks above the list. */
  protected override renderAboveList(): ReactNode {
    // The shared checks arrive in the same answer as the orders, so before the first load there is
    // nothing to show and the list is empty.
    const { coworkTasks = [] } = this.bloc.currentState.detail ?? {};
    return (
      <KivScrollView style={{ flex: 0, maxHeight: pxToDp(220) }}>
        {coworkTasks.map(({ parentTaskId, type, name = "", progress, organ, createdUser, createdDate }) => (
          <OrderRowView
            key={parentTaskId}
            title={name}
            status={{ text: "盘点中", color: Colors.Y2 }}
            facts={[
              userCenter.clinic?.isChainAdminClinic && organName({ ...organ, id: organ?.clinicId ?? organ?.id }),
              "多人盘点",
              progress && `已完成${progress}`,
              createdUser?.name,
            ]}
            date={createdDate}
            onClick={() => void InventoryFullCheckTaskInvoicePage.show({ id: parentTaskId, type })}
          />
        ))}
      </KivScrollView>
    );
  }

  /**
   * A check with a comment is titled by it, and the clinic's name then moves to the facts, where
   * only a chain's head clinic sees it. Without a comment, the clinic's name is the title, so it
   * isn't repeated below.
   */
  protected override describe(row: GoodsCheckOrdersItem): OrderRowTexts {
    const { comment } = row;
    // The first test is needed because a missing task clinic would otherwise equal a missing
    // clinic of the user, and the row would be coloured as waiting for us.
    const isOurApproval = !!row.gspTaskClinicId && row.gspTaskClinicId === userCenter.clinic?.clinicId;
    return {
      title: comment || organName(row.organ),
      status: { ...statusTag(row.status), ...(isOurApproval && { color: Colors.Y2 }) },
      facts: [
        row.disableAmendmentOrder && "修正单",
        !!comment && userCenter.clinic?.isChainAdminClinic && organName(row.organ),
        kindsText(row.kindCount),
        row.createdUser?.name,
      ],
      // the amount is money, because boxes and grams can't be added up
      amount: canViewPrice(this.bloc.currentState.employeesMeConfig) ? row.costAmount : row.saleAmount,
      orderNo: row.orderNo,
      date: row.createdDate ?? row.lastModifiedDate,
    };
  }

  /**
   * Amendment orders can't be opened here, so the employee is referred to the desktop program
   * instead.
   */
  protected override open(row: GoodsCheckOrdersItem): void {
    if (row.disableAmendmentOrder) this.referToDesktop();
    else void InventoryCheckCreatePage.show(sourceOf(row));
  }

  /**
   * Without the right to see prices, the cost part is left out entirely rather than shown as zero.
   * With 3 checks and no statistics, the text starts with 3 checks and a quantity of 0.
   */
  protected override summary({ count = 0, stat }: GetGoodsStocksCheckOrdersRsp): string {
    const money = (amount: number | undefined) => KIVUtils.formatPriceWithRMB(amount, false);
    const cost = canViewPrice(this.bloc.currentState.employeesMeConfig)
      ? `，盈亏金额(进价) ${money(stat?.costAmount)}`
      : "";
    return `共 ${count} 条盘点单，盈亏数量 ${stat?.count ?? 0}${cost}，盈亏金额(售价) ${money(stat?.saleAmount)}`;
  }
}
