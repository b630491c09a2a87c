import type { GoodsInfo } from "@/data/goods/goods-info";
import { add, splitPieces, toPieces } from "@/data/goods/quantities";
import { type BookStock, CheckTaskGoodItem, withBooks, withLines } from "../data/check-task-good-item";

export const hasBookStock = ({ beforePackageCount, beforePieceCount }: CheckTaskGoodItem): boolean =>
  !!(beforePackageCount || beforePieceCount);

/** A line for all batches of a goods together. */
export function wholeLine(goods: GoodsInfo | undefined, batches: readonly BookStock[]): CheckTaskGoodItem {
  const pieces = add(
    ...batches.map(({ packageCount, pieceCount }) => toPieces(packageCount, pieceCount, goods?.pieceNum)),
  );
  return CheckTaskGoodItem.of(
    goods,
    goods?.isChineseMedicine ? { pieceCount: pieces } : splitPieces(pieces, goods?.pieceNum),
  );
}

/** The books of a goods batch by batch, or in one line where `lines` have counted it as a whole. */
export function booksOf(
  goods: GoodsInfo,
  batches: readonly BookStock[],
  lines: readonly CheckTaskGoodItem[],
): CheckTaskGoodItem[] {
  return lines.some((line) => line.goods?.id === goods.id && !line.batchId)
    ? [wholeLine(goods, batches)]
    : batches.map((batch) => CheckTaskGoodItem.of(goods, batch));
}

/** A line for each batch of a goods, with what `lines` have counted of it. What was counted as a whole stays one line. */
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
 * With which line the count of a goods begins in a part of a full check: the goods as a whole where it has several
 * batches, else a batch that isn't counted yet, else the first that is.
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
