/*
 * Loads the joint payment order for several pharmacy orders and gets it paid, from the clinic's
 * wallet or by a code that the user or somebody else scans. Requests become events, whose handlers
 * change `innerState` and publish copies with `update()`. A wallet payment runs through `request`,
 * which blocks a second charge and leaving meanwhile. Successful payments and a confirmed back all
 * end in `leave`, which closes the page or returns to the list of bills.
 */
import { errorSummary } from "@/base-business/error-text";
import { DialogIndex, showConfirmDialog, showQueryDialog } from "@/base-ui/dialog/confirm-dialog";
import { closePageOf, returnToList } from "@/base-ui/navigator/close-page-of";
import { OneRequest } from "@/base-ui/toast/one-request";
import { Toast } from "@/base-ui/toast/toast";
import { actionEvent, BlocEvent } from "@/bloc/bloc";
import { WorkingStateBloc } from "@/bloc/working-state-bloc";
import { URLProtocols } from "@/url-dispatcher/url-protocols";
import type { AirPharmacyPayOrder } from "../data/air-pharmacy/air-pharmacy-records";
import { ChargeAgent } from "../data/charge-agent";
import { WalletPayMode } from "../data/charge-codes";
import { isPayOrderPaid, payOrderByCode } from "../wallet/code-payments";
import { CreatePayQrView } from "../wallet/create-pay-qr-view";
import { ReChargePayPage } from "../wallet/re-charge-pay-page";
import { WalletAgent } from "../wallet/wallet-agent";

class _EventInit extends BlocEvent {}
class _EventCharge extends BlocEvent {}
class _EventUpdatePayMode extends BlocEvent {
  constructor(readonly payMode: WalletPayMode) {
    super();
  }
}
class _EventRequestRecharge extends BlocEvent {}
class _EventOtherPay extends BlocEvent {}
class _EventBack extends BlocEvent {}

export class State {
  airPharmacyPay: AirPharmacyPayOrder | undefined;
  loading = true;
  loadingError: unknown;
  /**
   * Undefined until a way to pay is chosen, by the user or by the load; `isReady` is false until
   * then.
   */
  payMode: WalletPayMode | undefined;

  /**
   * A balance equal to the fee is enough. Without an order both amounts count as 0 and this is
   * true, so it doesn't prove that there is something to pay; `_mapEventCharge` checks the order's
   * id for that.
   */
  get canUseWallet(): boolean {
    const { accountBalance = 0, totalFee = 0 } = this.airPharmacyPay ?? {};
    return accountBalance >= totalFee;
  }
  /**
   * The balance matters for the wallet only; any other chosen mode is ready at once.
   */
  get isReady(): boolean {
    return this.payMode !== undefined && (this.payMode !== WalletPayMode.wallet || this.canUseWallet);
  }
  /**
   * Starts from a new `State` because `Object.assign` copies the fields but not the getters. The
   * order object itself is shared with the copy.
   */
  clone(): State {
    return Object.assign(new State(), this);
  }
}

/** Pays outside pharmacies for what they make for the clinic's patients. */
export class ChargeAirPharmacyPayPageBloc extends WorkingStateBloc<State> {
  protected readonly innerState = new State();
  private readonly request = new OneRequest(this);
  /** Whether a payment code was shown, by which somebody may still pay. */
  private hasShownCode = false;

  constructor(
    private readonly orderIds: readonly string[],
    private readonly shouldBackToChargeListPage = true,
  ) {
    super();
    // Must come last: the load needs `innerState` and `orderIds`, which are set only after
    // `super()`.
    this.requestLoad();
  }

  requestLoad(): void {
    void this.dispatch(new _EventInit());
  }
  requestCharge(): void {
    void this.dispatch(new _EventCharge());
  }
  requestUpdatePayMode(payMode: WalletPayMode): void {
    void this.dispatch(new _EventUpdatePayMode(payMode));
  }
  requestRecharge(): void {
    void this.dispatch(new _EventRequestRecharge());
  }
  requestOtherPay(): void {
    void this.dispatch(new _EventOtherPay());
  }
  requestBack(): void {
    void this.dispatch(new _EventBack());
  }

