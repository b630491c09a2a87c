import { PayMethod } from "../data/charge-codes";
import type { KIVPayMethod } from "./pay-methods";

/** What the pay page shows. Handlers change it in place and publish copies. */
export class State {
  loading = true;
  loadingError?: unknown;
  /** still to pay */
  receivablePrice = 0;
  /** taken with this payment; nothing while the field is empty */
  cashPrice: number | undefined;
  payMethods: KIVPayMethod[] = [];
  selectPayMethod?: KIVPayMethod | undefined;
  /** The cashier may change the price of the whole sheet. */
  canBargain = false;
  /** There are medicines that the patient could have at once. */
  hasMedicines = false;
  /** The cashier wants him to have them. */
  enableSendDrug = false;
  chargeComment = "";
  /** The reply to a payment was lost: nothing more is taken before the service has told what became of it. */
  isUnconfirmed = false;

  clone(): State {
    return Object.assign(new State(), this);
  }

  /** Who has paid a part only gets nothing yet. */
  get canSendDrug(): boolean {
    return (this.cashPrice ?? 0) >= this.receivablePrice;
  }

  get isSendingDrug(): boolean {
    return this.hasMedicines && this.enableSendDrug && this.canSendDrug;
  }

  /** The most that the chosen way can pay. */
  get payablePrice(): number {
    const { method, availableBalance = 0 } = this.selectPayMethod ?? {};
    const isPurse = method === PayMethod.payMemberCard || method === PayMethod.payThirdCardPay;
    return isPurse ? Math.min(this.receivablePrice, availableBalance) : this.receivablePrice;
  }

  /** Why so much can't be taken. */
  get cashPriceError(): string | undefined {
    const { cashPrice = 0, payablePrice, receivablePrice } = this;
    if (cashPrice > receivablePrice) return "超过应收金额";
    return cashPrice > payablePrice ? "余额不足" : undefined;
  }

  /** It is clear what to do when the cashier confirms. */
  get isReady(): boolean {
    const hasPayment = !!this.cashPrice && !!this.selectPayMethod && !this.cashPriceError;
    return this.isUnconfirmed || this.receivablePrice === 0 || hasPayment;
  }
}
