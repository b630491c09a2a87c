import { session } from "@/base-business/session";
import type { PrescriptionFormItem } from "./prescription-form-item";

/** One of the three. */
export interface PriceWish {
  unitPrice?: number;
  totalPrice?: number;
  /** 0.9 asks for 90 % of the price */
  ratio?: number;
}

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
