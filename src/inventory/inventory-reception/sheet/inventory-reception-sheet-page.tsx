/*
 * Draws the order held by the bloc as an app bar, a card with its head data, a card with its lines
 * and a toolbar. The bloc's current state decides what is shown and what can be tapped: rows get a
 * click handler only while they may be changed. User actions go back to the bloc as request calls,
 * and the page itself keeps no copy of the order. The one dialog opened here chooses the picking
 * user, whose answer is handed to the bloc.
 */
import type { ReactNode } from "react";
import { AppBarButton } from "@/base-ui/buttons/app-bar-button";
import { SheetCard } from "@/base-ui/panel/sheet-card";
import { organName } from "@/inventory/orders/data/organ-name";
import { PickingUserSelectDialog } from "@/inventory/orders/dialogs/picking-user-dialog";
import { type Decision, OrderSheetBody, OrderToolBar, reviewLabels } from "@/inventory/orders/sheet/order-sheet-body";
import { OrderHeadRow, OrderRemarkRow, OrderSheetPage } from "@/inventory/orders/sheet/order-sheet-page";
import { OrderTitle } from "@/inventory/orders/sheet/order-sheet-views";
import { TakeOutLinesCard } from "@/inventory/orders/take-out/take-out-cards";
import { pickingUserRow } from "@/inventory/orders/take-out/take-out-lines";
import { userCenter } from "@/user-center/user-center";
import { InventoryReceptionOrderStatus, InventoryReceptionOrderType } from "../data/reception-codes";
import type { InventoryReceptionOrderDetail } from "../data/reception-orders";
import { applicationText, standstillText, statusTag } from "../reception-texts";
import {
  type InventoryReceptionSheetOptions,
  InventoryReceptionSheetPageBloc,
  toDepartment,
} from "./inventory-reception-sheet-page-bloc";

const { waitAudit, waitOutConfirm } = InventoryReceptionOrderStatus;

/** The page of a requisition or return, for editing, reading and approving. */
export class InventoryReceptionSheetPage extends OrderSheetPage<
  InventoryReceptionSheetPageBloc,
  InventoryReceptionSheetOptions
