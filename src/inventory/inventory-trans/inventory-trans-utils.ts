import { JsonMapper } from "@/common-base-module/json-mapper";
import type { GoodsInfo } from "@/data/goods/goods-info";
import { add, multiply, toPieces } from "@/data/goods/quantities";
import type {
  InventoryTransBatch,
  InventoryTransMedicineDetail,
  InventoryTransOrderDetail,
} from "./data/transfer-orders";

/** What transfers come to. The calculations answer a copy. */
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

  /** Pieces are not carried into packages. */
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

  /** Only the sums: the lines stay the records that the page shows. */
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

  /** In packages, herbs in pieces. */
  static getCountWithPackageUnit(goods: GoodsInfo | undefined, packageCount = 0, pieceCount = 0): number {
    return inOnlyUnit(goods, packageCount, pieceCount) ?? add(packageCount, pieceCount / (goods?.pieceNum || 1));
  }

  /** In the smallest unit. */
  static getCount(goods: GoodsInfo | undefined, packageCount = 0, pieceCount = 0): number {
    return inOnlyUnit(goods, packageCount, pieceCount) ?? toPieces(packageCount, pieceCount, goods?.pieceNum);
  }

  /** What a package will cost, as long as nobody knows from which batch it comes. */
  static stocksCostPrice(stocks: readonly { packageCostPrice?: number }[] = []): number {
    return add(...stocks.map(({ packageCostPrice }) => packageCostPrice)) / (stocks.length || 1);
  }
}

/** Nothing for goods that have two units. */
function inOnlyUnit(goods: GoodsInfo | undefined, packageCount: number, pieceCount: number): number | undefined {
  if (goods?.isChineseMedicine) return pieceCount;
  return goods?.packageUnit === goods?.pieceUnit ? packageCount : undefined;
}
