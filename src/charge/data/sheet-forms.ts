/*
 * Groups a sheet's forms or lines by a key, and strips unwanted lines from a sheet. Both groupings
 * share `groupBy` and leave the sheet as it was. Both removals go through `removeItems` and assign
 * new, filtered arrays to the sheet and its forms, so the caller sees the change on the same
 * objects.
 */
import { type ChargeSourceFormType, maxGroupId } from "./charge-codes";
import type { ChargeForm, ChargeFormItem, ChargeInvoiceDetailData } from "./charge-records";
import { isLeftOut } from "./form-preparer";

/**
 * A `Map` keeps keys in the order of their first insertion, and setting a key again doesn't move
 * it. For keys 2, 0, 2 the groups are therefore 2, then 0, with entries in list order.
 */
function groupBy<K, T>(list: readonly T[], keyOf: (entry: T) => K): Map<K, T[]> {
  const groups = new Map<K, T[]>();
  for (const entry of list) groups.set(keyOf(entry), [...(groups.get(keyOf(entry)) ?? []), entry]);
  return groups;
}

export function splitToGroupByGroupId(items: readonly ChargeFormItem[]): Map<number, ChargeFormItem[]> {
  // `??` replaces only a missing id, so group 0 isn't mixed with the ungrouped lines.
  return groupBy(items, ({ groupId }) => groupId ?? maxGroupId);
}

export function groupChargeForms(
  chargeData: ChargeInvoiceDetailData,
): Map<ChargeSourceFormType | undefined, ChargeForm[]> {
  return groupBy(chargeData.chargeForms ?? [], ({ sourceFormType }) => sourceFormType);
}

/** Removes lines that the cashier hasn't chosen, and the processing of such herbs. */
export function removeUnCheckFormItem(invoiceData: ChargeInvoiceDetailData): void {
  const { chargeForms = [] } = invoiceData;
  // Must run before the lines are removed: `isLeftOut` judges each form against the complete list,
  // including forms that are themselves about to go.
  invoiceData.chargeForms = chargeForms.filter((form) => !isLeftOut(form, chargeForms));
  // Only an explicit false counts; a line whose `checked` is missing stays.
  removeItems(invoiceData, ({ checked }) => checked === false);
}

/** Removes lines that the service doesn't know yet. */
export function removeAllLocalAddItems(detailData: ChargeInvoiceDetailData): void {
  removeItems(detailData, ({ localAdd }) => !!localAdd);
}

function removeItems(sheet: ChargeInvoiceDetailData, isRemoved: (item: ChargeFormItem) => boolean): void {
  for (const form of sheet.chargeForms ?? []) {
    form.chargeFormItems = form.chargeFormItems?.filter((item) => !isRemoved(item));
  }
  // Forms without lines go as well, whether they lost them just now or never had a list.
  sheet.chargeForms = sheet.chargeForms?.filter(({ chargeFormItems }) => chargeFormItems?.length);
}
