import { type ChargeFormItemStatus, type ChargeFormStatus, ChargeStatus } from "@/charge/data/charge-codes";
import type { OutpatientInvoiceDetail } from "../data/consultation-sheet";
import type { PrescriptionFormItem } from "../data/prescription/prescription-forms";
import { formsOf, linesOfForm, type SheetForm } from "./sheet-forms";

// Prices requested on a consultation sheet. Only one request applies at a time, so a new one removes all others.

export function clearPrescriptionFormExpected(form: SheetForm): void {
  form.expectedTotalPrice = undefined;
  form.isTotalPriceChanged = undefined;
  form.sheetFlatPrice = undefined;
  linesOfForm(form).forEach(clearLineExpected);
}

export function clearLineExpected(line: PrescriptionFormItem): void {
  line.currentUnitPrice = undefined;
  line.expectedUnitPrice = undefined;
  line.expectedTotalPrice = undefined;
  line.expectedTotalPriceRatio = undefined;
  line.fractionPrice = undefined;
  line.formFlatPrice = undefined;
  line.sheetFlatPrice = undefined;
  line.isUnitPriceChanged = 0;
  line.isTotalPriceChanged = 0;
  line.unitPrice = line.sourceUnitPrice ?? line.unitPrice;
}

/** Whether the patient has begun to pay. From then on the price agreed for the whole sheet can't be changed. */
export const isBilled = (sheet: OutpatientInvoiceDetail): boolean =>
  formsOf(sheet).some(({ chargeStatus }) => !canEditWithChargeStatus(chargeStatus));

/**
 * Removes a price requested for the whole sheet, and what the service has spread of it over forms and lines. What was
 * paid stays by as much cheaper.
 */
export function clearSheetExpected(sheet: OutpatientInvoiceDetail): void {
  if (sheet.expectedTotalPrice == null) return;
  sheet.expectedTotalPrice = undefined;
  if (!isBilled(sheet)) sheet.adjustmentFee = undefined;
  // paid forms keep their share
  const open = formsOf(sheet).filter((form) => canEditWithChargeStatus(form.chargeStatus));
  for (const part of open.flatMap((form) => [form, ...linesOfForm(form)])) part.sheetFlatPrice = undefined;
}

export function clearOutpatientDetailAllExpectedPrice(sheet?: OutpatientInvoiceDetail): void {
  if (!sheet) return;
  clearSheetExpected(sheet);
  // paid forms keep their price
  const open = formsOf(sheet).filter((form) => canEditWithChargeStatus(form.chargeStatus));
  open.forEach(clearPrescriptionFormExpected);
}

/** Whether a sheet, form or line with this status can still be changed. New ones have no status. */
export function canEditWithChargeStatus(status?: ChargeStatus | ChargeFormStatus | ChargeFormItemStatus): boolean {
  return !status || status === ChargeStatus.draft;
}

/** Whether a line can still be changed. A form may be paid in part; without states of its lines, its own holds for all. */
export function isOpenLine(form: SheetForm, { chargeStatus }: PrescriptionFormItem): boolean {
  const isToldByLine = linesOfForm(form).some((line) => line.chargeStatus != null);
  return canEditWithChargeStatus(isToldByLine ? chargeStatus : form.chargeStatus);
}

export function checkPrescriptionFormHasExpected(form: SheetForm): boolean {
  return (
    linesOfForm(form).some(checkPrescriptionFormItemHasExpected) ||
    form.expectedTotalPrice != null ||
    !!form.isTotalPriceChanged
  );
}

export function checkPrescriptionFormItemHasExpected(line: PrescriptionFormItem): boolean {
  const { expectedUnitPrice, expectedTotalPrice, expectedTotalPriceRatio } = line;
  const isAskedFor = [expectedUnitPrice, expectedTotalPrice, expectedTotalPriceRatio].some((price) => price != null);
  return isAskedFor || !!line.isUnitPriceChanged || !!line.isTotalPriceChanged;
}
