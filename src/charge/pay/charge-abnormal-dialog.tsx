/*
 * Loads the abnormal transactions of a sheet, keeps one kind of them and refunds them one at a
 * time. `load` is the only place that refills `payments`, and it derives the content status from
 * them; it serves the first display, a reload and the check after a refund. A refund counts as
 * done once the newly loaded list no longer has the payment. `hasRefunded` remembers that until
 * the page closes and becomes its answer.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { errorSummary } from "@/base-business/error-text";
import { KivButton } from "@/base-ui/buttons/kiv-button";
import { DialogIndex, showConfirmDialog, showQueryDialog } from "@/base-ui/dialog/confirm-dialog";
import { closePageOf } from "@/base-ui/navigator/close-page-of";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { BaseNetworkPage } from "@/base-ui/pages/base-page";
import { OneRequest } from "@/base-ui/toast/one-request";
import { Toast } from "@/base-ui/toast/toast";
import { KIVUtils } from "@/base-ui/utils/kiv-utils";
import { pxToDp } from "@/base-ui/utils/ui-utils";
import { KIVEmptyView } from "@/base-ui/views/empty-view";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { KIVNetworkPageContentStatus } from "@/bloc/content-status";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { ChargeAgent } from "../data/charge-agent";
import { PayMethod } from "../data/charge-codes";
import type { AbnormalTransactionList } from "../data/payment/payment-records";

interface ChargeAbnormalDialogProps {
  chargeSheetId: string;
  /**
   * Whether the failed payments are the social insurance's. Those need the patient's card, so they can't be settled
   * here.
   */
  isShebaoAbnormal: boolean;
}

/** Lists payments that were made but not recorded on their sheet. They can be refunded to the payer. */
export class ChargeAbnormalDialog extends BaseNetworkPage<ChargeAbnormalDialogProps> {
  override contentStatus = KIVNetworkPageContentStatus.loading;
  /**
   * Holds just the kind that `isShebaoAbnormal` asks for. It is replaced as a whole, never edited,
   * so it shows what the service last reported.
   */
  private payments: AbnormalTransactionList[] = [];
  /**
   * Never goes back to false: the caller has to learn of the first refund even if a later one
   * fails or payments are left over.
   */
  private hasRefunded = false;
  private readonly request = new OneRequest();

  /** Answers true once money has gone back. */
  static show(options: ChargeAbnormalDialogProps): Promise<boolean | undefined> {
    return KIVNavigator.navigateToPage<boolean>(<ChargeAbnormalDialog {...options} />);
  }

  override getAppBarTitle(): string {
    return this.props.isShebaoAbnormal ? "医保支付异常" : "支付异常";
  }
  override getBottomSafeAreaColor(): string {
    return Colors.window_bg;
  }
  override onBackClick(): void {
    // Turns false into undefined, so the caller gets either true or nothing. `refund` comes
    // through here too when it closes the page.
    void closePageOf(this, this.hasRefunded || undefined);
  }
  override componentDidMount(): void {
    super.componentDidMount();
    this.reloadData();
  }

  override reloadData(): void {
    const { loading, error: failed } = KIVNetworkPageContentStatus;
    this.setContentStatus(loading);
    // `load` doesn't handle its own errors. Here they become the page's error state, while in
    // `refund` they end up in the failure dialog.
    void this.load().catch((error) => this.setContentStatus(failed, error));
  }

  private async load(): Promise<void> {
    const { chargeSheetId, isShebaoAbnormal } = this.props;
    const payments = await ChargeAgent.getListAbnormaltransaction(chargeSheetId);
    // Compares two booleans: with the flag set, only health card payments pass, otherwise only the
    // others. Of one health card payment and two others, the flag leaves one and its absence two.
    this.payments = payments.filter(({ payMode }) => (payMode === PayMethod.payHealthCard) === isShebaoAbnormal);
    const { empty, show_data } = KIVNetworkPageContentStatus;
    this.setContentStatus(this.payments.length === 0 ? empty : show_data);
  }

