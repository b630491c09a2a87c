/*
 * Shows how much is refunded, offers the methods for it and sends the refund through the bloc. The
 * bloc loads the sheet and the methods on construction, and the page follows its initing and
 * initFailed to switch between loading, error and content. If one method can't cover the whole
 * amount, the bloc loads again after the refund and the same page asks for a method for the rest.
 */
import type { ReactNode } from "react";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { BaseSheetPage } from "@/base-ui/pages/base-sheet-page";
import { SheetCard } from "@/base-ui/panel/sheet-card";
import { KIVUtils } from "@/base-ui/utils/kiv-utils";
import { HintBar } from "@/base-ui/views/hint-bar";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { KIVNetworkPageContentStatus } from "@/bloc/content-status";
import { TextStyles } from "@/theme/text-styles";
import { MoneyRow } from "../pay/money-row";
import { PayMethodRowGridView } from "../pay/pay-method-grid-view";
import { CommentRow, PayBar } from "../pay/pay-views";
import { type ChargeRefundPayOptions, ChargeRefundPayPageBloc } from "./charge-refund-pay-page-bloc";
import { insuranceFirstHint, type RefundMethod } from "./refund-methods";

/** Asks how a refund is paid out to the patient. */
export class ChargeRefundPayPage extends BaseSheetPage<ChargeRefundPayPageBloc, ChargeRefundPayOptions> {
  /**
   * The bloc is already loading when the page is first drawn, so the page starts out as loading
   * too.
   */
  override contentStatus = KIVNetworkPageContentStatus.loading;

  constructor(props: ChargeRefundPayOptions) {
    super(props);
    this.bloc = new ChargeRefundPayPageBloc(props);
  }

  /** Answers true once something was refunded, or may have been. */
  static show(options: ChargeRefundPayOptions): Promise<boolean | undefined> {
    // The bloc also answers true when it has found the sheet changed by somebody else. Otherwise
    // the answer is undefined, not false.
    return KIVNavigator.navigateToPage<boolean>(<ChargeRefundPayPage {...options} />);
  }

  override componentDidMount(): void {
    super.componentDidMount();
    this.bloc.state
      .subscribe(({ initing, initFailed }) => this.followLoading(initing, initFailed))
      .addToDisposableBag(this);
  }

  override getAppBarTitle(): string {
    return "退费";
  }
  override renderContent(): ReactNode {
    const { bloc } = this;
    // wantedPrice is what is still to be refunded now, and refundPrice the part the chosen method
    // can take. With 100 wanted and a balance of 30, refundPrice is 30 and the row announces the
    // remaining 70. At or below zero no money moves, so the methods are left out.
    const { totalRefundPrice, refundPrice, wantedPrice, chargeComment, isInsuranceFirst } = bloc.currentState;
    return (
      <>
        {isInsuranceFirst && <HintBar text={insuranceFirstHint} />}
        <KivScrollView style={{ flex: 1 }} showsVerticalScrollIndicator={false}>
          <SheetCard>
            <MoneyRow title="应退">
              <KivText style={TextStyles.t16NT1}>{KIVUtils.formatAmount(totalRefundPrice)}</KivText>
            </MoneyRow>
            <MoneyRow title="实退">
              {refundPrice > 0 && refundPrice < wantedPrice && (
                <KivText
                  style={TextStyles.t14NT3}
                >{`余下${KIVUtils.formatAmount(wantedPrice - refundPrice)}可用其他方式退`}</KivText>
              )}
              <KivText style={TextStyles.t16MT1}>{KIVUtils.formatAmount(refundPrice)}</KivText>
            </MoneyRow>
          </SheetCard>
          {wantedPrice > 0 && this.renderMethods()}
          <SheetCard>
            <CommentRow comment={chargeComment} onChange={(text) => bloc.requestUpdateChargeComment(text)} />
          </SheetCard>
        </KivScrollView>
        {this.renderBottomBar()}
      </>
    );
  }

  private renderMethods(): ReactNode {
    const { bloc } = this;
    const { payMethods, selectPayMethod, payments } = bloc.currentState;
    // the methods don't show how the patient has paid, so list it here
    const paid = payments.map(
      ({ payModeDisplayName = "", amount }) => payModeDisplayName + KIVUtils.formatPrice(amount),
    );
    // With a single payment the caption would tell nothing new, so it appears from two on. A
    // disabled method only makes the bloc show its reason; the selection stays. The casts hold
    // because the grid is given nothing but RefundMethods.
    return (
      <SheetCard title="退费方式" caption={paid.length > 1 ? `已收${paid.join("，")}` : undefined}>
        <PayMethodRowGridView
          payMethods={payMethods}
          defaultMethod={selectPayMethod}
          onChanged={(method) => bloc.requestUpdateSelectMethod(method as RefundMethod)}
          onOnlyTips={(method) => bloc.requestTipsNotRefundReason(method as RefundMethod)}
        />
      </SheetCard>
    );
  }

  private renderBottomBar(): ReactNode {
    const { totalRefundPrice, refundPrice, wantedPrice, selectPayMethod, isUnconfirmed, isReady } =
      this.bloc.currentState;
    // If nothing is wanted now, the total tells the two cases apart: 50 in total and 0 wanted
    // means not yet, 0 in total means nothing is owed.
    const caption =
      wantedPrice <= 0
        ? totalRefundPrice > 0
          ? "暂不退款"
          : "无需退款"
        : (selectPayMethod?.title ?? "没有可用的退费方式");
    // After a lost reply the button stays enabled and submitting only reads the sheet again to see
    // whether the refund arrived. The label changes because no second refund is sent by that tap.
    return (
      <PayBar
        caption={caption}
        amount={refundPrice}
        action={isUnconfirmed ? "核对退费结果" : "确认退费"}
        onClick={isReady ? () => this.bloc.requestSubmit() : undefined}
      />
    );
  }
}
