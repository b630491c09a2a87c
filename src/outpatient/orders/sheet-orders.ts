import { UUIDGen } from "@/common-base-module/uuid";
import type { MedicineUsageInput } from "@/outpatient/data/medicine/medicine-usage-params";
import { wishOf } from "@/outpatient/data/prescription/line-bargaining";
import {
  PrescriptionChineseForm,
  type PrescriptionFormItem,
  PrescriptionProductForm,
  type PrescriptionWesternForm,
} from "@/outpatient/data/prescription/prescription-forms";
import type { PrescriptionTemplateInfo } from "@/outpatient/data/prescription/prescription-templates";
import type { OutpatientInvoiceDetail } from "../data/consultation-sheet";
import { clearPrescriptionFormExpected, clearSheetExpected, isOpenLine } from "../utils/expected-prices";
import { keepGroupsApart } from "../utils/line-groups";
import { OutpatientUtils } from "../utils/outpatient-utils";
import { formLists, formsOf, linesOfForm, prescriptionLists, type SheetForm } from "../utils/sheet-forms";

// Adds forms to a consultation sheet, changes and removes them. Forms and lines are identified by their `keyId`.

export type PrescriptionList = (typeof prescriptionLists)[number];

export function identify(sheet: OutpatientInvoiceDetail): void {
  for (const form of formsOf(sheet)) {
    form.keyId ||= form.id || UUIDGen.generate();
    for (const line of linesOfForm(form)) line.keyId ||= line.id || UUIDGen.generate();
  }
}

/** Gives the parts that the service has stored their ids, which a lost answer didn't bring. */
export function takeIds(sheet: OutpatientInvoiceDetail, stored: OutpatientInvoiceDetail): void {
  const partsOf = (one: OutpatientInvoiceDetail) => formsOf(one).flatMap((form) => [form, ...linesOfForm(form)]);
  const ids = new Map(partsOf(stored).map(({ keyId, id }) => [keyId, id]));
  for (const part of partsOf(sheet)) part.id ||= ids.get(part.keyId);
}

/** All on which a form's price depends. */
export function orderOf(form: SheetForm): string {
  const { doseCount, vendorId, medicineStateScopeId, usageType, usageSubType, totalProcessCount } =
    form instanceof PrescriptionChineseForm ? form : {};
  const lines = linesOfForm(form).map((line) => {
    const { goodsInfo, unit, unitCount, eqUnitCount, isSelfProvided } = line;
    return [goodsInfo?.id, unit, unitCount, eqUnitCount, isSelfProvided, ...Object.values(wishOf(line))].join();
  });
  const work = [vendorId, medicineStateScopeId, usageType, usageSubType, totalProcessCount];
  return [doseCount, ...work, ...lines].join("\n");
}

/**
 * Changes the orders. Bargained prices of changed forms and of the whole sheet are cleared, since they were agreed for
 * other orders.
 */
export function changeOrders(sheet: OutpatientInvoiceDetail, change: () => void): void {
  const before = new Map(formsOf(sheet).map((form) => [form.keyId, orderOf(form)]));
  change();
  const forms = formsOf(sheet);
  const changed = forms.filter((form) => before.get(form.keyId) !== orderOf(form));
  const isBargained = (form: SheetForm) => form.expectedTotalPrice != null || !!form.isTotalPriceChanged;
  changed.filter(isBargained).forEach(clearPrescriptionFormExpected);
  if (changed.length > 0 || forms.length < before.size) clearSheetExpected(sheet);
}

/** Puts an edited form in its old place, or a new one at the end. A form without lines is removed. */
export function putPrescription(
  sheet: OutpatientInvoiceDetail,
  list: PrescriptionList,
  edited: PrescriptionWesternForm,
): void {
  const forms: PrescriptionWesternForm[] = sheet[list] ?? [];
  const index = forms.findIndex(({ keyId }) => keyId === edited.keyId);
  const isEmpty = linesOfForm(edited).length === 0;
  const next = forms.toSpliced(index < 0 ? forms.length : index, 1, ...(isEmpty ? [] : [edited]));
  Object.assign(sheet, { [list]: next });
}

export function removePrescription(sheet: OutpatientInvoiceDetail, { keyId }: PrescriptionWesternForm): void {
  for (const list of prescriptionLists) {
    const forms: PrescriptionWesternForm[] | undefined = sheet[list];
    Object.assign(sheet, { [list]: forms?.filter((form) => form.keyId !== keyId) });
  }
}

/**
 * Adds the forms of a template or an earlier visit. Medicines of the same prescription type, and products of the same
 * kind, join a form that can still be changed. With `skipsKnown`, lines that the form already has are left out.
 */
