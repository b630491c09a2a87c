import type { ChargeInvoiceDetailData } from "../data/charge-records";

/** A summary of the lines. For drafts it is made here, for others the service sends it. */
export function summaryOf({ abstractInfo, chargeForms = [] }: ChargeInvoiceDetailData): string {
  if (abstractInfo) return abstractInfo;
  const names = chargeForms.flatMap(({ chargeFormItems = [] }) => chargeFormItems.map((item) => item.displayName));
  return names.slice(0, 3).join("、") + (names.length > 3 ? `等${names.length}项` : "");
}

/** The amount that is still to be paid; otherwise the total. Undefined for a draft whose price wasn't calculated yet. */
export function amountOf({ chargeSheetSummary: sums = {} }: ChargeInvoiceDetailData): number | undefined {
  return (
    sums.oweFee || sums.needPayFee || sums.receivedFee || (sums.afterRoundingDiscountedTotalFee ?? sums.needPayFee)
  );
}
