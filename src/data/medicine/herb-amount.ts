import Big from "big.js";
import type { GoodsInfo } from "@/data/goods/goods-info";
import { userCenter } from "@/user-center/user-center";

// Granules are weighed as they are, or by the herbs that they stand for: with the coefficient 4, 3.75 g of granules are as
// much as 15 g of the herb. The number alone doesn't tell which, so an amount goes nowhere without its measure, and
// `gramsAs` is the only place where one becomes the other.

export enum HerbMeasure {
  /** what is handed out; a line holds it as `unitCount` */
  goods = "unitCount",
  /** the herbs for which granules stand; a line holds it as `eqUnitCount` */
  herb = "eqUnitCount",
}

export interface HerbAmount {
  grams: number;
  measure: HerbMeasure;
}

type Goods = Pick<GoodsInfo, "isMedicineChineseGranule" | "pieceUnit" | "eqCoefficient">;

/** A line of a prescription or of a bill. */
interface HerbLine {
  readonly goodsInfo?: Goods | undefined;
  unitCount?: number | undefined;
  eqUnitCount?: number | undefined;
  /** as the line was written; that of the goods goes first */
  eqCoefficient?: number | undefined;
}

/** Where the chain works with coefficients, granules that are weighed can be told by the herbs. */
export function canWeighAsHerb(goods: Goods | undefined): boolean {
  const isWeighed = ["g", "克"].includes(goods?.pieceUnit ?? "");
  return userCenter.enableEqCoefficient && !!goods?.isMedicineChineseGranule && isWeighed;
}

/** Herbs stand for themselves. */
const coefficientOf = ({ goodsInfo, eqCoefficient }: HerbLine): number =>
  (goodsInfo?.isMedicineChineseGranule && (goodsInfo.eqCoefficient || eqCoefficient)) || 1;

export function gramsAs(measure: HerbMeasure, amount: HerbAmount, coefficient: number): number {
  if (amount.measure === measure) return amount.grams;
  const grams = new Big(amount.grams);
  return (measure === HerbMeasure.herb ? grams.times(coefficient) : grams.div(coefficient)).round(2).toNumber();
}

/** What was prescribed for one dose. The service may have worked out the granules beside it. */
export function amountOf({ eqUnitCount, unitCount }: HerbLine): HerbAmount | undefined {
  if (eqUnitCount != null) return { grams: eqUnitCount, measure: HerbMeasure.herb };
  return unitCount == null ? undefined : { grams: unitCount, measure: HerbMeasure.goods };
}

/** How much of a line's goods is handed out for one dose. */
export function dispensedOf(line: HerbLine): number | undefined {
  const amount = amountOf(line);
  return amount && gramsAs(HerbMeasure.goods, amount, coefficientOf(line));
}

/** The grams of herbs in one dose. Where the chain works without coefficients, nobody knows what granules stand for. */
function herbsOf(line: HerbLine): HerbAmount | undefined {
  const amount = amountOf(line);
  if (!amount || (amount.measure === HerbMeasure.goods && !userCenter.enableEqCoefficient)) return amount;
  return { grams: gramsAs(HerbMeasure.herb, amount, coefficientOf(line)), measure: HerbMeasure.herb };
}

/** Writes an amount into a line in one measure, and takes the other one away. */
export function writeAmount(line: HerbLine, measure: HerbMeasure, amount: HerbAmount | undefined): void {
  const grams = amount && gramsAs(measure, amount, coefficientOf(line));
  const eqCoefficient =
    measure === HerbMeasure.herb ? (line.goodsInfo?.eqCoefficient ?? line.eqCoefficient) : undefined;
  Object.assign(line, { eqUnitCount: undefined, unitCount: undefined, eqCoefficient, [measure]: grams });
}

/** As much of another goods as the line holds of its own: pieces, granules, or those of another pharmacy. */
function doseIn(goods: Goods | undefined, line: HerbLine): HerbAmount | undefined {
  const areGranules = !!goods?.isMedicineChineseGranule && !!line.goodsInfo?.isMedicineChineseGranule;
  // when nobody knows their strength, they are taken to be as strong as the others
  if (!areGranules || goods.eqCoefficient) return herbsOf(line);
  const grams = dispensedOf(line);
  return grams === undefined ? undefined : { grams, measure: HerbMeasure.goods };
}

/** How much of another goods would be handed out for a line. */
export function dispensedAs(goods: Goods, line: HerbLine): number | undefined {
  const dose = doseIn(goods, line);
  return dose && gramsAs(HerbMeasure.goods, dose, goods.eqCoefficient || 1);
}

/** Has another goods in place of a line's. The patient takes as much as before. */
export function replaceGoods(line: HerbLine, replace: () => void): void {
  const { goodsInfo, eqUnitCount, unitCount, eqCoefficient } = line;
  replace();
  const dose = doseIn(line.goodsInfo, { goodsInfo, eqUnitCount, unitCount, eqCoefficient });
  writeAmount(line, dose && canWeighAsHerb(line.goodsInfo) ? dose.measure : HerbMeasure.goods, dose);
}

/**
 * The members of a bill's line for an amount that the cashier types: he tells granules by their herbs, too, and the bill
 * also says what is handed out.
 */
export function countsForSale(
  goodsInfo: Goods | undefined,
  grams: number,
): Pick<HerbLine, "unitCount" | "eqUnitCount"> {
  if (!canWeighAsHerb(goodsInfo)) return { unitCount: grams, eqUnitCount: undefined };
  return { unitCount: dispensedOf({ goodsInfo, eqUnitCount: grams }), eqUnitCount: grams };
}

/** The reverse: what the cashier reads of a line, and would have typed for it. */
export function typedForSale(line: HerbLine): number | undefined {
  const amount = amountOf(line);
  // without a coefficient of its own the goods stands for itself, whatever the line was once written with
  const isByHerb = canWeighAsHerb(line.goodsInfo) && !!line.goodsInfo?.eqCoefficient;
  const measure = isByHerb ? HerbMeasure.herb : HerbMeasure.goods;
  return amount && gramsAs(measure, amount, coefficientOf(line));
}
