/*
 * Shows a box while a payment is pending and polls its status about once a second until it
 * settles. The poll, a successful cancel and the cashier's decision to leave each close the box
 * with a `PaymentEnd`, which `show` passes to its caller. A separate timer renews the payment
 * meanwhile. Both timers sit in the component's disposable bag, and one offline flag switches the
 * message on screen.
 */
import { View, WillPopListener } from "@host";
import type { ReactNode } from "react";
import { exhaustMap, interval, takeWhile, timer } from "rxjs";
import { errorSummary } from "@/base-business/error-text";
import { BaseComponent } from "@/base-ui/base-component";
import { DialogIndex, showQueryDialog } from "@/base-ui/dialog/confirm-dialog";
import { DialogBuilder, showDialog } from "@/base-ui/dialog/dialog-builder";
import { DialogButtonBuilder } from "@/base-ui/dialog/dialog-buttons";
import { closePageOf } from "@/base-ui/navigator/close-page-of";
import { OneRequest } from "@/base-ui/toast/one-request";
import { Toast } from "@/base-ui/toast/toast";
import { KivText } from "@/base-ui/views/kiv-text";
import { LoadingView } from "@/base-ui/views/loading-view";
import { TotalAmount } from "@/base-ui/views/total-amount";
import { isRefused } from "@/net/refusal";
import { Colors } from "@/theme/colors";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { ChargePayStatus } from "../data/charge-codes";
import type { ChargePayStatusRsp } from "../data/payment/payment-replies";
import type { WaitingPayment } from "./bill";

/** How a payment has ended. `waiting` means that this is unknown, or that the cashier has stopped waiting. */
export interface PaymentEnd extends ChargePayStatusRsp {
  isCancelled?: boolean;
}

const unknownEnd: PaymentEnd = { payStatus: ChargePayStatus.waiting };

interface WaitingPaymentDialogProps {
  payment: WaitingPayment;
  amount: number;
}

const pollingPeriod = 1000;
/** well below the minute after which the service stops waiting */
const renewalPeriod = 20_000;

/** Stays until the payer has confirmed or refused a payment, or the cashier gives it up. */
export class WaitingPaymentDialog extends BaseComponent<WaitingPaymentDialogProps> {
  private isOffline = false;
  private readonly cancelling = new OneRequest();

  static async show(payment: WaitingPayment, amount: number): Promise<PaymentEnd> {
    // A box that closes without a result counts as unknown, so callers needn't handle undefined.
    return (await showDialog<PaymentEnd>(<WaitingPaymentDialog payment={payment} amount={amount} />)) ?? unknownEnd;
  }

  override componentDidMount(): void {
    super.componentDidMount();
    const { payment } = this.props;
    // The first request goes out at once. `exhaustMap` drops ticks while a request is running: if
    // one takes 2.5 s, the ticks at 1 s and 2 s are lost and the next request starts at 3 s. The
    // `true` lets the value that stops the polling through; without it the subscriber would never
    // see the end.
    timer(0, pollingPeriod)
      .pipe(
        exhaustMap(() => this.ask()),
        takeWhile((end) => !end, true),
      )
      .subscribe((end) => end && closePageOf(this, end))
      .addToDisposableBag(this);
    // The first renewal comes after 20 seconds. A failed one is ignored, because the next tick
    // tries again.
    interval(renewalPeriod)
      .subscribe(() => void payment.renew().catchIgnore())
      .addToDisposableBag(this);
  }

  /** Asks for the state of the payment. A failed request says nothing about it, so it is asked again later. */
  private async ask(): Promise<PaymentEnd | undefined> {
    try {
      const answer = await this.props.payment.status();
      this.setOffline(false);
      // Undefined keeps `takeWhile` going, so a waiting answer just leads to the next poll.
      return answer && answer.payStatus !== ChargePayStatus.waiting ? answer : undefined;
    } catch (error) {
      // A refusal stops the polling, but it doesn't prove that the payment failed, so the end
      // stays unknown.
      if (isRefused(error)) return unknownEnd;
      this.setOffline(true);
      return undefined;
    }
  }

  private setOffline(isOffline: boolean): void {
    // This is called after nearly every poll; redrawing is needed only when the connection state
    // flips.
    if (this.isOffline === isOffline) return;
    this.isOffline = isOffline;
    this.requestRender();
  }

  private readonly cancel = async (): Promise<void> => {
    // The button and going back both lead here, so a second request is dropped while the first is
    // running.
    if (this.cancelling.isRunning) return;
    try {
      await this.cancelling.run("正在取消", () => this.props.payment.cancel());
      // The status is the same as for a failed payment; `isCancelled` tells the two apart.
      closePageOf(this, { payStatus: ChargePayStatus.failed, isCancelled: true } satisfies PaymentEnd);
    } catch (error) {
      // the payment may have ended before it could be cancelled; the next request tells
      if (isRefused(error)) void Toast.show(errorSummary(error), { warning: true });
      else await this.leave();
    }
  };

  private async leave(): Promise<void> {
    const question = "付款人仍可能完成支付，网络恢复后请先核对，避免重复收款";
    const answer = await showQueryDialog("网络异常，无法取消", question, "继续等待", "离开");
    // Any other answer leaves the box open, and the polling goes on.
    if (answer === DialogIndex.negative) closePageOf(this, unknownEnd);
  }

  override render(): ReactNode {
    const content = (
      <View style={{ alignItems: "center", gap: Sizes.dp12 }}>
        <TotalAmount amount={this.props.amount} />
        <LoadingView size={Sizes.dp32} color={Colors.mainColor} />
        <KivText style={TextStyles.t14NT2}>
          {this.isOffline ? "网络异常，正在重新查询" : "请付款人在手机上确认支付"}
        </KivText>
      </View>
    );
    const button = new DialogButtonBuilder().appendButton({
      text: "取消支付",
      textStyle: TextStyles.t16NT6,
      onClick: () => void this.cancel(),
    });
    return (
      <>
        <WillPopListener onWillPop={() => void this.cancel()} />
        {Object.assign(new DialogBuilder(), { title: "等待支付", content, button }).buildBox({
          titleToContentSpace: Sizes.dp12,
        })}
      </>
    );
  }
}
