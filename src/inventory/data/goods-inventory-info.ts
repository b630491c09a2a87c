import { fromJsonToDate, JsonProperty } from "@/common-base-module/json-mapper";
import { GoodsInfo } from "@/data/goods/goods-info";
import type { GoodsTypeId } from "@/data/goods/goods-types";
import type { OrderByType, WarnType } from "./inventory-codes";

/** A goods record with the figures that stock keepers look at. */
export class GoodsInventoryInfo extends GoodsInfo {
  @JsonProperty({ fromJson: fromJsonToDate })
  minExpiryDate?: Date;
  /** while its price is being adjusted: for `GoodsAgent.fetchPriceItemInfo` */
  priceAdjustItemId?: string;
  /** 1: a change of its archive waits for approval */
  gspModifyStatus?: number;
  /** in percent of the price */
  profitRat?: number;
  /** for how many days the stock lasts */
  turnoverDays?: number;
}

export interface GoodsInventoryQuery {
  offset?: number;
  limit?: number;
  /** part of a name, or a bar code */
  keyword?: string;
  /** empty: the current clinic, for a head office its whole chain */
  clinicId?: string;
  /** absent: all store rooms */
  pharmacyNo?: number;
  typeId?: GoodsTypeId[];
  customTypeId?: string[];
  /** 1: in stock only */
  onlyStock?: number;
  /** 0: goods in use, 1: disabled ones; absent: both */
  disable?: number;
  orderBy?: OrderByType;
  orderType?: "asc" | "desc";
  warningType?: WarnType;
  isSkipWarn?: boolean;
  /** 1: the sums are known from an earlier page */
  noNeedCalSummeryInfo?: number;
}

/** One page of the goods in stock, with sums over all pages. */
export class GetGoodsInventoryInfoRsp {
  @JsonProperty({ type: Array, clazz: GoodsInventoryInfo })
  rows?: GoodsInventoryInfo[];
  total?: number;
  offset?: number;
  limit?: number;
  /** how many goods can be sold */
  saleCount?: number;
  totalCostPrice?: number;
  /** what all of it would be sold for */
  totalPrice?: number;
}
