import { listOnTopOf, onTopOf } from "@/common-base-module/merge";
import type { GoodsInfo } from "./goods-info";
import type { GoodsMultiPriceView } from "./goods-records";
import { followRetailPrice, isOfHeadOffice, retailPriceOf } from "./member-discounts";
import { derivedPiecePrice } from "./piece-price";

/**
 * An edited goods with what colleagues have stored since it was opened. In lists such as the prices of the member
 * levels, only the entries that its user has changed are his.
 */
export function mergedGoods(stored: GoodsInfo, edited: GoodsInfo, opened: GoodsInfo): GoodsInfo {
  const goods = onTopOf(stored, edited, opened);
  const merge = (name: keyof GoodsInfo, ...identity: [keyOf: (entry: any) => unknown, contentOf?: typeof termsOf]) => {
    const [theirs = [], mine, former = []] = [stored, edited, opened].map((one) => one[name] as any[] | undefined);
    if (mine) Object.assign(goods, { [name]: listOnTopOf(theirs, mine, former, ...identity) });
  };
  merge("multiPriceList", (price) => `${price.memberTypeId} ${isOfHeadOffice(price)}`, termsOf);
  merge("goodsTagList", ({ tagId }) => tagId);
  merge("goodsTagIdList", (id) => id);
  // it was calculated for a package of another price or size
  const isCalculated = (one: GoodsInfo) =>
    one.piecePrice === goods.piecePrice && one.piecePrice === derivedPiecePrice(one);
  const hasPiecePrice = goods.piecePrice !== undefined && !goods.isChineseMedicine;
  if (hasPiecePrice && [stored, edited].some(isCalculated)) goods.piecePrice = derivedPiecePrice(goods);
  followRetailPrice(goods, retailPriceOf(opened));
  return goods;
}

/** What is set for a member level; the price follows from it. */
const termsOf = ({ discountType, discountValue }: GoodsMultiPriceView) => [discountType, discountValue];
