import { type ChargeLockStatus, ChargePayStatus } from "../../../src/charge/data/charge-codes";
import { ServiceError } from "../../http";
import { newId } from "../../ids";
import type { World } from "../world";

export interface OutsidePayment {
  id: string;
  /** the id by which clients ask about a repayment of several debts */
  orderPaymentId: string;
  /** one, unless several debts are repaid together */
  sheetIds: readonly string[];
  /** who has locked the sheets until the payer decides */
  lock: ChargeLockStatus;
  status: ChargePayStatus;
  /** why it failed */
  message?: string;
  /** the time when the payer will confirm; undefined means never */
  paidAt: number | undefined;
  expires: number;
  outcome: PaymentOutcome;
}

export interface PaymentOutcome {
  /** Called when the payer has paid. */
  settle(): void;
  /** Called when the payment fails, to unlock the sheets. */
  release(): void;
}

/** milliseconds */
const confirmationTime = 2000;
const lifetime = 60_000;

/** How the simulated payer reacts. */
export type Payer = "confirms" | "lacks money" | "never decides";

/**
 * The reaction depends on the scanned code: if it ends in 0, the payer lacks the money; if it ends in 9, he never
 * decides.
 */
export function payerOf(code: string | undefined): Payer {
  if (!/^\d{16,24}$/.test(code ?? "")) throw new ServiceError(400, "付款码无效，请重新扫码");
  return code!.endsWith("0") ? "lacks money" : code!.endsWith("9") ? "never decides" : "confirms";
}

/** Payments through an outside channel, which confirms them later. */
export class OutsidePayments {
  private readonly payments = new Map<string, OutsidePayment>();

  constructor(private readonly world: World) {}

  begin(sheetIds: readonly string[], lock: ChargeLockStatus, payer: Payer, outcome: PaymentOutcome): OutsidePayment {
    const now = this.world.settings.now();
    const payment: OutsidePayment = {
      id: newId(),
      orderPaymentId: newId(),
      sheetIds,
      lock,
      status: ChargePayStatus.waiting,
      paidAt: payer === "confirms" ? now + confirmationTime : undefined,
      expires: now + lifetime,
      outcome,
    };
    this.payments.set(payment.id, payment);
    if (payer === "lacks money") end(payment, "付款方余额不足");
    else this.lookAfter(payer === "confirms" ? confirmationTime : lifetime);
    return payment;
  }

  find(id: string): OutsidePayment | undefined {
    this.update();
    return this.payments.get(id);
  }

  findRepayment(orderPaymentId: string): OutsidePayment | undefined {
    this.update();
    return [...this.payments.values()].find((payment) => payment.orderPaymentId === orderPaymentId);
  }

  waitingFor(sheetId: string): OutsidePayment | undefined {
    this.update();
    return [...this.payments.values()].find(
      ({ sheetIds, status }) => status === ChargePayStatus.waiting && sheetIds.includes(sheetId),
    );
  }

  renew(payment: OutsidePayment): void {
    if (payment.status !== ChargePayStatus.waiting) throw new ServiceError(400, "该笔支付已结束");
    payment.expires = this.world.settings.now() + lifetime;
    this.lookAfter(lifetime);
  }

  /** Cancels a payment, unless the payer has already paid. */
  cancel(payment: OutsidePayment): void {
    this.update();
    if (payment.status === ChargePayStatus.paid) throw new ServiceError(400, "患者已付款，不能取消");
    if (payment.status === ChargePayStatus.waiting) end(payment, "已取消支付");
  }

  /** Settles all payments that were confirmed in time, even if nobody has asked for their state. */
  private update(): void {
    const now = this.world.settings.now();
    for (const payment of this.payments.values()) {
      if (payment.status !== ChargePayStatus.waiting) continue;
      if (payment.paidAt !== undefined && payment.paidAt <= now) {
        payment.status = ChargePayStatus.paid;
        payment.outcome.settle();
      } else if (payment.expires <= now) end(payment, "支付超时");
    }
  }

  /** Updates the payment later even if the cashier's device is gone, because others wait for the result. */
  private lookAfter(delay: number): void {
    const timer: unknown = setTimeout(() => this.update(), delay + 100);
    // otherwise the timer would keep Node running
    (timer as { unref?(): void }).unref?.();
  }
}

function end(payment: OutsidePayment, message: string): void {
  payment.status = ChargePayStatus.failed;
  payment.message = message;
  payment.outcome.release();
}
