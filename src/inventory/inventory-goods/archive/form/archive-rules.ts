import { KIVUtils } from "@/base-ui/utils/kiv-utils";
import type { GoodsFeeTypeListItem } from "@/data/goods/goods-agent";
import type { GoodsInfo } from "@/data/goods/goods-info";
import type { InventoryClinicConfig } from "@/data/goods/inventory-clinic-config";
import { isPricedByMarkup } from "../../price/goods-price-utils";

/** Changed members of a goods. Members with the value undefined are cleared. */
export type GoodsChanges = { [Member in keyof GoodsInfo]?: GoodsInfo[Member] | undefined };

/** The names of the members that can hold such a value. */
export type MemberOf<Value> = { [M in keyof GoodsInfo]-?: Value extends GoodsInfo[M] ? M : never }[keyof GoodsInfo];

export type TaxRates = NonNullable<InventoryClinicConfig["inOutTaxList"]>;

/** `specType`: how the contents of a piece are told. */
export enum SpecType {
  dose = 0,
  volume = 1,
}
export const specifications = ["按剂量", "按容量和成分含量"];

/** Goods that the clinic only uses itself have no price. */
export const isForSale = (goods: GoodsInfo): boolean => !goods.isMaterialLogistics && !goods.isMaterialFixedAssets;

export const isInsurable = (goods: GoodsInfo): boolean => isForSale(goods) && !goods.isGoods;

/** Materials and other articles have one name and a specification as text; medicines have two names and a dose. */
export const isArticle = (goods: GoodsInfo): boolean => goods.isMaterial || goods.isGoods || goods.isGlasses;

/** The price of a piece, rounded to cents. If it can't be calculated, it stays as it is. */
export function twoDecimalPiecePrice({ packagePrice, pieceNum = 0, piecePrice }: GoodsInfo): number | undefined {
  return packagePrice != null && pieceNum > 0 ? Math.round((packagePrice / pieceNum) * 100) / 100 : piecePrice;
}

/** The prices that follow from the cost of one `unit`, if the goods is sold at its cost plus a percentage. */
export function pricesFromCost(goods: GoodsInfo, cost: number | undefined, unit: string | undefined): GoodsChanges {
  if (!isPricedByMarkup(goods) || cost === undefined) return {};
  const toMoney = (amount: number) => Number(KIVUtils.paddingMoney(amount));
  const { priceMakeupPercent = 0, dismounting, pieceNum = 1, pieceUnit, packageUnit } = goods;
  const markup = 1 + priceMakeupPercent / 100;
  // the price of herbs is per gram, but their cost may be per kilogram
  if (goods.isChineseMedicine) return { piecePrice: toMoney((cost * markup) / (unit === pieceUnit ? 1 : 1000)) };
  const isPiece = unit === pieceUnit && unit !== packageUnit;
  const packagePrice = toMoney(cost * markup * (isPiece ? pieceNum : 1));
  return { packagePrice, ...(!!dismounting && pieceNum > 0 && { piecePrice: toMoney(packagePrice / pieceNum) }) };
}

/** The tax rates of the goods' type, if the goods uses these. */
export function defaultTaxRates({ defaultInOutTax, typeId }: GoodsInfo, rates: TaxRates): GoodsChanges {
  if (defaultInOutTax !== 1 || !typeId) return {};
  const { inTaxRat = 0, outTaxRat = 0 } = rates.find((rate) => Number(rate.typeId) === typeId) ?? {};
  return { inTaxRat, outTaxRat };
}

function defaultFeeTypeName(goods: GoodsInfo): string | undefined {
  if (goods.isWesternMedicine) return "西药费";
  if (goods.isMedicineChinesePiece || goods.isMedicineChineseGranule) return "中药费";
  if (goods.isChineseWesternMedicine) return "中成药费";
  return goods.isMaterial || goods.isGoods ? "卫生材料费" : undefined;
}

/** The usual fee type of a goods. Empty if the clinic doesn't have it. */
export function defaultFeeType(goods: GoodsInfo, feeTypes: GoodsFeeTypeListItem[]): GoodsChanges {
  const feeType = feeTypes.find(({ name }) => name === defaultFeeTypeName(goods));
  return feeType ? { feeTypeId: feeType.feeTypeId, feeTypeName: feeType.name } : {};
}
