import { bagsPerDose, totalBags } from "@/charge/data/process-rules";
import type { BagCounts } from "@/outpatient/data/medicine/decoction-bags";

/** Calculates both numbers after one of them was changed. `doseCount` is 0 if it isn't known yet. */
export type BagRule = (typed: BagCounts, present: BagCounts, doseCount: number) => BagCounts;

/** Each number is calculated from the other. For outside pharmacies. */
export const bothFollow: BagRule = (typed, { totalProcessCount }, doseCount) => {
  if ("processBagUnitCount" in typed) {
    const { processBagUnitCount: perDose } = typed;
    return { ...typed, totalProcessCount: perDose && doseCount ? totalBags(perDose, doseCount) : totalProcessCount };
  }
  const total = typed.totalProcessCount ?? 0;
  return doseCount ? { totalProcessCount: total, processBagUnitCount: bagsPerDose(total, doseCount) } : {};
};

/** For prescriptions: the total is entered first and can't be removed. */
export const totalLeads: BagRule = (typed, { totalProcessCount }, doseCount) => {
  const isOpen =
    "processBagUnitCount" in typed ? !typed.processBagUnitCount || !totalProcessCount : !typed.totalProcessCount;
  if (!isOpen && doseCount) return bothFollow(typed, { totalProcessCount }, doseCount);
  return "processBagUnitCount" in typed ? typed : {};
};

/** For bills: the total can differ from the one calculated from the doses. */
export const totalFollows: BagRule = (typed, present, doseCount) =>
  "processBagUnitCount" in typed ? bothFollow(typed, present, doseCount) : typed;
