import { JsonMapper } from "@/common-base-module/json-mapper";
import { GoodsInfo } from "./goods-info";
import { priceFieldOf } from "./goods-prices";

export class GoodsUtils {
  /** A copy with the price `unitPrice` for `unit`, to keep the price of the line that it comes from. */
  static changeGoodsUnitPriceWithUnit(goods: GoodsInfo, price: { unitPrice?: number; unit?: string }): GoodsInfo {
    const copy = JsonMapper.deserialize(GoodsInfo, goods);
    if (price.unitPrice != null) copy[priceFieldOf(copy, price.unit)] = price.unitPrice;
    return copy;
  }
}
