import { add, multiply, subtract } from "@/data/goods/quantities";
import { ChargeFormItemStatus, ChargeInvoiceType, ChargeStatus } from "../data/charge-codes";
import {
  type ChargeForm,
  type ChargeFormItem,
  type ChargeInvoiceDetailData,
  ChargeSheetSummary,
} from "../data/charge-records";

// Prices that a cashier requests instead of the service's.

/** Removes the price requested for the whole sheet, which doesn't apply after a part has a new price. */
export function forgetTotal({ chargeSheetSummary }: ChargeInvoiceDetailData): void {
  if (chargeSheetSummary) chargeSheetSummary.expectedTotalPrice__ = undefined;
}

/** Requests a price for a line. Only the last request for each line applies. */
export function wishForItem(
  sheet: ChargeInvoiceDetailData,
  item: ChargeFormItem,
  wish: { unitPrice: number } | { totalPrice: number | undefined },
): void {
  item.expectedUnitPrice = "unitPrice" in wish ? wish.unitPrice : undefined;
  item.expectedTotalPrice = "totalPrice" in wish ? wish.totalPrice : undefined;
  item.expectedTotalPriceRatio = undefined;
  forgetTotal(sheet);
}

export function wishForForm(sheet: ChargeInvoiceDetailData, form: ChargeForm, price: number): void {
  form.expectedTotalPrice = price;
  form.expectedPriceFlag = undefined;
  forgetTotal(sheet);
}

/** Requests a price for the whole sheet. Prices requested for lines are kept. */
export function wishForSheet(sheet: ChargeInvoiceDetailData, price: number): void {
  sheet.chargeSheetSummary ??= new ChargeSheetSummary();
  sheet.chargeSheetSummary.expectedTotalPrice__ = price;
}

/** Requests the price that the sheet had before the total was bargained. */
export function foldAdjustment({ chargeSheetSummary: summary }: ChargeInvoiceDetailData): void {
  if (!summary) return;
  const target = summary.expectedTotalPrice__ ?? summary.needPayFee ?? 0;
  summary.expectedTotalPrice__ = subtract(target, summary.draftAdjustmentFee);
  summary.draftAdjustmentFee = undefined;
}

/** Marks everything on a sale as chosen. */
export function retailChargeFillChecked({
  status,
  type,
  localDraftId,
  chargeForms = [],
}: ChargeInvoiceDetailData): void {
  const isSale = type === ChargeInvoiceType.retail || type === ChargeInvoiceType.therapy || !!localDraftId;
  const isOpen = !status || status === ChargeStatus.draft;
  if (!isSale || !isOpen) return;
  for (const item of chargeForms.flatMap(({ chargeFormItems = [] }) => chargeFormItems)) {
    if (!item.status) item.checked = true;
  }
}

/** Whether a line is unpaid and its price can be bargained. */
export const isNegotiable = ({ isCanAdjustment, status }: ChargeFormItem): boolean =>
  !!isCanAdjustment && (status ?? ChargeFormItemStatus.unCharged) === ChargeFormItemStatus.unCharged;

/** By how much discounts and the clinic's rounding change the regular total. */
export function reductionOf({ chargeSheetSummary }: ChargeInvoiceDetailData): number {
  const { totalFee, afterRoundingDiscountedTotalFee = totalFee } = chargeSheetSummary ?? {};
  return subtract(afterRoundingDiscountedTotalFee, totalFee);
}

/** What the clinic has paid for the goods that are charged; nothing when that isn't known. */
export function costOf({ chargeForms = [] }: ChargeInvoiceDetailData): number | undefined {
  const items = chargeForms.flatMap(({ chargeFormItems = [] }) => chargeFormItems);
  const costs = items.filter(({ checked, isSelfProvided }) => checked !== false && !isSelfProvided).map(costOfItem);
  return costs.some((cost) => cost !== undefined) ? add(...costs) : undefined;
}

function costOfItem({
  goodsInfo,
  pharmacyNo,
  unitCount,
  doseCount,
  useDismounting,
}: ChargeFormItem): number | undefined {
  const stocks = goodsInfo?.pharmacyGoodsStockList ?? [];
  const { lastPackageCostPrice } = stocks.find((stock) => stock.pharmacyNo === pharmacyNo) ?? stocks[0] ?? {};
  if (lastPackageCostPrice === undefined) return undefined;
  const cost = multiply(lastPackageCostPrice, unitCount ?? 0, doseCount ?? 1);
  return useDismounting ? cost / (goodsInfo?.pieceNum || 1) : cost;
}

/** The gross profit in percent of the revenue. */
export function calculateGrossProfitRate(revenue = 0, cost = 0): number {
  if (revenue === 0 || cost >= revenue) return 0;
  return Number((((revenue - cost) / revenue) * 100).toFixed(2));
}
