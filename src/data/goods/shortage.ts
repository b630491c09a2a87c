import { JsonMapper } from "@/common-base-module/json-mapper";
import { NumberUtils } from "@/common-base-module/number-utils";
import { GoodsBatchInfo } from "@/data/goods/goods-batch-info";
import { GoodsAgent } from "./goods-agent";
import type { GoodsInfo } from "./goods-info";
import { isPieceUnit, needsNoStock, sellableStock } from "./goods-stock";
import { add, multiply, splitPieces, subtract, toPieces } from "./quantities";

/** A line to be charged or dispensed. */
export interface ShortageLine {
  goodsInfo: GoodsInfo;
  unit?: string;
  unitCount?: number;
  /** absent or 0 for lines that aren't counted in doses */
  doseCount?: number;
  pharmacyNo?: number;
  /** set if the line must take from this batch */
  batchId?: string;
  batchList?: GoodsBatchInfo[];
}

export interface ShortageOptions {
  /** lines whose batches are already loaded */
  goodsInfoList?: ShortageLine[];
  /** lines whose batches must still be loaded */
  needQueryStockGoods?: ShortageLine[];
  type: "charge" | "pharmacy";
}

/** A line for which the batches of its goods aren't enough. */
export class BatchesInsufficientInventoryItem {
  tips?: string;
  name?: string;
  specification?: string;
  manufacture?: string;
  /** the batch that runs out */
  batchId?: string;
  expireDate?: Date;
  unit?: string;
  batchList?: GoodsBatchInfo[];
}

/**
 * A correction of a batch's stock that makes it enough for the lines. The members with `before…` are the recorded
 * stock.
 */
export interface AutoStockCheckItem {
  goodsId?: string;
  batchId?: string;
  batchNo?: string;
  pharmacyNo?: number;
  beforePackageCount?: number;
  beforePieceCount?: number;
  packageCount?: number;
  pieceCount?: number;
}

export class BatchesInsufficientInventory {
  static async batchInsufficientList(options: ShortageOptions): Promise<BatchesInsufficientInventoryItem[]> {
    const action = options.type === "charge" ? "收费" : "发药";
    return (await findShortages(options)).map(({ line, batches, missing }) => {
      const { goodsInfo } = line;
      const unit = line.unit ?? goodsInfo.unitPreferPackage;
      const size = isPieceUnit(goodsInfo, line.unit) ? 1 : goodsInfo.pieceNum || 1;
      const last = batches.at(-1);
      return Object.assign(new BatchesInsufficientInventoryItem(), {
        tips: `批次库存不足，${action}还差${NumberUtils.formatMaxFixed(missing / size)}${unit}`,
        name: goodsInfo.displayName,
        specification: goodsInfo.packageSpec,
        manufacture: goodsInfo.manufacturer,
        batchId: last?.batchId,
        expireDate: last?.expiryDate,
        unit,
        batchList: batches,
      });
    });
  }

  /**
   * Corrections of the stock so that it covers the lines. Goods without a batch are left out, because they must be
   * received first.
   */
  static async batchInsufficientListForAutoCheck(options: ShortageOptions): Promise<AutoStockCheckItem[]> {
    const missingOf = new Map<string, { batch: GoodsBatchInfo; line: ShortageLine; missing: number }>();
    for (const { line, batches, missing } of await findShortages(options)) {
      const batch = batches.at(-1);
      if (!batch?.batchId) continue;
      const earlier = missingOf.get(batch.batchId)?.missing;
      missingOf.set(batch.batchId, { batch, line, missing: add(earlier, missing) });
    }
    return [...missingOf.values()].map(({ batch, line: { goodsInfo, pharmacyNo }, missing }) => {
      const pieces = add(toPieces(batch.packageCount, batch.pieceCount, goodsInfo.pieceNum), missing);
      return {
        goodsId: goodsInfo.id,
        batchId: batch.batchId,
        batchNo: batch.batchNo,
        pharmacyNo: batch.pharmacyNo ?? pharmacyNo,
        beforePackageCount: batch.packageCount,
        beforePieceCount: batch.pieceCount,
        ...(goodsInfo.isChineseMedicine
          ? { packageCount: 0, pieceCount: pieces }
          : splitPieces(pieces, goodsInfo.pieceNum)),
      };
    });
  }
}

interface Shortage {
  line: ShortageLine;
  batches: GoodsBatchInfo[];
  /** in pieces */
  missing: number;
}

/**
 * Finds the lines that aren't covered. Lines of the same goods share its batches, so each line reduces what is left for
 * the next. For dispensing, reserved stock counts as available, because it is reserved for these lines. Before the
 * payment, it belongs to others.
 */
async function findShortages(options: ShortageOptions): Promise<Shortage[]> {
  const { goodsInfoList = [], needQueryStockGoods = [], type } = options;
  const lines = [...goodsInfoList, ...(await readBatches(needQueryStockGoods))];
  const left = new Map<GoodsBatchInfo | string, number>();
  return lines
    .filter(({ goodsInfo }) => !needsNoStock(goodsInfo))
    .map((line) => {
      const { goodsInfo, unit, unitCount, doseCount, batchId } = line;
      const inPieces = isPieceUnit(goodsInfo, unit);
      const { pieceNum } = goodsInfo;
      const batches = (line.batchList ?? []).filter((batch) => !batchId || batch.batchId === batchId);
      let missing = multiply(unitCount, doseCount || 1, inPieces ? 1 : pieceNum || 1);
      for (const batch of batches) {
        const key = batch.batchId ?? batch;
        const { packageCount, pieceCount } = type === "charge" ? sellableStock(batch) : batch;
        const stock = left.get(key) ?? toPieces(packageCount, pieceCount, pieceNum);
        // for a quantity in packages, loose pieces don't count
        const usable = inPieces ? stock : toPieces(splitPieces(stock, pieceNum).packageCount, 0, pieceNum);
        const taken = Math.min(usable, missing);
        left.set(key, subtract(stock, taken));
        missing = subtract(missing, taken);
      }
      return { line, batches, missing };
    })
    .filter(({ missing }) => missing > 0);
}

/** Loads the batches of the lines. If the service lists none, the stock is unknown, and no line counts as short. */
async function readBatches(lines: ShortageLine[]): Promise<ShortageLine[]> {
  if (lines.length === 0) return lines;
  const goodsIds = [...new Set(lines.map(({ goodsInfo }) => goodsInfo.id ?? ""))];
  const { items } = (await GoodsAgent.searchGoodInfoWithBatch({ goodsIds })) ?? {};
  if (!items) return [];
  const batches = items.map((item) => JsonMapper.deserialize(GoodsBatchInfo, item));
  return lines.map((line) => ({
    ...line,
    batchList: batches.filter(
      ({ goodsId, pharmacyNo = line.pharmacyNo }) =>
        goodsId === line.goodsInfo.id && (line.pharmacyNo === undefined || pharmacyNo === line.pharmacyNo),
    ),
  }));
}
