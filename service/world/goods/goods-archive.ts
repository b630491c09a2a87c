import Big from "big.js";
import { SubClinicPricePriceMode } from "../../../src/data/goods/goods-codes";
import { multiply } from "../../../src/data/goods/quantities";
import type { Json } from "../../http";
import { toCent } from "../../money";

// Calculates the members of a goods that don't come from the client.

const specMembers = [
  ...["medicineDosageNum", "medicineDosageUnit", "componentContentNum", "componentContentUnit"],
  ...["materialSpec", "extendSpec", "pieceNum", "pieceUnit", "packageUnit"],
];

/** The specification as a text, like 1ml:0.5mg*8支/盒. Herbs have none, because they have no packages. */
function specText(goods: Json): string | undefined {
  const { pieceNum, pieceUnit, packageUnit } = goods;
  if (!packageUnit) return undefined;
  const amounts = [
    goods.medicineDosageNum && `${goods.medicineDosageNum}${goods.medicineDosageUnit ?? ""}`,
    goods.componentContentNum && `${goods.componentContentNum}${goods.componentContentUnit ?? ""}`,
  ];
  const piece = goods.materialSpec || amounts.filter(Boolean).join(":");
  const pieces = pieceUnit && pieceUnit !== packageUnit && `${pieceNum}${pieceUnit}`;
  return [[piece, pieces].filter(Boolean).join("*"), packageUnit].filter(Boolean).join("/");
}

/** The members that the service calculates itself when a goods is saved. */
export function derivedMembers(goods: Json, known: Json | undefined): Json {
  const isChanged = (member: string) => goods[member] !== known?.[member];
  return {
    ...(specMembers.some(isChanged) && { displaySpec: specText(goods) }),
    ...(isChanged("manufacturerFull") && { manufacturer: goods.manufacturerFull }),
    gspModifyStatus: known?.gspModifyStatus,
  };
}

const priceMembers = [
  ...["packagePrice", "piecePrice", "dismounting", "priceMakeupPercent", "multiPriceList"],
  ...["defaultInOutTax", "inTaxRat", "outTaxRat"],
];

/** A goods with the prices of a record, from somebody who may change nothing else. */
export const withPricesOf = (record: Json, known: Json): Json => ({
  ...known,
  ...Object.fromEntries(priceMembers.map((member) => [member, record[member]])),
});

export const piecePriceOf = (packagePrice: number, pieceNum: number): number =>
  toCent(new Big(packagePrice).div(pieceNum));

export const isPricedByMarkup = ({ priceType }: Json): boolean => priceType === SubClinicPricePriceMode.purchaseMarkup;

/** The prices of a goods that is sold at its cost plus a percentage; empty for all others. */
export function markupPrices(goods: Json, packageCostPrice: number): Json {
  if (!isPricedByMarkup(goods)) return {};
  const price = multiply(packageCostPrice, 100 + Number(goods.priceMakeupPercent ?? 0), 0.01);
  if (!goods.packageUnit) return { packagePrice: undefined, piecePrice: price };
  const packagePrice = toCent(new Big(price));
  return { packagePrice, piecePrice: piecePriceOf(packagePrice, goods.pieceNum) };
}
