import { fromJsonToDate, JsonProperty } from "@/common-base-module/json-mapper";
import { GoodsInfo } from "@/data/goods/goods-info";
import type { GoodsTypeId } from "@/data/goods/goods-types";
import type { OrderByType, WarnType } from "@/data/goods/stock-codes";

/** A goods in the inventory, with figures for stock keepers. */
export class GoodsInventoryInfo extends GoodsInfo {
  @JsonProperty({ fromJson: fromJsonToDate })
  minExpiryDate?: Date;
  /** set while its price is being changed; pass it to `GoodsAgent.fetchPriceItemInfo` */
  priceAdjustItemId?: string;
  /** 1: a change of its record is waiting for approval */
  gspModifyStatus?: number;
  /** profit in percent of the price */
  profitRat?: number;
  /** for how many days the stock will last */
  turnoverDays?: number;
}

export interface GoodsInventoryQuery {
  offset?: number;
  limit?: number;
  /** part of a name, or a bar code */
  keyword?: string;
  /** empty: the current clinic; for a head office the whole chain */
  clinicId?: string;
  /** absent: all store rooms */
  pharmacyNo?: number;
  typeId?: GoodsTypeId[];
  customTypeId?: string[];
  /** 1: only goods in stock */
  onlyStock?: number;
  /** 0: goods in use, 1: disabled ones; absent: both */
  disable?: number;
  orderBy?: OrderByType;
  orderType?: "asc" | "desc";
  warningType?: WarnType;
  isSkipWarn?: boolean;
  /** 1: leave out the totals, which an earlier page already has */
  noNeedCalSummeryInfo?: number;
}

/** One page of the goods in stock, with the totals of all pages. */
export class GetGoodsInventoryInfoRsp {
  @JsonProperty({ type: Array, clazz: GoodsInventoryInfo })
  rows?: GoodsInventoryInfo[];
  total?: number;
  offset?: number;
  limit?: number;
  /** the number of goods that can be sold */
  saleCount?: number;
  totalCostPrice?: number;
  /** the value of the stock at selling prices */
  totalPrice?: number;
}