> {
  /**
   * Field initialisers run after the base constructor, so props can be read here, but the base
   * constructor can't use this bloc yet.
   */
  override bloc = new InventoryReceptionSheetPageBloc(this.props);

  /**
   * A new requisition reads 新增领用单 and a saved return 领用退回单. Until the detail is there, the title
   * is that of a requisition.
   */
  override getAppBarTitle(): string {
    const { detail, isCreate } = this.bloc.currentState;
    return `${isCreate ? "新增" : ""}${detail?.isReturn ? "领用退回单" : "领用单"}`;
  }

  /**
   * Only an order with an id has a status worth showing; a new one gets no custom title.
   */
  override getAPPBarCustomTitle(): ReactNode {
    const { detail, rooms } = this.bloc.currentState;
    return detail?.id ? <OrderTitle title={this.getAppBarTitle()} status={statusTag(detail, rooms.here)} /> : undefined;
  }

  /**
   * Submitting is offered only during creation. Required entries are checked by the bloc, not
   * here, so the button stays usable while some are missing.
   */
  override getRightAppBarIcons(): ReactNode[] {
    if (!this.bloc.currentState.isCreate) return [];
    return [<AppBarButton key="submit" text="提交" onClick={() => void this.bloc.requestFinishInventoryOut()} />];
  }

  /**
   * Opens with the present department and person selected. The answer carries a department too, so
   * choosing a person can also change the department row; closing the dialog changes nothing.
   */
  private async choosePickingUser({ receiveDepartmentId, toUserId }: InventoryReceptionOrderDetail): Promise<void> {
    const user = await PickingUserSelectDialog.show({ departmentId: receiveDepartmentId, employeeId: toUserId });
    if (user) this.bloc.requestSelectPickingUser(user);
  }

  /**
   * The row of the user's own room can't be tapped; only the opposite room can. The picking user
   * is starred, and marked as an error once hints are on, under the same condition that the bloc
   * checks on submitting: no receiving room.
   */
  private _renderHeaderView(order: InventoryReceptionOrderDetail): ReactNode {
    const { bloc } = this;
    const { isCreate, showErrorHint } = bloc.currentState;
    const isApplicant = order.type === InventoryReceptionOrderType.receiveIn;
    // An applicant needs at least two other rooms for a real choice, as a single one is already
    // filled in. An issuer needs only one, because direct issue is the alternative. With one other
    // room, 1 > 1 is false for the applicant and 1 > 0 is true for the issuer.
    const hasChoice = isCreate && bloc.currentState.rooms.beside(order.ownPharmacy).length > (isApplicant ? 1 : 0);
    const choose = hasChoice ? () => void bloc.requestModifyPharmacy() : undefined;
    return (
      <SheetCard>
        <OrderHeadRow title="单号" content={order.orderNo} />
        <OrderHeadRow title="原领用单" content={order.receptSourceOrderNo} />
        {userCenter.clinic?.isChainAdminClinic && <OrderHeadRow title="门店" content={organName(order.organ)} />}
        <OrderHeadRow title="出库库房" content={order.outPharmacy?.name} onClick={isApplicant ? choose : undefined} />
        <OrderHeadRow
          title="入库库房"
          content={order.inPharmacy?.name ?? (hasChoice ? toDepartment : undefined)}
          onClick={isApplicant ? undefined : choose}
        />
        <OrderHeadRow
          title="领用科室"
          content={order.receiveDepartment?.name}
          onClick={isCreate ? () => void bloc.requestModifyReceiveDepartment() : undefined}
        />
        <OrderHeadRow
          title="领用人"
          scrollName={pickingUserRow}
          starTitle={isCreate && !order.inPharmacy}
          content={order.toUser?.name}
          showErrorBorder={showErrorHint && !order.inPharmacy && !order.toUserId}
          onClick={isCreate ? () => void this.choosePickingUser(order) : undefined}
        />
        <OrderRemarkRow
          remark={order.comment?.[0]?.content}
          onChanged={isCreate ? (text) => bloc.requestChangeComment(text) : undefined}
        />
      </SheetCard>
    );
  }

  private _renderBtnGroup({ status }: InventoryReceptionOrderDetail): ReactNode {
    const { bloc } = this;
    const { canDecide, canRevoke, canReturn } = bloc.currentState;
    // The refusing label comes first, the passing one second. The cases must match those in stepOf
    // of the bloc, or a button would announce a different step from the one it sends.
    const labels: Decision["labels"] =
      status === waitAudit ? reviewLabels : ["驳回", status === waitOutConfirm ? "确认领用" : "确认入库"];
    // An undefined decision or onReturn stands for an action that the state doesn't allow at
    // present.
    return (
      <OrderToolBar
        bloc={bloc}
        onAddGoods={() => bloc.requestAddGoods()}
        decision={canDecide ? { labels, onClick: (pass) => bloc.requestDecide(pass) } : undefined}
        canRevoke={canRevoke}
        onReturn={canReturn ? () => bloc.requestQuickSkipReturn() : undefined}
      />
    );
  }

  /**
   * Lines can be opened under the same two conditions that the bloc's tap handler tests, so a tap
   * on an offered line has an effect. A change to one place needs the other changed too.
   */
  override renderContent(): ReactNode {
    const { detail, rooms, isCreate, canSelectBatch, canViewPrice, hasChange } = this.bloc.currentState;
    // The order arrives asynchronously, so there may be nothing to draw on the first renders.
    if (!detail) return null;
    return (
      <OrderSheetBody
        order={detail}
        hint={canSelectBatch ? "点击药品可指定批次、调整数量" : standstillText(detail, rooms.here)}
        scrollView={this._listView}
        toolBar={this._renderBtnGroup(detail)}
      >
        {this._renderHeaderView(detail)}
        <TakeOutLinesCard
          title={detail.isReturn ? "退回药品" : "领用药品"}
          order={detail}
          // costs depend on the batches, which the service chooses when the order is saved
          showsCosts={canViewPrice && !isCreate && !hasChange}
          noteOf={applicationText}
          onOpen={isCreate || canSelectBatch ? (line) => void this.bloc.requestOpenItem(line) : undefined}
        />
      </OrderSheetBody>
    );
  }
}
