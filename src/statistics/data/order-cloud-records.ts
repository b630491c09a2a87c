import { fromJsonToDate, JsonProperty } from "@/common-base-module/json-mapper";

export interface OrderCloudReq {
  beginDate: Date;
  endDate: Date;
  /** empty: all clinics */
  clinicId: string;
  ecTypeId?: number | undefined;
  mallId?: string | undefined;
  /** the unit of a trend */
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

/** The sales of a product, without refunds. */
export interface OrderProductSale {
  name?: string;
  count?: number;
  amount?: number;
}

/** The income of a day after refunds, or of the month that begins on that day. */
export class OrderActualPriceTrendItem {
  @JsonProperty({ fromJson: fromJsonToDate })
  date?: Date;
  amount?: number;

  /** all trends read their figure by this name */
  get value(): number | undefined {
    return this.amount;
  }

  dateTime(): Date | undefined {
    return this.date;
  }
}
