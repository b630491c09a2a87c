import { session } from "@/base-business/session";
import type { PrescriptionFormItem } from "./prescription-form-item";

/** One of the three. */
export interface PriceWish {
  unitPrice?: number | undefined;
  totalPrice?: number | undefined;
  /** 0.9 asks for 90 % of the price */
  ratio?: number | undefined;
}

/** What is asked for on a line. A unit price is also noted where it is only the one that was reached. */
export const wishOf = (line: PrescriptionFormItem): PriceWish => ({
  unitPrice: line.isUnitPriceChanged ? line.expectedUnitPrice : undefined,
  totalPrice: line.expectedTotalPrice,
  ratio: line.expectedTotalPriceRatio,
});

export const isSameWish = (one: PriceWish, other: PriceWish): boolean =>
  one.unitPrice === other.unitPrice && one.totalPrice === other.totalPrice && one.ratio === other.ratio;

/**
 * Asks for another price of a line, in the name of who is signed in. It takes the place of what was asked for before; an
 * empty wish only takes that back. The service works out what follows.
 */
export function expectPrice(line: PrescriptionFormItem, { unitPrice, totalPrice, ratio }: PriceWish): void {
  line.expectedUnitPrice = unitPrice;
  line.expectedTotalPrice = totalPrice;
  line.expectedTotalPriceRatio = ratio;
  line.isUnitPriceChanged = unitPrice === undefined ? 0 : 1;
  line.isTotalPriceChanged = totalPrice === undefined && ratio === undefined ? 0 : 1;
  line.unitAdjustmentFeeLastModifiedBy = session.employeeId;
  // no longer true, and shown until the service has answered
  if (ratio !== undefined) line.totalPrice = undefined;
  if (totalPrice !== undefined) line.totalPriceRatio = undefined;
}
