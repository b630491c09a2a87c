import { add, multiply } from "@/data/goods/quantities";
import type { PrescriptionFormItem } from "./prescription-form-item";

/** Lines and groups of lines. */
export type Lines = readonly (PrescriptionFormItem | Lines | undefined)[];

const isGroup = (entry: PrescriptionFormItem | Lines): entry is Lines => Array.isArray(entry);

/** The sum of the lines, calculated on this device. Medicine that the patient brings himself costs nothing. */
export function _localTotalPrice(items: Lines = []): number {
  return add(...items.map((entry) => (entry ? (isGroup(entry) ? _localTotalPrice(entry) : linePrice(entry)) : 0)));
}

function linePrice(item: PrescriptionFormItem): number {
  const { unitCount, unitPrice, totalPrice, fractionPrice, isSelfProvided } = item;
  if (unitCount == null || unitPrice == null || isSelfProvided) return 0;
  return totalPrice ?? add(multiply(unitCount, unitPrice), fractionPrice);
}

export function _localTotalCount(items: Lines = []): number {
  return items.reduce<number>((count, entry) => {
    if (!entry) return count;
    return count + (isGroup(entry) ? _localTotalCount(entry) : 1);
  }, 0);
}
