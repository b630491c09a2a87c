import Big from "big.js";
import type { ProcessInfo, ProcessRule } from "./charge-settings";

// How herbs are processed: the choices that follow from one another. Shared with the service.

/** Takes the first sub kind along. Answers whether anything changed. */
export function chooseProcessType(info: ProcessInfo, type: number, rules: readonly ProcessRule[] = []): boolean {
  if (info.type === type) return false;
  info.type = type;
  info.subType = rules.find((rule) => rule.type === type)?.children?.[0]?.subType;
  return true;
}

/** Bags for all doses: a begun bag is a whole one. */
export function totalBags(bagsPerDose: number, doseCount: number): number {
  return new Big(bagsPerDose).times(doseCount).round(0, Big.roundUp).toNumber();
}

/** The reverse, for a total that was entered by hand. */
export function bagsPerDose(total: number, doseCount: number): number {
  return new Big(total).div(doseCount).round(1).toNumber();
}
