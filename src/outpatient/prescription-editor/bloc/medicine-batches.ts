/*
 * Works out from which stock batches a set of lines would be supplied. `batchesOf` splits the
 * lines by pharmacy and asks for them in parallel, `batchesIn` pairs each answer with its line,
 * and `sharesOf` spreads the line's count over the batches. Nothing is reserved here; the shares
 * are only calculated from the stock reported.
 */
import { session } from "@/base-business/session";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { GoodsAgent } from "@/data/goods/goods-agent";
import { GoodsBatchInfo } from "@/data/goods/goods-batch-info";
import type { GoodsInfo } from "@/data/goods/goods-info";
import { FormItemBatchInfos } from "@/data/goods/goods-records";
import { countsPieces } from "@/data/goods/goods-stock";
import { subtract, toPieces } from "@/data/goods/quantities";
import { MedicineBatchInfoList } from "../../data/sheet-records";

/** A line that comes from the stock of one of the clinic's pharmacies. */
export interface Wanted {
  goods: GoodsInfo;
  unit: string | undefined;
  /** for all doses */
  count: number;
  pharmacyNo: number | undefined;
  totalPrice: number | undefined;
}

/** Which batches medicines would be taken from now. */
export async function batchesOf(wanted: readonly Wanted[]): Promise<MedicineBatchInfoList[]> {
  // Lines without a pharmacy number form a group of their own.
  const rooms = [...new Set(wanted.map(({ pharmacyNo }) => pharmacyNo))];
  const answers = await Promise.all(
    rooms.map((room) =>
      batchesIn(
        room,
        wanted.filter(({ pharmacyNo }) => pharmacyNo === room),
      ),
    ),
  );
  // The result is ordered by pharmacy, not like `wanted`: lines from pharmacies 1, 2, 1 come back
  // as first, third, second.
  return answers.flat();
}

async function batchesIn(pharmacyNo: number | undefined, wanted: readonly Wanted[]): Promise<MedicineBatchInfoList[]> {
  const { clinicId } = session.clinic ?? {};
  const found = await GoodsAgent.queryGoodsStocksBatchesInfo({
    ...(clinicId && { clinicId }),
    ...(pharmacyNo !== undefined && { pharmacyNo }),
    goodsList: wanted.map(({ goods, unit, count }) => ({
      ...(goods.id && { goodsId: goods.id }),
      [countsPieces(goods, unit) ? "pieceCount" : "packageCount"]: count,
    })),
  });
  // Answers are matched by position, so they have to come in the order of `goodsList`. A line
  // without an answer gets an empty list of batches.
  return wanted.map((line, index) => {
    const { goods, unit, count, totalPrice } = line;
    // herbs have no package, only a unit
    const specifications = goods.isChineseMedicine ? goods.extendSpec : goods.packageSpec;
    const batches = (found[index]?.batchList ?? []).map((batch) => JsonMapper.deserialize(GoodsBatchInfo, batch));
    return Object.assign(new MedicineBatchInfoList(), {
      displayName: goods.displayName,
      manufacturer: goods.manufacturer,
      specifications,
      unit,
      count,
      totalPrice,
      goodsBatchInfoList: sharesOf(line, batches),
    });
  });
}

/** How much comes from each batch, in the unit of the line. */
function sharesOf({ goods, unit, count }: Wanted, batches: readonly GoodsBatchInfo[]): FormItemBatchInfos[] {
  // Pieces in one unit of the line; a missing or zero `pieceNum` counts as 1.
  const size = countsPieces(goods, unit) ? 1 : goods.pieceNum || 1;
  let missing = toPieces(count, 0, size);
  return batches.map(({ batchId, batchNo, expiryDate, stockPackageCount, stockPieceCount, pieceNum }) => {
    // Batches are used up in the order they arrive. For 3 packages of 10, 30 pieces are missing: a
    // batch with 1 package and 5 pieces gives 15, or 1.5 packages, and the next gives up to 15
    // more. Batches after that stay in the list with 0. If the stock is too small, the shares add
    // up to less than `count`.
    const taken = Math.min(missing, toPieces(stockPackageCount, stockPieceCount, pieceNum));
    missing = subtract(missing, taken);
    const share = { batchId, batchNo, expiryDate: expiryDate?.format("yyyy-MM-dd"), unitCount: taken / size };
    return Object.assign(new FormItemBatchInfos(), share);
  });
}
