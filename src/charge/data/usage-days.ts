import { multiply } from "@/data/goods/quantities";
import { MedicineScopeId, UsageScopeId } from "./air-pharmacy/air-pharmacy-codes";

interface MadeMedicine {
  /** grams of herbs, all doses together */
  totalDoseWeight?: number;
  /** the share of that weight that is left after processing */
  finishedRate?: number;
  isAirPharmacy?: boolean;
  usageInfo?: { usageLevel?: string; freq?: string };
  /** a `UsageScopeId` */
  usageScopeId?: string;
  /** a `MedicineScopeId` */
  medicineStateScopeId?: string;
}

/** Taken by the gram until it is used up. */
const takenByWeight = new Set<string | undefined>([
  UsageScopeId.zhiWan,
  UsageScopeId.daFen,
  MedicineScopeId.pingZhuang,
  MedicineScopeId.daiZhuang,
]);

/**
 * How long the medicine lasts that an outside pharmacy makes of a prescription, in words. Empty when its usage doesn't
 * tell; nothing for medicine that is taken by the dose.
 */
export function calcUsageDays(medicine: MadeMedicine): string | undefined {
  const { totalDoseWeight, finishedRate, isAirPharmacy, usageInfo, usageScopeId, medicineStateScopeId } = medicine;
  const isTakenByWeight = takenByWeight.has(usageScopeId) || takenByWeight.has(medicineStateScopeId);
  if (finishedRate == null || !isAirPharmacy || !isTakenByWeight) return undefined;
  const gramsPerTake = Number(/^每次(\d+)g$/.exec(usageInfo?.usageLevel ?? "")?.[1] ?? 0);
  const takesPerDay = Number(/^1日(\d+)次$/.exec(usageInfo?.freq ?? "")?.[1] ?? 0);
  const days = multiply(totalDoseWeight, finishedRate) / (gramsPerTake * takesPerDay);
  return days && Number.isFinite(days) ? `约服${Math.ceil(days)}天` : "";
}
