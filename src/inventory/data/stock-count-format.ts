import { MinMaxLimitFormat, NumberOnlyFormatter, PrecisionLimitFormatter } from "@/base-ui/text-input/formatters";
import type { GoodsInfo } from "@/data/goods/goods-info";
import { InventoryConst } from "./inventory-codes";

/** Deliveries and checks can leave such fractions in the stock, so each order must be able to take them out. */
const finest = 4;

/** The decimals of a count in stock. Goods that are opened have whole packages, and pieces for the rest. */
export function countDecimals(goods: GoodsInfo | undefined, unit: string | undefined): number {
  const { isChineseMedicine, canDismounting, packageUnit, pieceUnit } = goods ?? {};
  const isWhole = !isChineseMedicine && canDismounting && unit === packageUnit && !!pieceUnit && pieceUnit !== unit;
  return isWhole ? 0 : finest;
}

/** For the input of such a count, on all stock pages. */
export const stockCountFormat = (goods: GoodsInfo | undefined, unit: string | undefined) => [
  NumberOnlyFormatter(),
  PrecisionLimitFormatter(countDecimals(goods, unit)),
  MinMaxLimitFormat(0, InventoryConst.maxStockItemNum),
];
