import Big from "big.js";
import { session } from "@/base-business/session";
import { MemberPriceDiscountType } from "./goods-codes";
import type { GoodsInfo } from "./goods-info";
import type { GoodsMultiPriceView } from "./goods-records";
import { multiply } from "./quantities";

export const discounted = (price: number | undefined, discount: number | undefined, decimals = 2): number =>
  new Big(multiply(price, discount)).round(decimals).toNumber();

/** The price that members get a discount on. Herbs have no packages, so theirs is per gram. */
export const retailPriceOf = ({ packagePrice, piecePrice, isChineseMedicine }: GoodsInfo): number | undefined =>
  isChineseMedicine ? (piecePrice ?? packagePrice) : packagePrice;

/** Updates what members pay with a discount of the goods' own, if its retail price is no longer `former`. */
export function followRetailPrice(goods: GoodsInfo, former: number | undefined): void {
  const retailPrice = retailPriceOf(goods);
  if (retailPrice === former) return;
  for (const price of goods.multiPriceList ?? []) {
    if (price.discountType !== MemberPriceDiscountType.Discount || isOfHeadOffice(price)) continue;
    price.packagePrice = discounted(retailPrice, price.discountValue);
    if (price.piecePrice != null) price.piecePrice = discounted(goods.piecePrice, price.discountValue);
  }
}

/** Whether a branch finds the price of its head office beside its own. */
export const isOfHeadOffice = ({ ownType }: GoodsMultiPriceView): boolean =>
  ownType === 1 && !!session.clinic?.isChainSubClinic;
