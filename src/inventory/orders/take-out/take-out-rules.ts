import { TimeUtils } from "@/common-base-module/time-utils";
import type { GoodsBatchInfo } from "@/data/goods/goods-batch-info";
import type { GoodsInfo } from "@/data/goods/goods-info";
import { stockText } from "@/data/goods/goods-stock";
import { add, type PackagesAndPieces, splitPieces, toPieces } from "@/data/goods/quantities";
import { isSameBatch } from "../data/same-batch";

export const noBatch = "不指定批次";

export type Counts = Partial<PackagesAndPieces>;

/** An entered quantity with its unit. */
export interface UnitCount {
  unit: string;
  count: number | undefined;
}

export const piecesOf = (goods: GoodsInfo, { packageCount, pieceCount }: Counts): number =>
  toPieces(packageCount, pieceCount, goods.pieceNum);

export const piecesOfAll = (goods: GoodsInfo, all: readonly Counts[]): number =>
  add(...all.map((counts) => piecesOf(goods, counts)));

export const inUnits = (goods: GoodsInfo, pieces: number): PackagesAndPieces =>
  goods.isChineseMedicine ? { packageCount: 0, pieceCount: pieces } : splitPieces(pieces, goods.pieceNum);

export const piecesText = (goods: GoodsInfo, pieces: number): string => stockText(goods, inUnits(goods, pieces));

export const isPackageUnit = (goods: GoodsInfo, unit: string) => !goods.isChineseMedicine && unit === goods.packageUnit;

/** The quantity in one unit. Packages with additional pieces are converted to pieces, so that nothing is hidden. */
export function unitCountOf(goods: GoodsInfo, counts: Counts): UnitCount {
  const [firstUnit = ""] = goods.canUseUnits;
  if (counts.pieceCount) return { unit: goods.pieceUnit ?? firstUnit, count: piecesOf(goods, counts) };
  return { unit: firstUnit, count: counts.packageCount || undefined };
}

export const countsOf = (goods: GoodsInfo, { unit, count = 0 }: UnitCount): PackagesAndPieces =>
  isPackageUnit(goods, unit) ? { packageCount: count, pieceCount: 0 } : { packageCount: 0, pieceCount: count };

/** The pieces that can be taken out. Expired goods only count if their batch is chosen. */
export function availablePieces(goods: GoodsInfo, batches: readonly GoodsBatchInfo[], batchId?: string): number {
  if (!batchId)
    return add(
      ...batches.map((batch) => Math.max(0, toPieces(batch.stockPackageCount, batch.stockPieceCount, goods.pieceNum))),
    );
  const { typeId, pieceNum } = goods;
  // a batch can be in several store rooms
  const parts = batches.filter((batch) => isSameBatch(batch.batchId, batchId));
  return add(
    ...parts.map((part) =>
      toPieces(part.comprehensiveOutPackageCount(typeId), part.comprehensiveOutPieceCount(typeId), pieceNum),
    ),
  );
}

/** The details by which users tell batches apart. */
interface BatchMarks {
  batchNo?: string;
  expiryDate?: Date;
}

export function batchFacts({ batchNo, expiryDate }: BatchMarks): string[] {
  const expiry =
    expiryDate && `效期${TimeUtils.formatDate(expiryDate)}${TimeUtils.isExpired(expiryDate) ? "（已过期）" : ""}`;
  return [batchNo && `批号${batchNo}`, expiry].filter((fact): fact is string => !!fact);
}

/** Describes the batches of a line. If there are several, only their numbers and quantities are shown. */
export function originFacts(goods: GoodsInfo | undefined, batches: readonly (Counts & BatchMarks)[]): string[] {
  if (!goods || batches.length < 2) return batches.flatMap(batchFacts);
  return batches.map((batch) => `${batch.batchNo ? `批号${batch.batchNo}` : "无批号"}：${stockText(goods, batch)}`);
}