  private async refund(payment: AbnormalTransactionList): Promise<void> {
    const question = `${KIVUtils.formatPrice(payment.amount)}元将原路退回付款人`;
    // Whatever the answer is, if it isn't the positive one, nothing has been sent yet.
    if ((await showQueryDialog("退回这笔款项？", question, "退款")) !== DialogIndex.positive) return;
    try {
      // The rejection is turned into a value instead of being thrown, because the list has to be
      // loaded after a failure as well.
      await this.request.run("正在退款", async () => {
        // the reply may have been lost, so only the list tells whether the money was refunded
        const error = await ChargeAgent.dealAbnormalRefund(this.props.chargeSheetId, payment.id!).then(
          () => undefined,
          (reason: unknown) => reason,
        );
        // Has to follow the refund request and precede the check, which would otherwise look at
        // the old list. It also updates the page, so a refunded row disappears.
        await this.load();
        // With payments A and B, a lost reply for A and a new list of just B, the error is dropped
        // and the refund counts as a success. If A is still there, its error is thrown and shown.
        if (this.payments.some(({ id }) => id === payment.id)) throw error;
      });
      // Only reached if the check above has passed.
      this.hasRefunded = true;
      void Toast.show("退款成功", { success: true });
      // `payments` is the new list by now. The page closes with true after the last refund and
      // otherwise stays open for the next one.
      if (this.payments.length === 0) this.onBackClick();
    } catch (error) {
      await showConfirmDialog("退款失败", errorSummary(error));
    }
  }

  override emptyContent(): ReactNode {
    // failed insurance payments aren't in this list
    return <KIVEmptyView tips={this.props.isShebaoAbnormal ? "医保异常请在电脑端读卡处理" : "没有异常的支付"} />;
  }

  override renderContent(): ReactNode {
    const { isShebaoAbnormal } = this.props;
    // The hint has to match the rows: insurance payments are sent to the computer and have no
    // refund button, while the others are to be refunded and then charged again.
    return (
      <KivScrollView style={{ flex: 1 }}>
        <KivText style={[TextStyles.t14NT2, { paddingHorizontal: Sizes.dp16, paddingVertical: Sizes.dp12 }]}>
          {isShebaoAbnormal
            ? "以下医保支付没有计入收费单，请在电脑端读卡处理"
            : "以下款项已由付款人支付，但没有计入收费单，请退回后重新收费"}
        </KivText>
        <View style={{ backgroundColor: Colors.white }}>{this.payments.map((payment) => this.renderRow(payment))}</View>
      </KivScrollView>
    );
  }

  private renderRow(payment: AbnormalTransactionList): ReactNode {
    const { id, payModeDisplayName, paidTime, amount } = payment;
    // The id serves as the key, and `refund` finds the payment by it in the reloaded list. Without
    // a `paidTime`, the second line stays blank.
    return (
      <View
        key={id}
        style={{ ...KIVStyles.rowAlignCenter, height: pxToDp(68), gap: Sizes.dp12, paddingHorizontal: Sizes.dp16 }}
      >
        <View style={{ flex: 1 }}>
          <KivText style={TextStyles.t16NT1}>{payModeDisplayName}</KivText>
          <KivText style={TextStyles.t14NT3}>{paidTime?.format("yyyy-MM-dd HH:mm")}</KivText>
        </View>
        <KivText style={TextStyles.t16NT1}>{KIVUtils.formatPrice(amount)}</KivText>
        {!this.props.isShebaoAbnormal && (
          <KivButton
            text="退款"
            textStyle={TextStyles.t16NR2}
            style={{
              width: pxToDp(72),
              height: Sizes.dp36,
              padding: 0,
              borderRadius: Sizes.dp4,
              borderWidth: Sizes.dp1,
              borderColor: Colors.R2,
            }}
            onClick={() => void this.refund(payment)}
          />
        )}
      </View>
    );
  }
}
