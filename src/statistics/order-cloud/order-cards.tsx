/*
 * Turns the order summary and the product sales into cards. Both components take their own `data`
 * out of the report and pass the rest, that is loading state, error and retry, on to `StatCard`.
 * They keep no state, so what they show depends on their props alone.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { KIVUtils } from "@/base-ui/utils/kiv-utils";
import { KivText } from "@/base-ui/views/kiv-text";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import type { OrderProductSale, OrderSummaryInfo } from "../data/order-cloud-records";
import { StatItem, StatTextItemView } from "../views/figure-rows";
import { NothingInCard, StatCard } from "../views/stat-card";
import type { Report } from "./order-cloud-page-bloc";

type CardProps<T> = Report<T> & { onRetry: () => void };

/**
 * A missing amount is formatted as 0. The default doesn't apply to null, which would reach
 * `formatPrice` unchanged.
 */
const money = (amount = 0) => KIVUtils.formatPrice(amount);

/**
 * Each row becomes one cell, two to a line: title, total and daily average. Without a summary, as
 * before the first answer, the rows are still there and hold zeros. The titles also serve as React
 * keys, so they have to differ.
 */
const figuresOf = (summary: OrderSummaryInfo = {}): [title: string, sum: string | number, aDay: string | number][] => [
  ["订单金额", money(summary.orderAmount), money(summary.averagePerDayOrderAmount)],
  ["订单数", summary.orderNumber ?? 0, summary.averagePerDayOrderNumber ?? 0],
  ["退款金额", money(summary.refundOrderAmount), money(summary.averagePerDayRefundOrderAmount)],
  ["退款订单数", summary.refundOrderNumber ?? 0, summary.averagePerDayRefundOrderNumber ?? 0],
];

/** Shows the totals, with the period and shop, because shared pictures don't contain the filters. */
export const OrderSummaryCard = ({
  data,
  period,
  shop,
  ...status
}: CardProps<OrderSummaryInfo> & { period: string; shop: string }): ReactNode => (
  <StatCard title="订单概况" tools={<KivText style={TextStyles.t14NT3}>{period}</KivText>} {...status}>
    {shop !== "" && <KivText style={[TextStyles.t14NT3, { paddingTop: Sizes.dp12 }]}>{shop}</KivText>}
    <View style={{ flexDirection: "row", flexWrap: "wrap", rowGap: Sizes.dp16, paddingVertical: Sizes.dp12 }}>
      {figuresOf(data).map(([title, sum, aDay]) => (
        <View key={title} style={{ width: "50%", gap: Sizes.dp2 }}>
          <View style={{ flexDirection: "row" }}>
            <StatItem title={title} count={sum} />
          </View>
          <KivText style={TextStyles.t12NT3}>{`日均${aDay}`}</KivText>
        </View>
      ))}
    </View>
  </StatCard>
);

/**
 * Takes the first ten entries in the order they arrive and numbers them from 1. Nothing is sorted
 * here, so the ranking is that of the data.
 */
export const SalesTopCard = ({ data = [], ...status }: CardProps<OrderProductSale[]>): ReactNode => (
  <StatCard title="商品销售额前十" {...status}>
    {data.length === 0 && <NothingInCard />}
    {data.slice(0, 10).map(({ name = "", count = 0, amount }, index) => (
      <StatTextItemView
        key={index}
        title={`${index + 1}. ${name}`}
        content1={`${count}件`}
        tailContent={money(amount)}
        drawTopLine={index > 0}
      />
    ))}
  </StatCard>
);
