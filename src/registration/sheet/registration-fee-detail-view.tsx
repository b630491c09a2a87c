/*
 * Builds a dialog that breaks down the fee of one registration and lets an entitled employee
 * correct how it was paid. The rows come from the bill in the props, while the payments live in
 * the component's state, because a correction can replace them while the dialog stays open. A
 * correction runs from the dialog's second button through the payment method dialog to the charge
 * service, then back to the opener through onChange.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { errorSummary } from "@/base-business/error-text";
import { BaseComponent } from "@/base-ui/base-component";
import { DialogBuilder, showDialog } from "@/base-ui/dialog/dialog-builder";
import { DialogIndex } from "@/base-ui/dialog/dialog-buttons";
import { closePageOf } from "@/base-ui/navigator/close-page-of";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { OneRequest } from "@/base-ui/toast/one-request";
import { Toast } from "@/base-ui/toast/toast";
import { KIVUtils } from "@/base-ui/utils/kiv-utils";
import { KivText } from "@/base-ui/views/kiv-text";
import { ChargeAgent } from "@/charge/data/charge-agent";
import type { ChargeTransaction } from "@/charge/data/payment/payment-records";
import { ChargeDetailPaymentMethodDialog, canCorrect } from "@/charge/pay/charge-detail-payment-method-dialog";
import { filterRegistrationPromotions } from "@/charge/utils/promotion-choices";
import { subtract } from "@/data/goods/quantities";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import type { RegistrationDetail } from "../data/registration-records";

interface FeeDetailProps {
  detail: RegistrationDetail;
  /**
   * Gates the correction button. When it is false, the hint built from payModeTypeStr can appear
   * under the payment modes instead.
   */
  isCanSeeModifyPayMode: boolean;
  /** who may correct the pay mode, for employees who may not */
  payModeTypeStr: string | undefined;
  /** Called after the payment mode was corrected. */
  onChange: () => void;
}

interface FeeItem {
  title: string;
  price?: number | undefined;
}

/**
 * The amounts that make up the fee, and what is paid. If the bill includes the whole visit, payments can't be assigned
 * to the fee.
 */
function feeItems({ chargeSheet }: RegistrationDetail): FeeItem[] {
  const [form, ...others] = chargeSheet?.chargeForms ?? [];
  const { totalPrice = 0, totalRealPayPrice = totalPrice } = form ?? {};
  // With more than one form the condition is false and the empty object is used, so these amounts
  // stay 0 and their rows are filtered out below.
  const {
    receivedFee = 0,
    refundedFee = 0,
    oweFee = 0,
  } = (others.length === 0 && chargeSheet?.chargeSheetSummary) || {};
  const offers = chargeSheet ? filterRegistrationPromotions(chargeSheet) : [];
  // A promotion is named if it is checked, has a name and covers at least one product; for the
  // others the empty array makes flatMap add nothing.
  const names = offers.flatMap(({ name, checked, productItems }) =>
    checked && name && productItems?.length ? name : [],
  );
  const items: FeeItem[] = [
    {
      title: names.length > 0 ? `优惠（${names.join("、")}）` : "优惠",
      price: subtract(totalRealPayPrice, totalPrice),
    },
    { title: "应收", price: totalRealPayPrice },
    { title: "实收", price: subtract(receivedFee, oweFee) },
    { title: "已退", price: subtract(0, refundedFee) },
    { title: "欠收", price: oweFee },
  ];
  // The fee itself stands outside the filter, so it is shown even at 0. A single form with a total
  // of 30, of which 25 are payable and received, gives 30, -5, 25 and 25, without rows for refunds
  // or debts.
  return [{ title: "挂号费", price: totalPrice }, ...items.filter(({ price }) => price !== 0)];
}

/** Shows how the fee of a registration is made up. */
export class RegistrationFeeDetailView extends BaseComponent<
  FeeDetailProps,
  { payments: readonly ChargeTransaction[] }
> {
  static show(props: FeeDetailProps): Promise<void> {
    return showDialog<void>(<RegistrationFeeDetailView {...props} />, { dismissWhenTouchOutside: true });
  }

  override state = { payments: this.props.detail.chargeSheet?.chargeTransactions ?? [] };
  private readonly request = new OneRequest();

  private readonly modifyPayMode = async (): Promise<void> => {
    const chargeId = this.props.detail.chargeSheet?.id ?? "";
    // Render offers the button under the same test, so this list has an entry when the button is
    // pressed.
    const chargeTransactions = this.state.payments.filter(canCorrect);
    const correction = await ChargeDetailPaymentMethodDialog.show({ chargeTransactions });
    if (!correction) return;
    try {
      // The spread turns an empty reply into {}, so a falsy rsp below means that run gave no
      // result, not that the service answered without content.
      const change = async () => ({ ...(await ChargeAgent.putChargePayMode({ chargeId, ...correction })) });
      const rsp = await this.request.run("正在保存", change);
      if (!rsp) return;
      this.props.onChange();
      if (rsp.chargeTransactions) this.setState({ payments: rsp.chargeTransactions });
      // the opener then loads the registration again
      else closePageOf(this);
    } catch (error) {
      void Toast.show(`修改失败：${errorSummary(error)}`, { warning: true });
    }
  };

  private readonly onClick = (index: DialogIndex): void => {
    // Any other index leads to the correction; its button is only added when render found
    // canModify to be true.
    if (index === DialogIndex.positive) KIVNavigator.pop();
    else void this.modifyPayMode();
  };

  override render(): ReactNode {
    const { detail, isCanSeeModifyPayMode, payModeTypeStr } = this.props;
    const { payments } = this.state;
    // Two payments in the same mode yield one name. An empty display name falls back to
    // payModeName because of the ||.
    const modes = new Set(payments.map(({ payModeDisplayName, payModeName }) => payModeDisplayName || payModeName));
    const canModify = isCanSeeModifyPayMode && payments.some(canCorrect);
    const content = (
      <View>
        {feeItems(detail).map((item) => this.renderItemView(item))}
        {modes.size > 0 && <Item title="收款方式" text={[...modes].join("、")} />}
        {modes.size > 0 && !isCanSeeModifyPayMode && payModeTypeStr && (
          <KivText style={[TextStyles.t14NT3, { paddingTop: Sizes.dp8 }]}>{`收款方式${payModeTypeStr}`}</KivText>
        )}
      </View>
    );
    const dialog = { title: "费用说明", content, onClick: this.onClick, positive: "确认" };
    // Object.assign ignores a source that is false, so without canModify the builder gets no label
    // for a second button.
    return Object.assign(new DialogBuilder(), dialog, canModify && { negative: "修改收款方式" }).buildBox();
  }

  private renderItemView({ title, price = 0 }: FeeItem): ReactNode {
    // The title doubles as the key, so titles within feeItems have to differ.
    return <Item key={title} title={title} text={KIVUtils.formatPriceWithRMB(price, false)} />;
  }
}

const Item = ({ title, text }: { title: string; text: string }): ReactNode => (
  <View style={{ flexDirection: "row", paddingVertical: Sizes.dp4 }}>
    <KivText style={TextStyles.t16NT2.copyWith({ lineHeight: Sizes.dp24 })}>{`${title}：`}</KivText>
    <KivText style={[TextStyles.t16NT1.copyWith({ lineHeight: Sizes.dp24 }), { flexShrink: 1 }]}>{text}</KivText>
  </View>
);
