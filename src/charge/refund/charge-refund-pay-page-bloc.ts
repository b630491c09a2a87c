import { errorToStr } from "@/base-business/error-text";
import { showConfirmDialog } from "@/base-ui/dialog/confirm-dialog";
import { closePageOf } from "@/base-ui/navigator/close-page-of";
import { OneRequest } from "@/base-ui/toast/one-request";
import { Toast } from "@/base-ui/toast/toast";
import { KIVUtils } from "@/base-ui/utils/kiv-utils";
import { actionEvent, BlocEvent } from "@/bloc/bloc";
import { WorkingStateBloc } from "@/bloc/working-state-bloc";
import { add, subtract } from "@/data/goods/quantities";
import { isRefused } from "@/net/refusal";
import type { EmployeeBusAuthorization } from "@/user-center/business-auth";
import { ChargeAgent } from "../data/charge-agent";
import type { PayMethod } from "../data/charge-codes";
import type { ChargeInvoiceDetailData } from "../data/charge-records";
import { CombinedPayItem } from "../data/payment/combined-pay-item";
import { hasArrived } from "../data/payment/lost-payments";
import type { ChargeRefundData, PaymentSummaryInfo } from "../data/payment/payment-records";
import { executionHint, isSettledAnew } from "./refund-checks";
import { formsToRefund } from "./refund-lines";
import { isInsuranceFirst, paymentsOf, type RefundMethod, refundMethodsOf } from "./refund-methods";

class _EventInit extends BlocEvent {}
class _EventUpdateSelectMethod extends BlocEvent {
  constructor(readonly payMethod: RefundMethod) {
    super();
  }
}
class _EventTipsNotRefundReason extends BlocEvent {
  constructor(readonly item: RefundMethod) {
    super();
  }
}
class _EventUpdateChargeComment extends BlocEvent {
  constructor(readonly chargeComment: string) {
    super();
  }
}
class _EventSubmit extends BlocEvent {}
class _EventBack extends BlocEvent {}

export class State {
  initing = true;
  initFailed: unknown;
  payMethods: RefundMethod[] = [];
  selectPayMethod: RefundMethod | undefined;
  /** what the patient has paid, by payment mode */
  payments: PaymentSummaryInfo[] = [];
  chargeComment = "";
  /** Whether the social insurance's money has to be refunded first. */
  isInsuranceFirst = false;
  /** Whether the reply to a refund was lost, so that it is unknown whether the money was refunded. */
  isUnconfirmed = false;

  constructor(
    /** the amount to refund in total, and the part that is refunded now */
    public totalRefundPrice: number,
    public wantedPrice: number,
  ) {}

  /** The part that the chosen method can refund. */
  get refundPrice(): number {
    return Math.min(this.wantedPrice, this.selectPayMethod?.availableBalance ?? 0);
  }
  /**
   * Whether the cashier can confirm. The amount can be negative if the remaining lines lose a discount; then no money
   * is refunded.
   */
  get isReady(): boolean {
    return this.isUnconfirmed || this.wantedPrice <= 0 || this.refundPrice > 0;
  }
  clone(): State {
    return Object.assign(Object.create(State.prototype) as State, this);
  }
}

export interface ChargeRefundPayOptions {
  chargePayData: ChargeRefundData;
  /** the approval, if refunds need one */
  refundCheckReq: EmployeeBusAuthorization | undefined;
}

/** Refunds money, with one method or several in succession. */
export class ChargeRefundPayPageBloc extends WorkingStateBloc<State> {
  protected readonly innerState: State;
  private readonly request = new OneRequest(this);
  /** the service's version of the sheet */
  private sheet: ChargeInvoiceDetailData | undefined;
  /** Whether the lines still have to be refunded. After that, only the money that is owed for them is paid out. */
  private hasLines: boolean;
  private isRefunded = false;
  /** what was sent last, even if the page shows something else now */
  private sent: { method?: PayMethod | undefined; amount: number } = { amount: 0 };
  /** whether a request whose reply was lost may still arrive */
  private hasLostReply = false;
  /** Whether somebody else has changed the sheet, so that trying again makes no sense. */
  private isOutdated = false;

