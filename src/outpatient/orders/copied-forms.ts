import { JsonMapper } from "@/common-base-module/json-mapper";
import { UUIDGen } from "@/common-base-module/uuid";
import { ChineseMedicineSpecType } from "@/data/goods/goods-types";
import { ChineseMedicineConfigProvider } from "@/data/medicine/usage-config";
import type { DeliveryInfo } from "@/data/patient/delivery-info";
import { PrescriptionChineseForm } from "@/outpatient/data/prescription/prescription-forms";
import type { PrescriptionTemplateInfo } from "@/outpatient/data/prescription/prescription-templates";
import { OutpatientInvoiceDetail } from "../data/consultation-sheet";
import type { initPrescriptionPharmacyInfo } from "../data/medicine/default-pharmacy";
import { isBilled } from "../utils/expected-prices";
import { countsAsHerb, readAmounts } from "../utils/herb-counts";
import { OutpatientUtils } from "../utils/outpatient-utils";
import { formLists, formsOf, linesOfForm, priceOfSheet, type SheetForm } from "../utils/sheet-forms";

/**
 * The forms of a template or of an earlier visit, as this visit can take them: new, with the goods, prices and pharmacies
 * that the clinic has now. Fails when the service can't be asked for those.
 */
export async function copiedForms(
  source: PrescriptionTemplateInfo,
  departmentId?: string,
  pharmacyFor?: typeof initPrescriptionPharmacyInfo,
): Promise<PrescriptionTemplateInfo> {
  const copy = Object.assign(new OutpatientInvoiceDetail(), { departmentId });
  for (const list of formLists) Object.assign(copy, { [list]: source[list]?.map((form) => JsonMapper.copy(form)) });
  formsOf(copy).forEach(makeNew);
  copy.clearFormItemPharmacyInfo(pharmacyFor);
  await OutpatientUtils.refreshGoodsInfo(formsOf(copy));
  copy.prescriptionChineseForms?.forEach(readAmounts);
  return copy;
}

/** Suggested formulas, and some templates, don't say how the herbs are taken: as usual, then. */
export function completeUsage(form: PrescriptionChineseForm): void {
  if (form.usage) return;
  const spec = ChineseMedicineSpecType.typeFromName(form.specification || linesOfForm(form)[0]?.cMSpec);
  form.specification = ChineseMedicineSpecType.fullNames()[spec]!;
  Object.assign(form, ChineseMedicineConfigProvider.getChinesePRWithSpecification(spec));
}

/** Removes the ids, prices and payment data of the original form, and its position. */
function makeNew(form: SheetForm): void {
  const charged = {
    chargeStatus: undefined,
    receivableFee: undefined,
    receivedPrice: undefined,
    refundedFee: undefined,
  };
  OutpatientUtils.clearPrescriptionFormExpected(form);
  const priced = { totalPrice: undefined, medicinePriceInfo: undefined };
  const identity = () => ({ id: undefined, keyId: UUIDGen.generate(), sort: undefined });
  Object.assign(form, { ...charged, ...priced, ...identity() });
  if (form instanceof PrescriptionChineseForm) {
    const fees = { processPrice: undefined, ingredientPrice: undefined, canAdjustmentMinFee: undefined };
    Object.assign(form, fees, { deliveryInfo: nextDelivery(form.deliveryInfo) });
  }
  for (const line of linesOfForm(form).flatMap((one) => [one, ...(one.composeChildren ?? [])])) {
    const prices = { sourceUnitPrice: undefined, totalPrice: undefined };
    const ofThen = { chargeStatus: undefined, astResult: undefined, batchInfos: undefined, ...prices };
    Object.assign(line, ofThen, identity());
  }
}

/**
 * For templates: removes where the patient lives, by which phone the pharmacy reaches him, which teeth were treated, and
 * how his skin tests ended.
 */
export function forgetPatient(form: SheetForm): void {
  if (form instanceof PrescriptionChineseForm)
    Object.assign(form, { deliveryInfo: undefined, contactMobile: undefined });
  for (const line of linesOfForm(form)) Object.assign(line, { toothNos: undefined, astResult: undefined });
}

/** Delivers to the same address, but in a separate parcel. */
export const nextDelivery = (last: DeliveryInfo | undefined): DeliveryInfo | undefined =>
  last && Object.assign(JsonMapper.copy(last), { id: undefined, deliveryOrderNo: undefined });

/**
 * A copy for the service. What was agreed before the first payment is part of the total with later orders. Only granules that are counted as herbs keep their `eqCoefficient`. The results of skin tests
 * are the nurse's.
 */
export function sheetToSend(sheet: OutpatientInvoiceDetail): OutpatientInvoiceDetail {
  const copy = JsonMapper.copy(sheet);
  if (copy.adjustmentFee && isBilled(copy)) copy.expectedTotalPrice = priceOfSheet(copy);
  for (const line of formsOf(copy).flatMap(linesOfForm)) line.astResult = undefined;
  for (const form of copy.prescriptionChineseForms ?? []) {
    for (const line of linesOfForm(form)) if (!countsAsHerb(form, line)) line.eqCoefficient = undefined;
  }
  return copy;
}
