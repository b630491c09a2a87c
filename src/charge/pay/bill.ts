import { ChargeAgent } from "../data/charge-agent";
import { ChargePayStatus } from "../data/charge-codes";
import type { ChargeInvoiceDetailData } from "../data/charge-records";
import type { CombinedPayItem } from "../data/payment/combined-pay-item";
import type { ChargePayStatusRsp } from "../data/payment/payment-replies";
import { cancelPayments, renewPayments } from "../utils/cancel-payments";
import type { Purses } from "./purses";

export interface Payment {
  /** nothing where there is nothing to pay */
  item: CombinedPayItem | undefined;
  comment: string;
  /** The patient gets his medicines at once. */
  dispensing: boolean;
}

export interface PaymentReply extends Pick<ChargePayStatusRsp, "payStatus"> {
  /** by which a payment that waits is asked for */
  waitingId?: string | undefined;
}

/** A payment that its payer has yet to confirm. */
export interface WaitingPayment {
  status(): Promise<ChargePayStatusRsp | undefined>;
  /** Keeps it from running out. */
  renew(): Promise<unknown>;
  cancel(): Promise<unknown>;
}

/** What money is taken for. */
export abstract class Bill {
  abstract readonly title: string;
  /** still to pay */
  abstract readonly due: number;
  abstract readonly canOwe: boolean;
  abstract readonly hasMixedMembers: boolean;
  /** whose member card can pay */
  abstract readonly memberId: string | undefined;
  /** the sheet, or one of them; nothing while the service doesn't know it */
  abstract readonly sheetId: string | undefined;

  abstract purses(): Promise<Purses>;
  abstract pay(payment: Payment): Promise<PaymentReply>;
  /** Reads what is left to pay. */
  abstract reload(): Promise<void>;
  protected abstract hasReceived(sheet: ChargeInvoiceDetailData): boolean | Promise<boolean>;
  protected abstract statusOf(waitingId: string): Promise<ChargePayStatusRsp | undefined>;

  /**
   * What became of a payment whose reply was lost. When it has failed, nothing has come in so far; should the request
   * still arrive, then the service refuses whatever was sent after it.
   */
  async outcome(): Promise<ChargePayStatus> {
    const sheet = this.sheetId ? await ChargeAgent.getChargeInvoiceDetail(this.sheetId) : undefined;
    if (sheet?.chargeLockOrder) return ChargePayStatus.waiting;
    return sheet && (await this.hasReceived(sheet)) ? ChargePayStatus.paid : ChargePayStatus.failed;
  }

  /** Whether somebody has changed meanwhile what is to be paid: there is nothing to try again then. */
  async isOutdated(): Promise<boolean> {
    return false;
  }

  /** Without an id it is the one whose reply was lost. The sheet knows by which transaction it waits. */
  waiting(id: string | undefined): WaitingPayment {
    const sheetId = this.sheetId!;
    return {
      status: async () => (id ? this.statusOf(id) : { payStatus: await this.outcome() }),
      renew: () => renewPayments(sheetId),
      cancel: () => cancelPayments(sheetId),
    };
  }
}
