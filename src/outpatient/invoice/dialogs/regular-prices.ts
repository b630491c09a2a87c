import { add, multiply } from "@/data/goods/quantities";
import { PrescriptionChineseForm, type PrescriptionFormItem } from "@/outpatient/data/prescription/prescription-forms";
import type { OutpatientInvoiceDetail } from "../../data/consultation-sheet";
import { extraFees } from "../../orders/line-texts";
import { OutpatientUtils } from "../../utils/outpatient-utils";
import { formsOf, linesOfForm, priceOfForm, type SheetForm } from "../../utils/sheet-forms";

// What things cost before anybody bargains.

const dosesOf = (form: SheetForm): number => (form instanceof PrescriptionChineseForm && form.doseCount) || 1;

export function regularPriceOfLine(form: SheetForm, line: PrescriptionFormItem): number {
  if (line.isSelfProvided) return 0;
  const price = multiply(line.sourceUnitPrice ?? line.unitPrice, line.unitCount, dosesOf(form));
  return Number(price.toFixed(2));
}

/** What is charged beside the medicines, below which no bargain can go. */
const lowestPriceOfForm = (form: SheetForm): number =>
  form instanceof PrescriptionChineseForm ? add(...extraFees(form).map(([, fee]) => fee)) : 0;

/** The lowest price that can be bargained for a form. */
export const canAdjustmentMinFee = (form: SheetForm): number =>
  ("canAdjustmentMinFee" in form ? form.canAdjustmentMinFee : undefined) ?? lowestPriceOfForm(form);

export function regularPriceOfForm(form: SheetForm): number {
  // what was paid stays as it is
  if (!OutpatientUtils.canEditWithChargeStatus(form.chargeStatus)) return priceOfForm(form);
  return add(...linesOfForm(form).map((line) => regularPriceOfLine(form, line)), lowestPriceOfForm(form));
}

export const regularPriceOfSheet = (sheet: OutpatientInvoiceDetail): number =>
  add(sheet.registrationFee, ...formsOf(sheet).map(regularPriceOfForm));
