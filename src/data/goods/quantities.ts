import Big from "big.js";
import { GoodsSubType, GoodsType } from "./goods-types";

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

/** So much of what? */
export interface Counted {
  unit?: string | undefined;
  /** The record, or as much of it as says how the goods is counted. What isn't known is counted whole. */
  goods?: CountedGoods | null | undefined;
  /** What the patient has of it, where some of that comes back. */
  held?: number | undefined;
}

interface CountedGoods {
  type?: GoodsType | undefined;
  subType?: GoodsSubType | undefined;
  /** packages may be opened */
  dismounting?: number | undefined;
  pieceNum?: number | undefined;
  pieceUnit?: string | undefined;
  packageUnit?: string | undefined;
}

/**
 * Whether there is such a quantity: no half tablet, no tenth of a package that isn't opened. Herbs and loose goods are
 * weighed. Who was given half an ampoule can give back just that.
 */
export const canExist = (count: number, { unit, goods, held = 0 }: Counted): boolean =>
  isWhole(count, unit, goods) || (count <= held && isWhole(subtract(held, count), unit, goods));

function isWhole(count: number, unit: string | undefined, goods: Counted["goods"]): boolean {
  const { type, subType, dismounting, pieceNum, pieceUnit, packageUnit } = goods ?? {};
  const isLoose = unit === pieceUnit && unit !== packageUnit;
  const isHerb = type === GoodsType.medicine && subType === GoodsSubType.medicineChinese;
  if (isHerb || (type === GoodsType.goods && dismounting && isLoose)) return true;
  return Number.isInteger(dismounting && !isLoose ? toPieces(count, 0, pieceNum) : count);
}

/** For the input of such a quantity: refuses the digit after which nothing that exists can follow. */
export function countFormat(counted: Counted): (oldText: string, newText: string) => string {
  const fits = (text: string): boolean => {
    const [isNumber, decimals] = /^\d*(?:\.(\d{0,2}))?$/.exec(text) ?? [];
    if (isNumber === undefined || decimals === undefined) return isNumber !== undefined;
    if (decimals && canExist(Number(text), counted)) return true;
    const open = 10 ** (2 - decimals.length);
    return Array.from({ length: open - 1 }, (_, index) => add(Number(`${text}0`), (index + 1) / 100)).some((count) =>
      canExist(count, counted),
    );
  };
  return (oldText, newText) => (fits(newText) || !fits(oldText) ? newText : oldText);
}
