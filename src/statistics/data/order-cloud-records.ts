import { fromJsonToDate, JsonProperty } from "@/common-base-module/json-mapper";

export interface OrderCloudReq {
  beginDate: Date;
  endDate: Date;
  /** empty: none is singled out */
  clinicId: string;
  ecTypeId?: number | undefined;
  mallId?: string | undefined;
  /** of a trend */
  groupBy?: "day" | "month";
}

export class OrderSummaryInfo {
  orderNumber?: number;
  averagePerDayOrderNumber?: number;
  orderAmount?: number;
  averagePerDayOrderAmount?: number;
  refundOrderNumber?: number;
  averagePerDayRefundOrderNumber?: number;
  refundOrderAmount?: number;
  averagePerDayRefundOrderAmount?: number;
}

/** What one product has sold, without what was refunded. */
export interface OrderProductSale {
  name?: string;
  count?: number;
  amount?: number;
}

/** What a day has brought in after refunds, or the month that begins with it. */
export class OrderActualPriceTrendItem {
  @JsonProperty({ fromJson: fromJsonToDate })
  date?: Date;
  amount?: number;

  /** the name under which every trend reads its figure */
  get value(): number | undefined {
    return this.amount;
  }

  dateTime(): Date | undefined {
    return this.date;
  }
}
