import { errorSummary } from "@/base-business/error-text";
import { clinicSharedPreferences } from "@/base-business/preferences";
import { DialogIndex } from "@/base-ui/dialog/dialog-buttons";
import { BarcodeScanner } from "@/base-ui/host-views/barcode-scanner";
import { closePageOf } from "@/base-ui/navigator/close-page-of";
import { LoadingDialog } from "@/base-ui/toast/loading-dialog";
import { OneRequest } from "@/base-ui/toast/one-request";
import { Toast } from "@/base-ui/toast/toast";
import { KIVUtils } from "@/base-ui/utils/kiv-utils";
import { actionEvent } from "@/bloc/bloc";
import { WorkingStateBloc } from "@/bloc/working-state-bloc";
import { ApiMixService } from "@/data/settings/api-mix-service";
import { isOn } from "@/data/settings/switches";
import { isRefused } from "@/net/refusal";
import { userCenter } from "@/user-center/user-center";
import { canBargainSheet } from "../data/bargaining";
import { ChargeAgent } from "../data/charge-agent";
import { ChargePayStatus, KIVScanPayMethod, PayMethod } from "../data/charge-codes";
import { type DispensingSettingConfig, PatientParams } from "../data/charge-settings";
import { currentBargainer } from "../data/current-bargainer";
import { CombinedPayItem } from "../data/payment/combined-pay-item";
import { ChargePayAdjustFeeDialog } from "../view/charge-pay-adjust-fee-dialog";
import type { Bill, Payment, PaymentReply } from "./bill";
import { ChargePayMemberPwdDialog } from "./charge-pay-member-pwd-dialog";
import * as events from "./pay-events";
import { isSamePayMethod, type KIVPayMethod, payMethodsOf } from "./pay-methods";
import { State } from "./pay-state";
import { SheetBill } from "./sheet-bill";
import { showStateLogoConfirmDialog, showStateLogoQueryDialog } from "./state-logo-dialog";
import { type PaymentEnd, WaitingPaymentDialog } from "./waiting-payment-dialog";

export { State } from "./pay-state";

/** Returned if the bill has changed on the service, or may have changed, so that it has to be loaded again. */
export interface PayResult {
  /**
   * Whether all or a part of it is paid. If not, the result is unknown, or the sale was put on hold because the payer
   * cancelled.
   */
  isPaid: boolean;
  /** also set for a sale that the service didn't know before */
  chargeSheetId: string | undefined;
  /** Whether nothing but its prices has changed, so that what the cashier did with it can stay. */
  isRepriced?: boolean;
  /** the total price that the cashier has agreed on with the patient, if he did so before he left */
  bargainedPrice?: number | undefined;
}

/** in the clinic's preferences: whether medicines are handed over with the payment */
const KEnableSendDrugSwitchKey = "enableSendDrugSwitch";

/** Takes the money for one bill, in one payment or several. */
export class ChargePayPageBloc extends WorkingStateBloc<State> {
  protected readonly innerState = new State();
  private readonly request = new OneRequest(this);
  private dispensingSetting: DispensingSettingConfig | undefined;
  private needsMemberPassword = false;
  /** the typed amount, even if the chosen payment method can't pay all of it */
  private wantedPrice: number | undefined;
  private isCharging = false;
  /** the prepaid card that has paid a part */
  private usedCard: KIVPayMethod | undefined;
  private readonly firstSheetId: string | undefined;
  /** the payment that was sent last, even if the page shows another one now */
  private sent: Payment | undefined;
  /** whether a part of the money has arrived */
  private isPaid = false;
  private isOutdated = false;
  private isRepriced = false;
  private bargainedPrice: number | undefined;
  /** whether a request whose reply was lost may still arrive */
  private hasLostReply = false;

  constructor(private readonly bill: Bill) {
    super();
    this.firstSheetId = bill.sheetId;
    this.requestLoad();
  }

  private get sheet(): SheetBill | undefined {
    return this.bill instanceof SheetBill ? this.bill : undefined;
  }

  requestLoad(): void {
    void this.dispatch(new events._EventInit());
  }
  /** While money is on its way, nothing closes the page unasked. */
  override get hasUnsavedWork(): boolean {
    return this.isCharging;
  }

  requestBack(): void {
    void this.dispatch(new events._EventBack());
  }
  requestAdjustmentFee(): void {
    void this.dispatch(new events._EventAdjustmentFee());
  }
  requestUpdatePayMethod(method: KIVPayMethod): void {
    void this.dispatch(new events._EventUpdatePayMethod(method));
  }
  requestTipsNotPaymentReason(method: KIVPayMethod): void {
    void this.dispatch(new events._EventTipsNotPaymentReason(method));
  }
  /** `price` is undefined for an empty field. */
  requestUpdateCashPrice(price: number | undefined): void {
    void this.dispatch(new events._EventUpdateCashPrice(price));
  }
  requestToggleSendDrugSwitch(on: boolean): void {
    void this.dispatch(new events._EventToggleSendDrugSwitch(on));
  }
  requestUpdateChargeComment(text: string): void {
    void this.dispatch(new events._EventUpdateChargeComment(text));
  }
  requestCharge(): void {
    void this.dispatch(new events._EventCharge());
  }

