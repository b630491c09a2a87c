import { View } from "@host";
import type { ReactNode } from "react";
import { AppBarButton } from "@/base-ui/buttons/app-bar-button";
import { ToolBar, ToolBarButtonStyle1, ToolBarButtonStyle2 } from "@/base-ui/tool-bar/tool-bar";
import { HintBar } from "@/base-ui/views/hint-bar";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { organName } from "@/inventory/orders/data/organ-name";
import { PickingUserSelectDialog } from "@/inventory/orders/dialogs/picking-user-dialog";
import { OrderHeadRow, OrderRemarkRow, OrderSheetPage } from "@/inventory/orders/sheet/order-sheet-page";
import { DangerButton, OrderLog, OrderTitle } from "@/inventory/orders/sheet/order-sheet-views";
import { SheetCard } from "@/outpatient/invoice/page/sheet-card";
import { Sizes } from "@/theme/sizes";
import { userCenter } from "@/user-center/user-center";
import { TakeOutLinesCard } from "../../orders/take-out/take-out-cards";
import { InventoryOutStatus, InventoryOutType } from "../data/stock-out-codes";
import type { InventoryOutSheetDetails } from "../data/stock-out-orders";
import { receiverText, statusTag, typeNames } from "../stock-out-texts";
import { type InventoryOutSheetOptions, InventoryOutSheetPageBloc } from "./inventory-out-sheet-page-bloc";
import { pickingUserRow } from "./sheet-lines";

/** One stock-out order: to write, to read, or to decide on. */
export class InventoryOutSheetPage extends OrderSheetPage<InventoryOutSheetPageBloc, InventoryOutSheetOptions> {
  override bloc = new InventoryOutSheetPageBloc(this.props);

  override getAppBarTitle(): string {
    const { detail, isCreate } = this.bloc.currentState;
    if (isCreate) return `新增${typeNames[detail?.type ?? InventoryOutType.all]}单`;
    return detail?.type === InventoryOutType.produce ? "生产出库单" : "出库单";
  }

  override getAPPBarCustomTitle(): ReactNode {
    const { detail } = this.bloc.currentState;
    return detail?.id ? <OrderTitle title={this.getAppBarTitle()} status={statusTag(detail.status)} /> : undefined;
  }

  override getRightAppBarIcons(): ReactNode[] {
    if (!this.bloc.currentState.isCreate) return [];
    return [<AppBarButton key="finish" text="完成" onClick={() => void this.bloc.requestFinishInventoryOut()} />];
  }

  private async choosePickingUser({ toOrgan, toUser }: InventoryOutSheetDetails): Promise<void> {
    const user = await PickingUserSelectDialog.show({ departmentId: toOrgan?.id, employeeId: toUser?.id });
    if (user) await this.bloc.requestSelectPickingUser(user);
  }

  private _renderRefuseView({ status, logs }: InventoryOutSheetDetails): ReactNode {
    const reason = status === InventoryOutStatus.refused && logs?.at(-1)?.comment;
    return <HintBar text={reason ? `驳回原因：${reason}` : ""} />;
  }

  private _renderHeaderView(order: InventoryOutSheetDetails): ReactNode {
    const { bloc } = this;
    const { isCreate, isPicking, canSelectClinic, canEditRemark, showErrorHint } = bloc.currentState;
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
          onChanged={canEditRemark ? (text) => void bloc.requestChangeComment(text) : undefined}
        />
      </SheetCard>
    );
  }

  private _renderBtnGroup(): ReactNode {
    const { bloc } = this;
    const { isCreate, canConfirm, canReview, canRevoke, hasChange } = bloc.currentState;
    if (isCreate)
      return (
        <ToolBar>
          {bloc.hasDraft && <DangerButton text="删除草稿" onClick={() => void bloc.requestDeleteDraft()} />}
          <ToolBarButtonStyle2 text="添加药品" onClick={() => void bloc.requestAddGoods()} />
        </ToolBar>
      );
    if (canConfirm)
      return (
        <ToolBar>
          <DangerButton text="取消出库" onClick={() => void bloc.requestConfirm(false)} />
          <ToolBarButtonStyle1
            text={hasChange ? "修改并确认" : "确认出库"}
            onClick={() => void bloc.requestConfirm(true)}
          />
        </ToolBar>
      );
    if (canReview)
      return (
        <ToolBar>
          <DangerButton text="不通过" onClick={() => void bloc.requestReview(false)} />
          <ToolBarButtonStyle1 text="通过" onClick={() => void bloc.requestReview(true)} />
        </ToolBar>
      );
    return (
      canRevoke && (
        <ToolBar>
          <DangerButton text="撤回" onClick={() => void bloc.requestRevoke()} />
        </ToolBar>
      )
    );
  }

  override renderContent(): ReactNode {
    const { detail, canViewPrice, displayAmount, canEditLines } = this.bloc.currentState;
    if (!detail) return null;
    return (
      <View style={{ flex: 1 }}>
        {this._renderRefuseView(detail)}
        <KivScrollView ref={this._listView} style={{ flex: 1 }} contentContainerStyle={{ paddingBottom: Sizes.dp8 }}>
          {this._renderHeaderView(detail)}
          <TakeOutLinesCard
            title="出库药品"
            order={detail}
            showsCosts={canViewPrice && displayAmount}
            onOpen={canEditLines ? (line) => void this.bloc.requestOpenItem(line) : undefined}
          />
          <OrderLog order={detail} />
        </KivScrollView>
        {this._renderBtnGroup()}
      </View>
    );
  }
}
