/*
 * Reduces the orders of a sheet to nested arrays: for each form its own fields, then its parcel,
 * then one array per line. Values stand by position without names, so two results can be compared
 * only if both were built with the same field lists. No `id` or `keyId` of a form or line goes in.
 */
import { amountOf } from "@/data/medicine/herb-amount";
import type { OutpatientInvoiceDetail } from "../data/consultation-sheet";
import type { PrescriptionChineseForm, PrescriptionFormItem } from "../data/prescription/prescription-forms";
import { formsOf, linesOfForm, type SheetForm } from "../utils/sheet-forms";

/**
 * Bargained prices count as entered here. `satisfies` turns a field name that the form doesn't
 * have into a type error.
 */
const formFields = [
  ...(["specification", "psychotropicNarcoticType", "pharmacyType", "pharmacyNo", "expectedTotalPrice"] as const),
  ...(["doseCount", "usage", "dailyDosage", "freq", "usageLevel", "usageDays", "requirement"] as const),
  ...(["usageType", "usageSubType", "processBagUnitCount", "totalProcessCount", "processRemark"] as const),
  ...(["contactMobile", "vendorId", "medicineStateScopeId"] as const),
] as const satisfies readonly (keyof PrescriptionChineseForm)[];

const lineFields = [
  ...(["unit", "groupId", "chargeType", "specialRequirement", "remark"] as const),
  ...(["usage", "freq", "dosage", "dosageUnit", "days", "ivgtt", "ivgttUnit", "ast"] as const),
  ...(["acupoints", "externalUnitCount", "externalGoodsItems", "toothNos", "surgeryDetail"] as const),
  ...(["doctorId", "departmentId", "nurseId"] as const),
  ...(["expectedUnitPrice", "expectedTotalPrice", "expectedTotalPriceRatio"] as const),
] as const satisfies readonly (keyof PrescriptionFormItem)[];

/** What doctors enter for the orders of a sheet, without what follows from it: prices, stock, payment. */
export const writtenOrders = (sheet: OutpatientInvoiceDetail): unknown[] => formsOf(sheet).map(writtenForm);

/**
 * The cast lets one field list serve all kinds of forms: a field that a form lacks gives undefined
 * and keeps its position.
 */
export const writtenForm = (form: SheetForm): unknown[] => [
  formFields.map((field) => (form as PrescriptionChineseForm)[field]),
  parcelOf(form as PrescriptionChineseForm),
  linesOfForm(form).map(writtenLine),
];

function parcelOf({ deliveryInfo: parcel }: PrescriptionChineseForm): unknown[] {
  // No parcel gives an empty array, which differs from a parcel with nothing filled in.
  if (!parcel) return [];
  const { deliveryName, deliveryMobile, deliveryPayType, deliveryCompany } = parcel;
  return [deliveryName, deliveryMobile, deliveryPayType, deliveryCompany?.id, parcel.displayAddress()];
}

export const writtenLine = (line: PrescriptionFormItem): unknown[] => [
  line.goodsInfo?.id,
  // the first pharmacy may be left unnamed
  line.pharmacyNo || undefined,
  amountOf(line),
  lineFields.map((field) => line[field]),
];
