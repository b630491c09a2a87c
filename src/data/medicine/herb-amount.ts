import Big from "big.js";
import type { GoodsInfo } from "@/data/goods/goods-info";
import { userCenter } from "@/user-center/user-center";

// The amount of granules can be given in two ways: as the weight of the granules, or as the weight of the raw herb that
// they replace. With the coefficient 4, 3.75 g of granules equal 15 g of herb. A number alone doesn't tell which is
// meant, so amounts are always passed with their measure, and only `gramsAs` converts one into the other.

export enum HerbMeasure {
  /** weight of what is dispensed; stored as `unitCount` */
  goods = "unitCount",
  /** weight of the raw herb that the granules replace; stored as `eqUnitCount` */
  herb = "eqUnitCount",
}

export interface HerbAmount {
  grams: number;
  measure: HerbMeasure;
}

type Goods = Pick<GoodsInfo, "isMedicineChineseGranule" | "pieceUnit" | "eqCoefficient">;

/** A line of a prescription or bill with a herb. */
interface HerbLine {
  readonly goodsInfo?: Goods | undefined;
  unitCount?: number | undefined;
  eqUnitCount?: number | undefined;
  /** the coefficient when the line was written; the goods' own is preferred */
  eqCoefficient?: number | undefined;
}

/**
 * Whether a line's amount can be given as the weight of the raw herb: for granules weighed in grams, if the chain uses
 * coefficients. Without the granules' own nobody could tell how much to dispense.
 */
export function canWeighAsHerb({ goodsInfo: goods, eqCoefficient }: Pick<HerbLine, "goodsInfo" | "eqCoefficient">) {
  const isWeighed = ["g", "克"].includes(goods?.pieceUnit ?? "");
  const isKnown = !!(goods?.eqCoefficient || eqCoefficient);
  return userCenter.enableEqCoefficient && !!goods?.isMedicineChineseGranule && isWeighed && isKnown;
}

/** The coefficient of a line; 1 for anything but granules. */
const coefficientOf = ({ goodsInfo, eqCoefficient }: HerbLine): number =>
  (goodsInfo?.isMedicineChineseGranule && (goodsInfo.eqCoefficient || eqCoefficient)) || 1;

export function gramsAs(measure: HerbMeasure, amount: HerbAmount, coefficient: number): number {
  if (amount.measure === measure) return amount.grams;
  const grams = new Big(amount.grams);
  if (measure === HerbMeasure.goods) return grams.div(coefficient).round(2).toNumber();
  const herb = grams.times(coefficient);
  // 3.33 g of granules stand for 10 g, not for 9.99 g: the roundest weight of which one gets just as many
  const weights = [0, 1, 2].map((decimals) => herb.round(decimals));
  return (weights.find((weight) => weight.div(coefficient).round(2).eq(grams)) ?? herb.round(2)).toNumber();
}

/**
 * The amount prescribed for one dose. If the line has both measures, the herb's weight is the prescribed one, and the
 * service has computed the other.
 */
export function amountOf({ eqUnitCount, unitCount }: HerbLine): HerbAmount | undefined {
  if (eqUnitCount != null) return { grams: eqUnitCount, measure: HerbMeasure.herb };
  return unitCount == null ? undefined : { grams: unitCount, measure: HerbMeasure.goods };
}

/** The weight of the goods that is dispensed for one dose. */
export function dispensedOf(line: HerbLine): number | undefined {
  const amount = amountOf(line);
  return amount && gramsAs(HerbMeasure.goods, amount, coefficientOf(line));
}

/**
 * The raw herb in one dose. If the chain doesn't use coefficients, it can't be computed, and the amount stays as it is.
 */
function herbsOf(line: HerbLine): HerbAmount | undefined {
  const amount = amountOf(line);
  if (!amount || (amount.measure === HerbMeasure.goods && !userCenter.enableEqCoefficient)) return amount;
  return { grams: gramsAs(HerbMeasure.herb, amount, coefficientOf(line)), measure: HerbMeasure.herb };
}

/** Stores an amount in a line in the given measure, and removes the other one. */
export function writeAmount(line: HerbLine, measure: HerbMeasure, amount: HerbAmount | undefined): void {
  const grams = amount && gramsAs(measure, amount, coefficientOf(line));
  const eqCoefficient =
    measure === HerbMeasure.herb ? (line.goodsInfo?.eqCoefficient ?? line.eqCoefficient) : undefined;
  Object.assign(line, { eqUnitCount: undefined, unitCount: undefined, eqCoefficient, [measure]: grams });
}

/** The same dose for another goods, such as granules in place of pieces, or those of another pharmacy. */
function doseIn(goods: Goods | undefined, line: HerbLine): HerbAmount | undefined {
  const areGranules = !!goods?.isMedicineChineseGranule && !!line.goodsInfo?.isMedicineChineseGranule;
  // if the other granules' coefficient is unknown, assume that it is the same
  if (!areGranules || goods.eqCoefficient) return herbsOf(line);
  const grams = dispensedOf(line);
  return grams === undefined ? undefined : { grams, measure: HerbMeasure.goods };
}

/** How much of another goods would be dispensed for this line. */
export function dispensedAs(goods: Goods, line: HerbLine): number | undefined {
  const dose = doseIn(goods, line);
  return dose && gramsAs(HerbMeasure.goods, dose, goods.eqCoefficient || 1);
}

/** Replaces the goods of a line and converts the amount, so that the patient gets the same dose. */
export function replaceGoods(line: HerbLine, replace: () => void): void {
  const { goodsInfo, eqUnitCount, unitCount, eqCoefficient } = line;
  replace();
  const dose = doseIn(line.goodsInfo, { goodsInfo, eqUnitCount, unitCount, eqCoefficient });
  writeAmount(line, dose && canWeighAsHerb({ goodsInfo: line.goodsInfo }) ? dose.measure : HerbMeasure.goods, dose);
}

/**
 * The counts of a bill's line for the amount that a cashier has typed. For granules he types the raw herb's weight, and
 * the bill also contains the weight to dispense.
 */
export function countsForSale(
  goodsInfo: Goods | undefined,
  grams: number,
): Pick<HerbLine, "unitCount" | "eqUnitCount"> {
  if (!canWeighAsHerb({ goodsInfo })) return { unitCount: grams, eqUnitCount: undefined };
  return { unitCount: dispensedOf({ goodsInfo, eqUnitCount: grams }), eqUnitCount: grams };
}

/** The reverse of `countsForSale`: the amount of a line as the cashier sees and types it. */
export function typedForSale(line: HerbLine): number | undefined {
  const amount = amountOf(line);
  // whatever measure the line was written in
  const measure = canWeighAsHerb({ goodsInfo: line.goodsInfo }) ? HerbMeasure.herb : HerbMeasure.goods;
  return amount && gramsAs(measure, amount, coefficientOf(line));
}
