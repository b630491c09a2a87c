import { assignPresent } from "@/common-base-module/merge";
import { add, subtract } from "@/data/goods/quantities";
import { isBoundPayMethod, PayMethod } from "../data/charge-codes";
import type { ChargeInvoiceDetailData } from "../data/charge-records";
import type { ChargePayModeConfigs } from "../data/charge-settings";
import { type ChargeTransaction, PaymentSummaryInfo } from "../data/payment/payment-records";
import type { KIVPayMethod } from "../pay/pay-methods";

/** A way in which money goes back. Its `availableBalance` is what can go back by it. */
export interface RefundMethod extends KIVPayMethod {
  availableBalance: number;
  /** the payments that it gives back */
  transactionIds?: string[] | undefined;
}

const { payHealthCard, payMemberCard, payThirdCardPay, payOwe, payWechat } = PayMethod;

/** Payments of one mode that came in through an outside channel, and haven't gone back. */
const onlinePayments = (transactions: readonly ChargeTransaction[], mode: PayMethod) =>
  transactions.filter(
    ({ payMode, thirdPartyPayTransactionId, isRefunded }) =>
      payMode === mode && !!thirdPartyPayTransactionId && isRefunded === 0,
  );

/** What the clinic holds, by the mode in which it came. Where the service doesn't sum it up, its payments tell. */
export function paymentsOf({
  paymentSummaryInfos,
  chargeTransactions = [],
}: Pick<ChargeInvoiceDetailData, "paymentSummaryInfos" | "chargeTransactions">): PaymentSummaryInfo[] {
  if (paymentSummaryInfos) return paymentSummaryInfos;
  const payments = new Map<string, PaymentSummaryInfo>();
  for (const { id, amount = 0, refundedAmount, ...transaction } of chargeTransactions) {
    if (amount <= 0) continue;
    const { payMode, paySubMode, thirdPartyPayCardId, payModeName, payModeDisplayName } = transaction;
    const key = [payMode, paySubMode, thirdPartyPayCardId].join();
    const known = payments.get(key);
    payments.set(
      key,
      assignPresent(new PaymentSummaryInfo(), {
        ...{ payMode, paySubMode, thirdPartyPayCardId, payModeName },
        payModeDisplayName: payModeDisplayName || payModeName,
        amount: add(known?.amount, subtract(amount, refundedAmount)),
        transactionIds: [...(known?.transactionIds ?? []), ...(id ? [id] : [])],
      }),
    );
  }
  return [...payments.values()];
}

const isDebt = ({ payMode }: PaymentSummaryInfo): boolean => payMode === payOwe;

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
  transactions: readonly ChargeTransaction[] = [],
): RefundMethod[] {
  const methods = methodsOf(payments, modes, transactions);
  return isInsuranceFirst(payments) ? methods.map((one) => ({ disabledReason: insuranceFirstHint, ...one })) : methods;
}

function methodsOf(
  payments: readonly PaymentSummaryInfo[],
  modes: readonly ChargePayModeConfigs[],
  transactions: readonly ChargeTransaction[],
): RefundMethod[] {
  const left = payments.filter(({ amount = 0 }) => amount > 0);
  const paidBy = (method: PayMethod) =>
    add(...left.filter(({ payMode }) => payMode === method).map(({ amount }) => amount));
  const online = onlinePayments(transactions, payWechat);
  const weiChatOnlineCanRefundFee = Math.min(paidBy(payWechat), add(...online.map(({ amount }) => amount)));
  // who still owes the clinic gets no money before that
  const debtsFirst = [...left].sort((one, other) => Number(isDebt(other)) - Number(isDebt(one)));
  const bound = debtsFirst.flatMap((payment): RefundMethod[] => {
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
  const availableBalance = subtract(add(...left.filter(isFree).map(({ amount }) => amount)), weiChatOnlineCanRefundFee);
  const transactionIds = online.flatMap(({ id }) => id ?? []);
  const free = modes
    .flatMap(({ type: method, name: title = "" }): RefundMethod[] => {
      if (method === undefined || isBoundPayMethod(method)) return [];
      if (method === payWechat && weiChatOnlineCanRefundFee > 0)
        return [{ method, title, availableBalance: weiChatOnlineCanRefundFee, transactionIds }];
      return availableBalance > 0 ? [{ method, title, availableBalance }] : [];
    })
    .sort((one, other) => paidBy(other.method) - paidBy(one.method));
  return [...bound, ...free];
}
