import Big from "big.js";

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
