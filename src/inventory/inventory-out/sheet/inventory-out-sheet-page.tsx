/*
 * Draws a stock-out order from the bloc's current state and turns taps into the bloc's requests,
 * keeping no order data of its own. The same layout serves creating, reading and approving: the
 * state's flags decide which handlers are passed, and a row or card that gets undefined as its
 * handler is read-only. The header, the goods and the toolbar are put together in `renderContent`,
 * which takes its approval buttons from `decision`.
 */
import type { ReactNode } from "react";
import { AppBarButton } from "@/base-ui/buttons/app-bar-button";
import { SheetCard } from "@/base-ui/panel/sheet-card";
import { organName } from "@/inventory/orders/data/organ-name";
import { PickingUserSelectDialog } from "@/inventory/orders/dialogs/picking-user-dialog";
import { type Decision, OrderSheetBody, OrderToolBar, reviewLabels } from "@/inventory/orders/sheet/order-sheet-body";
import { OrderHeadRow, OrderRemarkRow, OrderSheetPage } from "@/inventory/orders/sheet/order-sheet-page";
import { OrderTitle } from "@/inventory/orders/sheet/order-sheet-views";
import { userCenter } from "@/user-center/user-center";
import { TakeOutLinesCard } from "../../orders/take-out/take-out-cards";
import { pickingUserRow } from "../../orders/take-out/take-out-lines";
import { InventoryOutType } from "../data/stock-out-codes";
import type { InventoryOutSheetDetails } from "../data/stock-out-orders";
import { receiverText, standstillText, statusTag, typeNames } from "../stock-out-texts";
import { type InventoryOutSheetOptions, InventoryOutSheetPageBloc } from "./inventory-out-sheet-page-bloc";

/** The page of a stock-out order, for editing, reading and approving. */
export class InventoryOutSheetPage extends OrderSheetPage<InventoryOutSheetPageBloc, InventoryOutSheetOptions> {
  /**
   * The base constructor has run by now, so `this.props` is available. The bloc is created once
   * for each page instance and doesn't see props that change later.
   */
  override bloc = new InventoryOutSheetPageBloc(this.props);

  /**
   * A new `frmLoss` order is titled 新增报损出库单. Until the detail is there, the type falls back to
   * `all`, which gives 新增出库单. Among existing orders only production has a title of its own.
   */
  override getAppBarTitle(): string {
    const { detail, isCreate } = this.bloc.currentState;
    if (isCreate) return `新增${typeNames[detail?.type ?? InventoryOutType.all]}单`;
    return detail?.type === InventoryOutType.produce ? "生产出库单" : "出库单";
  }

  /**
   * An order without an id has no status worth showing, so it gets no custom title.
   */
  override getAPPBarCustomTitle(): ReactNode {
    const { detail } = this.bloc.currentState;
    return detail?.id ? <OrderTitle title={this.getAppBarTitle()} status={statusTag(detail.status)} /> : undefined;
  }

  /**
   * Only a new order is finished from the app bar. Existing orders are decided with the toolbar's
   * buttons.
   */
  override getRightAppBarIcons(): ReactNode[] {
    if (!this.bloc.currentState.isCreate) return [];
    return [<AppBarButton key="finish" text="完成" onClick={() => void this.bloc.requestFinishInventoryOut()} />];
  }

  /**
   * The dialog gets the present choice. Closing it without an answer keeps that choice.
   */
  private async choosePickingUser({ toOrgan, toUser }: InventoryOutSheetDetails): Promise<void> {
    const user = await PickingUserSelectDialog.show({ departmentId: toOrgan?.id, employeeId: toUser?.id });
    if (user) await this.bloc.requestSelectPickingUser(user);
  }

  /**
   * The clinic can be tapped only where `canSelectClinic` allows it, and the receiver and the
   * remark only while creating. The receiver's error border uses the same test as finishing, a
   * missing `toUser.id`, so it goes away as soon as someone is chosen.
   */
  private _renderHeaderView(order: InventoryOutSheetDetails): ReactNode {
    const { bloc } = this;
    const { isCreate, isPicking, canSelectClinic, showErrorHint } = bloc.currentState;
    return (
      <SheetCard>
        <OrderHeadRow title="单号" content={order.orderNo} />
        {!isCreate && <OrderHeadRow title="出库类型" content={typeNames[order.type ?? InventoryOutType.all]} />}
        {!userCenter.clinic?.isNormalClinic && (
          <OrderHeadRow
            title="出库门店"
            content={organName(order.fromOrgan)}
            onClick={canSelectClinic ? () => void bloc.requestSelectClinics() : undefined}
          />
        )}
        {bloc.currentState.pharmacyInfoConfig?.isOpenMultiplePharmacy && (
          <OrderHeadRow title="出库库房" content={order.pharmacy?.name} />
        )}
        {isPicking && (
          <OrderHeadRow
            title="领用人"
            scrollName={pickingUserRow}
            starTitle={isCreate}
            content={receiverText(order)}
            showErrorBorder={showErrorHint && !order.toUser?.id}
            onClick={isCreate ? () => void this.choosePickingUser(order) : undefined}
          />
        )}
        <OrderHeadRow title="供应商" content={order.supplier} />
        <OrderRemarkRow
          remark={order.comment?.[0]?.content}
          onChanged={isCreate ? (text) => void bloc.requestChangeComment(text) : undefined}
        />
      </SheetCard>
    );
  }

  /**
   * The label for refusing comes first and the one for passing second. The two cases can't meet,
   * because confirming needs the status `waitConfirm` and reviewing needs `waitAgree`. Changed
   * quantities alter the label to say that confirming also sends them. Undefined means that this
   * employee has nothing to decide.
   */
  private get decision(): Decision | undefined {
    const { bloc } = this;
    const { canConfirm, canReview, hasChange } = bloc.currentState;
    if (canConfirm)
      return {
        labels: ["取消出库", hasChange ? "修改并确认" : "确认出库"],
        onClick: (pass) => bloc.requestConfirm(pass),
      };
    return canReview ? { labels: reviewLabels, onClick: (pass) => bloc.requestReview(pass) } : undefined;
  }

  override renderContent(): ReactNode {
    const { bloc } = this;
    // Costs need both flags: `canViewPrice` is the employee's permission, while `displayAmount`
    // depends on the order's progress. A clinic confirming an order sees the hint about
    // quantities, and others see what the order waits for. Returns offer no adding of goods, since
    // their lines come from a delivery.
    const { detail, isCreate, isReturn, canViewPrice, displayAmount, canEditLines, canRevoke } = bloc.currentState;
    if (!detail) return null;
    return (
      <OrderSheetBody
        order={detail}
        hint={canEditLines && !isCreate ? "点击药品可调整数量" : standstillText(detail)}
        scrollView={this._listView}
        toolBar={
          <OrderToolBar
            bloc={bloc}
            onAddGoods={isReturn ? undefined : () => bloc.requestAddGoods()}
            decision={this.decision}
            canRevoke={canRevoke}
          />
        }
      >
        {this._renderHeaderView(detail)}
        <TakeOutLinesCard
          title="出库药品"
          order={detail}
          showsCosts={canViewPrice && displayAmount}
          onOpen={canEditLines ? (line) => void bloc.requestOpenItem(line) : undefined}
        />
      </OrderSheetBody>
    );
  }
}
