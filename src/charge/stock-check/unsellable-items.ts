import { assignPresent } from "@/common-base-module/merge";
import { GoodsAgent } from "@/data/goods/goods-agent";
import { needsNoStock } from "@/data/goods/goods-stock";
import { GoodsType } from "@/data/goods/goods-types";
import { BatchesInsufficientInventory } from "@/data/goods/shortage";
import { ChargeFormItemStatus } from "../data/charge-codes";
import type { ChargeForm, ChargeFormItem, ChargeInvoiceDetailData } from "../data/charge-records";

const { medicine, material, examination, treatment, goods, package: bundle } = GoodsType;
/** The kinds of goods that a clinic can stop selling, unlike fees. */
const kindsOnSale = new Set<GoodsType | undefined>([medicine, material, examination, treatment, goods, bundle]);

/** What is about to be charged and comes from the clinic. */
function pendingItems({ chargeForms = [] }: ChargeInvoiceDetailData): [ChargeForm, ChargeFormItem][] {
  const isPending = ({ checked, status = ChargeFormItemStatus.unCharged, isSelfProvided }: ChargeFormItem) =>
    checked !== false && status === ChargeFormItemStatus.unCharged && !isSelfProvided;
  return chargeForms.flatMap((form) =>
    (form.chargeFormItems ?? []).filter(isPending).map((item): [ChargeForm, ChargeFormItem] => [form, item]),
  );
}

/** The lines know the goods of the time when they were written: their stock, box and price may have changed since then. */
export async function refreshGoods(sheet: ChargeInvoiceDetailData): Promise<void> {
  const lines = pendingItems(sheet).flatMap(([form, item]) => {
    const { goodsInfo } = item;
    const isFromShelf = form.isLocalPharmacy && !form.isAirPharmacy;
    return goodsInfo?.id && isFromShelf && !needsNoStock(goodsInfo) ? { item, goodsInfo } : [];
  });
  if (lines.length === 0) return;
  const goodsIds = [...new Set(lines.map(({ goodsInfo }) => goodsInfo.id!))];
  const known = await GoodsAgent.searchGoodsByIds({ goodsIds });
  for (const { item, goodsInfo } of lines) {
    const now = known.find(({ id }) => id === goodsInfo.id);
    // a formula that comes back from its editor may have another pharmacy by now
    if (!now || item.goodsInfo !== goodsInfo) continue;
    const { keyId } = goodsInfo;
    // a goods that is on sale again may just lack the mark
    Object.assign(assignPresent(goodsInfo, now), { keyId, disableSell: now.disableSell });
    if (now.pharmacyGoodsStockList && item.pharmacyNo !== undefined) item.resetStockByPharmacyNo();
  }
}

/** The lines that the clinic doesn't sell any more. */
export function disabledItems(sheet: ChargeInvoiceDetailData): ChargeFormItem[] {
  return pendingItems(sheet)
    .map(([, item]) => item)
    .filter((item) => kindsOnSale.has(item.productType) && (!item.productInfo || item.goodsInfo?.disableSell === 1));
}

export interface ShortItem {
  item: ChargeFormItem;
  /** how much is left */
  tips: string;
}

/** The lines of which there isn't enough in stock. */
export function shortItems(sheet: ChargeInvoiceDetailData): ShortItem[] {
  return pendingItems(sheet).flatMap(([form, item]) => {
    const { stockEnough, tips = "" } = item.stockInfo(form.pharmacyType);
    return stockEnough || item.isFamilyDoctorSign ? [] : { item, tips };
  });
}

/**
 * Checks the current batches for goods that run short although each line seemed possible. That happens if the stock has
 * changed since the sheet was loaded, or if several lines have the same goods.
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
