import { ChineseMedicineSpecType, PharmacyType } from "@/data/goods/goods-types";
import { amountOf, canWeighAsHerb, HerbMeasure, writeAmount } from "@/data/medicine/herb-amount";
import type { PrescriptionChineseForm, PrescriptionFormItem } from "../data/prescription/prescription-forms";
import { linesOfForm } from "./sheet-forms";

/** Which member holds a herb's amount: the doctor may count granules as the herbs that they stand for. */
export function getUnitCountField(
  form: Pick<PrescriptionChineseForm, "eqConversionRule">,
  line: PrescriptionFormItem,
): HerbMeasure {
  const countsHerbs = form.eqConversionRule === ChineseMedicineSpecType.chinesePiece;
  return countsHerbs && canWeighAsHerb(line.goodsInfo) ? HerbMeasure.herb : HerbMeasure.goods;
}

/** Granules may be counted as the herbs that they stand for, as the clinic and the form have it. */
export function countsAsHerb(form: PrescriptionChineseForm, line: PrescriptionFormItem): boolean {
  return measureIn(form, line) === HerbMeasure.herb;
}

/** Outside pharmacies know nothing of that. */
export function measureIn(form: PrescriptionChineseForm, line: PrescriptionFormItem): HerbMeasure {
  const isOwnPharmacy = (form.pharmacyType ?? PharmacyType.normal) === PharmacyType.normal;
  return isOwnPharmacy ? getUnitCountField(form, line) : HerbMeasure.goods;
}

/** Tells a herb's amount as its form does. The patient gets as much as before. */
export function countHerb(form: PrescriptionChineseForm, line: PrescriptionFormItem): void {
  writeAmount(line, measureIn(form, line), amountOf(line));
}

/**
 * Of a form as it was stored, before anything on it changes: a single number without its measure was written in that of the
 * form.
 */
export function readAmounts(form: PrescriptionChineseForm): void {
  for (const line of linesOfForm(form)) {
    const measure = measureIn(form, line);
    const amount = amountOf(line);
    writeAmount(line, measure, line.eqUnitCount == null && amount ? { ...amount, measure } : amount);
  }
}
