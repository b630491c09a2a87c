import { multiply } from "@/data/goods/quantities";

interface TakenDecoction {
  /** 2日1剂 */
  dailyDosage?: string | undefined;
  /** 1日3次 */
  freq?: string | undefined;
  /** 每次2袋 */
  usageLevel?: string | undefined;
}

/** Into how many bags one dose is filled, so that each take is a bag or more. Nothing when the usage doesn't tell. */
export function bagsOfDose({ dailyDosage = "", freq = "", usageLevel = "" }: TakenDecoction): number | undefined {
  const [, days, doses] = /^(\d+)日(\d+)剂$/.exec(dailyDosage) ?? [];
  const [, perDays, takes] = /^(\d+)日(\d+)次$/.exec(freq) ?? [];
  if (!days || !doses || !perDays || !takes) return undefined;
  const bagsOfTake = Number(/^每次(\d+)袋$/.exec(usageLevel)?.[1] ?? 1);
  const bags = multiply(Number(days), Number(takes), bagsOfTake) / multiply(Number(doses), Number(perDays));
  return Math.max(1, Math.round(bags));
}
