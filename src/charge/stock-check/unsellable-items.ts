import { GoodsType } from "@/data/goods/goods-types";
import { BatchesInsufficientInventory } from "@/data/goods/shortage";
import { ChargeFormItemStatus } from "../data/charge-codes";
import type { ChargeForm, ChargeFormItem, ChargeInvoiceDetailData } from "../data/charge-records";

const { medicine, material, examination, treatment, goods, package: bundle } = GoodsType;
/** Fees and the like can't be taken off sale. */
const kindsOnSale = new Set<GoodsType | undefined>([medicine, material, examination, treatment, goods, bundle]);

/** What is about to be charged and comes from the clinic. */
function pendingItems({ chargeForms = [] }: ChargeInvoiceDetailData): [ChargeForm, ChargeFormItem][] {
  const isPending = ({ checked, status = ChargeFormItemStatus.unCharged, isSelfProvided }: ChargeFormItem) =>
    checked !== false && status === ChargeFormItemStatus.unCharged && !isSelfProvided;
  return chargeForms.flatMap((form) =>
    (form.chargeFormItems ?? []).filter(isPending).map((item): [ChargeForm, ChargeFormItem] => [form, item]),
  );
}

/** What the clinic no longer sells. */
export function disabledItems(sheet: ChargeInvoiceDetailData): ChargeFormItem[] {
  return pendingItems(sheet)
    .map(([, item]) => item)
    .filter((item) => kindsOnSale.has(item.productType) && (!item.productInfo || item.goodsInfo?.disableSell === 1));
}

export interface ShortItem {
  item: ChargeFormItem;
  /** what is left */
  tips: string;
}

/** What there isn't enough of. */
export function shortItems(sheet: ChargeInvoiceDetailData): ShortItem[] {
  return pendingItems(sheet).flatMap(([form, item]) => {
    const { stockEnough, tips = "" } = item.stockInfo(form.pharmacyType);
    return stockEnough || item.isFamilyDoctorSign ? [] : { item, tips };
  });
}

/**
 * What the batches don't cover now, though each line alone seemed to fit: the stock that a line knows is as old as the
 * sheet, and lines of the same goods share it.
 */
export async function batchShortages(sheet: ChargeInvoiceDetailData): Promise<{ name: string; tips: string }[]> {
  const needQueryStockGoods = pendingItems(sheet).flatMap(([form, item]) => {
    const { goodsInfo, unit, unitCount, doseCount, pharmacyNo } = item;
    const isFromShelf = form.isLocalPharmacy && !form.isAirPharmacy && !item.isPackage;
    const isNamed = !item.stockInfo(form.pharmacyType).stockEnough;
    return goodsInfo && isFromShelf && !isNamed ? { goodsInfo, unit, unitCount, doseCount, pharmacyNo } : [];
  });
  const rows = await BatchesInsufficientInventory.batchInsufficientList({ type: "charge", needQueryStockGoods });
  return rows.map(({ name = "", tips = "" }) => ({ name, tips }));
}
