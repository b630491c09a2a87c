import { add } from "@/data/goods/quantities";
import { type NamedAmount, registrationFeeName, type StatSummaryData } from "./revenue-records";

export const sumOf = (parts: readonly NamedAmount[] = []): number => add(...parts.map(({ value }) => value));

/** Each part with its share of the total, from 0 to 1. The part named "-" counts for the total but isn't listed. */
export function sharesOf(parts: readonly NamedAmount[] = [], total = sumOf(parts)) {
  return parts
    .filter(({ name }) => name !== "-")
    .map(({ name = "-", value = 0 }) => ({ name, amount: value, percent: total > 0 ? value / total : 0 }));
}

export const registrationFeeIn = (feeTypes: readonly NamedAmount[] = []): number =>
  sumOf(feeTypes.filter(({ name }) => name === registrationFeeName));

export const withoutRegistrationFee = (summary: StatSummaryData): StatSummaryData => ({
  ...summary,
  totalAmount: add(summary.totalAmount, -registrationFeeIn(summary.feeTypes)),
  feeTypes: summary.feeTypes?.filter(({ name }) => name !== registrationFeeName) ?? [],
});

/** Replaces the service's name for registration fees by the clinic's own. */
export const withFeeName = (feeTypes: readonly NamedAmount[] = [], feeName?: string): NamedAmount[] =>
  feeTypes.map((fee) => (feeName && fee.name === registrationFeeName ? { ...fee, name: feeName } : fee));
