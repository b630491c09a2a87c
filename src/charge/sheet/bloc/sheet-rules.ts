import { canExist, multiply } from "@/data/goods/quantities";
import type { MedicineBatchInfoList } from "@/outpatient/data/sheet-records";
import { ChargeFormItemStatus } from "../../data/charge-codes";
import type { ChargeForm, ChargeFormItem, ChargeInvoiceDetailData } from "../../data/charge-records";

// Rules for the lines of a charge sheet.

const { charged, partRefund, chargeBack } = ChargeFormItemStatus;

/** Whether a line can be refunded, in money or to the card that has paid it. */
const isRefundable = ({ status, canRefundUnitCount = 0, canRefundDeductCount = 0 }: ChargeFormItem): boolean =>
  (status === charged || status === partRefund) && (canRefundUnitCount > 0 || canRefundDeductCount > 0);

/** Whether anything on the sheet can still be refunded. */
export function judgeHasNeedRefund({ chargeSheetSummary, chargeForms = [] }: ChargeInvoiceDetailData): boolean {
  if (chargeSheetSummary?.owedRefundFee !== 0) return true;
  // an amount added by bargaining is refunded separately from the lines
  if ((chargeSheetSummary.netAdjustmentFee ?? 0) > 0) return true;
  const items = itemsOf({ chargeForms });
  return items.some(({ status }) => status !== chargeBack) ? items.some(isRefundable) : true;
}

/** Removes lines with the amount 0, except on a sale on hold. Answers whether there were any. */
export function removeZeroCountItems(sheet: ChargeInvoiceDetailData): boolean {
  if (sheet.isNetworkDraft) return false;
  return removeItems(
    sheet,
    // fees may have no count at all
    ({ status, unitCount = 1, doseCount = 1 }, form) =>
      !status && !form.isAirPharmacy && !(multiply(unitCount, doseCount) > 0),
  );
}

/** Removes lines, and forms that have none left. */
export function removeItems(
  sheet: ChargeInvoiceDetailData,
  isRemoved: (item: ChargeFormItem, form: ChargeForm) => boolean,
): boolean {
  let removed = 0;
  for (const form of sheet.chargeForms ?? []) {
    const items = form.chargeFormItems ?? [];
    form.chargeFormItems = items.filter((item) => !isRemoved(item, form));
    removed += items.length - form.chargeFormItems.length;
  }
  sheet.chargeForms = sheet.chargeForms?.filter(({ chargeFormItems }) => chargeFormItems?.length);
  return removed > 0;
}

const itemsOf = ({ chargeForms = [] }: Pick<ChargeInvoiceDetailData, "chargeForms">): ChargeFormItem[] =>
  chargeForms.flatMap(({ chargeFormItems = [] }) => chargeFormItems);

const amountKey = (item: ChargeFormItem): string => [item.compareKey(), item.unitCount, item.displayUnit].join();

/**
 * The amounts that the service has sent. They are always accepted, because doctors may order what can't be sold, such
 * as half an ampoule.
 */
export const knownAmounts = (sheet: ChargeInvoiceDetailData): ReadonlySet<string> =>
  new Set(itemsOf(sheet).flatMap((item) => (item.id ? amountKey(item) : [])));

/** The first line whose amount isn't possible in its unit, which may have been changed after typing. */
export const firstImpossible = (
  sheet: ChargeInvoiceDetailData,
  known: ReadonlySet<string>,
): ChargeFormItem | undefined =>
  itemsOf(sheet).find((item) => {
    const { status, goodsInfo: goods, displayUnit: unit, unitCount = 0 } = item;
    return !status && goods && !canExist(unitCount, { unit, goods }) && !known.has(amountKey(item));
  });

/** What can be carried out, the parts of package deals by themselves. */
const treatmentsOf = (items: readonly ChargeFormItem[]): ChargeFormItem[] =>
  items.flatMap((item) => [item, ...(item.composeChildren ?? [])]).filter(({ id }) => id);

/** How often the nurses have carried out each line, by its id. */
export const executionsOf = (sheet: ChargeInvoiceDetailData): ReadonlyMap<string, number> =>
  new Map(treatmentsOf(itemsOf(sheet)).map(({ id, executedUnitCount = 0 }) => [id!, executedUnitCount]));

/**
 * Notes on an edited sheet what the nurses have carried out since they were `before`. Answers the lines on which they
 * have gone on: undefined for one that isn't on the sheet any more.
 */
export function takeExecutions(
  sheet: ChargeInvoiceDetailData,
  before: ReadonlyMap<string, number>,
  now: ReadonlyMap<string, number>,
): (ChargeFormItem | undefined)[] {
  const news = [...now].filter(([id, count]) => count > (before.get(id) ?? 0));
  return news.map(([id, executedUnitCount]) => {
    const partOf = (item: ChargeFormItem) => treatmentsOf([item]).find((part) => part.id === id);
    const item = itemsOf(sheet).find(partOf);
    if (item) Object.assign(partOf(item)!, { executedUnitCount });
    return item;
  });
}

/** Whether two versions of a sheet charge the same things at the same prices. */
export const chargesTheSame = (one: ChargeInvoiceDetailData, other: ChargeInvoiceDetailData): boolean =>
  contentOf(one) === contentOf(other);

const contentOf = (sheet: ChargeInvoiceDetailData): string =>
  itemsOf(sheet)
    .filter(({ checked }) => checked !== false)
    .map(({ productId, name, unit, unitCount, doseCount = 1, totalPrice }) =>
      [productId ?? name, unit, unitCount, doseCount, totalPrice].join(),
    )
    .sort()
    .join("\n");

/** The batches from which the lines of a form come. */
export function handleBatchInfo({ chargeFormItems = [] }: ChargeForm): MedicineBatchInfoList[] {
  return chargeFormItems.map((item) => ({
    displayName: item.displayName,
    manufacturer: item.manufacturer ?? item.goodsInfo?.manufacturer,
    unit: item.displayUnit,
    count: item.unitCount,
    totalPrice: item.totalPrice,
    specifications: item.goodsInfo?.packageSpec,
    goodsBatchInfoList: item.chargeFormItemBatchInfos ?? [],
  }));
}
