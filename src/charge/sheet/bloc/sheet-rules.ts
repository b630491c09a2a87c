import { GoodsType } from "@/data/goods/goods-types";
import { canExist, multiply } from "@/data/goods/quantities";
import type { MedicineBatchInfoList } from "@/outpatient/data/consultation-sheet";
import { ChargeFormItemStatus } from "../../data/charge-codes";
import type { ChargeForm, ChargeFormItem, ChargeInvoiceDetailData } from "../../data/charge-records";
import { changeAmount } from "../../data/charge-rules";
import { totalBags } from "../../data/process-rules";
import { processingOf } from "../../utils/processing";

// What follows from the lines of a charge sheet while it is worked on.

const { charged, partRefund, chargeBack } = ChargeFormItemStatus;

/** What a card has paid for comes back to the card. */
const isRefundable = ({ status, canRefundUnitCount = 0, canRefundDeductCount = 0 }: ChargeFormItem): boolean =>
  (status === charged || status === partRefund) && (canRefundUnitCount > 0 || canRefundDeductCount > 0);

/** Whether anything of the sheet can still go back to the patient. */
export function judgeHasNeedRefund({ chargeSheetSummary, chargeForms = [] }: ChargeInvoiceDetailData): boolean {
  if (chargeSheetSummary?.owedRefundFee !== 0) return true;
  // what bargaining had added is refunded apart from the lines
  if ((chargeSheetSummary.netAdjustmentFee ?? 0) > 0) return true;
  const items = itemsOf({ chargeForms });
  return items.some(({ status }) => status !== chargeBack) ? items.some(isRefundable) : true;
}

/** An outside pharmacy charges its work on the form of the herbs. */
export const isHerb = (item: ChargeFormItem): boolean => !item.isDecoction && !item.isDelivery && !item.isIngredient;

/** Takes out what has come to nought; a sale on hold keeps it. Answers whether there was any. */
export function removeZeroCountItems(sheet: ChargeInvoiceDetailData): boolean {
  if (sheet.isNetworkDraft) return false;
  return removeItems(
    sheet,
    // fees may have no count at all
    ({ status, unitCount = 1, doseCount = 1 }, form) =>
      !status && !form.isAirPharmacy && !(multiply(unitCount, doseCount) > 0),
  );
}

/** Forms that are left without lines go with them. */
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

/** The bags into which the herbs are filled follow the doses. Fees are charged once, whatever the doses. */
export function setDoseCount(sheet: ChargeInvoiceDetailData, chargeForm: ChargeForm, doseCount: number): void {
  for (const item of chargeForm.chargeFormItems?.filter(isHerb) ?? []) changeAmount(item, { doseCount });
  const processing = processingOf(sheet, chargeForm);
  // what was bargained for processing was for the herbs of before
  const fee = processing?.getFormItem(GoodsType.decoctionFee);
  if (fee) fee.expectedTotalPrice = undefined;
  const { processBagUnitCount } = processing?.processInfo ?? {};
  if (processBagUnitCount) processing!.processInfo!.totalProcessCount = totalBags(processBagUnitCount, doseCount);
}

const itemsOf = ({ chargeForms = [] }: Pick<ChargeInvoiceDetailData, "chargeForms">): ChargeFormItem[] =>
  chargeForms.flatMap(({ chargeFormItems = [] }) => chargeFormItems);

const amountKey = (item: ChargeFormItem): string => [item.compareKey(), item.unitCount, item.displayUnit].join();

/** What the service knows: doctors order what can't be sold so, half an ampoule for example. */
export const knownAmounts = (sheet: ChargeInvoiceDetailData): ReadonlySet<string> =>
  new Set(itemsOf(sheet).flatMap((item) => (item.id ? amountKey(item) : [])));

/** A unit may have been changed under a count that it can't have. */
export const firstImpossible = (
  sheet: ChargeInvoiceDetailData,
  known: ReadonlySet<string>,
): ChargeFormItem | undefined =>
  itemsOf(sheet).find((item) => {
    const { status, goodsInfo: goods, displayUnit: unit, unitCount = 0 } = item;
    return !status && goods && !canExist(unitCount, { unit, goods }) && !known.has(amountKey(item));
  });

/** Whether two copies of a sheet charge the same for the same. */
export const chargesTheSame = (one: ChargeInvoiceDetailData, other: ChargeInvoiceDetailData): boolean =>
  contentOf(one) === contentOf(other);

const contentOf = (sheet: ChargeInvoiceDetailData): string =>
  itemsOf(sheet)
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
