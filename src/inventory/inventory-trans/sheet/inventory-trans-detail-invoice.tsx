import { View } from "@host";
import type { ReactNode } from "react";
import { AppBarButton } from "@/base-ui/buttons/app-bar-button";
import { ToolBar, ToolBarButtonStyle1, ToolBarButtonStyle2 } from "@/base-ui/tool-bar/tool-bar";
import { HintBar } from "@/base-ui/views/hint-bar";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { organName } from "@/inventory/orders/data/organ-name";
import { moneyText } from "@/inventory/orders/list/order-row-view";
import { OrderHeadRow, OrderRemarkRow, OrderSheetPage } from "@/inventory/orders/sheet/order-sheet-page";
import { DangerButton, OrderLinesCard, OrderLog, OrderTitle } from "@/inventory/orders/sheet/order-sheet-views";
import { SheetCard } from "@/outpatient/invoice/page/sheet-card";
import { Sizes } from "@/theme/sizes";
import { InventoryTransStatusType } from "../data/transfer-codes";
import type { InventoryTransOrderDetail } from "../data/transfer-orders";
import { statusTag } from "../transfer-texts";
import { InventoryTransDetailInvoiceBloc, type TransferSheetProps } from "./inventory-trans-detail-invoice-bloc";
import { InventoryTransListItemView } from "./inventory-trans-list-item-view";

const sides = [
  { word: "调出", organ: "fromOrgan", room: "outPharmacy", anyRoom: "全部库房" },
  { word: "调入", organ: "toOrgan", room: "inPharmacy", anyRoom: "按药品类型入库" },
] as const;

/** One transfer: to write, to read, or to decide on. */
export class InventoryTransDetailInvoice extends OrderSheetPage<InventoryTransDetailInvoiceBloc, TransferSheetProps> {
  override bloc = new InventoryTransDetailInvoiceBloc(this.props);

  override getAppBarTitle(): string {
    const { detail, isCreate, standpoint } = this.bloc.currentState;
    const way = standpoint.isTransOut ? "从本店调出" : standpoint.isTransIn ? "调入本店" : "调拨单";
    return `${isCreate ? "新增调拨-" : ""}${detail?.isInStore ? "店内调拨" : way}`;
  }

  override getAPPBarCustomTitle(): ReactNode {
    const { detail, standpoint } = this.bloc.currentState;
    return detail?.id ? <OrderTitle title={this.getAppBarTitle()} status={statusTag(standpoint)} /> : undefined;
  }

  override getRightAppBarIcons(): ReactNode[] {
    if (!this.bloc.currentState.isCreate) return [];
    return [<AppBarButton key="finish" text="完成" onClick={() => void this.bloc.requestSubmitDetail()} />];
  }

  private renderSide(
    order: InventoryTransOrderDetail,
    { word, organ, room, anyRoom }: (typeof sides)[number],
  ): ReactNode {
    const { bloc } = this;
    const state = bloc.currentState;
    const isOurs = organ === "fromOrgan" ? state.standpoint.isTransOut : state.standpoint.isTransIn;
    const choosesClinic = state.isCreate && !isOurs;
    const choosesRoom = state.canModifyPharmacy(room);
    return (
      <View key={organ}>
        {!order.isInStore && (
          <OrderHeadRow
            title={`${word}门店`}
            scrollName={organ}
            starTitle={choosesClinic}
            content={organName(order[organ])}
            showErrorBorder={state.showErrorHint && !order[organ]}
            onClick={choosesClinic ? () => void bloc.requestModifyOrgan() : undefined}
          />
        )}
        <OrderHeadRow
          title={`${word}库房`}
          content={order[room]?.name ?? (choosesRoom ? anyRoom : undefined)}
          onClick={choosesRoom ? () => void bloc.requestModifyPharmacy(room) : undefined}
        />
      </View>
    );
  }

  private renderLines(order: InventoryTransOrderDetail): ReactNode {
    const state = this.bloc.currentState;
    const { list = [], amount = 0 } = order;
    const isEstimate = list.some(({ batchs }) => batchs?.some(({ stockId }) => !stockId));
    const cost = state.canViewPrice && list.length > 0 ? `${isEstimate ? "约" : ""}${moneyText(amount)}` : undefined;
    return (
      <OrderLinesCard title="调拨药品" order={order} amount={cost}>
        {list.map((line) => (
          <InventoryTransListItemView
            key={line.goodsId}
            line={line}
            state={state}
            onClick={() => void this.bloc.requestModifyMedicineTransInfo(line)}
          />
        ))}
      </OrderLinesCard>
    );
  }

  private renderToolBar(): ReactNode {
    const { bloc } = this;
    const { isCreate, standpoint } = bloc.currentState;
    if (isCreate)
      return (
        <ToolBar>
          {bloc.hasDraft && <DangerButton text="删除" onClick={() => void bloc.requestDeleteDraft()} />}
          <ToolBarButtonStyle2 text="添加药品" onClick={() => void bloc.requestAddGood()} />
        </ToolBar>
      );
    if (standpoint.canRevoke)
      return (
        <ToolBar>
          <DangerButton text="撤回" onClick={() => void bloc.requestRevoke()} />
        </ToolBar>
      );
    if (!standpoint.waitsForUs) return null;
    const [no, yes] = standpoint.canConfirmOut
      ? ["驳回", "确认调出"]
      : standpoint.canReview
        ? ["不通过", "通过"]
        : ["取消入库", "确认入库"];
    return (
      <ToolBar>
        <DangerButton text={no} onClick={() => void bloc.requestDecide(false)} />
        <ToolBarButtonStyle1 text={yes} onClick={() => void bloc.requestDecide(true)} />
      </ToolBar>
    );
  }

  override renderContent(): ReactNode {
    const { detail: order, isCreate } = this.bloc.currentState;
    if (!order) return null;
    const refusal = order.status === InventoryTransStatusType.refuse && order.logs?.at(-1)?.comment;
    return (
      <View style={{ flex: 1 }}>
        <HintBar text={refusal ? `驳回原因：${refusal}` : ""} />
        <KivScrollView ref={this._listView} style={{ flex: 1 }} contentContainerStyle={{ paddingBottom: Sizes.dp8 }}>
          <SheetCard>
            <OrderHeadRow title="单号" content={order.orderNo} />
            {sides.map((side) => this.renderSide(order, side))}
            <OrderRemarkRow
              remark={order.comment?.[0]?.content}
              onChanged={isCreate ? (text) => void this.bloc.requestModifyComment(text) : undefined}
            />
          </SheetCard>
          {this.renderLines(order)}
          <OrderLog order={order} />
        </KivScrollView>
        {this.renderToolBar()}
      </View>
    );
  }
}
