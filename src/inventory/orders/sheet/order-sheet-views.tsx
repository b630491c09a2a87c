import { View } from "@host";
import type { ReactNode } from "react";
import { SheetCard } from "@/base-ui/panel/sheet-card";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { StatusTag } from "@/base-ui/views/status-mark";
import { NumberUtils } from "@/common-base-module/number-utils";
import { TimeUtils } from "@/common-base-module/time-utils";
import type { GoodsInfo } from "@/data/goods/goods-info";
import { kindText } from "@/data/goods/goods-texts";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import type { OrderStatusTag } from "../list/order-row-view";

/** The title of an order's page; one that is being written has no status. */
export const OrderTitle = ({ title, status }: { title: string; status?: OrderStatusTag | undefined }): ReactNode => (
  <View style={{ ...KIVStyles.rowAlignCenter, gap: Sizes.dp6 }}>
    <KivText style={TextStyles.t18MT1}>{title}</KivText>
    {status && <StatusTag {...status} />}
  </View>
);

interface OrderLineProps {
  goods: GoodsInfo | undefined;
  /** with its unit */
  count: string;
  /** shown below the quantity: the cost or the difference */
  amount?: string | undefined;
  /** details such as batch, expiry date and price; empty ones aren't shown */
  facts?: readonly (string | false | undefined)[];
  /** the reason why the order can't be submitted */
  problem?: string | undefined;
  /** shown below everything else, with the full width */
  footer?: ReactNode;
  isLast: boolean;
  scrollName?: string;
  onClick?: (() => void) | undefined;
}

/** A line of an order, inside a `SheetCard`. */
export function OrderLineView({
  goods,
  count,
  amount,
  facts = [],
  problem,
  footer,
  isLast,
  scrollName,
  onClick,
}: OrderLineProps): ReactNode {
  const kind = goods && kindText(goods);
  const notes = [[kind, goods?.manufacturer], facts].map((texts) => texts.filter(Boolean).join("，")).filter(Boolean);
  return (
    <KivView
      airTestKey={goods?.displayName}
      scrollName={scrollName}
      style={{
        ...(!isLast && KIVStyles.bottomLine),
        paddingVertical: Sizes.dp10,
      }}
      onClick={onClick}
    >
      <View style={{ flexDirection: "row", gap: Sizes.dp12 }}>
        <View style={{ flex: 1 }}>
          <KivText style={TextStyles.t16NT1} numberOfLines={2}>
            {goods?.displayName}
          </KivText>
          {notes.map((note) => (
            <KivText key={note} style={TextStyles.t14NT3}>
              {note}
            </KivText>
          ))}
          {!!problem && <KivText style={TextStyles.t14NR2}>{problem}</KivText>}
        </View>
        <View style={{ alignItems: "flex-end" }}>
          <KivText style={onClick ? TextStyles.t16NM : TextStyles.t16NT1}>{count}</KivText>
          {!!amount && <KivText style={TextStyles.t14NT2}>{amount}</KivText>}
        </View>
      </View>
      {footer}
    </KivView>
  );
}

interface OrderLinesProps {
  title: string;
  order: { list?: readonly unknown[]; kindCount?: number; count?: number };
  /** what the lines cost together */
  amount: string | undefined;
  children: ReactNode;
}

/** The card around an order's lines, with their sums. */
export const OrderLinesCard = ({
  title,
  order: { list, kindCount = list?.length, count = 0 },
  amount,
  children,
}: OrderLinesProps): ReactNode => (
  <SheetCard
    title={title}
    caption={list?.length ? `${kindCount}种${count ? `，数量${NumberUtils.formatMaxFixed(count, 2)}` : ""}` : undefined}
    tools={<KivText style={TextStyles.t16MT1}>{amount}</KivText>}
  >
    {list?.length ? (
      children
    ) : (
      <KivText style={[TextStyles.t14NT3, { textAlign: "center", padding: Sizes.dp32 }]}>还没有添加药品</KivText>
    )}
  </SheetCard>
);

export interface OrderStep {
  /** what was done */
  action: string;
  name: string | undefined;
  date: Date | undefined;
  comment?: string | undefined;
}

/** The history of an order. */
export const OrderHistory = ({ steps }: { steps: readonly OrderStep[] }): ReactNode =>
  steps.length > 0 && (
    <SheetCard title="操作记录">
      <View style={{ gap: Sizes.dp10, paddingVertical: Sizes.dp12 }}>
        {steps.map(({ action, name, date, comment }, index) => (
          <View key={index}>
            <View style={{ flexDirection: "row", gap: Sizes.dp12 }}>
              <KivText style={[TextStyles.t14NT1, { flex: 1 }]}>{[name, action].filter(Boolean).join(" ")}</KivText>
              <KivText style={TextStyles.t14NT3}>{TimeUtils.formatDate(date, "yyyy-MM-dd HH:mm")}</KivText>
            </View>
            {!!comment && <KivText style={TextStyles.t14NT2}>{comment}</KivText>}
          </View>
        ))}
      </View>
    </SheetCard>
  );

export interface LoggedOrder {
  logs?: readonly { action?: string; comment?: string; createdDate?: Date; creator?: { name?: string | undefined } }[];
}

/** The latest entry of a log. Services may list it first or last. */
export const lastStep = <Step extends { createdDate?: Date }>(logs: readonly Step[] = []): Step | undefined =>
  logs.reduce<Step | undefined>(
    (last, step) => ((step.createdDate ?? 0) >= (last?.createdDate ?? 0) ? step : last),
    undefined,
  );

/** The reason why an order was refused, from its last step. */
export function refusalText({ logs }: LoggedOrder): string {
  const reason = lastStep(logs)?.comment;
  return reason ? `驳回原因：${reason}` : "";
}

/** `OrderHistory` from the log that the service keeps. */
export const OrderLog = ({ order: { logs = [] } }: { order: LoggedOrder }): ReactNode => (
  <OrderHistory
    steps={logs.map(({ action = "", creator, createdDate: date, comment }) => ({
      action,
      name: creator?.name,
      date,
      comment,
    }))}
  />
);
