/*
 * Draws the payment page from the current state of a ChargePayPageBloc and turns each tap or edit
 * into a request to that bloc. The static `show` first wraps its options in a bill, for one sheet
 * or for debts, then opens the page and passes back the page's answer. Once mounted, the page
 * follows the bloc's loading flags. The page holds no amounts itself, so a new control must read
 * from the bloc's state and write through a bloc request, or the other rows will not agree with
 * it.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { KivButton } from "@/base-ui/buttons/kiv-button";
import { KivSwitch } from "@/base-ui/buttons/kiv-switch";
import { NumberKeyboardBuilder } from "@/base-ui/keyboards/number-keyboard";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { BaseSheetPage } from "@/base-ui/pages/base-sheet-page";
import { SheetCard } from "@/base-ui/panel/sheet-card";
import { CustomInput } from "@/base-ui/text-input/custom-input";
import { NumberOnlyFormatter, PrecisionLimitFormatter } from "@/base-ui/text-input/formatters";
import { typedNumber } from "@/base-ui/text-input/typed-number";
import { KIVUtils } from "@/base-ui/utils/kiv-utils";
import { pxToDp } from "@/base-ui/utils/ui-utils";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { KIVNetworkPageContentStatus } from "@/bloc/content-status";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import type { ChargeOweSheets } from "../data/arrears-records";
import type { ChargePayData } from "../data/payment/payment-records";
import type { Bill } from "./bill";
import { ChargePayPageBloc, type PayResult } from "./charge-pay-page-bloc";
import { DebtsBill } from "./debts-bill";
import { MoneyRow } from "./money-row";
import { PayMethodGridView } from "./pay-method-grid-view";
import { CommentRow, PayBar } from "./pay-views";
import { SheetBill } from "./sheet-bill";

export type ChargePayOptions =
  /** a sheet; the page works on a copy of it */
  | { chargePayData: ChargePayData }
  /** debts of one patient, to be repaid together */
  | { chargeOweSheets: ChargeOweSheets[] };

/**
 * Built once for the module, so the amount field gets the same formatter array on each render.
 */
const money = [NumberOnlyFormatter(), PrecisionLimitFormatter(2)];

/** Takes the money for a sheet, or for what a patient owes. */
export class ChargePayPage extends BaseSheetPage<ChargePayPageBloc, { bill: Bill }> {
  override contentStatus = KIVNetworkPageContentStatus.loading;

  /**
   * The bloc is made once, from the bill given here. The title and the debts check read the bill
   * from the props while the amounts come from the bloc, so both must go on meaning the same bill.
   */
  constructor(props: { bill: Bill }) {
    super(props);
    this.bloc = new ChargePayPageBloc(props.bill);
  }

  /** Answers nothing when no money has moved. */
  static show(options: ChargePayOptions): Promise<PayResult | undefined> {
    // The presence of the key decides, not its value. A list of debts needs at least one entry,
    // because DebtsBill reads the patient, member and sheet from the first one.
    const bill =
      "chargePayData" in options ? new SheetBill(options.chargePayData) : new DebtsBill(options.chargeOweSheets);
    return KIVNavigator.navigateToPage<PayResult>(<ChargePayPage bill={bill} />);
  }

  override componentDidMount(): void {
    super.componentDidMount();
    // Until the first state arrives, the page shows the loading status set above. The disposable
    // bag ties the subscription to this page.
    this.bloc.state
      .subscribe(({ loading, loadingError }) => this.followLoading(loading, loadingError))
      .addToDisposableBag(this);
  }

  override getAppBarTitle(): string {
    return this.props.bill.title;
  }
  override renderContent(): ReactNode {
    return (
      <>
        <KivScrollView style={{ flex: 1 }} showsVerticalScrollIndicator={false}>
          {this.renderAmounts()}
          {this.renderPayMethods()}
          {this.renderDetails()}
          <View style={{ height: Sizes.dp8 }} />
        </KivScrollView>
        {this.renderBottomBar()}
      </>
    );
  }

