import { JsonMapper } from "@/common-base-module/json-mapper";
import type { GoodsInfo } from "@/data/goods/goods-info";
import { add, multiply, toPieces } from "@/data/goods/quantities";
import type { InventoryTransBatch, InventoryTransMedicineDetail, InventoryTransOrderDetail } from "./transfer-orders";

/** Calculates the totals of transfers. The methods return copies and don't change the order. */
export class InventoryTransUtils {
  static calculationBatchDetail(
    batch: InventoryTransBatch,
    { goodsInfo }: { goodsInfo: GoodsInfo | undefined },
  ): InventoryTransBatch {
    const { packageCount, pieceCount, outPackageCostPrice } = batch;
    const batTotalCostPrice = goodsInfo?.isChineseMedicine
      ? multiply(outPackageCostPrice, pieceCount ?? packageCount)
      : multiply(outPackageCostPrice, toPieces(packageCount, pieceCount, goodsInfo?.pieceNum)) /
        (goodsInfo?.pieceNum || 1);
    return Object.assign(JsonMapper.copy(batch), { batTotalCostPrice });
  }

  /** Adds up the batches of a line. Pieces aren't converted to packages. */
  static calculationMedicineDetail(line: InventoryTransMedicineDetail): InventoryTransMedicineDetail {
    const batchs = (line.batchs ?? []).map((batch) =>
      InventoryTransUtils.calculationBatchDetail(batch, { goodsInfo: line.goods }),
    );
    return Object.assign(JsonMapper.copy(line), {
      batchs,
      packageCount: add(...batchs.map(({ packageCount }) => packageCount)),
      pieceCount: add(...batchs.map(({ pieceCount }) => pieceCount)),
      outTotalCostPrice: add(...batchs.map(({ batTotalCostPrice }) => batTotalCostPrice)),
    });
  }

  /** Returns only the totals, because the page shows the original lines. */
  static calculationTransDetail({ list = [] }: InventoryTransOrderDetail): {
    amount: number;
    kindCount: number;
    count: number;
  } {
    return {
      amount: add(...list.map(({ outTotalCostPrice }) => outTotalCostPrice)),
      kindCount: list.length,
      count: add(
        ...list.map(({ goods, packageCount, pieceCount }) =>
          InventoryTransUtils.getCountWithPackageUnit(goods, packageCount, pieceCount),
        ),
      ),
    };
  }

  /** The quantity in packages; for herbs in pieces. */
  static getCountWithPackageUnit(goods: GoodsInfo | undefined, packageCount = 0, pieceCount = 0): number {
    return inOnlyUnit(goods, packageCount, pieceCount) ?? add(packageCount, pieceCount / (goods?.pieceNum || 1));
  }

  /** The quantity in the smallest unit. */
  static getCount(goods: GoodsInfo | undefined, packageCount = 0, pieceCount = 0): number {
    return inOnlyUnit(goods, packageCount, pieceCount) ?? toPieces(packageCount, pieceCount, goods?.pieceNum);
  }

  /** The expected cost of a package while its batch isn't chosen yet: the average of the batches in stock. */
  static stocksCostPrice(stocks: readonly { packageCostPrice?: number }[] = []): number {
    return add(...stocks.map(({ packageCostPrice }) => packageCostPrice)) / (stocks.length || 1);
  }
}

/** The quantity of goods with only one unit; undefined for all others. */
function inOnlyUnit(goods: GoodsInfo | undefined, packageCount: number, pieceCount: number): number | undefined {
  if (goods?.isChineseMedicine) return pieceCount;
  return goods?.packageUnit === goods?.pieceUnit ? packageCount : undefined;
}
