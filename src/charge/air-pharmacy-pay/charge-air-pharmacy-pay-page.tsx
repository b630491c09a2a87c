/*
 * Shows the amount due for a set of pharmacy orders with a choice between the wallet, WeChat and
 * Alipay, and passes the user's taps on to the bloc. The constructor hands the order ids to the
 * bloc, whose state feeds both the loading status, followed from mounting on, and the drawing.
 * Nothing is drawn until that state holds the pay data. The chosen mode, the check of the balance
 * and the readiness to pay are read from the bloc on each render, so the page has no payment state
 * of its own.
 */
import type { ReactNode } from "react";
import { KivButton } from "@/base-ui/buttons/kiv-button";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { BaseSheetPage } from "@/base-ui/pages/base-sheet-page";
import { SheetCard } from "@/base-ui/panel/sheet-card";
import { ToolBar, ToolBarButtonStyle1, ToolBarButtonStyle2 } from "@/base-ui/tool-bar/tool-bar";
import { KIVUtils } from "@/base-ui/utils/kiv-utils";
import { IconFontView } from "@/base-ui/views/icon-font";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { TotalAmount } from "@/base-ui/views/total-amount";
import { KIVNetworkPageContentStatus } from "@/bloc/content-status";
import { Colors } from "@/theme/colors";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { WalletPayMode } from "../data/charge-codes";
import { MoneyRow } from "../pay/money-row";
import { WalletPayModeRow } from "../wallet/wallet-pay-mode-row";
import { ChargeAirPharmacyOrderDetailDialog } from "./charge-air-pharmacy-order-detail-view";
import { ChargeAirPharmacyPayPageBloc } from "./charge-air-pharmacy-pay-page-bloc";

interface Props {
  orderIds: readonly string[];
  /** Whether the page leads back to the list of bills at the end; true by default. */
  shouldBackToChargeListPage?: boolean | undefined;
}

/**
 * The modes whose rows need no balance, in the order in which they are shown. The wallet is left
 * out because its row has a detail text and can be disabled.
 */
const scanned = [WalletPayMode.wechat, WalletPayMode.alipay] as const;

/** Pays outside pharmacies, which only send the medicines after the payment. */
export class ChargeAirPharmacyPayPage extends BaseSheetPage<ChargeAirPharmacyPayPageBloc, Props> {
  override contentStatus = KIVNetworkPageContentStatus.loading;

  constructor(props: Props) {
    super(props);
    // The props are read just once here, so orderIds that change later wouldn't reach the bloc.
    // The second argument is passed on even when it is undefined; no default is filled in at this
    // point.
    this.bloc = new ChargeAirPharmacyPayPageBloc(props.orderIds, props.shouldBackToChargeListPage);
  }

  /** Answers with true if the orders are paid or may be paid. Only used if the page leads back to its opener. */
  static show(options: Props): Promise<true | undefined> {
    // The answer is never false: a caller that gets undefined only knows that no true came back.
    return KIVNavigator.navigateToPage<true>(<ChargeAirPharmacyPayPage {...options} />);
  }

  override componentDidMount(): void {
    super.componentDidMount();
    // Only the two loading fields matter here. The bag ties the subscription to the page, so that
    // followLoading isn't called for a page that is gone.
    this.bloc.state
      .subscribe(({ loading, loadingError }) => this.followLoading(loading, loadingError))
      .addToDisposableBag(this);
  }

  override getAppBarTitle(): string {
    return "空中药房支付";
  }
  override getAppBarBackIcon(): ReactNode {
    return <IconFontView name="cross" size={Sizes.dp20} color={Colors.black} />;
  }

  override renderContent(): ReactNode {
    const { bloc } = this;
    const { airPharmacyPay, isReady } = bloc.currentState;
    // Without pay data there is no amount to show. If the data is there but has no totalFee, the
    // amount is shown as 0. The pay button below has a handler only while isReady is true, whereas
    // paying by someone else doesn't depend on it.
    if (!airPharmacyPay) return null;
    const { id = "", totalFee = 0 } = airPharmacyPay;
    return (
      <>
        <KivScrollView style={{ flex: 1 }} showsVerticalScrollIndicator={false}>
          <SheetCard>
            <MoneyRow title="应付">
              <KivButton
                text="订单详情"
                textStyle={TextStyles.t14NM}
                style={{ height: Sizes.dp44, padding: 0, paddingHorizontal: Sizes.dp8 }}
                onClick={() => void ChargeAirPharmacyOrderDetailDialog.show(id)}
              />
              <TotalAmount amount={totalFee} />
            </MoneyRow>
          </SheetCard>
          {this.renderPayModes()}
        </KivScrollView>
        <ToolBar>
          <ToolBarButtonStyle2 text="他人代付" onClick={() => bloc.requestOtherPay()} />
          <ToolBarButtonStyle1 text="支付" onClick={isReady ? () => bloc.requestCharge() : undefined} />
        </ToolBar>
      </>
    );
  }

  /**
   * The wallet row is marked only if the wallet is both chosen and usable. With payMode still on
   * the wallet and canUseWallet false, that row is disabled and unmarked, and neither of the
   * scanned modes matches, so no row appears chosen.
   */
  private renderPayModes(): ReactNode {
    const { bloc } = this;
    const { airPharmacyPay, payMode, canUseWallet } = bloc.currentState;
    // An unknown balance counts as 0. The text stands alone if the wallet can be used and gets a
    // note about the shortfall otherwise.
    const balance = KIVUtils.formatPrice(airPharmacyPay?.accountBalance ?? 0);
    return (
      <SheetCard
        title="支付方式"
        tools={
          <KivButton
            text="钱包充值"
            textStyle={TextStyles.t14NM}
            style={{ height: Sizes.dp40, padding: 0, paddingLeft: Sizes.dp8 }}
            onClick={() => bloc.requestRecharge()}
          />
        }
      >
        <WalletPayModeRow
          payMode={WalletPayMode.wallet}
          detail={canUseWallet ? balance : `${balance}，余额不足`}
          isChosen={payMode === WalletPayMode.wallet && canUseWallet}
          isDisabled={!canUseWallet}
          onClick={() => bloc.requestUpdatePayMode(WalletPayMode.wallet)}
        />
        {scanned.map((mode) => (
          <WalletPayModeRow
            key={mode}
            payMode={mode}
            isChosen={payMode === mode}
            onClick={() => bloc.requestUpdatePayMode(mode)}
          />
        ))}
      </SheetCard>
    );
  }
}
