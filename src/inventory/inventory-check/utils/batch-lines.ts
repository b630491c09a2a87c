import type { GoodsInfo } from "@/data/goods/goods-info";
import { add, splitPieces, toPieces } from "@/data/goods/quantities";
import { type BookStock, CheckTaskGoodItem, withBooks, withLines } from "../data/check-task-good-item";

export const hasBookStock = ({ beforePackageCount, beforePieceCount }: CheckTaskGoodItem): boolean =>
  !!(beforePackageCount || beforePieceCount);

/** A line for all batches of a goods together. */
export function wholeLine(goods: GoodsInfo | undefined, batches: readonly BookStock[]): CheckTaskGoodItem {
  const { isChineseMedicine, pieceNum } = goods ?? {};
  const sum = (countOf: (batch: BookStock) => [packages?: number, pieces?: number]) =>
    add(...batches.map((batch) => toPieces(...countOf(batch), pieceNum)));
  const pieces = sum(({ packageCount, pieceCount }) => [packageCount, pieceCount]);
  return CheckTaskGoodItem.of(goods, {
    ...(isChineseMedicine ? { pieceCount: pieces } : splitPieces(pieces, pieceNum)),
    lockingPieceCount: sum(({ lockingPackageCount, lockingPieceCount }) => [lockingPackageCount, lockingPieceCount]),
  });
}

/** The recorded stock of a goods: one line for each batch, or a single line if `lines` count all batches together. */
export function booksOf(
  goods: GoodsInfo,
  batches: readonly BookStock[],
  lines: readonly CheckTaskGoodItem[],
): CheckTaskGoodItem[] {
  return lines.some((line) => line.goods?.id === goods.id && !line.batchId)
    ? [wholeLine(goods, batches)]
    : batches.map((batch) => CheckTaskGoodItem.of(goods, batch));
}

/**
 * The lines for counting a goods: one for each batch, with the counts in `lines`. If all batches were counted together,
 * it is a single line.
 */
export function linesToCount(
  goods: GoodsInfo,
  batches: readonly BookStock[],
  lines: readonly CheckTaskGoodItem[],
): CheckTaskGoodItem[] {
  const books = booksOf(goods, batches, lines);
  const listed = lines.filter((line) => line.goods?.id === goods.id);
  return withLines(books, withBooks(listed, books));
}

/**
 * The line with which to start counting a goods in a part of a full check: all batches together if there are several,
 * otherwise the first batch that isn't counted yet, or the first one.
 */
export function nextLine(
  goods: GoodsInfo,
  batches: readonly BookStock[],
  lines: readonly CheckTaskGoodItem[],
  needsBatch: boolean,
): CheckTaskGoodItem {
  const all = linesToCount(goods, batches, lines);
  if (all.length === 0) return wholeLine(goods, [goods]);
  const counted = all.find((line) => line.isCounted);
  const open = all.filter((line) => !line.isCounted && hasBookStock(line));
  if (!counted && !needsBatch && open.length > 1) return wholeLine(goods, batches);
  return open[0] ?? all.find((line) => !line.isCounted) ?? counted!;
}
