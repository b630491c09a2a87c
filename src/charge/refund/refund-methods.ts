import { add } from "@/data/goods/quantities";
import { isBoundPayMethod, PayMethod } from "../data/charge-codes";
import type { ChargePayModeConfigs } from "../data/charge-settings";
import type { PaymentSummaryInfo } from "../data/payment/payment-records";
import type { KIVPayMethod } from "../pay/pay-methods";

/** A way in which money goes back. Its `availableBalance` is what can go back by it. */
export interface RefundMethod extends KIVPayMethod {
  availableBalance: number;
  /** the payments that it gives back */
  transactionIds?: string[] | undefined;
}

const { payHealthCard, payMemberCard, payThirdCardPay, payOwe } = PayMethod;

/** Why a payment can't go back the way it came. */
function reasonOf({ payMode, isCanRefund }: PaymentSummaryInfo): string | undefined {
  if (payMode === payHealthCard) return "医保卡需要在电脑端读卡退费";
  if (isCanRefund !== 0) return undefined;
  if (payMode === payThirdCardPay) return "卡项已过期/卡项已注销，不可原路退回";
  return payMode === payMemberCard ? "会员已失效，不可原路退回" : "";
}

/** What the patient can have by any mode. Money from a card goes back there for as long as the card is open. */
function isFree(payment: PaymentSummaryInfo): boolean {
  const { payMode } = payment;
  if (payMode === payHealthCard || payMode === payOwe) return false;
  return (payMode !== payMemberCard && payMode !== payThirdCardPay) || reasonOf(payment) !== undefined;
}

export const insuranceFirstHint = "医保移动支付订单，需先退医保卡刷金额，才能进行其他渠道退费";

/** The patient has paid with his insurance by phone, and that money hasn't gone back yet. */
export const isInsuranceFirst = (payments: readonly PaymentSummaryInfo[]): boolean =>
  payments.some(
    ({ payMode, amount = 0, chargePayTransactionId }) =>
      payMode === payHealthCard && amount > 0 && !!chargePayTransactionId,
  );

/** What goes back to where it came from first, then the clinic's other modes, the one that has paid most in front. */
export function refundMethodsOf(
  payments: readonly PaymentSummaryInfo[],
  modes: readonly ChargePayModeConfigs[],
): RefundMethod[] {
  const methods = methodsOf(payments, modes);
  return isInsuranceFirst(payments) ? methods.map((one) => ({ disabledReason: insuranceFirstHint, ...one })) : methods;
}

function methodsOf(payments: readonly PaymentSummaryInfo[], modes: readonly ChargePayModeConfigs[]): RefundMethod[] {
  const left = payments.filter(({ amount = 0 }) => amount > 0);
  const bound = left.flatMap((payment): RefundMethod[] => {
    const { payMode: method, amount = 0, thirdPartyPayCardId: id, payModeDisplayName = "", transactionIds } = payment;
    if (method === undefined || !isBoundPayMethod(method)) return [];
    const disabledReason = reasonOf(payment);
    const title = method === payOwe ? "冲减欠费" : payModeDisplayName;
    return [
      {
        ...{ method, title, availableBalance: amount, transactionIds },
        ...(id && { id }),
        ...(disabledReason !== undefined && { disabledReason }),
      },
    ];
  });
  const availableBalance = add(...left.filter(isFree).map(({ amount }) => amount));
  if (availableBalance === 0) return bound;
  const paidBy = (method: PayMethod) =>
    add(...left.filter(({ payMode }) => payMode === method).map(({ amount }) => amount));
  const free = modes
    .flatMap(({ type: method, name: title = "" }) =>
      method === undefined || isBoundPayMethod(method) ? [] : { method, title, availableBalance },
    )
    .sort((one, other) => paidBy(other.method) - paidBy(one.method));
  return [...bound, ...free];
}
