import Big from "big.js";
import { GoodsSubType, GoodsType } from "./goods-types";

/** A quantity as whole packages and the pieces beyond them. */
export interface PackagesAndPieces {
  packageCount: number;
  pieceCount: number;
}

type Count = number | null | undefined;

const exact = (count: Count): Big => new Big(Number(count) || 0);

/** Most counts are whole: then plain arithmetic is exact, and many times quicker on a page with hundreds of lines. */
const areWhole = (...counts: Count[]): boolean => counts.every((count) => Number.isSafeInteger(count ?? 0));

/** The number of pieces in a package, 1 if unknown. */
const sizeOf = (pieceNum: Count): Big => exact(pieceNum || 1);

/** Converts a quantity to pieces. A missing count is 0. */
export function toPieces(packageCount: Count, pieceCount: Count, pieceNum: Count): number {
  if (areWhole(packageCount, pieceCount, pieceNum)) return (packageCount ?? 0) * (pieceNum || 1) + (pieceCount ?? 0);
  return exact(packageCount).times(sizeOf(pieceNum)).plus(exact(pieceCount)).toNumber();
}

/**
 * The reverse of `toPieces`: full packages and the remaining pieces. Both have the sign of the total, so that they
 * always add up to it.
 */
export function splitPieces(pieces: number, pieceNum: Count): PackagesAndPieces {
  const size = sizeOf(pieceNum);
  const rest = exact(pieces).mod(size);
  const packages = exact(pieces).minus(rest).div(size);
  // adding 0 turns -0 into 0
  return { packageCount: packages.toNumber() + 0, pieceCount: rest.toNumber() + 0 };
}

// Sums and products of counts or prices without rounding errors: 0.1 and 0.2 make 0.3.

export function add(...counts: Count[]): number {
  if (areWhole(...counts)) return counts.reduce<number>((sum, count) => sum + (count ?? 0), 0);
  return counts.reduce<Big>((sum, count) => sum.plus(exact(count)), new Big(0)).toNumber();
}

export function subtract(from: Count, count: Count): number {
  if (areWhole(from, count)) return (from ?? 0) - (count ?? 0);
  return exact(from).minus(exact(count)).toNumber();
}

export function multiply(...factors: Count[]): number {
  // adding 0 turns -0 into 0
  if (areWhole(...factors)) return factors.reduce<number>((product, factor) => product * (factor ?? 0), 1) + 0;
  return factors.reduce<Big>((product, factor) => product.times(exact(factor)), new Big(1)).toNumber();
}

/** The unit and goods of a quantity, which decide what fractions it can have. */
export interface Counted {
  unit?: string | undefined;
  /** The goods, or only the members that tell how it is counted. Without them, only whole numbers are accepted. */
  goods?: CountedGoods | null | undefined;
  /** when something is returned: the quantity that the patient has */
  held?: number | undefined;
}

interface CountedGoods {
  type?: GoodsType | undefined;
  subType?: GoodsSubType | undefined;
  /** 1: packages may be opened */
  dismounting?: number | undefined;
  pieceNum?: number | undefined;
  pieceUnit?: string | undefined;
  packageUnit?: string | undefined;
}

/**
 * Whether the quantity is possible. Half tablets aren't, nor tenths of a package that can't be opened, but herbs and
 * loose goods can be weighed. A patient who was given half an ampoule can return exactly that.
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

/**
 * A formatter for the input of such a quantity: refuses a digit after which no possible quantity could follow. The point
 * is always accepted: if it were refused, 2.5 would end in 25.
 */
export function countFormat(counted: Counted): (oldText: string, newText: string) => string {
  const fits = (text: string): boolean => {
    const [isNumber, decimals] = /^\d*(?:\.(\d{0,2}))?$/.exec(text) ?? [];
    if (isNumber === undefined || !decimals) return isNumber !== undefined;
    if (canExist(Number(text), counted)) return true;
    const open = 10 ** (2 - decimals.length);
    return Array.from({ length: open - 1 }, (_, index) => add(Number(`${text}0`), (index + 1) / 100)).some((count) =>
      canExist(count, counted),
    );
  };
  return (oldText, newText) => (fits(newText) || !fits(oldText) ? newText : oldText);
}
