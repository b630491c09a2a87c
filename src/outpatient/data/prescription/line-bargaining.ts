import { session } from "@/base-business/session";
import type { PrescriptionFormItem } from "./prescription-form-item";

/** A requested price; only one of the members is set. */
export interface PriceWish {
  unitPrice?: number | undefined;
  totalPrice?: number | undefined;
  /** 0.9 requests 90 % of the price */
  ratio?: number | undefined;
}

/**
 * The price requested for a line. `expectedUnitPrice` only counts if it was really requested, because it can also be
 * the result of another request.
 */
export const wishOf = (line: PrescriptionFormItem): PriceWish => ({
  unitPrice: line.isUnitPriceChanged ? line.expectedUnitPrice : undefined,
  totalPrice: line.expectedTotalPrice,
  ratio: line.expectedTotalPriceRatio,
});

export const isSameWish = (one: PriceWish, other: PriceWish): boolean =>
  one.unitPrice === other.unitPrice && one.totalPrice === other.totalPrice && one.ratio === other.ratio;

/**
 * Requests another price for a line, and records the employee. It replaces an earlier request; an empty `PriceWish`
 * removes it. The service calculates the resulting prices.
 */
export function expectPrice(line: PrescriptionFormItem, { unitPrice, totalPrice, ratio }: PriceWish): void {
  line.expectedUnitPrice = unitPrice;
  line.expectedTotalPrice = totalPrice;
  line.expectedTotalPriceRatio = ratio;
  line.isUnitPriceChanged = unitPrice === undefined ? 0 : 1;
  line.isTotalPriceChanged = totalPrice === undefined && ratio === undefined ? 0 : 1;
  line.unitAdjustmentFeeLastModifiedBy = session.employeeId;
  // remove the outdated values, which would be shown until the service has answered
  if (ratio !== undefined) line.totalPrice = undefined;
  if (totalPrice !== undefined) line.totalPriceRatio = undefined;
}
