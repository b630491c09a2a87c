import Big from "big.js";
import { type Json, ServiceError } from "../../http";
import { toCent } from "../../money";

/** What somebody asks for in place of a line's regular price. At most one of the three is in force. */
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
  /** what makes the total of quantity and unit price, which has four decimals at most */
  fractionPrice: number;
  /** of the regular price */
  totalPriceRatio: number;
}

/** What a quantity costs, as bargained. */
export function priceOfLine(regularPrice: number, quantity: number, wish: PriceWish = {}): LinePrice {
  const regular = toCent(new Big(regularPrice).times(quantity));
  const { expectedUnitPrice, expectedTotalPrice, expectedTotalPriceRatio } = wish;
  let unitPrice = regularPrice;
  let totalPrice = regular;
  if (wish.isUnitPriceChanged && isPrice(expectedUnitPrice)) {
    unitPrice = expectedUnitPrice;
    totalPrice = toCent(new Big(unitPrice).times(quantity));
  } else if (wish.isTotalPriceChanged && (isPrice(expectedTotalPrice) || isPrice(expectedTotalPriceRatio))) {
    totalPrice = toCent(expectedTotalPrice ?? new Big(regular).times(expectedTotalPriceRatio!));
    unitPrice = quantity ? rounded(new Big(totalPrice).div(quantity)) : 0;
  }
  return {
    unitPrice,
    totalPrice,
    fractionPrice: new Big(totalPrice).minus(new Big(unitPrice).times(quantity)).toNumber(),
    totalPriceRatio: regular ? rounded(new Big(totalPrice).div(regular)) : 1,
  };
}

/** Whether a price was asked for. Nobody gets money for taking something. */
export function isPrice(price: unknown): price is number {
  if (price === undefined || price === null) return false;
  if (typeof price !== "number" || !(price >= 0)) throw new ServiceError(400, "价格不正确");
  return true;
}

/** What isn't in the catalogue costs what it was set to. */
export function priceSetOn({ sourceUnitPrice, unitPrice }: Json): number {
  const price = sourceUnitPrice ?? unitPrice;
  return isPrice(price) ? price : 0;
}

/** Splits an amount in proportion to the weights, to the cent, so that the parts add up to it. */
export function shareOut(amount: number, weights: readonly number[]): number[] {
  const sum = weights.reduce((total, weight) => total.plus(weight), new Big(0));
  let weightSoFar = new Big(0);
  let shared = new Big(0);
  return weights.map((weight, index) => {
    weightSoFar = weightSoFar.plus(weight);
    // without any weight the last one takes it all
    const fraction = sum.eq(0) ? new Big(index === weights.length - 1 ? 1 : 0) : weightSoFar.div(sum);
    const share = toCent(fraction.times(amount).minus(shared));
    shared = shared.plus(share);
    return share;
  });
}

const rounded = (value: Big) => Number(value.toFixed(4));
