import { add, subtract } from "@/data/goods/quantities";
import { ChargeStatus, PayMethod } from "./charge-codes";
import type { ChargeInvoiceDetailData } from "./charge-records";
import type { ChargeTransaction } from "./payment/payment-records";

/** The sum of all chosen discounts. */
export function offersOf(sheet: ChargeInvoiceDetailData): number {
  const { promotions = [], giftRulePromotions = [], couponPromotions = [], patientPointsInfo: points } = sheet;
  return add(
    sheet.computedDiscountPricce([...promotions, ...giftRulePromotions, ...couponPromotions]),
    points?.checked ? subtract(0, points.checkedDeductionPrice) : 0,
    sheet.computedTotalDeductPrice.totalDeductPrice,
    sheet.computedPointDeductProductInfo.pointTotalDeductPrice,
  );
}

/** Calculates sums that the service may leave out, from the sheet's forms, discounts and payments. */
export function fillSums(sheet: ChargeInvoiceDetailData): void {
  const { chargeSheetSummary: summary, chargeForms = [], chargeTransactions = [] } = sheet;
  sheet.deliveryFee ??= chargeForms.find((form) => form.isDelivery)?.totalPrice;
  if (!summary) return;
  const isDebt = ({ payMode }: ChargeTransaction) => payMode === PayMethod.payOwe;
  const debts = chargeTransactions.filter((one) => isDebt(one) && (one.amount ?? 0) > 0);
  summary.totalFee ??= add(...chargeForms.map(({ totalPrice }) => totalPrice));
  summary.discountFee ??= offersOf(sheet);
  // a debt that was repaid isn't money that went back
  const payments = chargeTransactions.filter((one) => !isDebt(one));
  const present = sheet.status === ChargeStatus.refunded ? sinceChargedAnew(payments) : payments;
  summary.refundedFee ??= add(...present.map(({ refundedAmount }) => refundedAmount));
  summary.oweFee ??= add(...debts.map(({ amount, refundedAmount }) => subtract(amount, refundedAmount)));
  sheet.isFromOweList ??= summary.oweFee > 0;
}

/** The payments of a refunded sheet that are for its present price: it is only charged anew once it has no money left. */
function sinceChargedAnew(payments: readonly ChargeTransaction[]): readonly ChargeTransaction[] {
  let [first, held] = [0, 0];
  payments.forEach(({ amount = 0 }, place) => {
    if (held === 0 && amount > 0) first = place;
    held = add(held, amount);
  });
  return payments.slice(first);
}
