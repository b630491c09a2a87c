import { TimeUtils } from "@/common-base-module/time-utils";
import type { GoodsInfo } from "@/data/goods/goods-info";
import { stockText } from "@/data/goods/goods-stock";
import { add, type PackagesAndPieces, splitPieces, toPieces } from "@/data/goods/quantities";
import type { GoodsBatchInfo } from "../../data/goods-batch-info";
import { isSameBatch } from "../data/same-batch";

export const noBatch = "不指定批次";

export type Counts = Partial<PackagesAndPieces>;

/** A count as it is typed. */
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

/** Packages with loose pieces beside them are told in pieces: nothing of a line is out of sight. */
export function unitCountOf(goods: GoodsInfo, counts: Counts): UnitCount {
  const [firstUnit = ""] = goods.canUseUnits;
  if (counts.pieceCount) return { unit: goods.pieceUnit ?? firstUnit, count: piecesOf(goods, counts) };
  return { unit: firstUnit, count: counts.packageCount || undefined };
}

export const countsOf = (goods: GoodsInfo, { unit, count = 0 }: UnitCount): PackagesAndPieces =>
  isPackageUnit(goods, unit) ? { packageCount: count, pieceCount: 0 } : { packageCount: 0, pieceCount: count };

/** The pieces that can leave: of a batch all that is free; without one nothing that has expired. */
export function availablePieces(goods: GoodsInfo, batches: readonly GoodsBatchInfo[], batchId?: string): number {
  if (!batchId)
    return add(
      ...batches.map((batch) => Math.max(0, toPieces(batch.stockPackageCount, batch.stockPieceCount, goods.pieceNum))),
    );
  const batch = batches.find((batch) => isSameBatch(batch.batchId, batchId));
  const { typeId, pieceNum } = goods;
  return toPieces(batch?.comprehensiveOutPackageCount(typeId), batch?.comprehensiveOutPieceCount(typeId), pieceNum);
}

/** What tells one batch from another. */
interface BatchMarks {
  batchNo?: string;
  expiryDate?: Date;
}

export function batchFacts({ batchNo, expiryDate }: BatchMarks): string[] {
  const expiry = expiryDate && `效期${TimeUtils.formatDate(expiryDate)}${expiryDate <= new Date() ? "（已过期）" : ""}`;
  return [batchNo && `批号${batchNo}`, expiry].filter((fact): fact is string => !!fact);
}

/** The batches that a line takes from: of several only the number and the share of each. */
export function originFacts(goods: GoodsInfo | undefined, batches: readonly (Counts & BatchMarks)[]): string[] {
  if (!goods || batches.length < 2) return batches.flatMap(batchFacts);
  return batches.map((batch) => `${batch.batchNo ? `批号${batch.batchNo}` : "无批号"}：${stockText(goods, batch)}`);
}
