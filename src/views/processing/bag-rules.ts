import { bagsPerDose, totalBags } from "@/charge/data/process-rules";
import type { BagCounts } from "@/outpatient/data/medicine/decoction-bags";

/** What is set when one of the two numbers was typed. `doseCount`: 0 while that is open. */
export type BagRule = (typed: BagCounts, present: BagCounts, doseCount: number) => BagCounts;

/** Each number follows from the other: what an outside pharmacy is asked for. */
export const bothFollow: BagRule = (typed, { totalProcessCount }, doseCount) => {
  if ("processBagUnitCount" in typed) {
    const { processBagUnitCount: perDose } = typed;
    return { ...typed, totalProcessCount: perDose && doseCount ? totalBags(perDose, doseCount) : totalProcessCount };
  }
  const total = typed.totalProcessCount ?? 0;
  return doseCount ? { totalProcessCount: total, processBagUnitCount: bagsPerDose(total, doseCount) } : {};
};

/** What a prescription has the clinic do: a total is there first, and never goes. */
export const totalLeads: BagRule = (typed, { totalProcessCount }, doseCount) => {
  const isOpen =
    "processBagUnitCount" in typed ? !typed.processBagUnitCount || !totalProcessCount : !typed.totalProcessCount;
  if (!isOpen && doseCount) return bothFollow(typed, { totalProcessCount }, doseCount);
  return "processBagUnitCount" in typed ? typed : {};
};

/** What a bill charges: the total may be another one than the doses ask for. */
export const totalFollows: BagRule = (typed, present, doseCount) =>
  "processBagUnitCount" in typed ? bothFollow(typed, present, doseCount) : typed;
