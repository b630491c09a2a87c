import Big from "big.js";
import { totalBags } from "@/charge/data/process-rules";
import type { ChinesePrescriptionUsage } from "../prescription/prescription-forms";

interface TakenDecoction {
  /** 2日1剂 */
  dailyDosage?: string | undefined;
  /** 1日3次 */
  freq?: string | undefined;
  /** 每次2袋 */
  usageLevel?: string | undefined;
}

/** How many bags of a decoction make a dose, when each take has its own. Nothing when the usage doesn't tell. */
export function bagsOfDose({ dailyDosage = "", freq = "", usageLevel = "" }: TakenDecoction): number | undefined {
  const [, days, doses] = /^(\d+)日(\d+)剂$/.exec(dailyDosage)?.map(Number) ?? [];
  const [, perDays, takes] = /^(\d+)日(\d+)次$/.exec(freq)?.map(Number) ?? [];
  if (!days || !doses || !perDays || !takes) return undefined;
  const bagsOfTake = Number(/^每次(\d+)袋$/.exec(usageLevel)?.[1] ?? 1);
  return new Big(days).times(takes).times(bagsOfTake).div(doses).div(perDays).round(1).toNumber();
}

export interface BagCounts {
  /** for one dose */
  processBagUnitCount?: number | undefined;
  /** for all doses */
  totalProcessCount?: number | undefined;
}

/** The bags that were ordered or, with a new order, as many as the usage asks for. */
export function bagsToBeginWith(ordered: BagCounts, usage: ChinesePrescriptionUsage): BagCounts {
  const { processBagUnitCount, totalProcessCount } = ordered;
  if (processBagUnitCount || totalProcessCount) return { processBagUnitCount, totalProcessCount };
  const { dailyDosage, freq, usageLevel, count } = usage;
  const perDose = bagsOfDose({ dailyDosage: dailyDosage?.name, freq: freq?.name, usageLevel: usageLevel?.name });
  return { processBagUnitCount: perDose, totalProcessCount: perDose && count ? totalBags(perDose, count) : undefined };
}
