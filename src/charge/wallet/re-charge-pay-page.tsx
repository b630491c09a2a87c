/*
 * Draws the recharge page: preset amounts, an optional input for another amount, the payment
 * methods, and a bar with the total and the submit button. Everything shown is read from the
 * bloc's current state during rendering, and each tap or typed text goes back to the bloc as a
 * request. Presets and input write the same `rechargeFee`, so the latest one wins.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { NumberKeyboardBuilder } from "@/base-ui/keyboards/number-keyboard";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { BaseBlocPage } from "@/base-ui/pages/base-page";
import { KivTag } from "@/base-ui/panel/kiv-tag";
import { SheetCard } from "@/base-ui/panel/sheet-card";
import { CustomInput } from "@/base-ui/text-input/custom-input";
import { NumberOnlyFormatter, PrecisionLimitFormatter } from "@/base-ui/text-input/formatters";
import { ToolBar, ToolBarButtonStyle1 } from "@/base-ui/tool-bar/tool-bar";
import { pxToDp } from "@/base-ui/utils/ui-utils";
import { GridView } from "@/base-ui/views/grid-view";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { TotalAmount } from "@/base-ui/views/total-amount";
import { Colors } from "@/theme/colors";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { WalletPayMode } from "../data/charge-codes";
import { MoneyRow } from "../pay/money-row";
import { ReChargePayPageBloc } from "./re-charge-pay-page-bloc";
import { WalletPayModeRow } from "./wallet-pay-mode-row";

/**
 * In yuan, as the labels show: 500 becomes "500元".
 */
const _supportReChargePriceOptions = [500, 1000, 3000, 5000, 8000, 10000];
/**
 * The wallet itself is left out, since it is what gets filled here. Both modes listed have a
 * caption in `CreatePayQrView`.
 */
const payModes = [WalletPayMode.wechat, WalletPayMode.alipay] as const;
/**
 * Built once for the module, so every render hands the same formatters to the input.
 */
const money = [NumberOnlyFormatter(), PrecisionLimitFormatter(2)];

/** Fills the clinic's wallet. */
export class ReChargePayPage extends BaseBlocPage<ReChargePayPageBloc> {
  /**
   * Belongs to this page alone, so each opening starts without an amount and with WeChat chosen.
   */
  override bloc = new ReChargePayPageBloc();

  /** Answers true once money has come, or may still come. */
  static show(): Promise<true | undefined> {
    return KIVNavigator.navigateToPage<true>(<ReChargePayPage />);
  }

  override getAppBarTitle(): string {
    return "钱包充值";
  }
  override getBottomSafeAreaColor(): string {
    return Colors.white;
  }
  override onBackClick(): void {
    // Goes through the bloc because only the bloc knows whether a code was shown. Closing the page
    // directly would lose the answer that money may still come.
    this.bloc.requestBack();
  }

  override renderContent(): ReactNode {
    const { bloc } = this;
    // While no amount is set, the total shows 0 and the submit button gets no `onClick`. This is
    // the same test that `_mapEventSubmit` makes, so 0 is refused in both places.
    const { rechargeFee, payMode } = bloc.currentState;
    return (
      <>
        <KivScrollView style={{ flex: 1 }} showsVerticalScrollIndicator={false}>
          {this.renderAmounts()}
          <SheetCard title="支付方式">
            {payModes.map((mode) => (
              <WalletPayModeRow
                key={mode}
                payMode={mode}
                isChosen={mode === payMode}
                onClick={() => bloc.requestUpdatePayMode(mode)}
              />
            ))}
          </SheetCard>
        </KivScrollView>
        <ToolBar>
          <View style={{ flex: 1, paddingLeft: Sizes.dp8 }}>
            <TotalAmount amount={rechargeFee ?? 0} />
          </View>
          <ToolBarButtonStyle1
            text="充值"
            style={{ width: pxToDp(128) }}
            onClick={rechargeFee ? () => bloc.requestSubmit() : undefined}
          />
        </ToolBar>
      </>
    );
  }

  private renderAmounts(): ReactNode {
    const { bloc } = this;
    // `enableAnyInput` never returns to false, so the input stays once opened. A preset tapped
    // afterwards appears in it too: 1000 checks its tag and fills in "1000", and typing 1000
    // checks the tag likewise. Text is turned into a number by `Number(text) || undefined`: "12.5"
    // gives 12.5, while "" and "0" give 0 and so undefined, which empties the input and disables
    // the button.
    const { rechargeFee, enableAnyInput } = bloc.currentState;
    return (
      <SheetCard title="充值金额">
        <View style={{ paddingVertical: Sizes.dp12 }}>
          <GridView itemHeight={Sizes.dp48} crossAxisCount={3} mainAxisSpacing={Sizes.dp8} crossAxisSpacing={Sizes.dp8}>
            {_supportReChargePriceOptions.map((fee) => (
              <KivTag
                key={fee}
                text={`${fee}元`}
                textStyle={fee === rechargeFee ? TextStyles.t16NM : TextStyles.t16NT1}
                style={{ flex: 1, height: Sizes.dp48 }}
                checked={fee === rechargeFee}
                onClick={() => bloc.requestUpdateReChargeFee(fee)}
              />
            ))}
          </GridView>
        </View>
        {enableAnyInput ? (
          <MoneyRow title="其他金额">
            <CustomInput
              value={rechargeFee === undefined ? "" : String(rechargeFee)}
              placeholder="0.00"
              unit="元"
              formatter={money}
              selectTextOnFocus
              autoFocus
              customKeyboardBuilder={new NumberKeyboardBuilder()}
              style={{ width: pxToDp(128) }}
              onChange={(text) => bloc.requestUpdateReChargeFee(Number(text) || undefined)}
            />
          </MoneyRow>
        ) : (
          <View style={{ paddingBottom: Sizes.dp12 }}>
            <KivTag
              text="其他金额"
              textStyle={TextStyles.t16NT1}
              style={{ height: Sizes.dp48 }}
              onClick={() => bloc.requestAnyInput()}
            />
          </View>
        )}
      </SheetCard>
    );
  }
}
