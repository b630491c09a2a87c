import Big from "big.js";
import { multiply } from "../../../src/data/goods/quantities";
import { type Json, ServiceError } from "../../http";
import { product, toCent } from "../../money";

/** The requested change of a line's regular price. At most one of the three kinds applies. */
export interface PriceWish {
  isUnitPriceChanged?: number | undefined;
  expectedUnitPrice?: number | undefined;
  isTotalPriceChanged?: number | undefined;
  expectedTotalPrice?: number | undefined;
  /** 0.9 asks for 90 % of the price */
  expectedTotalPriceRatio?: number | undefined;
}

export interface LinePrice {
  unitPrice: number;
  totalPrice: number;
  /** the difference between the total and quantity × unit price, because the unit price has at most four decimals */
  fractionPrice: number;
  /** the share of the regular price */
  totalPriceRatio: number;
}

/** The price of a quantity, after bargaining. */
export function priceOfLine(regularPrice: number, quantity: number, wish: PriceWish = {}): LinePrice {
  const regular = toCent(new Big(regularPrice).times(quantity));
  const { expectedUnitPrice, expectedTotalPrice, expectedTotalPriceRatio } = wish;
  let unitPrice = regularPrice;
  let totalPrice = regular;
  let ratio: number | undefined;
  if (wish.isUnitPriceChanged && isPrice(expectedUnitPrice)) {
    unitPrice = expectedUnitPrice;
    totalPrice = toCent(new Big(unitPrice).times(quantity));
  } else if (wish.isTotalPriceChanged && (isPrice(expectedTotalPrice) || isPrice(expectedTotalPriceRatio))) {
    // the price that follows from it is rounded
    if (!isPrice(expectedTotalPrice)) ratio = expectedTotalPriceRatio;
    totalPrice = toCent(expectedTotalPrice ?? new Big(regular).times(ratio!));
    unitPrice = quantity ? rounded(new Big(totalPrice).div(quantity)) : 0;
  }
  return {
    unitPrice,
    totalPrice,
    fractionPrice: new Big(totalPrice).minus(new Big(unitPrice).times(quantity)).toNumber(),
    totalPriceRatio: ratio ?? (regular ? rounded(new Big(totalPrice).div(regular)) : 1),
  };
}

/** What a line of a bill costs by itself, with what was agreed on for it. */
export const priceOnBill = (regularPrice: number, line: Json): LinePrice =>
  priceOfLine(regularPrice, multiply(line.unitCount, line.doseCount ?? 1), {
    isUnitPriceChanged: isPrice(line.expectedUnitPrice) ? 1 : 0,
    isTotalPriceChanged: 1,
    expectedUnitPrice: line.expectedUnitPrice,
    expectedTotalPrice: line.expectedTotalPrice,
    expectedTotalPriceRatio: line.expectedTotalPriceRatio,
  });

/** Whether a price is set. Refuses negative prices. */
export function isPrice(price: unknown): price is number {
  if (price === undefined || price === null) return false;
  if (typeof price !== "number" || !(price >= 0)) throw new ServiceError(400, "价格不正确");
  return true;
}

/** The price of a line that isn't in the catalogue, as the client has set it. */
export function priceSetOn({ sourceUnitPrice, unitPrice }: Json): number {
  const price = sourceUnitPrice ?? unitPrice;
  return isPrice(price) ? price : 0;
}

/** What was agreed on for as much as `before`, for as much as `after`. */
export const inProportion = (price: number, before: number, after: number): number =>
  before === after || !before ? price : product(price, after / before);

/** Splits an amount in proportion to the weights, to the cent, so that the parts add up to it. */
export function shareOut(amount: number, weights: readonly number[]): number[] {
  const sum = weights.reduce((total, weight) => total.plus(weight), new Big(0));
  let weightSoFar = new Big(0);
  let shared = new Big(0);
  return weights.map((weight, index) => {
    weightSoFar = weightSoFar.plus(weight);
    // if all weights are 0, the last part is the whole amount
    const fraction = sum.eq(0) ? new Big(index === weights.length - 1 ? 1 : 0) : weightSoFar.div(sum);
    const share = toCent(fraction.times(amount).minus(shared));
    shared = shared.plus(share);
    return share;
  });
}

const rounded = (value: Big) => Number(value.toFixed(4));