export function addForms(sheet: PrescriptionTemplateInfo, added: PrescriptionTemplateInfo, skipsKnown: boolean): void {
  const isSameType = (one: PrescriptionWesternForm, other: PrescriptionWesternForm) =>
    (one.psychotropicNarcoticType ?? 0) === (other.psychotropicNarcoticType ?? 0);
  const isSameKind = (one: PrescriptionProductForm, other: PrescriptionProductForm) =>
    one.sourceFormType === other.sourceFormType;
  const { prescriptionWesternForms, productForms } = sheet;
  sheet.prescriptionWesternForms = join(prescriptionWesternForms, added.prescriptionWesternForms, isSameType, true);
  sheet.productForms = join(productForms, added.productForms, isSameKind, skipsKnown);
  // infusions, herbal formulas and treatments are never merged with others
  sheet.prescriptionInfusionForms = join(sheet.prescriptionInfusionForms, added.prescriptionInfusionForms);
  sheet.prescriptionChineseForms = join(sheet.prescriptionChineseForms, added.prescriptionChineseForms);
  sheet.prescriptionExternalForms = join(sheet.prescriptionExternalForms, added.prescriptionExternalForms);
}

function join<Form extends SheetForm>(
  present: readonly Form[] = [],
  added: readonly Form[] = [],
  belongTogether: (one: Form, other: Form) => boolean = () => false,
  skipsKnown = false,
): Form[] {
  const forms = [...present];
  for (const form of added) {
    const lines = linesOfForm(form);
    const open = forms.find((one) => canEdit(one) && belongTogether(one, form));
    if (!open) {
      if (lines.length > 0) forms.push(form);
      continue;
    }
    const present = linesOfForm(open);
    const joining = lines.filter((line) => !skipsKnown || !isAmong(line, open));
    keepGroupsApart(joining, present);
    setLines(open, [...present, ...joining]);
  }
  return forms;
}

/** The products that can still be changed. */
export const openProducts = ({ productForms = [] }: OutpatientInvoiceDetail): PrescriptionFormItem[] =>
  productForms.flatMap((form) => linesOfForm(form).filter((line) => isOpenLine(form, line)));

/**
 * Replaces the products that can still be changed by those that the products' editor returns. The others stay.
 * Bargained prices are cleared.
 */
export function putProducts(sheet: OutpatientInvoiceDetail, input: MedicineUsageInput): void {
  OutpatientUtils.clearOutpatientDetailAllExpectedPrice(sheet);
  const before = new Map((sheet.productForms ?? []).flatMap(linesOfForm).map((line) => [line.keyId, line]));
  const { productForms = [] } = sheet;
  const open = new Set(openProducts(sheet));
  const paid = new Set(productForms.flatMap(linesOfForm).flatMap((line) => (open.has(line) ? [] : line.keyId)));
  keepLines({ productForms }, ({ keyId }) => paid.has(keyId));
  const edited = OutpatientUtils.createPrescriptionProductForm(input, before) ?? [];
  // some may have been paid while the editor was open
  keepLines({ productForms: edited }, ({ keyId }) => !paid.has(keyId));
  // the editor's order counts now
  for (const line of edited.flatMap(linesOfForm)) line.sort = undefined;
  addForms(sheet, { productForms: edited }, false);
  sheet.productForms = sheet.productForms?.filter((form) => linesOfForm(form).length > 0);
}

/** Takes over the forms of a copy in which prices were bargained. What was paid or added meanwhile stays. */
export function takeBargained(sheet: OutpatientInvoiceDetail, copy: OutpatientInvoiceDetail): void {
  const bargained = new Map(formsOf(copy).map((form) => [form.keyId, form]));
  for (const list of formLists) {
    const forms: SheetForm[] | undefined = sheet[list];
    Object.assign(sheet, { [list]: forms?.map((form) => (canEdit(form) && bargained.get(form.keyId)) || form) });
  }
}

/** Forms of products have no ids of their own, and new ones have only keys. */
export const isSameForm = (one: SheetForm, other: SheetForm): boolean =>
  (!!one.keyId && one.keyId === other.keyId) ||
  linesOfForm(one).some(({ id }) => !!id && linesOfForm(other).some((line) => line.id === id));

export const canEdit = ({ chargeStatus }: SheetForm): boolean => OutpatientUtils.canEditWithChargeStatus(chargeStatus);

/** Removes all other lines from the forms. */
export function keepLines(info: PrescriptionTemplateInfo, isKept: (line: PrescriptionFormItem) => boolean): void {
  for (const form of formsOf(info)) setLines(form, linesOfForm(form).filter(isKept));
}

export function setLines(form: SheetForm, lines: PrescriptionFormItem[]): void {
  if (form instanceof PrescriptionProductForm) form.productFormItems = lines;
  else form.prescriptionFormItems = lines;
}

/** Lines that have goods are told apart by them, others by their names. */
function isAmong({ goodsInfo }: PrescriptionFormItem, form: SheetForm): boolean {
  return linesOfForm(form).some(({ goodsInfo: other }) => {
    const isSameGoods = !goodsInfo?.id || !other?.id || goodsInfo.id === other.id;
    return isSameGoods && goodsInfo?.displayName === other?.displayName;
  });
}

/** The prescriptions of the kind that a finding of the review names. */
export function formsNamed(
  sheet: OutpatientInvoiceDetail,
  prescriptionName = "",
): PrescriptionWesternForm[] | undefined {
  const lists: Record<string, PrescriptionList> = {
    中西成药处方: "prescriptionWesternForms",
    输注处方: "prescriptionInfusionForms",
    中药处方: "prescriptionChineseForms",
    外治处方: "prescriptionExternalForms",
  };
  return sheet[lists[prescriptionName]!];
}
