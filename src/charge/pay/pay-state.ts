import type { KIVPayMethod } from "./pay-methods";

/** What the pay page shows. Handlers change it in place and publish copies. */
export class State {
  loading = true;
  loadingError?: unknown;
  /** the amount that is still to be paid */
  receivablePrice = 0;
  /** the amount of this payment; undefined while the field is empty */
  cashPrice: number | undefined;
  payMethods: KIVPayMethod[] = [];
  selectPayMethod?: KIVPayMethod | undefined;
  /** Whether the cashier may change the total price of the sheet. */
  canBargain = false;
  /** Whether there are medicines that could be handed out at once. */
  hasMedicines = false;
  /** Whether the cashier wants to hand them out with the payment. */
  enableSendDrug = false;
  chargeComment = "";
  /**
   * Whether the reply to a payment was lost. No other payment is possible until the service has told what became of it.
   */
  isUnconfirmed = false;

  clone(): State {
    return Object.assign(new State(), this);
  }

  /** Medicines are only handed out if everything is paid. */
  get canSendDrug(): boolean {
    return (this.cashPrice ?? 0) >= this.receivablePrice;
  }

  get isSendingDrug(): boolean {
    return this.hasMedicines && this.enableSendDrug && this.canSendDrug;
  }

  /** The highest amount that the chosen method can pay. */
  get payablePrice(): number {
    return Math.min(this.receivablePrice, this.selectPayMethod?.availableBalance ?? this.receivablePrice);
  }

  /** Why this amount can't be paid. */
  get cashPriceError(): string | undefined {
    const { cashPrice = 0, payablePrice, receivablePrice } = this;
    if (cashPrice > receivablePrice) return "超过应收金额";
    return cashPrice > payablePrice ? "余额不足" : undefined;
  }

  /** Whether the cashier can confirm. */
  get isReady(): boolean {
    const hasPayment = !!this.cashPrice && !!this.selectPayMethod && !this.cashPriceError;
    return this.isUnconfirmed || this.receivablePrice === 0 || hasPayment;
  }
}