  // ------------------------------------------------------------ loading

  /** Loads the page, also for another try after a failure. */
  @actionEvent(events._EventInit)
  protected async _mapEventInit(): Promise<void> {
    const { innerState: state, sheet } = this;
    Object.assign(state, { loading: true, loadingError: undefined });
    this.update();
    try {
      const [, params, dispensing, bargainer] = await Promise.all([
        this._reloadData(),
        ApiMixService.getPropertyV3("chain", "", "crm.patient", PatientParams).catchIgnore(),
        sheet && ChargeAgent.getChargePaidDispensingSetting().catchIgnore(),
        sheet?.isBargainable && currentBargainer().catchIgnore(),
      ]);
      this.needsMemberPassword = isOn(params?.enableMemberPassword);
      this.dispensingSetting = dispensing;
      const isSwitchedOn = dispensing?.paid
        ? isOn(dispensing.paid.sameTimeDispensing)
        : clinicSharedPreferences.getBool(KEnableSendDrugSwitchKey);
      Object.assign(state, { enableSendDrug: !!isSwitchedOn, canBargain: !!bargainer && canBargainSheet(bargainer) });
    } catch (error) {
      state.loadingError = error;
    }
    state.loading = false;
    this.update();
  }

  /** Loads what is to be paid and how. A card that has just paid a part isn't offered again. */
  private async _reloadData(): Promise<void> {
    const { innerState: state, sheet } = this;
    this.usedCard = state.selectPayMethod?.method === PayMethod.payThirdCardPay ? state.selectPayMethod : undefined;
    const [config] = await Promise.all([userCenter.getInventoryChainConfig().catchIgnore(), this.loadPayMethods()]);
    state.selectPayMethod = undefined;
    state.canBargain &&= !!sheet?.isBargainable;
    state.hasMedicines = !!sheet?.hasMedicinesFrom(config?.pharmacyList ?? []);
    this._setReceivablePrice();
  }

  /** The possible payment methods, with what the payer has on his cards now. */
  private async loadPayMethods(): Promise<void> {
    const { innerState: state, bill, usedCard } = this;
    const [modes, purses] = await Promise.all([
      ChargeAgent.getPayModes(),
      // patients can still pay in cash if their cards can't be loaded
      bill.purses().catchIgnore(),
    ]);
    const payer = { cards: [], ...purses, canOwe: bill.canOwe, hasMixedMembers: bill.hasMixedMembers };
    state.payMethods = payMethodsOf(modes, payer).map((method) =>
      usedCard && isSamePayMethod(method, usedCard) ? { ...method, disabledReason: "该卡项本次已使用" } : method,
    );
    state.selectPayMethod = state.payMethods.find(
      (method) => method.disabledReason === undefined && isSamePayMethod(method, state.selectPayMethod),
    );
  }

  private _setReceivablePrice(): void {
    this.innerState.receivablePrice = this.bill.due;
    this.wantedPrice = undefined;
    this._adjustPayCashPrice();
  }

  /** Sets the typed amount, or else the whole amount, as far as the chosen method can pay it. */
  private _adjustPayCashPrice(): void {
    const { innerState: state, wantedPrice = state.receivablePrice } = this;
    state.cashPrice = Math.min(wantedPrice, state.payablePrice);
  }

  // ------------------------------------------------------------ choices

  @actionEvent(events._EventUpdatePayMethod)
  protected _mapEventUpdatePayMethod({ payMethod }: events._EventUpdatePayMethod): void {
    this.innerState.selectPayMethod = payMethod;
    this._adjustPayCashPrice();
    this.update();
  }

  @actionEvent(events._EventTipsNotPaymentReason)
  protected _mapEventTipsNotPaymentReason({ payMethod }: events._EventTipsNotPaymentReason): void {
    if (payMethod.disabledReason) void Toast.show(payMethod.disabledReason, { warning: true });
  }

  @actionEvent(events._EventUpdateCashPrice)
  protected _mapEventUpdateCashPrice({ cashPrice }: events._EventUpdateCashPrice): void {
    this.wantedPrice = cashPrice;
    this.innerState.cashPrice = cashPrice;
    this.update();
  }

  @actionEvent(events._EventUpdateChargeComment)
  protected _mapEventUpdateChargeComment({ chargeComment }: events._EventUpdateChargeComment): void {
    this.innerState.chargeComment = chargeComment;
    this.update();
  }

