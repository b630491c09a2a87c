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

export function linesOfForm(form: SheetForm): PrescriptionFormItem[] {
  return (form instanceof PrescriptionProductForm ? form.productFormItems : form.prescriptionFormItems) ?? [];
}
