import { ChargeFormItemStatus, ChargeStatus } from "../../data/charge-codes";
import type { ChargeInvoiceDetailData } from "../../data/charge-records";
import { judgeHasNeedRefund } from "./sheet-rules";

/** What the cashier can do with a bill. */
export enum Step {
  cancelPayment = 1,
  reopen = 2,
  charge = 3,
  repay = 4,
  refund = 5,
  chargeAnew = 6,
  /** changes what is charged, and for how much */
  edit = 7,
  /** changes where the medicines go, and who brings them */
  deliver = 8,
}

const { unCharged, draft, partCharged, charged, partRefunded, refunded } = ChargeStatus;
const hasStatus =
  (...statuses: (ChargeStatus | undefined)[]) =>
  ({ status }: ChargeInvoiceDetailData) =>
    statuses.includes(status);

/**
 * What each state of a bill allows. A bill can be in several at once: paid in part and owing, or refunded while the
 * doctor has ordered more.
 */
const steps: [isSo: (sheet: ChargeInvoiceDetailData) => boolean, ...steps: Step[]][] = [
  [hasStatus(unCharged, draft), Step.charge, Step.edit, Step.deliver],
  // further payments send the money and the address, but no other lines
  [hasStatus(partCharged), Step.charge, Step.deliver],
  [({ isFromOweList }) => !!isFromOweList, Step.repay],
  // where nothing is left to refund, a tap tells why
  [hasStatus(charged, partRefunded), Step.refund],
  [(sheet) => !hasStatus(unCharged, draft)(sheet) && !isReturned(sheet) && judgeHasNeedRefund(sheet), Step.refund],
  [isReturned, Step.chargeAnew],
];

export function stepsOf(sheet: ChargeInvoiceDetailData): ReadonlySet<Step> {
  // a payment still waits for the payer, after a scan or on the patient's own phone
  if (sheet.chargeLockOrder || sheet.quorinOrSelfServiceMachines) return new Set([Step.cancelPayment]);
  if (sheet.isClosed) return new Set([Step.reopen]);
  return new Set(steps.flatMap(([isSo, ...allowed]) => (isSo(sheet) ? allowed : [])));
}

/** Whether all that was paid is refunded, and the patient has his money. */
function isReturned({ status, chargeForms = [], chargeSheetSummary }: ChargeInvoiceDetailData): boolean {
  if (chargeSheetSummary?.owedRefundFee) return false;
  const lines = chargeForms.flatMap(({ chargeFormItems = [] }) => chargeFormItems).map((item) => item.status);
  const { charged: paid, partRefund, refunded: returned } = ChargeFormItemStatus;
  const isAllReturned = lines.includes(returned) && !lines.includes(paid) && !lines.includes(partRefund);
  return status === refunded || (status === partCharged && isAllReturned);
}