  @actionEvent(events._EventToggleSendDrugSwitch)
  protected async _mapEventToggleSendDrugSwitch({ on }: events._EventToggleSendDrugSwitch): Promise<void> {
    this.innerState.enableSendDrug = on;
    this.update();
    clinicSharedPreferences.setBool(KEnableSendDrugSwitchKey, on);
    const { dispensingSetting: setting } = this;
    this.dispensingSetting = { ...setting, paid: { ...setting?.paid, sameTimeDispensing: on ? 1 : 0 } };
    await ChargeAgent.setChargePaidDispensingSetting(this.dispensingSetting).catchIgnore();
  }

  @actionEvent(events._EventAdjustmentFee)
  protected async _mapEventAdjustmentFee(): Promise<void> {
    const { sheet } = this;
    if (!sheet || this.isCharging || this.innerState.isUnconfirmed) return;
    const price = await ChargePayAdjustFeeDialog.show({
      receivableSrcPrice: sheet.regularPrice,
      currentPrice: sheet.due,
    });
    if (price === undefined) return;
    try {
      await this.request.run("正在计算", () => sheet.bargain(price));
      this.isRepriced = true;
      this.bargainedPrice = sheet.due;
    } catch (error) {
      void Toast.show(`计算费用失败：${errorSummary(error)}`, { warning: true });
    }
    this._setReceivablePrice();
    this.update();
  }

  // ------------------------------------------------------------ money

  /** Takes a payment. Further taps are ignored until it has ended. */
  @actionEvent(events._EventCharge)
  protected async _mapEventCharge(): Promise<void> {
    if (this.isCharging || this.request.isRunning || !this.innerState.isReady) return;
    this.isCharging = true;
    try {
      if (this.innerState.isUnconfirmed) await this.confirm();
      else await this.charge();
    } finally {
      this.isCharging = false;
    }
  }

  private async charge(again?: Payment): Promise<void> {
    const payment = again ?? (await this.payment());
    if (!payment) return;
    if (await this.request.run("正在核对", () => this.bill.leavesOutWork()).catchIgnore()) {
      this.isOutdated = true;
      await this.fail("刚刚有项目执行，超出了本次收费，请核对后收费");
      return this.leave();
    }
    this.sent = payment;
    let reply: PaymentReply | undefined;
    try {
      reply = await this.request.run("正在收款", () => this.bill.pay(payment));
    } catch (error) {
      const refusal = isRefused(error) ? errorSummary(error) : undefined;
      // the refusal may be due to an earlier request that arrived late
      if (!refusal || this.hasLostReply) return this.confirm(refusal);
      return this.refuse(refusal);
    }
    await this.follow(reply!);
  }

  private async refuse(reason: string): Promise<void> {
    const { bill, innerState: state } = this;
    const isOther = await this.request
      .run("正在核对", async () => {
        this.isOutdated = await bill.isOutdated();
        if (this.isOutdated) return false;
        // the payer may have used his card elsewhere
        await this.loadPayMethods();
        this._adjustPayCashPrice();
        this.update();
        return bill.reprice();
      })
      .catchIgnore();
    if (!isOther) {
      await this.fail(reason);
      if (this.isOutdated) this.leave();
      return;
    }
    this.isRepriced = true;
    // the total that was agreed on holds, whatever its parts cost by now
    if (bill.due === state.receivablePrice) return this.charge(this.sent);
    // who wanted to pay all of it still does
    if ((this.wantedPrice ?? 0) >= state.receivablePrice) this.wantedPrice = undefined;
    state.receivablePrice = bill.due;
    this._adjustPayCashPrice();
    this.update();
    const answer = await showStateLogoQueryDialog({
      logo: "image_dlg_fail",
      title: reason,
      content: `现在应收${KIVUtils.formatAmount(bill.due)}`,
      positive: "继续收费",
      negative: "返回核对",
    });
    if (answer !== DialogIndex.positive) this.leave();
    // what was free a moment ago needs a way to pay first
    else if (state.isReady) await this.charge();
  }

  /** The payment to send; undefined if the payer hasn't given the code or password that it needs. */
  private async payment(): Promise<Payment | undefined> {
    const { cashPrice = 0, selectPayMethod, chargeComment: comment, isSendingDrug: dispensing } = this.innerState;
    if (cashPrice === 0 || !selectPayMethod) return { item: undefined, comment, dispensing };
    const { method, id } = selectPayMethod;
    const isScanned = method === PayMethod.payKIVPay;
    const authCode = isScanned ? (await BarcodeScanner.scan({ title: "扫描付款码" })).trim() : undefined;
    if (isScanned && !authCode) return undefined;
    const isProtected = method === PayMethod.payMemberCard && this.needsMemberPassword;
    const password = isProtected ? await ChargePayMemberPwdDialog.show(this.bill.memberId!) : undefined;
    if (isProtected && !password) return undefined;
    const subMode = isScanned ? KIVScanPayMethod.scanQrCode : undefined;
    const item = new CombinedPayItem(method, subMode, cashPrice, id, undefined, authCode, password);
    return { item, comment, dispensing };
  }

