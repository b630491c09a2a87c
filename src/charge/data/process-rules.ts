import Big from "big.js";
import type { ProcessInfo, ProcessRule } from "./charge-settings";

// How herbs are processed, and which choices depend on each other. The service uses this file too.

/** Sets the type and its first sub-type. Answers whether anything has changed. */
export function chooseProcessType(info: ProcessInfo, type: number, rules: readonly ProcessRule[] = []): boolean {
  if (info.type === type) return false;
  info.type = type;
  info.subType = rules.find((rule) => rule.type === type)?.children?.[0]?.subType;
  return true;
}

/** The number of bags for all doses, rounded up. */
export function totalBags(bagsPerDose: number, doseCount: number): number {
  return new Big(bagsPerDose).times(doseCount).round(0, Big.roundUp).toNumber();
}

/** The reverse of `totalBags`, for a total that was entered by hand. */
export function bagsPerDose(total: number, doseCount: number): number {
  return new Big(total).div(doseCount).round(1).toNumber();
}
