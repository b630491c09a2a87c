/*
 * Shows the amount of a bill and asks whether to send it; confirming answers with the amount, and
 * the sending is left to the caller. The amount starts as the `needPay` of the push order and is
 * kept in the component, where the price dialog may replace it. The bargain button depends on the
 * current employee, who is looked up after mounting. Both the amount and this permission are plain
 * fields, so a change must be followed by `requestRender` to be seen.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { BaseComponent } from "@/base-ui/base-component";
import { KivButton } from "@/base-ui/buttons/kiv-button";
import { DialogBuilder, showDialog } from "@/base-ui/dialog/dialog-builder";
import { DialogButtonBuilder } from "@/base-ui/dialog/dialog-buttons";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { KivText } from "@/base-ui/views/kiv-text";
import { TotalAmount } from "@/base-ui/views/total-amount";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { canBargainSheet } from "../data/bargaining";
import type { ChargeInvoiceDetailData } from "../data/charge-records";
import { currentBargainer } from "../data/current-bargainer";
import type { GetPushOrderRsp } from "../data/payment/push-orders";
import { ChargePayAdjustFeeDialog } from "./charge-pay-adjust-fee-dialog";

interface ChargeSendDialogProps {
  pushOrder: Pick<GetPushOrderRsp, "needPay" | "isAttention">;
  chargeData: ChargeInvoiceDetailData;
  /** Whether the patient follows the clinic's account and is known there. */
  wxBindStatus: boolean;
}

/**
 * Asks for confirmation before a bill is sent to the patient's phone. Employees who may bargain can change the price
 * first.
 */
export class ChargeSendDialog extends BaseComponent<ChargeSendDialogProps> {
  /**
   * The amount is converted once: "95.5" becomes 95.5, and a missing or unreadable one becomes 0.
   */
  private currentPrice = Number(this.props.pushOrder.needPay) || 0;
  /**
   * False until the lookup has answered, so the bargain button appears late rather than vanishing.
   * It stays hidden if the lookup brings nobody, and the bill can still be sent unchanged.
   */
  private canAdjust = false;

  /** Answers with the amount to pay; undefined when the bill isn't sent. */
  static async show(
    pushOrder: ChargeSendDialogProps["pushOrder"],
    chargeData: ChargeInvoiceDetailData,
    wxBindStatus: boolean,
  ): Promise<number | undefined> {
    const answer = await showDialog<{ price: number }>(
      <ChargeSendDialog pushOrder={pushOrder} chargeData={chargeData} wxBindStatus={wxBindStatus} />,
    );
    return answer?.price;
  }

  override componentDidMount(): void {
    super.componentDidMount();
    currentBargainer()
      .catchIgnore()
      .toObservable()
      .subscribe((who) => {
        this.canAdjust = !!who && canBargainSheet(who);
        this.requestRender();
      })
      .addToDisposableBag(this);
  }

  /**
   * The difference is measured from the sheet's total and not from the last price: with a total of
   * 100 and 95.5 to pay, the price dialog opens with −4.50. A second bargain starts from the price
   * of the first.
   */
  private readonly adjust = async (): Promise<void> => {
    const price = await ChargePayAdjustFeeDialog.show({
      receivableSrcPrice: this.props.chargeData.chargeSheetSummary?.afterRoundingDiscountedTotalFee ?? 0,
      currentPrice: this.currentPrice,
      inputAutoFocus: true,
    });
    // `??` keeps the amount when the price dialog is cancelled, yet accepts 0 as a price.
    this.currentPrice = price ?? this.currentPrice;
    this.requestRender();
  };

  override render(): ReactNode {
    const { isAttention } = this.props.pushOrder;
    const button = new DialogButtonBuilder()
      .appendButton({ text: "取消", textStyle: TextStyles.t16NT6, onClick: () => KIVNavigator.pop() })
      .appendButton({
        text: "确定",
        textStyle: isAttention === 0 ? TextStyles.t16MT2 : undefined,
        onClick: () => KIVNavigator.pop({ price: this.currentPrice }),
      });
    const dialog = Object.assign(new DialogBuilder(), { title: this.title, content: this.renderBill(), button });
    return dialog.buildBox({ titleToContentSpace: Sizes.dp16 });
  }

  private get title(): string {
    return `推送账单给${this.props.chargeData.patient?.name || "患者"}？`;
  }

  /**
   * `isAttention` 0 comes first and says that the bill won't arrive; otherwise a missing binding
   * says that it may not. The warning doesn't block the confirm button, which merely gets another
   * text style for a patient who doesn't follow.
   */
  private renderBill(): ReactNode {
    const { pushOrder, wxBindStatus } = this.props;
    return (
      <View style={{ alignItems: "center", gap: Sizes.dp4 }}>
        <View style={{ ...KIVStyles.rowAlignCenter, height: Sizes.dp44 }}>
          <TotalAmount amount={this.currentPrice} />
          {this.canAdjust && <KivButton text="议价" style={{ padding: Sizes.dp12 }} onClick={this.adjust} />}
        </View>
        {(pushOrder.isAttention === 0 || !wxBindStatus) && (
          <KivText style={{ ...TextStyles.t14NT2, color: Colors.Y2, textAlign: "center" }}>
            {pushOrder.isAttention === 0
              ? "患者没有关注诊所公众号，收不到账单"
              : "患者没有绑定诊所公众号，可能收不到账单"}
          </KivText>
        )}
      </View>
    );
  }
}
