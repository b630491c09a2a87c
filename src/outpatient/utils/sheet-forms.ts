import { UUIDGen } from "@/common-base-module/uuid";
import { add, subtract } from "@/data/goods/quantities";
import type { OutpatientInvoiceDetail } from "../data/consultation-sheet";
import {
  type PrescriptionChineseForm,
  type PrescriptionFormItem,
  PrescriptionProductForm,
  type PrescriptionWesternForm,
} from "../data/prescription/prescription-forms";
import type { PrescriptionTemplateInfo } from "../data/prescription/prescription-templates";

/** The members of a consultation sheet, or of a template, that hold prescriptions. */
export const prescriptionLists = [
  "prescriptionWesternForms",
  "prescriptionInfusionForms",
  "prescriptionChineseForms",
  "prescriptionExternalForms",
] as const;

/** Those that hold forms of any kind. */
export const formLists = [
  ...prescriptionLists,
  "productForms",
] as const satisfies readonly (keyof PrescriptionTemplateInfo)[];

export type SheetForm = PrescriptionWesternForm | PrescriptionProductForm;

/** All forms of a consultation sheet or of a template, prescriptions first. */
export function formsOf(sheet: PrescriptionTemplateInfo): SheetForm[] {
  return formLists.flatMap((list): SheetForm[] => sheet[list] ?? []);
}

/** What a form is charged at, whether it was paid or not. */
export const priceOfForm = (form: SheetForm): number => form.totalPrice ?? form.localTotalPrice ?? 0;

/**
 * The parcel from an outside pharmacy. The service adds it to the total without naming it, so it is what nothing else
 * accounts for; 0 while prices are being calculated.
 */
export function parcelFeeOf(form: PrescriptionChineseForm): number {
  const { pharmacyType, totalPrice, expectedTotalPrice, medicinePriceInfo, processPrice, ingredientPrice } = form;
  const lines = linesOfForm(form).map((line) => (line.isSelfProvided ? 0 : line.totalPrice));
  // a price agreed for the whole form isn't that of its lines
  const medicines = expectedTotalPrice == null ? lines : [medicinePriceInfo?.totalPrice];
  if (!pharmacyType || [totalPrice, ...medicines].some((price) => price == null)) return 0;
  return Math.max(0, subtract(totalPrice, add(...medicines, processPrice, ingredientPrice)));
}

const priceOfParts = (sheet: OutpatientInvoiceDetail): number =>
  add(sheet.registrationFee, ...formsOf(sheet).map(priceOfForm));

/** The total price of a sheet. */
export const priceOfSheet = (sheet: OutpatientInvoiceDetail): number =>
  sheet.expectedTotalPrice ?? add(priceOfParts(sheet), sheet.adjustmentFee);

/** By how much a total that was agreed on differs from the fees and forms. */
export const bargainOf = (sheet: OutpatientInvoiceDetail): number => subtract(priceOfSheet(sheet), priceOfParts(sheet));

export function linesOfForm(form: SheetForm): PrescriptionFormItem[] {
  return (form instanceof PrescriptionProductForm ? form.productFormItems : form.prescriptionFormItems) ?? [];
}

/** Gives a form and its lines their keys, and numbers new lines after the others. */
export function numberLines(form: PrescriptionWesternForm): void {
  form.keyId ||= UUIDGen.generate();
  const lines = form.prescriptionFormItems ?? [];
  const first = (form.sort ?? 9) * 1000;
  let last = Math.max(first - 1, ...lines.map(({ sort }) => sort ?? 0));
  for (const line of lines) {
    line.keyId ||= UUIDGen.generate();
    line.sort ??= ++last;
  }
}
