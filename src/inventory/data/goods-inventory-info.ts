import { fromJsonToDate, JsonProperty } from "@/common-base-module/json-mapper";
import { GoodsInfo } from "@/data/goods/goods-info";

/** A goods record with the figures that stock keepers look at. */
export class GoodsInventoryInfo extends GoodsInfo {
  /** what the latest delivery cost */
  lastPackageCostPrice?: number;
  @JsonProperty({ fromJson: fromJsonToDate })
  minExpiryDate?: Date;
  /** while its price is being adjusted: for `GoodsAgent.fetchPriceItemInfo` */
  priceAdjustItemId?: string;
}
