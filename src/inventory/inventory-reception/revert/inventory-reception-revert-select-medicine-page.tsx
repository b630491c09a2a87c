/*
 * Lets the user tick the goods of one requisition, enter quantities by batch and submit them as a
 * return. All entries live in a ReturnChoice that is changed in place, so a change becomes visible
 * only through requestRender. Submitting checks the choice, builds the request and hands it to
 * OrderRequest; success closes the page with true. If the service refuses, the requisition is
 * loaded again and the limits are lowered to what is left, while the entered quantities stay.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { errorSummary } from "@/base-business/error-text";
import { showConfirmDialog } from "@/base-ui/dialog/confirm-dialog";
import { closePageOf } from "@/base-ui/navigator/close-page-of";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { BasePage } from "@/base-ui/pages/base-page";
import { SheetCard } from "@/base-ui/panel/sheet-card";
import { Toast } from "@/base-ui/toast/toast";
import { KIVUtils } from "@/base-ui/utils/kiv-utils";
import { HintBar } from "@/base-ui/views/hint-bar";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { isOn } from "@/data/settings/switches";
import { InventoryOutAgent } from "@/inventory/inventory-out/data/inventory-out-agent";
import type { OrdersOfKind } from "@/inventory/orders/data/sent-order";
import { OrderRequest, userAgrees } from "@/inventory/orders/sheet/order-requests";
import { OrderHeadRow, OrderRemarkRow } from "@/inventory/orders/sheet/order-sheet-page";
import { OrderLineView } from "@/inventory/orders/sheet/order-sheet-views";
import { TickAllBar, TickRow } from "@/inventory/orders/sheet/tick-views";
import { batchFacts, piecesText } from "@/inventory/orders/take-out/take-out-rules";
import config from "@/language/config";
import { isRefused } from "@/net/refusal";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { userCenter } from "@/user-center/user-center";
import { BatchCountRow } from "../batch-count-row";
import { InventoryReceptionAgent } from "../data/inventory-reception-agent";
import type { InventoryReceptionOrderDetail } from "../data/reception-orders";
import type { Here } from "../reception-rules";
import { pickerText } from "../reception-texts";
import { ReturnChoice, type ReturnLine } from "./return-choice";

interface Props {
  /** the requisition that the goods came with */
  inInfo: InventoryReceptionOrderDetail;
  /**
   * Decides the type of the return: receiveReIn if the user speaks for the side that received the
   * goods, otherwise receiveReOut.
   */
  pharmacy: Here;
  canViewPrice: boolean;
}

/**
 * Tells OrderRequest where orders of this type can be listed and loaded, and where their changes
 * are announced.
 */
const returnsOf = (type: string): OrdersOfKind => ({
  type,
  // The type follows the spread, so a type in the query can't replace it.
  latest: (query) => InventoryReceptionAgent.getInventoryReceptionList({ ...query, type }),
  load: InventoryReceptionAgent.getInventoryReceptionDetail,
  changes: InventoryOutAgent.inventoryOutStatusPublisher,
});

/** The last step of a return: which goods go back, and how many. */
export class InventoryReceptionRevertSelectMedicinePage extends BasePage<Props> {
  /**
   * Built from the props once. A reloaded requisition goes in through limitTo and doesn't replace
   * this object, so ticks and quantities survive.
   */
  private readonly choice = new ReturnChoice(this.props.inInfo);
  private readonly request = new OrderRequest();

  /** Returns true if a return was created. */
  static show(props: Props): Promise<boolean | undefined> {
    return KIVNavigator.navigateToPage(<InventoryReceptionRevertSelectMedicinePage {...props} />);
  }

  override getAppBarTitle(): string {
    return "选择退回药品";
  }

  override hasUnsavedWork(): boolean {
    // Only ticked goods count. A remark alone is dropped without a question.
    return this.choice.selectMedicine.size > 0;
  }

  override async onBackClick(): Promise<void> {
    // The page stays until a running request has an answer, otherwise its result or error would
    // reach a closed page.
    if (this.request.isRunning) return;
    // The question is asked only if something is ticked; an untouched page closes at once.
    if (!this.hasUnsavedWork() || (await userAgrees("返回上一步（选择领用单），已选择的药品将清空"))) closePageOf(this);
  }

