import { View } from "@host";
import type { ReactNode } from "react";
import { TouchArea } from "@/base-ui/buttons/touch-area";
import { KIVUtils } from "@/base-ui/utils/kiv-utils";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { StatusTag } from "@/base-ui/views/status-mark";
import { shortDate } from "@/base-ui/widgets/filter/time-filters";
import { TimeUtils } from "@/common-base-module/time-utils";
import config from "@/language/config";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";

export interface OrderStatusTag {
  text: string;
  color?: string | undefined;
}

/** The status of a row. Drafts have a status below 0. Orders that are waiting for this clinic are amber. */
export const orderTag = (text: string, status: number, waitsForUs: boolean): OrderStatusTag => ({
  text,
  color: status < 0 ? Colors.mainColor : waitsForUs ? Colors.Y2 : Colors.T2,
});

export interface OrderRowTexts {
  /** the sender or receiver of the goods */
  title: string;
  status: OrderStatusTag;
  /** Details of the order. Empty ones aren't shown. */
  facts: readonly (string | false | undefined)[];
  /** undefined if the employee may not see prices */
  amount?: number | undefined;
  orderNo?: string | undefined;
  date: Date | undefined;
}

interface Props extends OrderRowTexts {
  onClick: () => void;
  onDelete?: (() => void) | undefined;
}

/** How many goods an order holds; nothing if the service doesn't tell. */
export const kindsText = (kindCount: number | undefined): string => (kindCount === undefined ? "" : `${kindCount}种`);

export const moneyText = (amount: number): string =>
  `${amount < 0 ? "−" : ""}${config.t("¥")}${KIVUtils.formatMoney(Math.abs(amount))}`;

const line = { ...KIVStyles.rowAlignCenter, gap: Sizes.dp8 };

/** An order or a draft in a list. */
export const OrderRowView = ({ title, status, facts, amount, orderNo, date, onClick, onDelete }: Props): ReactNode => (
  <KivView airTestKey={orderNo ?? title} style={{ paddingLeft: Sizes.listHorizontalMargin }} onClick={onClick}>
    <View
      style={{
        ...KIVStyles.bottomLine,
        gap: Sizes.dp2,
        paddingRight: Sizes.listHorizontalMargin,
        paddingVertical: Sizes.dp10,
      }}
    >
      <View style={line}>
        <KivText style={[TextStyles.t16MT1, { flex: 1 }]} numberOfLines={1}>
          {title}
        </KivText>
        <StatusTag {...status} />
      </View>
      <View style={line}>
        <KivText style={[TextStyles.t14NT2, { flex: 1 }]} numberOfLines={1}>
          {facts.filter(Boolean).join("，")}
        </KivText>
        {amount !== undefined && <KivText style={TextStyles.t16NT1}>{moneyText(amount)}</KivText>}
      </View>
      <View style={line}>
        <KivText style={[TextStyles.t12NT3, { flex: 1 }]} numberOfLines={1}>
          {[date && `${shortDate(date)} ${TimeUtils.formatDate(date, "HH:mm")}`, orderNo].filter(Boolean).join("，")}
        </KivText>
        {onDelete && (
          <KivView airTestKey="删除草稿" onClick={onDelete}>
            <TouchArea width={Sizes.dp24} height={Sizes.dp16} />
            <KivText style={TextStyles.t12NR2}>删除</KivText>
          </KivView>
        )}
      </View>
    </View>
  </KivView>
);
