import { KIVUtils } from "@/base-ui/utils/kiv-utils";
import { add, subtract } from "@/data/goods/quantities";
import { ChargeStatus } from "../../data/charge-codes";
import type { ChargeInvoiceDetailData } from "../../data/charge-records";
import { offersOf } from "../../data/sheet-sums";

const { unCharged, draft, partCharged } = ChargeStatus;

export interface TotalRow {
  title: string;
  /** negative when it lowers the price */
  amount: number;
  isBargain?: boolean;
}

/** The total, and everything that changes it. Amounts of 0 are left out. */
export function totalRows(sheet: ChargeInvoiceDetailData): TotalRow[] {
  const { chargeSheetSummary: summary = {} } = sheet;
  const { totalFee = 0, discountFee = 0 } = summary;
  const { afterRoundingDiscountedTotalFee = add(totalFee, discountFee) } = summary;
  // also one that was unpaid when it was read: its new prices tell what a colleague has taken since
  const isOpen = [unCharged, draft, partCharged].includes(sheet.status ?? draft);
  const bargain = {
    title: "议价",
    amount: summary.draftAdjustmentFee ?? summary.netAdjustmentFee ?? 0,
    isBargain: true,
  };
  const price: TotalRow[] = [
    { title: "优惠", amount: offersOf(sheet) },
    // the clinic's rounding
    { title: "取整", amount: subtract(afterRoundingDiscountedTotalFee, add(totalFee, discountFee)) },
    bargain,
  ];
  const claimed = add(totalFee, ...price.map(({ amount }) => amount));
  const settled = add(summary.receivedFee, summary.needPayFee);
  // A sum of payments also counts what was refunded before the sheet was charged anew. That isn't part of this price.
  const returned = Math.max(0, subtract(claimed, settled));
  const refunded = Math.min(summary.refundedFee ?? 0, returned);
  // a raised total comes back with the last line, and the summary names the rise no more
  const rise = sheet.status === ChargeStatus.refunded ? Math.max(0, subtract(summary.refundedFee, returned)) : 0;
  bargain.amount = add(bargain.amount, rise);
  const rows: TotalRow[] = [
    ...price,
    { title: "已退", amount: subtract(0, add(refunded, rise)) },
    // refunded lines that the patient had not paid completely
    { title: "退单", amount: subtract(0, subtract(returned, refunded)) },
    // the service counts what is owed as received
    { title: "欠费", amount: isOpen ? subtract(0, summary.oweFee) : 0 },
    { title: "已收", amount: isOpen || summary.oweFee ? subtract(summary.oweFee, summary.receivedFee) : 0 },
  ];
  return [{ title: "合计", amount: totalFee }, ...rows.filter(({ amount }) => amount !== 0)];
}

/**
 * Tells of money for refunded lines that the patient hasn't got back yet. Until then it counts as received, also if he
 * still owes it.
 */
export function owedRefundText({ chargeSheetSummary }: ChargeInvoiceDetailData): string {
  const { owedRefundFee = 0, oweFee = 0 } = chargeSheetSummary ?? {};
  if (owedRefundFee <= 0) return "";
  const amount = `${KIVUtils.formatPrice(owedRefundFee)}元`;
  return oweFee > 0 ? `有${amount}待退，可冲减欠费` : `已收款中有${amount}待退给患者`;
}
