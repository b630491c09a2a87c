/*
 * Draws one stock-in order: its head data, its lines, its history and the buttons for what the
 * user may do now. What is shown or can be tapped follows from the rights in the bloc's state,
 * which depend on the order's status, the clinic and the settings. The page changes nothing
 * itself; every tap goes to the bloc as a request. Until the order is loaded, the content stays
 * empty.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { AppBarButton } from "@/base-ui/buttons/app-bar-button";
import { BaseBlocNetworkPage } from "@/base-ui/pages/base-page";
import { SheetCard } from "@/base-ui/panel/sheet-card";
import { ToolBar, ToolBarButtonStyle1, ToolBarButtonStyle2 } from "@/base-ui/tool-bar/tool-bar";
import { HintBar } from "@/base-ui/views/hint-bar";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { BlocHelper } from "@/bloc/bloc-helper";
import { organName } from "@/inventory/orders/data/organ-name";
import { OrderHeadRow, OrderRemarkRow } from "@/inventory/orders/sheet/order-sheet-page";
import { lastStep, OrderHistory, OrderTitle } from "@/inventory/orders/sheet/order-sheet-views";
import { Sizes } from "@/theme/sizes";
import { URLProtocols } from "@/url-dispatcher/url-protocols";
import { UrlUtils } from "@/url-dispatcher/url-utils";
import { userCenter } from "@/user-center/user-center";
import { InventoryInDetailStatus } from "../data/stock-in-codes";
import type { InventoryInSheetPageDetails, InventoryInSheetPageDetailsItem } from "../data/stock-in-orders";
import { statusTag } from "../stock-in-status";
import { InventoryInDetailInvoicePageBloc } from "./inventory-in-detail-invoice-page-bloc";
import { OrderLinesCard } from "./order-lines-card";

/** The page of a delivery from a supplier or a return to him. */
export class InventoryInDetailInvoicePage extends BaseBlocNetworkPage<
  InventoryInDetailInvoicePageBloc,
  { orderId: string }
