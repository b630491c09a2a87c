/*
 * Shows income over time as a bar chart in a card, with labels in the title row to switch the kind
 * of period. The caller owns the chosen type and the points: a tap on a label only reports the new
 * type through `onChangeType`, and the caller passes new points in return. The only state kept
 * here is which bar is chosen. Loading and error display are left to `StatCard`, whose retry
 * reports the current type again.
 */
import { View } from "@host";
import { type ReactNode, useState } from "react";
import { KIVUtils } from "@/base-ui/utils/kiv-utils";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { TimeUtils } from "@/common-base-module/time-utils";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { IncomeTrendStatType, incomeTrendLabelDataList, type TrendPoint } from "../data/income-trend";
import { LabelChooseView } from "./label-choose-view";
import { NothingInCard, StatCard } from "./stat-card";

/**
 * In the same order as `incomeTrendLabelDataList`, because the index of a tapped label is used to
 * look up its type there.
 */
const labels = incomeTrendLabelDataList.map(({ title }) => title);

export interface IncomeTrendCardProps {
  title?: string;
  type: IncomeTrendStatType;
  /**
   * From the earliest to the latest: the last one is chosen at first, and the first and last ones
   * label the ends of the axis.
   */
  points: readonly TrendPoint[];
  loading?: boolean | undefined;
  error?: unknown;
  /** also called to load it again after an error */
  onChangeType: (type: IncomeTrendStatType) => void;
}

/** The income of the last months. */
export const IncomeTrendCard = ({
  title = "收入趋势",
  type,
  points,
  loading,
  error,
  onChangeType,
}: IncomeTrendCardProps): ReactNode => (
  <StatCard
    title={title}
    loading={loading}
    error={error}
    onRetry={() => onChangeType(type)}
    tools={
      <LabelChooseView
        compact
        labels={labels}
        selectIndex={incomeTrendLabelDataList.findIndex((label) => label.type === type)}
        onChanged={(index) => onChangeType(incomeTrendLabelDataList[index]!.type)}
      />
    }
  >
    {points.length > 0 ? <TrendChart key={points.length} type={type} points={points} /> : <NothingInCard />}
  </StatCard>
);

/**
 * Names the period of a point: a month, a single day, or a range of days.
 */
const nameOf = ({ startDay, days }: TrendPoint, type: IncomeTrendStatType): string => {
  if (type === IncomeTrendStatType.monthTrend) return TimeUtils.formatDate(startDay, "yyyy-MM");
  if (days === 1) return TimeUtils.formatDate(startDay, "MM-dd");
  // A copy, because `setDate` changes the date in place and would otherwise move the point itself.
  const lastDay = new Date(startDay);
  // The first day counts, hence the −1: 7 days from the 4th end on the 10th. `setDate` carries
  // over into the next month by itself.
  lastDay.setDate(lastDay.getDate() + days - 1);
  return `${TimeUtils.formatDate(startDay, "MM-dd")} ~ ${TimeUtils.formatDate(lastDay, "MM-dd")}`;
};

/** A bar chart. A tap on a bar shows its value; at first, that of the latest one is shown. */
function TrendChart({ type, points }: Pick<IncomeTrendCardProps, "type" | "points">): ReactNode {
  // Needs at least one point. The card uses the number of points as the chart's key, so a
  // different number mounts a new chart and resets this index; otherwise it could lie beyond the
  // end of a shorter list. With the same number, the choice is kept.
  const [chosen, choose] = useState(points.length - 1);
  // Bars are scaled by the daily average rather than the total, so that periods of different
  // lengths can be compared. If the highest average is 200, a bar of 50 gets a quarter of the
  // available height, which is the chart's height less a small gap at the top. Negative averages
  // get no height, and if none is above 0, the division is skipped.
  const highest = Math.max(...points.map(({ avg }) => avg));
  const height = Sizes.dp120;
  // The header shows the total of the chosen period; the average is added only if the period has
  // more than one day, as it would say nothing new for one.
  const { total, days, avg } = points[chosen]!;
  return (
    <View style={{ paddingVertical: Sizes.dp12, gap: Sizes.dp8 }}>
      <View style={{ ...KIVStyles.rowAlignCenter, gap: Sizes.dp8 }}>
        <KivText style={[TextStyles.t14NT2, { flex: 1 }]}>{nameOf(points[chosen]!, type)}</KivText>
        {days > 1 && <KivText style={TextStyles.t14NT3}>{`日均${KIVUtils.formatAmount(avg)}`}</KivText>}
        <KivText style={TextStyles.t16MT1}>{KIVUtils.formatAmount(total)}</KivText>
      </View>
      <View style={{ ...KIVStyles.bottomLine, flexDirection: "row", height }}>
        {points.map((point, index) => (
          <KivView
            key={point.startDay.getTime()}
            airTestKey={nameOf(point, type)}
            style={{ flex: 1, justifyContent: "flex-end", paddingHorizontal: points.length > 31 ? 0.5 : Sizes.dp2 }}
            onClick={() => choose(index)}
          >
            <View
              style={{
                height: highest > 0 ? (Math.max(0, point.avg) / highest) * (height - Sizes.dp8) : 0,
                borderTopLeftRadius: Sizes.dp2,
                borderTopRightRadius: Sizes.dp2,
                backgroundColor: index === chosen ? Colors.mainColor : Colors.theme4,
              }}
            />
          </KivView>
        ))}
      </View>
      <View style={KIVStyles.rowAlignCenterSpaceBetween}>
        {[points[0]!, points.at(-1)!].map((point, index) => (
          <KivText key={index} style={TextStyles.t12NT3}>
            {TimeUtils.formatDate(point.startDay, type === IncomeTrendStatType.monthTrend ? "yyyy-MM" : "MM-dd")}
          </KivText>
        ))}
      </View>
    </View>
  );
}