  /** Finds out what became of a payment whose reply was lost. Until then, no other payment is possible. */
  private async confirm(refusal = "没有收到款项，请核对后重新收款"): Promise<void> {
    this.hasLostReply = this.innerState.isUnconfirmed = true;
    this.update();
    let payStatus: ChargePayStatus | undefined;
    try {
      payStatus = await this.request.run("正在核对收款结果", () => this.bill.outcome());
    } catch {
      const answer = await showStateLogoQueryDialog({
        logo: "image_dlg_fail",
        title: "收款结果未知",
        content: "网络异常，请核对后再操作，避免重复收款",
        positive: "重新核对",
        negative: "稍后核对",
      });
      if (answer === DialogIndex.positive) await this.confirm(refusal);
      return;
    }
    if (payStatus !== ChargePayStatus.failed) return this.follow({ payStatus: payStatus! });
    this.innerState.isUnconfirmed = false;
    this.update();
    return this.refuse(refusal);
  }

  /** Follows a payment until it ends. */
  private async follow({ waitingId, ...reply }: PaymentReply & PaymentEnd): Promise<void> {
    if (reply.payStatus !== ChargePayStatus.waiting) return this.settle(reply);
    const end = await WaitingPaymentDialog.show(this.bill.waiting(waitingId), this.sent?.item?.amount ?? 0);
    return this.settle(end, true);
  }

  /** Shows how a payment has ended. `hasWaited`: it took a while, so the sheet may be out of date. */
  private async settle({ payStatus, message, isCancelled }: PaymentEnd, hasWaited = false): Promise<void> {
    const { paid, failed } = ChargePayStatus;
    this.innerState.isUnconfirmed = payStatus !== paid && payStatus !== failed;
    if (payStatus === paid) return this.succeed(hasWaited);
    this.update();
    if (payStatus === failed && !isCancelled) await this.fail(message);
  }

  private fail(message: unknown): Promise<void> {
    const title = typeof message === "string" && message ? message : "支付失败";
    return showStateLogoConfirmDialog({ logo: "image_dlg_fail", title });
  }

  /** Tells that the payment was successful. The page stays open if a part is still to be paid. */
  private async succeed(hasWaited: boolean): Promise<void> {
    const { item, dispensing } = this.sent!;
    const amount = item?.amount ?? 0;
    this.isPaid = true;
    const isAll = amount === this.bill.due && !this.hasLostReply && !hasWaited;
    if (!isAll && (await this.hasRest())) {
      this.update();
      const rest = KIVUtils.formatPrice(this.bill.due);
      const done = item?.payMode === PayMethod.payOwe ? "已记欠费" : "已收";
      void Toast.show(`${done}${KIVUtils.formatPrice(amount)}元，还需收${rest}元`, { success: true });
      return;
    }
    const isDispensed = dispensing ? await this.isDispensed() : undefined;
    if (isDispensed) await new LoadingDialog().success("发药成功");
    this.leave();
    const isHandedOutLater = isDispensed === false;
    void Toast.show(`${this.bill.title}成功${isHandedOutLater ? "，药品尚未发出" : ""}`, { success: true });
  }

  /** Whether the medicines were handed out; undefined if the service can't tell. */
  private async isDispensed(): Promise<boolean | undefined> {
    return this.request.run("正在发药", async () => this.sheet?.isDispensed()).catchIgnore();
  }

  /** Whether a part is still to be paid. If that can't be loaded, the page closes and its opener loads the bill. */
  private async hasRest(): Promise<boolean> {
    try {
      await this.request.run("正在刷新", () => this.bill.reload());
      if (this.bill.due === 0) return false;
      await this._reloadData();
      return true;
    } catch {
      return false;
    }
  }

  // ------------------------------------------------------------ the end

  @actionEvent(events._EventBack)
  protected _mapEventBack(): void {
    if (!this.isCharging) this.leave();
  }

  private leave(): void {
    const { isPaid, isRepriced, bargainedPrice, bill, firstSheetId } = this;
    const hasChanged = isPaid || this.isOutdated || this.innerState.isUnconfirmed || bill.sheetId !== firstSheetId;
    const end: PayResult = { isPaid, chargeSheetId: bill.sheetId };
    const result = hasChanged ? end : isRepriced ? { ...end, isRepriced, bargainedPrice } : undefined;
    closePageOf(this, result);
  }
}
