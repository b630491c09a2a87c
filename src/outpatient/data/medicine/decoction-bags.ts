import Big from "big.js";
import { totalBags } from "@/charge/data/process-rules";
import type { ChinesePrescriptionUsage } from "../prescription/prescription-forms";

interface TakenDecoction {
  /** such as "2日1剂" */
  dailyDosage?: string | undefined;
  /** such as "1日3次" */
  freq?: string | undefined;
  /** such as "每次2袋" */
  usageLevel?: string | undefined;
}

/** How many bags a dose consists of if each intake is a bag or more. Undefined if the usage doesn't tell. */
export function bagsOfDose({ dailyDosage = "", freq = "", usageLevel = "" }: TakenDecoction): number | undefined {
  const [, days, doses] = /^(\d+)日(\d+)剂$/.exec(dailyDosage)?.map(Number) ?? [];
  const [, perDays, takes] = /^(\d+)日(\d+)次$/.exec(freq)?.map(Number) ?? [];
  if (!days || !doses || !perDays || !takes) return undefined;
  const bagsOfTake = Number(/^每次(\d+)袋$/.exec(usageLevel)?.[1] ?? 1);
  return new Big(days).times(takes).times(bagsOfTake).div(doses).div(perDays).round(1).toNumber();
}

export interface BagCounts {
  /** bags for one dose */
  processBagUnitCount?: number | undefined;
  /** bags for all doses */
  totalProcessCount?: number | undefined;
}

/** Sets the number for all doses after either of the others has changed. */
export function countBags(form: BagCounts & { doseCount?: number }): void {
  const { processBagUnitCount, doseCount } = form;
  if (processBagUnitCount && doseCount) form.totalProcessCount = totalBags(processBagUnitCount, doseCount);
}

/** The numbers of bags to start with: those already ordered, or else the number that results from the usage. */
export function bagsToBeginWith(ordered: BagCounts, usage: ChinesePrescriptionUsage): BagCounts {
  const { processBagUnitCount, totalProcessCount } = ordered;
  if (processBagUnitCount || totalProcessCount) return { processBagUnitCount, totalProcessCount };
  const { dailyDosage, freq, usageLevel, count } = usage;
  const perDose = bagsOfDose({ dailyDosage: dailyDosage?.name, freq: freq?.name, usageLevel: usageLevel?.name });
  return { processBagUnitCount: perDose, totalProcessCount: perDose && count ? totalBags(perDose, count) : undefined };
}