  private async requestFinishInventoryOut(): Promise<void> {
    const { choice } = this;
    // Must come before the request is built: choice.request doesn't check quantities itself.
    if (choice.fault) return void Toast.show(choice.fault, { warning: true });
    // Built once and reused by send, so edits made while the request runs don't change what is
    // sent.
    const body = choice.request(this.props.pharmacy);
    try {
      const send = () => InventoryReceptionAgent.postInventoryReceptionDetail(body);
      // Without a positive result the page stays open with everything the user has entered.
      if (!(await this.request.make(choice.returned, returnsOf(String(body.type)), send))) return;
      // The true tells the list page below to close as well.
      closePageOf(this, true);
      void Toast.show("创建成功", { success: true });
    } catch (error) {
      // Waits until the message is closed, so the quantities on the page don't change behind it.
      await showConfirmDialog("提示", errorSummary(error));
      // Other errors, such as a broken connection, say nothing about the stock, so the limits stay
      // as they are.
      if (!isRefused(error)) return;
      const order = await InventoryReceptionAgent.getInventoryReceptionDetail(this.props.inInfo.id!).catchIgnore();
      // If the reload failed there is no order, and the old limits stay. Otherwise a quantity
      // above its new limit is kept and reported as a fault at the next attempt: 2 boxes entered
      // with 1 left can't be submitted until corrected.
      if (order) this.change(() => choice.limitTo(order));
    }
  }

  private change(change: (choice: ReturnChoice) => void): void {
    // The choice isn't observed, so each change has to be followed by a render, which this method
    // ties together.
    change(this.choice);
    this.requestRender();
  }

  private renderBatches({ goods, entries }: ReturnLine): ReactNode {
    return entries.map((entry) => {
      // Becomes false if prices are hidden and is filtered out below. A batch without a cost price
      // shows 0.
      const price =
        this.props.canViewPrice && `进价${config.t("¥")}${KIVUtils.formatPrice(entry.packageCostPrice ?? 0)}`;
      // With several batches, each shows its own returnable quantity in place of the price. With a
      // single batch that quantity equals the one in the line's heading, so there is room for the
      // price.
      const facts = [...batchFacts(entry), entries.length > 1 ? `可退${piecesText(goods, entry.limit)}` : price];
      return (
        <View key={entry.id}>
          <KivText style={TextStyles.t14NT2}>{facts.filter(Boolean).join("，")}</KivText>
          <BatchCountRow goods={goods} entry={entry} errorHint="超过可退数量" onChanged={() => this.requestRender()} />
        </View>
      );
    });
  }

  private renderLine(returnLine: ReturnLine): ReactNode {
    // left counts pieces over all batches of the line. At 0 the row gets no click handler, so it
    // can't be ticked.
    const { line, goods, left } = returnLine;
    return (
      <TickRow
        key={goods.id}
        isTicked={this.choice.selectMedicine.has(returnLine)}
        isLast={returnLine === this.choice.lines.at(-1)}
        onClick={left > 0 ? () => this.change((choice) => choice.modifySelectMedicines(returnLine)) : undefined}
        details={this.renderBatches(returnLine)}
      >
        <OrderLineView
          goods={goods}
          count={left > 0 ? `可退${piecesText(goods, left)}` : "不可退"}
          amount={`领用${line.currentStockDisplay}`}
          isLast
        />
      </TickRow>
    );
  }

  override renderContent(): ReactNode {
    // Goods taken by a department have no receiving store room, so the returning side is then
    // named by department and picker.
    const { inInfo } = this.props;
    // Ticks go through change, but the remark is written straight into the choice without a
    // render.
    const { lines, returnable, selectMedicine, comment } = this.choice;
    const { clinic, inventoryClinicConfig } = userCenter;
    // The hint is for a chain's sub-clinic with this review switched on; elsewhere its text is
    // empty.
    const isReviewed = clinic?.isChainSubClinic && isOn(inventoryClinicConfig?.chainReview?.stockReceptionChainReview);
    return (
      <>
        <HintBar text={isReviewed ? "总部审核通过后才会退回" : ""} />
        <KivScrollView style={{ flex: 1 }} contentContainerStyle={{ paddingBottom: Sizes.dp8 }}>
          <SheetCard>
            <OrderHeadRow title="原领用单" content={inInfo.orderNo} />
            <OrderHeadRow title="退回方" content={inInfo.inPharmacy?.name ?? pickerText(inInfo)} />
            <OrderHeadRow title="退回到" content={inInfo.outPharmacy?.name} />
            <OrderRemarkRow remark={comment} onChanged={(comment) => Object.assign(this.choice, { comment })} />
          </SheetCard>
          <SheetCard>{lines.map((line) => this.renderLine(line))}</SheetCard>
        </KivScrollView>
        <TickAllBar
          action="提交退回"
          ticked={selectMedicine.size}
          tickable={returnable.length}
          onTickAll={(all) => this.change((choice) => choice.modifySelectAllMedicines(all))}
          onClick={() => void this.requestFinishInventoryOut()}
        />
      </>
    );
  }
}