  /**
   * Bargaining is withheld while a payment is unconfirmed, the same state in which the bottom bar
   * offers to check the result. With nothing to receive, the cash row is left out.
   */
  private renderAmounts(): ReactNode {
    const { receivablePrice, canBargain, isUnconfirmed } = this.bloc.currentState;
    return (
      <SheetCard>
        <MoneyRow title={this.props.bill instanceof DebtsBill ? "欠费" : "应收"}>
          {canBargain && !isUnconfirmed && (
            <KivButton
              text="整单议价"
              textStyle={TextStyles.t14NM}
              style={{ height: Sizes.dp44, padding: 0, paddingHorizontal: Sizes.dp8 }}
              onClick={() => this.bloc.requestAdjustmentFee()}
            />
          )}
          <KivText style={[TextStyles.t16NT1, { paddingRight: Sizes.dp10 }]}>
            {KIVUtils.formatPrice(receivablePrice)}
          </KivText>
        </MoneyRow>
        {receivablePrice > 0 && this.renderCashPrice()}
      </SheetCard>
    );
  }

  private renderPayMethods(): ReactNode {
    const { bloc } = this;
    const { payMethods, selectPayMethod, receivablePrice } = bloc.currentState;
    if (receivablePrice === 0) return null;
    return (
      <SheetCard title="收款方式">
        <View style={{ paddingVertical: Sizes.dp12 }}>
          <PayMethodGridView
            payMethods={payMethods}
            defaultMethod={selectPayMethod}
            onChanged={(method) => bloc.requestUpdatePayMethod(method)}
            onOnlyTips={(method) => bloc.requestTipsNotPaymentReason(method)}
          />
        </View>
      </SheetCard>
    );
  }

  private renderDetails(): ReactNode {
    const { bloc } = this;
    // The wish to dispense and the permission are separate. Without permission the switch shows
    // off and disabled, but drawing it so leaves `enableSendDrug` as it was.
    const { hasMedicines, enableSendDrug, canSendDrug, chargeComment } = bloc.currentState;
    return (
      <SheetCard>
        {hasMedicines && (
          <MoneyRow title="同时发药">
            {!canSendDrug && <KivText style={TextStyles.t14NT3}>收齐后才能发药</KivText>}
            <KivSwitch
              checked={enableSendDrug && canSendDrug}
              disable={!canSendDrug}
              onChange={(on) => bloc.requestToggleSendDrugSwitch(on)}
            />
          </MoneyRow>
        )}
        <CommentRow comment={chargeComment} onChange={(text) => bloc.requestUpdateChargeComment(text)} />
      </SheetCard>
    );
  }

  private renderCashPrice(): ReactNode {
    const { bloc } = this;
    const { cashPrice, cashPriceError, receivablePrice } = bloc.currentState;
    // An untouched field counts as 0. With 100 receivable and 60 typed, 40 is left and the hint
    // names it.
    const rest = receivablePrice - (cashPrice ?? 0);
    // An empty or zero amount gives no hint, and an error takes the place of the remainder. Once
    // the full amount is typed the expression is false, which draws nothing.
    const hint = cashPrice ? (cashPriceError ?? (rest > 0 && `还差${KIVUtils.formatPrice(rest)}`)) : undefined;
    // An undefined amount leaves the field blank so that the placeholder shows, while a typed 0
    // stays visible as a price.
    return (
      <MoneyRow title="本次收款">
        {hint && <KivText style={cashPriceError ? TextStyles.t14NR2 : TextStyles.t14NT3}>{hint}</KivText>}
        <CustomInput
          value={cashPrice === undefined ? "" : KIVUtils.formatPrice(cashPrice)}
          placeholder="0.00"
          error={!!cashPrice && cashPriceError !== undefined}
          formatter={money}
          selectTextOnFocus
          customKeyboardBuilder={new NumberKeyboardBuilder()}
          style={{ width: pxToDp(112) }}
          onChange={(text) => bloc.requestUpdateCashPrice(typedNumber(text))}
        />
      </MoneyRow>
    );
  }

  private renderBottomBar(): ReactNode {
    const { cashPrice = 0, receivablePrice, selectPayMethod, isUnconfirmed, isReady } = this.bloc.currentState;
    // A zero amount is tested first, since the method grid is not drawn then and asking for a
    // method would make no sense.
    const caption = receivablePrice === 0 ? "无需付款" : (selectPayMethod?.title ?? "请选择收款方式");
    // Both labels lead to the same request, so the bloc must tell a first charge from a check of
    // an earlier one. Without a handler the bar has nothing to call until the bloc reports ready.
    return (
      <PayBar
        caption={caption}
        amount={cashPrice}
        action={isUnconfirmed ? "核对收款结果" : "确认收款"}
        onClick={isReady ? () => this.bloc.requestCharge() : undefined}
      />
    );
  }
}
