/*
 * Translates typed requests about shops and orders into calls of `read`. Those with a period share
 * `query`, which writes the dates as text. Answers come back as class instances where the caller
 * needs their methods, and otherwise as plain rows.
 */
import { JsonMapper } from "@/common-base-module/json-mapper";
import { TimeUtils } from "@/common-base-module/time-utils";
import { EcAuthBindListRsp } from "@/data/settings/ec-auth-bind";
import {
  OrderActualPriceTrendItem,
  type OrderCloudReq,
  type OrderProductSale,
  OrderSummaryInfo,
} from "./order-cloud-records";
import { read } from "./statistics-agent";

/**
 * Only the dates are converted; clinic, shop and `groupBy` keep their names and values. The
 * optional filters may be undefined, hence `clearUndefined`.
 */
const query = ({ beginDate, endDate, ...others }: OrderCloudReq) => ({
  queryParameters: { beginDate: TimeUtils.formatDate(beginDate), endDate: TimeUtils.formatDate(endDate), ...others },
  clearUndefined: true,
});

/** Requests about the clinic's shops on outside platforms, and their orders. */
export class OrderCloudAgent {
  static getEcAuthBindList(type: number): Promise<EcAuthBindListRsp | undefined> {
    return read("order-cloud/ec-auth-bind/list", { queryParameters: { type }, clazz: EcAuthBindListRsp });
  }

  static getOrderSummary(request: OrderCloudReq): Promise<OrderSummaryInfo | undefined> {
    return read("order-cloud/order/summary", { ...query(request), clazz: OrderSummaryInfo });
  }

  /** Sorted by amount, highest first. */
  static async getProductSaleTop(request: OrderCloudReq): Promise<OrderProductSale[]> {
    const path = "order-cloud/order/product-top";
    // The rows have no methods or dates, so they need no mapping. A missing answer becomes an
    // empty list.
    return (await read<OrderProductSale[] | undefined>(path, query(request))) ?? [];
  }

  static async getActualPriceTrend(request: OrderCloudReq): Promise<OrderActualPriceTrendItem[]> {
    // Each row is mapped by itself, because the answer is a bare array. Plain objects would lack
    // `value` and `dateTime()`, by which trends read their rows, and `date` wouldn't be a `Date`.
    const rows = await read<object[] | undefined>("order-cloud/order/actual-price-trend", query(request));
    return (rows ?? []).map((row) => JsonMapper.deserialize(OrderActualPriceTrendItem, row));
  }
}
