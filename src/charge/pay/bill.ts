import { unlessGone } from "@/net/refusal";
import { ChargeAgent } from "../data/charge-agent";
import { ChargePayStatus } from "../data/charge-codes";
import type { ChargeInvoiceDetailData } from "../data/charge-records";
import type { CombinedPayItem } from "../data/payment/combined-pay-item";
import type { ChargePayStatusRsp } from "../data/payment/payment-replies";
import { cancelPayments, renewPayments } from "../utils/cancel-payments";
import type { Purses } from "./purses";

export interface Payment {
  /** missing if there is nothing to pay */
  item: CombinedPayItem | undefined;
  comment: string;
  /** Whether the patient gets the medicines at once. */
  dispensing: boolean;
}

export interface PaymentReply extends Pick<ChargePayStatusRsp, "payStatus"> {
  /** identifies a payment that still waits for the payer */
  waitingId?: string | undefined;
}

/** A payment that its payer has yet to confirm. */
export interface WaitingPayment {
  status(): Promise<ChargePayStatusRsp | undefined>;
  /** Extends the time in which the payer can confirm. */
  renew(): Promise<unknown>;
  cancel(): Promise<unknown>;
}

/** Something that is paid: a sheet or debts. */
export abstract class Bill {
  abstract readonly title: string;
  /** the amount that is still to be paid */
  abstract readonly due: number;
  abstract readonly canOwe: boolean;
  abstract readonly hasMixedMembers: boolean;
  /** the member whose card can be used */
  abstract readonly memberId: string | undefined;
  /** id of the sheet, or of one of several; missing while the service doesn't know it */
  abstract readonly sheetId: string | undefined;

  abstract purses(): Promise<Purses>;
  abstract pay(payment: Payment): Promise<PaymentReply>;
  /** Loads the amount that is still to be paid. */
  abstract reload(): Promise<void>;
  protected abstract hasReceived(sheet: ChargeInvoiceDetailData): boolean | Promise<boolean>;
  protected abstract statusOf(waitingId: string): Promise<ChargePayStatusRsp | undefined>;

  /**
   * Finds out what became of a payment whose reply was lost. `failed` means that no money has arrived so far. If the
   * request still arrives later, the service refuses whatever was sent after it.
   */
  async outcome(): Promise<ChargePayStatus> {
    // nobody can delete what was paid
    const sheet = this.sheetId && (await ChargeAgent.getChargeInvoiceDetail(this.sheetId).catch(unlessGone));
    if (!sheet) return ChargePayStatus.failed;
    if (sheet.chargeLockOrder) return ChargePayStatus.waiting;
    return (await this.hasReceived(sheet)) ? ChargePayStatus.paid : ChargePayStatus.failed;
  }

  /** Whether somebody else has changed what is to be paid, so that trying again makes no sense. */
  async isOutdated(): Promise<boolean> {
    return false;
  }

  /** Whether something was carried out since the payment was opened that it leaves out, and nobody would ever pay. */
  async leavesOutWork(): Promise<boolean> {
    return false;
  }

  /**
   * Calculates anew what it costs: a card or coupon may have been used elsewhere, or its goods or the clinic's rounding
   * have changed. Answers whether that is something else, also if only an agreed total is still the same.
   */
  async reprice(): Promise<boolean> {
    return false;
  }

  /**
   * A payment that waits for the payer. Without an id, it is the one whose reply was lost: then the sheet tells its
   * state.
   */
  waiting(id: string | undefined): WaitingPayment {
    const sheetId = this.sheetId!;
    return {
      status: async () => (id ? this.statusOf(id) : { payStatus: await this.outcome() }),
      renew: () => renewPayments(sheetId),
      cancel: () => cancelPayments(sheetId),
    };
  }
}
