/*
 * Writes the days of use into the given form and returns nothing. Forms that aren't for an outside
 * pharmacy, or whose scopes have no usage parameter, are left as they are.
 */
import { calcUsageDays } from "@/charge/data/usage-days";
import { multiply } from "@/data/goods/quantities";
import { ChineseMedicineUsageInfo } from "@/data/medicine/usage-config";
import type { PrescriptionChineseForm } from "../data/prescription/prescription-forms";

/** Works out for how many days the medicine lasts that an outside pharmacy makes from the herbs. */
export function refreshUsageDays(form: PrescriptionChineseForm): void {
  const { freq, usageLevel, isAirPharmacy, usageScopeId, medicineStateScopeId } = form;
  const { GetChineseUsageParam } = ChineseMedicineUsageInfo;
  // The usage scope is asked only if the medicine state gives null or undefined.
  const isTakenByWeight = GetChineseUsageParam(medicineStateScopeId) ?? GetChineseUsageParam(usageScopeId);
  if (!isAirPharmacy || !isTakenByWeight) return;
  const days = calcUsageDays({
    totalDoseWeight: multiply(form.computePrescriptionDosageWeight(), form.doseCount ?? 1),
    isAirPharmacy,
    usageScopeId,
    medicineStateScopeId,
    finishedRate: form.vendor?.finishedRate,
    usageInfo: { freq, usageLevel },
  });
  // Without a result the earlier value stays, and a form that has none gets an empty string.
  form.usageDays = days ?? form.usageDays ?? "";
}
