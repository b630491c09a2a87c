import { assignPresent } from "@/common-base-module/merge";
import { add, subtract } from "@/data/goods/quantities";
import { isBoundPayMethod, PayMethod } from "../data/charge-codes";
import type { ChargeInvoiceDetailData } from "../data/charge-records";
import type { ChargePayModeConfigs } from "../data/charge-settings";
import { type ChargeTransaction, PaymentSummaryInfo } from "../data/payment/payment-records";
import type { KIVPayMethod } from "../pay/pay-methods";

/** A refund method. `availableBalance` is the amount that it can refund. */
export interface RefundMethod extends KIVPayMethod {
  availableBalance: number;
  /** the payments that it gives back */
  transactionIds?: string[] | undefined;
}

const { payHealthCard, payMemberCard, payThirdCardPay, payOwe, payWechat } = PayMethod;

/** Payments of one mode that were made through an outside channel and aren't refunded yet. */
const onlinePayments = (transactions: readonly ChargeTransaction[], mode: PayMethod) =>
  transactions.filter(
    ({ payMode, thirdPartyPayTransactionId, isRefunded }) =>
      payMode === mode && !!thirdPartyPayTransactionId && isRefunded === 0,
  );

/** What the patient has paid, by payment mode. If the service sends no summary, it is calculated from the payments. */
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
        payMode,
        paySubMode,
        thirdPartyPayCardId,
        payModeName,
        payModeDisplayName: payModeDisplayName || payModeName,
        amount: add(known?.amount, subtract(amount, refundedAmount)),
        transactionIds: [...(known?.transactionIds ?? []), ...(id ? [id] : [])],
      }),
    );
  }
  return [...payments.values()];
}

const isDebt = ({ payMode }: PaymentSummaryInfo): boolean => payMode === payOwe;

/** Why a payment can't be refunded to its origin. */
function reasonOf({ payMode, isCanRefund }: PaymentSummaryInfo): string | undefined {
  if (payMode === payHealthCard) return "医保卡需要在电脑端读卡退费";
  if (isCanRefund !== 0) return undefined;
  if (payMode === payThirdCardPay) return "卡项已过期/卡项已注销，不可原路退回";
  return payMode === payMemberCard ? "会员已失效，不可原路退回" : "";
}

/**
 * Whether a payment can be refunded with any method. Money from a card has to go back to the card while it is valid.
 */
function isFree(payment: PaymentSummaryInfo): boolean {
  const { payMode } = payment;
  if (payMode === payHealthCard || payMode === payOwe) return false;
  return (payMode !== payMemberCard && payMode !== payThirdCardPay) || reasonOf(payment) !== undefined;
}

export const insuranceFirstHint = "医保移动支付订单，需先退医保卡刷金额，才能进行其他渠道退费";

/** Whether the patient has paid with the social insurance by phone, and that isn't refunded yet. */
export const isInsuranceFirst = (payments: readonly PaymentSummaryInfo[]): boolean =>
  payments.some(
    ({ payMode, amount = 0, chargePayTransactionId }) =>
      payMode === payHealthCard && amount > 0 && !!chargePayTransactionId,
  );

/**
 * The refund methods: first those that return money to its origin, then the clinic's others, beginning with the one
 * that has paid most.
 */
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
  // debts are settled before any money is refunded
  const debtsFirst = [...left].sort((one, other) => Number(isDebt(other)) - Number(isDebt(one)));
  const bound = debtsFirst.flatMap((payment): RefundMethod[] => {
    const { payMode: method, amount = 0, thirdPartyPayCardId: id, payModeDisplayName = "", transactionIds } = payment;
    if (method === undefined || !isBoundPayMethod(method)) return [];
    const disabledReason = reasonOf(payment);
    const title = method === payOwe ? "冲减欠费" : payModeDisplayName;
    return [
      {
        method,
        title,
        availableBalance: amount,
        transactionIds,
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
