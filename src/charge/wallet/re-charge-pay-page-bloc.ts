/*
 * Holds the amount and payment method chosen on the recharge page and carries out the payment. The
 * `request…` methods only dispatch events; the handlers bound by `actionEvent` change `innerState`
 * and call `update`. Submitting opens the code sheet and waits for its answer, and both a payment
 * and the back button leave through `leave`, which decides what the page answers.
 */
import { closePageOf } from "@/base-ui/navigator/close-page-of";
import { Toast } from "@/base-ui/toast/toast";
import { actionEvent, BlocEvent } from "@/bloc/bloc";
import { WorkingStateBloc } from "@/bloc/working-state-bloc";
import { WalletPayMode } from "../data/charge-codes";
import { rechargeByCode } from "./code-payments";
import { CreatePayQrView } from "./create-pay-qr-view";

class _EventUpdatePayMode extends BlocEvent {
  constructor(readonly payMode: WalletPayMode) {
    super();
  }
}
class _EventUpdateReChargeFee extends BlocEvent {
  constructor(readonly fee: number | undefined) {
    super();
  }
}
class _EventSubmit extends BlocEvent {}
class _EventAnyInput extends BlocEvent {}
class _EventBack extends BlocEvent {}

export class State {
  rechargeFee: number | undefined;
  payMode = WalletPayMode.wechat;
  /** Whether the amount is typed instead of chosen. */
  enableAnyInput = false;

  clone(): State {
    // Assigning onto a new `State` keeps the prototype, so the copy can be cloned again. The copy
    // is shallow.
    return Object.assign(new State(), this);
  }
}

export class ReChargePayPageBloc extends WorkingStateBloc<State> {
  protected readonly innerState = new State();
  /** Whether a payment code was shown, by which somebody may still pay. */
  private hasShownCode = false;

  requestUpdatePayMode(payMode: WalletPayMode): void {
    void this.dispatch(new _EventUpdatePayMode(payMode));
  }
  requestUpdateReChargeFee(fee: number | undefined): void {
    void this.dispatch(new _EventUpdateReChargeFee(fee));
  }
  requestSubmit(): void {
    void this.dispatch(new _EventSubmit());
  }
  requestAnyInput(): void {
    void this.dispatch(new _EventAnyInput());
  }
  requestBack(): void {
    void this.dispatch(new _EventBack());
  }

  @actionEvent(_EventUpdatePayMode)
  protected _mapEventUpdatePayMode({ payMode }: _EventUpdatePayMode): void {
    this.innerState.payMode = payMode;
    this.update();
  }

  @actionEvent(_EventUpdateReChargeFee)
  protected _mapEventUpdateReChargeFee({ fee }: _EventUpdateReChargeFee): void {
    this.innerState.rechargeFee = fee;
    this.update();
  }

  @actionEvent(_EventAnyInput)
  protected _mapEventAnyInput(): void {
    this.innerState.enableAnyInput = true;
    // Clears a preset chosen before, so that the input opens empty.
    this.innerState.rechargeFee = undefined;
    this.update();
  }

  @actionEvent(_EventSubmit)
  protected async _mapEventSubmit(): Promise<void> {
    const { rechargeFee, payMode } = this.innerState;
    // Stops for 0 as well as for undefined.
    if (!rechargeFee) return;
    // Set before the sheet opens and never reset: a code that was closed unpaid can still be
    // scanned later.
    this.hasShownCode = true;
    const payment = rechargeByCode(rechargeFee, payMode);
    // Undefined means the sheet was closed unpaid. The page then stays open with its amount, ready
    // for another try.
    if (!(await CreatePayQrView.show({ title: "钱包充值", payment, payMode, size: 160 }))) return;
    void Toast.show("充值成功", { success: true });
    this.leave();
  }

  @actionEvent(_EventBack)
  protected _mapEventBack(): void {
    this.leave();
  }

  private leave(): void {
    // Turns false into undefined, as callers expect either true or no answer.
    closePageOf(this, this.hasShownCode || undefined);
  }
}
