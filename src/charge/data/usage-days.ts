import { multiply } from "@/data/goods/quantities";
import { MedicineScopeId, UsageScopeId } from "@/data/medicine/air-pharmacy-codes";

interface MadeMedicine {
  /** total weight of the herbs in grams, for all doses */
  totalDoseWeight?: number;
  /** the share of that weight that remains after processing */
  finishedRate?: number;
  isAirPharmacy?: boolean;
  usageInfo?: { usageLevel?: string; freq?: string };
  /** a `UsageScopeId` */
  usageScopeId?: string;
  /** a `MedicineScopeId` */
  medicineStateScopeId?: string;
}

/** Products that are taken in grams until they are used up. */
const takenByWeight = new Set<string | undefined>([
  UsageScopeId.zhiWan,
  UsageScopeId.daFen,
  MedicineScopeId.pingZhuang,
  MedicineScopeId.daiZhuang,
]);

/**
 * How many days the medicine made by an outside pharmacy lasts, as a text. Empty if the usage doesn't tell; undefined
 * for medicine that is taken by doses.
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
