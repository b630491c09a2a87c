/*
 * Adds up, counts and groups entries of the books for reports. The functions only read the lists
 * they get, and the larger ones are built from the small ones, so sums and distinct counts work
 * alike everywhere.
 */
import { total } from "../../money";
import type { Bill, Earning } from "./book-entries";

export const amountOf = (parts: readonly { amount: number }[]): number => total(parts.map(({ amount }) => amount));

export const distinctCount = <T>(items: readonly T[], keyOf: (item: T) => unknown): number =>
  new Set(items.map(keyOf)).size;

export const customerCount = (entries: readonly { bill: Bill }[]): number =>
  distinctCount(entries, ({ bill }) => bill.customer);

export function groupedBy<T>(items: readonly T[], keyOf: (item: T) => string): Map<string, T[]> {
  const groups = new Map<string, T[]>();
  for (const item of items) {
    const key = keyOf(item);
    const group = groups.get(key);
    if (group) group.push(item);
    else groups.set(key, [item]);
  }
  return groups;
}

/** The total for each name, the largest first. */
export function sumsBy<T extends { amount: number }>(parts: readonly T[], nameOf: (part: T) => string) {
  const sums = [...groupedBy(parts, nameOf)].map(([name, group]) => ({ name, value: amountOf(group) }));
  // Names whose charges and refunds cancel out are dropped.
  return sums.filter(({ value }) => value !== 0).sort((one, other) => other.value - one.value);
}

/** The money taken and refunded. Repaid debts aren't counted again. */
export function takingsOf(earnings: readonly Earning[]) {
  // Leaving out both repayment entries keeps them from counting as a charge and a refund. The
  // final `amount` may include them, because they add up to 0. A bill with 100 charged and 30
  // refunded gives 100, 30 and 70, and counts once on each side.
  const moved = earnings.filter(({ isRepayment }) => !isRepayment);
  const [charged, refunded] = [moved.filter(({ amount }) => amount > 0), moved.filter(({ amount }) => amount < 0)];
  const billCount = (some: Earning[]) => distinctCount(some, ({ bill }) => bill.id);
  return {
    chargeCount: billCount(charged),
    chargeAmount: amountOf(charged),
    refundCount: billCount(refunded),
    refundAmount: Math.abs(amountOf(refunded)),
    amount: amountOf(earnings),
  };
}
