/*
 * Draws values as a line in an SVG picture, with the first and last labels below. The width is
 * known only after layout, so the first drawing leaves the picture out; `onLayout` then stores the
 * width, and the next drawing includes the line.
 */
import { SvgView, View } from "@host";
import { type ReactNode, useState } from "react";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { KivText } from "./kiv-text";

export interface LineChartViewProps {
  /** evenly spaced; only the first and last labels are shown */
  points: readonly { label: string; value: number }[];
  color?: string | undefined;
  height?: number | undefined;
}

/**
 * Also the space kept free above and below the line, so that its thickness isn't cut off at the
 * edges.
 */
const strokeWidth = 2;

/** The path of the chart's line. The scale always includes zero; a single value gives a level line. */
export function linePath(values: readonly number[], width: number, height: number): string {
  const lowest = Math.min(0, ...values);
  // If every value is zero the span would be 0, and 1 avoids dividing by it. For 0, 10 and 5 at
  // height 104 the span is 10, so 5 lies at 104 - 2 - 0.5 * 100 = 52.
  const span = Math.max(0, ...values) - lowest || 1;
  // A single value is doubled, because `index / (ends.length - 1)` would otherwise be 0 / 0. No
  // values give an empty path.
  const ends = values.length === 1 ? [...values, ...values] : values;
  const places = ends.map((value, index) => [
    (index / (ends.length - 1)) * width,
    height - strokeWidth - ((value - lowest) / span) * (height - 2 * strokeWidth),
  ]);
  return places.map((place, index) => `${index === 0 ? "M" : "L"}${place.join(" ")}`).join("");
}

/** A line chart that fills the available width. */
export function LineChartView({
  points,
  color = Colors.mainColor,
  height = Sizes.dp120,
}: LineChartViewProps): ReactNode {
  const [width, setWidth] = useState(0);
  const d = linePath(
    points.map(({ value }) => value),
    width,
    height,
  );
  // The chart's box has its full height from the start, so the labels don't move when the line
  // appears. A single point shows its label once.
  return (
    <View style={{ gap: Sizes.dp8 }}>
      <View style={{ ...KIVStyles.bottomLine, height }} onLayout={({ layout }) => setWidth(layout.width)}>
        {width > 0 && (
          <SvgView
            viewBox={`0 0 ${width} ${height}`}
            style={{ width, height }}
            paths={[{ d, stroke: color, strokeWidth }]}
          />
        )}
      </View>
      <View style={KIVStyles.rowAlignCenterSpaceBetween}>
        <KivText style={TextStyles.t12NT3}>{points[0]?.label}</KivText>
        {points.length > 1 && <KivText style={TextStyles.t12NT3}>{points.at(-1)?.label}</KivText>}
      </View>
    </View>
  );
}