> {
  /**
   * Created once for each page, from the order id given at that time; a later change of the
   * property would not reach the bloc.
   */
  override bloc = new InventoryInDetailInvoicePageBloc(this.props.orderId);

  override componentDidMount(): void {
    super.componentDidMount();
    BlocHelper.connectLoadingStatus(this.bloc, this);
  }

  /**
   * The order id is part of the comparison, so the page of another order doesn't count as this
   * one.
   */
  protected override isNamedBy(url: string): boolean {
    return UrlUtils.names(url, URLProtocols.INVENTORY_IN_DETAIL, [this.props.orderId]);
  }

  override reloadData(): void {
    void this.bloc.requestReload();
  }
  override getAppBarTitle(): string {
    // Only an order explicitly marked as a return is titled "出库单"; before loading, the title is
    // therefore "入库单".
    return `${this.bloc.currentState.operation}单`;
  }
  override getAPPBarCustomTitle(): ReactNode {
    const { detail } = this.bloc.currentState;
    // There is no status to show until the order has been loaded, so the tag is left out at first.
    return <OrderTitle title={this.getAppBarTitle()} status={detail && statusTag(detail.status)} />;
  }

  /** The button to submit a draft. */
  override getRightAppBarIcons(): ReactNode[] {
    // The rights change with the order's status, so the button is gone once the order is no longer
    // a draft.
    if (!this.bloc.currentState.canAddMoreMedicine) return [];
    return [<AppBarButton key="submit" text="完成" onClick={() => void this.bloc.requestSubmit()} />];
  }
  override onBackClick(): void {
    // Leaving is left to the bloc, which asks first if a draft has changes that weren't submitted.
    void this.bloc.requestBackPage();
  }

  override renderContent(): ReactNode {
    const { detail } = this.bloc.currentState;
    if (!detail) return null;
    const { status, logs = [], isPurchaseWarehousing } = detail;
    // The reason is the comment of the last step in the history, and counts only while the order
    // is refused. In any other status the hint gets an empty text, even if that step has a
    // comment.
    const refusal = status === InventoryInDetailStatus.refused && lastStep(logs)?.comment;
    const openLine = (line: InventoryInSheetPageDetailsItem) => void this.bloc.requestModifyInventoryInItem(line);
    const steps = logs.map(({ action = "", creator, createdDate: date, comment }) => ({
      action,
      name: creator?.name,
      date,
      comment,
    }));
    // The lines of a return get no handler for opening them, unlike those of a delivery.
    return (
      <>
        <HintBar text={refusal ? `驳回原因：${refusal}` : ""} />
        <KivScrollView style={{ flex: 1 }}>
          {this.renderBaseInfo(detail)}
          <OrderLinesCard order={detail} onOpen={isPurchaseWarehousing ? openLine : undefined} />
          <OrderHistory steps={steps} />
          <View style={{ height: Sizes.dp8 }} />
        </KivScrollView>
        {this.renderButtons()}
      </>
    );
  }

  private renderBaseInfo(detail: InventoryInSheetPageDetails): ReactNode {
    const { bloc } = this;
    const { operation, pharmacyList, entryPharmacy, pharmacyInfoConfig, canAddMoreMedicine } = bloc.currentState;
    const { comment, hasChangeComment } = bloc.currentState;
    // Wider than the state's canUpdate, which covers booked orders only: in a draft the supplier
    // and the delivery note can be changed too.
    const canUpdate = bloc.currentState.canUpdate || canAddMoreMedicine;
    const { extendData } = detail;
    const { clinic } = userCenter;
    // The list is empty unless this clinic has to confirm a delivery, so its length also tells
    // whether a choice is allowed at all.
    const canChooseRoom = pharmacyList.length > 0;
    // The chosen room is shown only while it can still be chosen. After the confirmation the list
    // is empty, and the room in the order is shown again even though entryPharmacy is still set.
    const room = (canChooseRoom && entryPharmacy) || detail.pharmacy;
    // For the remark, hasChangeComment is tested instead of the text, because a remark that the
    // user has emptied must not bring the stored one back.
    return (
      <SheetCard>
        <OrderHeadRow title="单号" content={detail.orderNo} />
        <OrderHeadRow
          title="供应商"
          content={detail.supplier}
          onClick={canUpdate ? () => void bloc.requestModifySupplier() : undefined}
        />
        {clinic?.isChainAdminClinic && <OrderHeadRow title={`${operation}门店`} content={organName(detail.toOrgan)} />}
        {pharmacyInfoConfig?.isOpenMultiplePharmacy && (
          <OrderHeadRow
            title={`${operation}库房`}
            content={room?.name}
            onClick={canChooseRoom ? () => void bloc.requestSelectMultiplePharmacy() : undefined}
          />
        )}
        <OrderHeadRow
          title="随货单号"
          content={detail.outOrderNo}
          contentHint="请填写"
          onClick={canUpdate ? () => void bloc.requestModifyOutOrderNo() : undefined}
        />
        <OrderHeadRow title="验收人" content={detail.inspectUser?.name} />
        <OrderHeadRow title="采购方式" content={extendData?.purchaseModeName} />
        <OrderHeadRow title="采购平台" content={extendData?.platformName} />
        <OrderRemarkRow
          isFree
          remark={hasChangeComment ? comment : detail.comment}
          onChanged={canAddMoreMedicine ? (text) => void bloc.requestModifyComment(text) : undefined}
        />
      </SheetCard>
    );
  }

  private renderButtons(): ReactNode {
    const { bloc } = this;
    const { canRevoke, canReview, canConfirm, canReturn, operation, canAddMoreMedicine } = bloc.currentState;
    // Leaves out the whole bar if none of its buttons would be shown.
    if (!(canAddMoreMedicine || canRevoke || canReview || canConfirm || canReturn)) return null;
    // Several rights can hold together. If orders need approval, the head office sees "撤回", "不通过"
    // and "通过" for one that waits for it. The returning of goods needs a booked order, so it never
    // appears beside those.
    return (
      <ToolBar>
        {canAddMoreMedicine && <ToolBarButtonStyle2 text="搜索添加" onClick={() => void bloc.requestAddMedicine()} />}
        {canReturn && <ToolBarButtonStyle2 text="退货" onClick={() => void bloc.requestQuickSkipReturnGoods()} />}
        {canRevoke && <ToolBarButtonStyle2 danger text="撤回" onClick={() => void bloc.requestRevokeOrder()} />}
        {canReview && (
          <>
            <ToolBarButtonStyle2 danger text="不通过" onClick={() => void bloc.requestReviewOrder(false)} />
            <ToolBarButtonStyle1 text="通过" onClick={() => void bloc.requestReviewOrder(true)} />
          </>
        )}
        {canConfirm && (
          <>
            <ToolBarButtonStyle2
              danger
              text={`取消${operation}`}
              onClick={() => void bloc.requestConfirmOrder(false)}
            />
            <ToolBarButtonStyle1 text={`确认${operation}`} onClick={() => void bloc.requestConfirmOrder(true)} />
          </>
        )}
      </ToolBar>
    );
  }
}
