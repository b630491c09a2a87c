import Big from "big.js";
import type { GoodsInfo } from "./goods-info";

/** The price of a piece, calculated from the package; undefined if it can't be calculated. */
export function derivedPiecePrice({ packagePrice, pieceNum }: GoodsInfo, decimals = 2): number | undefined {
  if (!Number.isFinite(packagePrice) || !pieceNum) return undefined;
  return new Big(packagePrice!).div(pieceNum).round(decimals).toNumber();
}
