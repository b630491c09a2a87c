import { evenWithoutStock, type GoodsSearchOptions } from "@/data/goods/goods-search-agent";
import { stockedTypes } from "@/data/goods/goods-types";

/** Search options for the goods that an order can receive: no treatments, but also what is out of stock. */
export const receivableGoods: GoodsSearchOptions = { ...evenWithoutStock, types: stockedTypes };
