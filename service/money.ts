import Big from "big.js";

/** Sums of money are computed exactly and rounded once, at the end, to the cent. */
export const toCent = (amount: Big | number): number => Number(new Big(amount).toFixed(2));

export const total = (amounts: Iterable<number | undefined>): number => {
  let sum = new Big(0);
  for (const amount of amounts) sum = sum.plus(amount ?? 0);
  return toCent(sum);
};

export const product = (...factors: number[]): number =>
  toCent(factors.reduce((result, factor) => result.times(factor), new Big(1)));
