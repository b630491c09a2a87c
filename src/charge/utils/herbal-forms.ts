import { assignPresent } from "@/common-base-module/merge";
import { ChineseMedicineSpecType } from "@/data/goods/goods-types";
import { add, multiply } from "@/data/goods/quantities";
import { MedicineScopeId } from "@/data/medicine/air-pharmacy-codes";
import { ChineseMedicineConfigProvider } from "@/data/medicine/usage-config";
import { AirPharmacyUtils } from "@/outpatient/air-pharmacy/air-pharmacy-utils";
import type { ChargeForm } from "../data/charge-records";
import { calcUsageDays } from "../data/usage-days";
import { ChargeUsageInfo } from "../data/usage-info";

/** Grams of herbs in one dose. */
export function computePrescriptionDosageUnitWeight(chargeForm: Pick<ChargeForm, "chargeFormItems">): number {
  const herbs = (chargeForm.chargeFormItems ?? []).filter((item) => !item.isDecoction && !item.isDelivery);
  return add(...herbs.map(({ unit, unitCount }) => (unit === "g" ? unitCount : 0)));
}

/** Grams in all doses. */
export function computePrescriptionDosageWeight(chargeForm: ChargeForm): number {
  return multiply(computePrescriptionDosageUnitWeight(chargeForm), chargeForm.doseCount ?? 1);
}

export function calcMinDosageCount(chargeForm: ChargeForm): number {
  const { isAirPharmacy, specification, medicineStateScopeId } = chargeForm;
  const isPiece = ChineseMedicineSpecType.typeFromName(specification) === ChineseMedicineSpecType.chinesePiece;
  const isDecocted = isAirPharmacy && isPiece && medicineStateScopeId === MedicineScopeId.daiJian;
  return isDecocted ? AirPharmacyUtils.MIN_DOSE_COUNT_WHEN_PIECE : 1;
}

/** Why an outside pharmacy won't take an order with so many doses, if so: it doesn't decoct a few. */
export function tooFewDoses(chargeForm: ChargeForm, doses = chargeForm.doseCount ?? 1): string | undefined {
  const least = calcMinDosageCount(chargeForm);
  return doses < least ? `${chargeForm.vendor__?.vendorName ?? "空中药房"}${least}剂起煎` : undefined;
}

/** Calculates how long the medicine of an order lasts. Call it after the usage has changed. */
export function refreshUsageDays(chargeForm: ChargeForm): void {
  const { usageInfo, usageScopeId, medicineStateScopeId, vendor__ } = chargeForm;
  if (!usageInfo) return;
  usageInfo.usageDays =
    calcUsageDays({
      totalDoseWeight: computePrescriptionDosageWeight(chargeForm),
      finishedRate: vendor__?.finishedRate,
      isAirPharmacy: true,
      usageInfo,
      usageScopeId,
      medicineStateScopeId,
    }) ?? usageInfo.usageDays;
}

/** Sets the usual usage of what an outside pharmacy makes from the herbs. */
export function refreshAirAirPharmacyUsageInfo(chargeForm: ChargeForm): void {
  const { isAirPharmacy, usageScopeName__ = "", specification } = chargeForm;
  if (!isAirPharmacy) return;
  const usual =
    ChineseMedicineConfigProvider.getChinesePRWithUsage(usageScopeName__) ??
    ChineseMedicineConfigProvider.getChinesePRWithSpecification(ChineseMedicineSpecType.typeFromName(specification));
  chargeForm.usageInfo = assignPresent(new ChargeUsageInfo(), chargeForm.usageInfo, usual);
  refreshUsageDays(chargeForm);
}
