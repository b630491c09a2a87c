import { ChineseMedicineSpecType, PharmacyType } from "@/data/goods/goods-types";
import { amountOf, canWeighAsHerb, HerbMeasure, writeAmount } from "@/data/medicine/herb-amount";
import type { PrescriptionChineseForm, PrescriptionFormItem } from "../data/prescription/prescription-forms";
import { linesOfForm } from "./sheet-forms";

/** The member that holds a herb's amount, since granules can be counted as the herbs that they replace. */
export function getUnitCountField(
  form: Pick<PrescriptionChineseForm, "eqConversionRule">,
  line: PrescriptionFormItem,
): HerbMeasure {
  const countsHerbs = form.eqConversionRule === ChineseMedicineSpecType.chinesePiece;
  return countsHerbs && canWeighAsHerb(line) ? HerbMeasure.herb : HerbMeasure.goods;
}

/** Whether a line's granules are counted as the herbs that they replace. */
export function countsAsHerb(form: PrescriptionChineseForm, line: PrescriptionFormItem): boolean {
  return measureIn(form, line) === HerbMeasure.herb;
}

/** How a line's amount is counted. Outside pharmacies always count the goods themselves. */
export function measureIn(form: PrescriptionChineseForm, line: PrescriptionFormItem): HerbMeasure {
  const isOwnPharmacy = (form.pharmacyType ?? PharmacyType.normal) === PharmacyType.normal;
  return isOwnPharmacy ? getUnitCountField(form, line) : HerbMeasure.goods;
}

/** Converts a herb's amount to the form's way of counting. The patient gets the same amount. */
export function countHerb(form: PrescriptionChineseForm, line: PrescriptionFormItem): void {
  writeAmount(line, measureIn(form, line), amountOf(line));
}

/**
 * Call it with a stored form before anything is changed. Where only one amount was stored, it is read in the form's way
 * of counting.
 */
export function readAmounts(form: PrescriptionChineseForm): void {
  for (const line of linesOfForm(form)) {
    const measure = measureIn(form, line);
    const amount = amountOf(line);
    writeAmount(line, measure, line.eqUnitCount == null && amount ? { ...amount, measure } : amount);
  }
}