  constructor(private readonly options: ChargeRefundPayOptions) {
    super();
    const { selects = [], refundAdjustmentFee = 0, needRefundFee = 0, ...fees } = options.chargePayData;
    this.hasLines = selects.length > 0 || refundAdjustmentFee > 0;
    this.innerState = new State(add(needRefundFee, fees.owedRefundFee), fees.realRefundFee ?? 0);
    this.requestLoad();
  }

  requestLoad(): void {
    void this.dispatch(new _EventInit());
  }
  requestUpdateSelectMethod(payMethod: RefundMethod): void {
    void this.dispatch(new _EventUpdateSelectMethod(payMethod));
  }
  requestTipsNotRefundReason(payMethod: RefundMethod): void {
    void this.dispatch(new _EventTipsNotRefundReason(payMethod));
  }
  requestUpdateChargeComment(text: string): void {
    void this.dispatch(new _EventUpdateChargeComment(text));
  }
  requestSubmit(): void {
    void this.dispatch(new _EventSubmit());
  }
  requestBack(): void {
    void this.dispatch(new _EventBack());
  }

  /** Loads the possible refund methods. */
  @actionEvent(_EventInit)
  protected async _mapEventInit(): Promise<void> {
    const { innerState: state } = this;
    Object.assign(state, { initing: true, initFailed: undefined });
    this.update();
    try {
      const [sheet, modes] = await Promise.all([this.readSheet(), ChargeAgent.getPayModes()]);
      this.sheet = sheet;
      state.payments = paymentsOf(sheet).filter(({ amount = 0 }) => amount > 0);
      state.payMethods = refundMethodsOf(state.payments, modes, sheet.chargeTransactions);
      state.isInsuranceFirst = isInsuranceFirst(state.payments);
      state.selectPayMethod = state.payMethods.find(({ disabledReason }) => disabledReason === undefined);
    } catch (error) {
      state.initFailed = error;
    }
    state.initing = false;
    this.update();
  }

  private async readSheet(): Promise<ChargeInvoiceDetailData> {
    const chargeSheetId = this.options.chargePayData.chargeInvoiceDetailData!.id!;
    const sheet = await ChargeAgent.queryChargeRefundDetail({ chargeSheetId });
    if (!sheet) throw new Error("收费单不存在");
    return sheet;
  }

  @actionEvent(_EventUpdateSelectMethod)
  protected _mapEventUpdateSelectMethod({ payMethod }: _EventUpdateSelectMethod): void {
    this.innerState.selectPayMethod = payMethod;
    this.update();
  }

  @actionEvent(_EventTipsNotRefundReason)
  protected _mapEventTipsNotRefundReason({ item }: _EventTipsNotRefundReason): void {
    if (item.disabledReason) void Toast.show(item.disabledReason, { warning: true });
  }

  @actionEvent(_EventUpdateChargeComment)
  protected _mapEventUpdateChargeComment({ chargeComment }: _EventUpdateChargeComment): void {
    this.innerState.chargeComment = chargeComment;
    this.update();
  }

  // ------------------------------------------------------------ refunding

  @actionEvent(_EventSubmit)
  protected async _mapEventSubmit(): Promise<void> {
    const { innerState: state, request } = this;
    if (request.isRunning || !state.isReady) return;
    const { refundPrice } = state;
    const failure = await request.run(state.isUnconfirmed ? "正在核对" : "正在退费", () => this.attempt());
    if (failure) {
      await showConfirmDialog(state.isUnconfirmed ? "退费结果未知" : "退费失败", errorToStr(failure.error));
      if (this.isOutdated) this.leave();
      return;
    }
    await this.goOn(refundPrice);
  }

