import { add } from "@/data/goods/quantities";
import type { OutpatientInvoiceDetail } from "../data/consultation-sheet";
import {
  type PrescriptionFormItem,
  PrescriptionProductForm,
  type PrescriptionWesternForm,
} from "../data/prescription/prescription-forms";
import type { PrescriptionTemplateInfo } from "../data/prescription/prescription-templates";

export type SheetForm = PrescriptionWesternForm | PrescriptionProductForm;

/** All forms of a consultation sheet or of a template, prescriptions first. */
export function formsOf(sheet: PrescriptionTemplateInfo): SheetForm[] {
  return [
    ...(sheet.prescriptionWesternForms ?? []),
    ...(sheet.prescriptionInfusionForms ?? []),
    ...(sheet.prescriptionChineseForms ?? []),
    ...(sheet.prescriptionExternalForms ?? []),
    ...(sheet.productForms ?? []),
  ];
}

/** What a form is charged at, whether it was paid or not. */
export const priceOfForm = (form: SheetForm): number => form.totalPrice ?? form.localTotalPrice ?? 0;

/** What all of a sheet comes to. */
export const priceOfSheet = (sheet: OutpatientInvoiceDetail): number =>
  sheet.expectedTotalPrice ?? add(sheet.registrationFee, ...formsOf(sheet).map(priceOfForm));

export function linesOfForm(form: SheetForm): PrescriptionFormItem[] {
  return (form instanceof PrescriptionProductForm ? form.productFormItems : form.prescriptionFormItems) ?? [];
}
