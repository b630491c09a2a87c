import { type ChargeLockStatus, ChargePayStatus } from "../../../src/charge/data/charge-codes";
import { ServiceError } from "../../http";
import { newId } from "../../ids";
import type { World } from "../world";

export interface OutsidePayment {
  id: string;
  /** of the order that combines debts, under which alone their repayment is asked for */
  orderPaymentId: string;
  /** one, unless several debts are repaid together */
  sheetIds: readonly string[];
  /** who keeps them locked meanwhile */
  lock: ChargeLockStatus;
  status: ChargePayStatus;
  /** why it failed */
  message?: string;
  /** when the payer confirms; nothing: never */
  paidAt: number | undefined;
  expires: number;
  outcome: PaymentOutcome;
}

export interface PaymentOutcome {
  /** The money has come. */
  settle(): void;
  /** It won't: the sheets are free again. */
  release(): void;
}

/** milliseconds */
const confirmationTime = 2000;
const lifetime = 60_000;

/** What the person at the other end will do. */
export type Payer = "confirms" | "lacks money" | "never decides";

/** Played by the scanned code: one that ends in 0 lacks the money, one that ends in 9 never decides. */
export function payerOf(code: string | undefined): Payer {
  if (!/^\d{16,24}$/.test(code ?? "")) throw new ServiceError(400, "付款码无效，请重新扫码");
  return code!.endsWith("0") ? "lacks money" : code!.endsWith("9") ? "never decides" : "confirms";
}

/** Payments through a channel that answers later. */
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
    if (payment.status !== ChargePayStatus.waiting) throw new ServiceError(409, "该笔支付已结束");
    payment.expires = this.world.settings.now() + lifetime;
    this.lookAfter(lifetime);
  }

  /** Too late once the payer has paid. */
  cancel(payment: OutsidePayment): void {
    this.update();
    if (payment.status === ChargePayStatus.paid) throw new ServiceError(409, "患者已付款，不能取消");
    if (payment.status === ChargePayStatus.waiting) end(payment, "已取消支付");
  }

  /** Whoever has paid before the time was up has paid, even if nobody asked. */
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

  /** The cashier's device may be gone, yet the others wait for the outcome. */
  private lookAfter(delay: number): void {
    const timer: unknown = setTimeout(() => this.update(), delay + 100);
    // Node would stay for it
    (timer as { unref?(): void }).unref?.();
  }
}

function end(payment: OutsidePayment, message: string): void {
  payment.status = ChargePayStatus.failed;
  payment.message = message;
  payment.outcome.release();
}
