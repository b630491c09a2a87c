import Big from "big.js";

/** A quantity as the clinic writes it: whole packages, and pieces beyond them. */
export interface PackagesAndPieces {
  packageCount: number;
  pieceCount: number;
}

type Count = number | null | undefined;

const exact = (count: Count): Big => new Big(Number(count) || 0);

/** Without `pieceNum` a package is one piece. */
const sizeOf = (pieceNum: Count): Big => exact(pieceNum || 1);

/** All of it in pieces. A missing count is 0. */
export function toPieces(packageCount: Count, pieceCount: Count, pieceNum: Count): number {
  return exact(packageCount).times(sizeOf(pieceNum)).plus(exact(pieceCount)).toNumber();
}

/**
 * The reverse of `toPieces`: as many packages as the pieces fill, and the rest. Both parts have the sign of the whole,
 * so that they always add up to it.
 */
export function splitPieces(pieces: number, pieceNum: Count): PackagesAndPieces {
  const size = sizeOf(pieceNum);
  const rest = exact(pieces).mod(size);
  const packages = exact(pieces).minus(rest).div(size);
  // adding 0 turns -0 into 0
  return { packageCount: packages.toNumber() + 0, pieceCount: rest.toNumber() + 0 };
}

// Sums and products of counts or prices without the noise of binary fractions: 0.1 and 0.2 make 0.3.

export function add(...counts: Count[]): number {
  return counts.reduce<Big>((sum, count) => sum.plus(exact(count)), new Big(0)).toNumber();
}

export function subtract(from: Count, count: Count): number {
  return exact(from).minus(exact(count)).toNumber();
}

export function multiply(...factors: Count[]): number {
  return factors.reduce<Big>((product, factor) => product.times(exact(factor)), new Big(1)).toNumber();
}