  @actionEvent(_EventInit)
  protected async _mapEventInit(): Promise<void> {
    const { innerState: state } = this;
    // Also runs as a reload after a recharge or an error, so the old error is cleared first. If
    // the load fails, an order from before stays in the state.
    Object.assign(state, { loading: true, loadingError: undefined });
    this.update();
    try {
      state.airPharmacyPay = await ChargeAgent.airPharmacyPay(this.orderIds);
      const { accountBalance = 0, totalFee = 0 } = state.airPharmacyPay;
      if (accountBalance > totalFee) state.payMode = WalletPayMode.wallet;
    } catch (error) {
      state.loadingError = error;
    }
    state.loading = false;
    this.update();
  }

  @actionEvent(_EventUpdatePayMode)
  protected _mapEventUpdatePayMode({ payMode }: _EventUpdatePayMode): void {
    this.innerState.payMode = payMode;
    this.update();
  }

  @actionEvent(_EventRequestRecharge)
  protected async _mapEventRequestRecharge(): Promise<void> {
    // The recharge changes the balance, so the order is read again; without a truthy answer
    // everything stays as it is.
    if (await ReChargePayPage.show()) this.requestLoad();
  }

  @actionEvent(_EventCharge)
  protected async _mapEventCharge(): Promise<void> {
    const { payMode, isReady, airPharmacyPay } = this.innerState;
    const id = airPharmacyPay?.id;
    // Several taps may be queued before the page shows that it is busy, so the check is made here
    // and not left to the button.
    if (!id || !isReady || this.request.isRunning) return;
    try {
      const isPaid =
        payMode === WalletPayMode.wallet
          ? await this.request.run("正在支付", () => payFromWallet(id))
          : await this.showCode("扫码支付", id, payMode!);
      // The code sheet was closed without a payment: the page stays open and the user can choose
      // again.
      if (!isPaid) return;
      void Toast.show("支付成功", { success: true });
      this.leave(true);
    } catch (error) {
      void Toast.show(errorSummary(error), { warning: true });
    }
  }

  @actionEvent(_EventOtherPay)
  protected async _mapEventOtherPay(): Promise<void> {
    const { id } = this.innerState.airPharmacyPay ?? {};
    // Doesn't depend on `isReady` or the chosen mode, as somebody else's payment needs neither the
    // wallet nor a choice by the user.
    if (!id || !(await this.showCode("他人代付", id, WalletPayMode.wechat))) return;
    await showConfirmDialog("", "客户支付成功");
    this.leave(true);
  }

  private showCode(title: string, orderId: string, payMode: WalletPayMode): Promise<true | undefined> {
    // Set before the sheet opens and never reset: a code that was shown may be paid even after the
    // sheet is closed.
    this.hasShownCode = true;
    return CreatePayQrView.show({ title, payment: payOrderByCode(orderId, payMode), payMode, size: 160 });
  }

  @actionEvent(_EventBack)
  protected async _mapEventBack(): Promise<void> {
    // Leaving during a wallet payment would close the page before its outcome is known.
    if (this.request.isRunning) return;
    const question = "空中药房收到支付金额后进行发货配送，是否放弃支付？";
    // Tells whether an order has loaded. If none has, there is no payment to give up, and the page
    // closes without a question.
    const isUnpaid = this.innerState.airPharmacyPay !== undefined;
    if (isUnpaid && (await showQueryDialog("", question)) !== DialogIndex.positive) return;
    // True here means that a payment is possible, not that it was made.
    this.leave(this.hasShownCode);
  }

  private leave(hasPaid: boolean): void {
    // On the way to the list `hasPaid` has no effect. Otherwise the page closes with true or
    // undefined, never with false.
    if (this.shouldBackToChargeListPage) void returnToList(this, URLProtocols.CHARGE_TAB);
    else closePageOf(this, hasPaid || undefined);
  }
}

/**
 * Pays from the clinic's wallet. After an error it checks whether the order is paid, because the reply may be lost or
 * somebody may have paid by a code.
 */
async function payFromWallet(orderId: string): Promise<true> {
  try {
    await WalletAgent.payOrder(orderId, WalletPayMode.wallet);
  } catch (error) {
    // Unless the check finds the order paid, the payment's own error goes on to `_mapEventCharge`,
    // which shows it and leaves the page open.
    if (!(await isPayOrderPaid(orderId).catchIgnore())) throw error;
  }
  return true;
}
