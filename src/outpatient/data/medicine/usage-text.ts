/*
 * Turns the usage fields of a prescription line into one line of Chinese text. Each function lists
 * its parts in reading order, with a falsy value where something is missing, and `joinTexts` drops
 * those before it joins the rest.
 */
import { NumberUtils } from "@/common-base-module/number-utils";

// The usage of a medicine as a single line of text, without missing parts.

type Part = string | false | undefined;

export const joinTexts = (parts: readonly Part[], separator = "，"): string => parts.filter(Boolean).join(separator);

/** Tells lines of one treatment apart. */
export const teethText = (toothNos: readonly number[] = []): string =>
  toothNos.length > 0 ? `牙位${toothNos.join("、")}` : "";

interface TakenMedicine {
  usage?: string;
  freq?: string;
  dosage?: string;
  dosageUnit?: string;
  days?: number;
  ivgtt?: number;
  ivgttUnit?: string;
}

interface UsageTextOptions {
  noIvgtt?: boolean;
  noDosage?: boolean;
  separator?: string;
}

/** For western medicines and infusions. */
export function usageText(medicine: TakenMedicine, options: UsageTextOptions = {}): string {
  const { usage, freq, dosage, dosageUnit, days, ivgtt, ivgttUnit } = medicine;
  const { noIvgtt, noDosage, separator } = options;
  // An amount needs both its number and its unit, while `days` is only compared with null, so 0
  // still appears as "0天". For example, 口服, tid, "2" with "片" and 3 days give "口服，tid，2片，3天".
  const parts = [
    usage,
    freq,
    !noDosage && !!dosage && !!dosageUnit && dosage + dosageUnit,
    days != null && `${days}天`,
    !noIvgtt && !!ivgtt && !!ivgttUnit && NumberUtils.formatMaxFixed(Number(ivgtt)) + ivgttUnit,
  ];
  return joinTexts(parts, separator);
}

interface ExternalTreatment {
  dosage?: string;
  freq?: string;
  specialRequirement?: string;
}

export function externalUsageText({ dosage, freq, specialRequirement }: ExternalTreatment): string | undefined {
  // `Number` gives 0 for "" and NaN for undefined, and both leave the count out. If nothing
  // remains, the result is undefined instead of "".
  return joinTexts([!!Number(dosage) && `共${dosage}次`, freq, specialRequirement]) || undefined;
}