  /** Tries to refund. Answers with the error if it has failed. */
  private async attempt(): Promise<{ error: unknown } | undefined> {
    const { innerState: state } = this;
    let failure: unknown = new Error("款项未退回，请重新退费");
    if (!state.isUnconfirmed) {
      const executed = await this.takeNews();
      if (executed) return { error: new Error(executed) };
      try {
        await this.refund();
        return undefined;
      } catch (error) {
        if (isRefused(error)) {
          const now = await this.readSheet().catchIgnore();
          if (now && this.hasLostReply && this.isRefundedIn(now)) return undefined;
          // before the first refund, also what has changed since the lines were chosen
          const known = this.isRefunded ? this.sheet : this.options.chargePayData.chargeInvoiceDetailData;
          this.isOutdated = !!now && now.dataSignature !== known?.dataSignature;
          return { error };
        }
        failure = error;
        this.hasLostReply = true;
      }
    }
    // the reply may have been lost
    try {
      const now = await this.readSheet();
      state.isUnconfirmed = false;
      this.update();
      if (this.isRefundedIn(now)) return undefined;
      this.isOutdated = now.dataSignature !== this.sheet?.dataSignature;
      return { error: failure };
    } catch (error) {
      state.isUnconfirmed = true;
      this.update();
      return { error };
    }
  }

  /** Whether what was sent last has arrived. */
  private isRefundedIn(now: ChargeInvoiceDetailData): boolean {
    const { method, amount } = this.sent;
    if (now.dataSignature === this.sheet?.dataSignature) return false;
    // without money, only the lines tell
    return amount <= 0 || hasArrived(this.sheet!, now, method, -amount);
  }

  /**
   * What the pharmacy and the nurses have done since with other lines doesn't matter. Answers why the refund isn't right
   * any more.
   */
  private async takeNews(): Promise<string | undefined> {
    // what has changed may be the refund itself
    if (this.hasLostReply) return undefined;
    const now = await this.readSheet().catchIgnore();
    if (!now || isSettledAnew(this.sheet!, now)) return undefined;
    const executed = this.hasLines ? executionHint(this.options.chargePayData.selects ?? [], now) : undefined;
    if (executed) this.isOutdated = true;
    else this.sheet = now;
    return executed;
  }

  private async refund(): Promise<void> {
    const { refundPrice, selectPayMethod, chargeComment } = this.innerState;
    const { id, dataSignature } = this.sheet!;
    const { method, id: cardId, transactionIds } = selectPayMethod ?? {};
    this.sent = { method, amount: refundPrice };
    if (!this.hasLines) {
      await ChargeAgent.putChargeInvoicePaidBack(
        id!,
        method!,
        refundPrice,
        undefined,
        cardId,
        transactionIds,
        chargeComment,
        dataSignature,
      );
      return;
    }
    const { selects = [], refundItemInputCount = new Map(), ...data } = this.options.chargePayData;
    await ChargeAgent.putChargeInvoiceRefund(id!, {
      chargeComment,
      needRefundFee: data.needRefundFee ?? 0,
      adjustmentFee: data.refundAdjustmentFee ?? 0,
      combinedPayItems:
        refundPrice > 0 ? [new CombinedPayItem(method, undefined, refundPrice, cardId, transactionIds)] : [],
      chargeForms: formsToRefund(selects, refundItemInputCount),
      ...(this.options.refundCheckReq && { refundCheckReq: this.options.refundCheckReq }),
      ...(dataSignature && { dataSignature }),
    });
  }

  /** After a refund, asks for a method for the rest. */
  private async goOn(refunded: number): Promise<void> {
    const { innerState: state } = this;
    this.hasLines = false;
    this.isRefunded = true;
    this.hasLostReply = false;
    state.wantedPrice = subtract(state.wantedPrice, refunded);
    state.totalRefundPrice = subtract(state.totalRefundPrice, refunded);
    if (state.wantedPrice === 0) {
      void Toast.show("退费成功", { success: true });
      this.leave();
      return;
    }
    const rest = KIVUtils.formatPrice(state.wantedPrice);
    void Toast.show(`已退${KIVUtils.formatPrice(refunded)}，还有${rest}待退`, { success: true });
    await this._mapEventInit();
  }

  @actionEvent(_EventBack)
  protected _mapEventBack(): void {
    if (!this.request.isRunning) this.leave();
  }

  private leave(): void {
    closePageOf(this, this.isRefunded || this.isOutdated || this.innerState.isUnconfirmed || undefined);
  }
}
