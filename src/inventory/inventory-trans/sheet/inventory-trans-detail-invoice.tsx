/*
 * Draws a transfer from the bloc's current state and passes the user's presses back to the bloc as
 * requests, keeping no order data of its own. The head card shows the issuing and the receiving
 * side through one shared method, followed by the remark; the lines and their cost come below it.
 * What can be pressed depends on the state: a new order gets its buttons in the app bar, an
 * existing one gets approval buttons while it waits for our side.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { AppBarButton } from "@/base-ui/buttons/app-bar-button";
import { SheetCard } from "@/base-ui/panel/sheet-card";
import { organName } from "@/inventory/orders/data/organ-name";
import { moneyText } from "@/inventory/orders/list/order-row-view";
import { type Decision, OrderSheetBody, OrderToolBar, reviewLabels } from "@/inventory/orders/sheet/order-sheet-body";
import { OrderHeadRow, OrderRemarkRow, OrderSheetPage } from "@/inventory/orders/sheet/order-sheet-page";
import { OrderLinesCard, OrderTitle } from "@/inventory/orders/sheet/order-sheet-views";
import type { InventoryTransOrderDetail } from "../data/transfer-orders";
import { anyRoom, roomName, standstillText, statusTag } from "../transfer-texts";
import { InventoryTransDetailInvoiceBloc, type TransferSheetProps } from "./inventory-trans-detail-invoice-bloc";
import { InventoryTransListItemView } from "./inventory-trans-list-item-view";

/**
 * The order of the entries is the order on the page. `as const` keeps the member names as literal
 * types, so that they can index the order with type checking.
 */
const sides = [
  { word: "调出", organ: "fromOrgan", room: "outPharmacy" },
  { word: "调入", organ: "toOrgan", room: "inPharmacy" },
] as const;

/** The page of a transfer, for editing, reading and approving. */
export class InventoryTransDetailInvoice extends OrderSheetPage<InventoryTransDetailInvoiceBloc, TransferSheetProps> {
  /**
   * The initialiser runs after the base constructor, so `this.props` is already set here.
   */
  override bloc = new InventoryTransDetailInvoiceBloc(this.props);

  /**
   * Within one clinic the direction says nothing, so `isInStore` takes precedence over it. A new
   * order within the clinic is titled "新增调拨-店内调拨", a new outgoing one to another clinic
   * "新增调拨-从本店调出".
   */
  override getAppBarTitle(): string {
    const { detail, isCreate, standpoint } = this.bloc.currentState;
    const way = standpoint.isTransOut ? "从本店调出" : standpoint.isTransIn ? "调入本店" : "调拨单";
    return `${isCreate ? "新增调拨-" : ""}${detail?.isInStore ? "店内调拨" : way}`;
  }

  /**
   * An order without an id isn't stored yet and has no status to show, so it gets no custom title.
   */
  override getAPPBarCustomTitle(): ReactNode {
    const { detail, standpoint } = this.bloc.currentState;
    return detail?.id ? <OrderTitle title={this.getAppBarTitle()} status={statusTag(standpoint)} /> : undefined;
  }

  override getRightAppBarIcons(): ReactNode[] {
    const { bloc } = this;
    if (!bloc.currentState.isCreate) return [];
    // Without a draft the first entry is `false`, which React doesn't render.
    return [
      bloc.hasDraft && <AppBarButton key="delete" text="删除" onClick={() => void bloc.requestDeleteDraft()} />,
      <AppBarButton key="finish" text="完成" onClick={() => void bloc.requestSubmitDetail()} />,
    ];
  }

  /**
   * Draws the clinic and the room of one side. The clinic can be chosen just for a new order and
   * on the side that isn't ours: in a new outgoing transfer, "调出门店" is plain text, while "调入门店"
   * has a star and opens the choice. Within one clinic the clinic row is left out, as both sides
   * would name the same one.
   */
  private renderSide(order: InventoryTransOrderDetail, { word, organ, room }: (typeof sides)[number]): ReactNode {
    const { bloc } = this;
    const state = bloc.currentState;
    const isOurs = organ === "fromOrgan" ? state.standpoint.isTransOut : state.standpoint.isTransIn;
    const choosesClinic = state.isCreate && !isOurs;
    // Also decides what an unset room looks like: the text for any room where the user may choose,
    // otherwise an empty row.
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
          content={roomName(order, room) ?? (choosesRoom ? anyRoom[room] : undefined)}
          onClick={choosesRoom ? () => void bloc.requestModifyPharmacy(room) : undefined}
        />
      </View>
    );
  }

  private renderLines(order: InventoryTransOrderDetail): ReactNode {
    const state = this.bloc.currentState;
    const { list = [], amount = 0 } = order;
    // A batch without a stock id stands for a quantity not yet tied to real stock, as `newLine`
    // and `forgetBatches` create it. One such batch makes the total an estimate, marked with "约".
    const isEstimate = list.some(({ batchs }) => batchs?.some(({ stockId }) => !stockId));
    // Undefined leaves the amount out, both for users who may not see prices and for an empty
    // list.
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

  /**
   * The label for refusing comes first, the one for agreeing second. The receipt labels are the
   * fallback of the chain, which does no harm when nothing is awaited, because the result is then
   * undefined.
   */
  private get decision(): Decision | undefined {
    const { waitsForUs, canConfirmOut, canReview } = this.bloc.currentState.standpoint;
    const labels: Decision["labels"] = canReview
      ? reviewLabels
      : canConfirmOut
        ? ["驳回", "确认调出"]
        : ["取消入库", "确认入库"];
    return waitsForUs ? { labels, onClick: (pass) => this.bloc.requestDecide(pass) } : undefined;
  }

  override renderContent(): ReactNode {
    const { bloc } = this;
    const { detail: order, isCreate, canEditLines, standpoint } = bloc.currentState;
    // There is nothing to draw until the order has been loaded or created.
    if (!order) return null;
    return (
      <OrderSheetBody
        order={order}
        hint={canEditLines && !isCreate ? "点击药品可指定批次、调整数量" : standstillText(standpoint)}
        scrollView={this._listView}
        toolBar={
          <OrderToolBar
            bloc={bloc}
            onAddGoods={() => bloc.requestAddGood()}
            decision={this.decision}
            canRevoke={standpoint.canRevoke}
            canDelete={false}
          />
        }
      >
        <SheetCard>
          <OrderHeadRow title="单号" content={order.orderNo} />
          {sides.map((side) => this.renderSide(order, side))}
          <OrderRemarkRow
            remark={order.comment?.[0]?.content}
            onChanged={isCreate ? (text) => void bloc.requestModifyComment(text) : undefined}
          />
        </SheetCard>
        {this.renderLines(order)}
      </OrderSheetBody>
    );
  }
}
