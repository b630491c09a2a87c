import type { ChargeInvoiceDetailData } from "../data/charge-records";

/** What is on a sheet; a draft's words are made here, the others come from the service. */
export function summaryOf({ abstractInfo, chargeForms = [] }: ChargeInvoiceDetailData): string {
  if (abstractInfo) return abstractInfo;
  const names = chargeForms.flatMap(({ chargeFormItems = [] }) => chargeFormItems.map((item) => item.displayName));
  return names.slice(0, 3).join("、") + (names.length > 3 ? `等${names.length}项` : "");
}

/** What the cashier asks about: the money that is still to come, else what the sheet came to. */
export function amountOf({ chargeSheetSummary: sums = {} }: ChargeInvoiceDetailData): number {
  return sums.oweFee || sums.needPayFee || sums.receivedFee || sums.afterRoundingDiscountedTotalFee || 0;
}
