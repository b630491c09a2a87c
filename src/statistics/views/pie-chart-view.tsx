/*
 * Draws a ring chart from a list of values, with their sum in the middle and a legend beside it.
 * Values are first turned into running sums, and these, divided by the total, give the start and
 * end of each slice as shares of the circle. `arc` converts such a pair into an SVG path. Without
 * any positive value, a plain background ring is drawn instead and the middle stays empty.
 */
import { SvgView, View } from "@host";
import type { ReactNode } from "react";
import { KivText } from "@/base-ui/views/kiv-text";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { FontFamilies, TextStyles } from "@/theme/text-styles";

export interface PieSlice {
  label: string;
  /**
   * Undefined counts as 0, both in the ring and in the legend.
   */
  value: number | undefined;
  color: string;
}

/**
 * In units of the 100 × 100 view box. The stroke extends 7 to each side of the radius, so the ring
 * reaches from 36 to 50 and just touches the edge of the box; a larger value in either would be
 * cut off.
 */
const [radius, thickness] = [43, 14];

/** The path of a slice. It consists of two halves, because a single arc can't draw a full circle. */
function arc(from: number, to: number): string {
  // Share 0 is at the top and shares grow clockwise: 0.25 gives the point "93 50" at the right.
  const point = (share: number) =>
    `${50 + radius * Math.sin(2 * Math.PI * share)} ${50 - radius * Math.cos(2 * Math.PI * share)}`;
  // No half spans more than 180°, so the large-arc flag can stay 0; the 1 after it means
  // clockwise.
  const half = (end: number) => `A${radius} ${radius} 0 0 1 ${point(end)}`;
  return `M${point(from)}${half((from + to) / 2)}${half(to)}`;
}

/** A pie chart with the total in the middle, and a list of the slices' percentages. */
export function PieChartView({ data, title }: { data: readonly PieSlice[]; title: string }): ReactNode {
  // Negative values take no part in the ring or the sum, though the legend still shows them as
  // they are.
  const values = data.map(({ value = 0 }) => Math.max(0, value));
  const sumUpTo = (index: number) => values.slice(0, index).reduce((sum, value) => sum + value, 0);
  const sum = sumUpTo(values.length);
  const ring = (from: number, to: number, stroke: string) => ({
    d: arc(from, to),
    fill: Colors.transparent,
    stroke,
    strokeWidth: thickness,
  });
  // For the values 3, 0, 1 the sum is 4, and the slices run from 0 to 0.75 and from 0.75 to 1. The
  // zero is skipped, which also avoids dividing by a sum of 0. The index still refers to `data`,
  // so colours stay matched.
  const slices = data.flatMap(({ color }, index) =>
    values[index] ? ring(sumUpTo(index) / sum, sumUpTo(index + 1) / sum, color) : [],
  );
  const size = { width: Sizes.dp120, height: Sizes.dp120 };
  return (
    <View style={{ ...KIVStyles.rowAlignCenter, gap: Sizes.dp32, paddingVertical: Sizes.dp16 }}>
      <View style={{ ...size, ...KIVStyles.centerChild }}>
        <SvgView
          viewBox="0 0 100 100"
          paths={sum > 0 ? slices : [ring(0, 1, Colors.window_bg)]}
          style={{ ...size, position: "absolute", left: 0, top: 0 }}
        />
        {sum > 0 && (
          <>
            <KivText style={[TextStyles.t22NT1, { fontFamily: FontFamilies.DINAlternate }]}>{sum}</KivText>
            <KivText style={TextStyles.t12NT3}>{title}</KivText>
          </>
        )}
      </View>
      <View style={KIVStyles.flex1}>
        {data.map((slice, index) => (
          <_LegendItemView
            key={slice.label}
            {...slice}
            share={sum > 0 ? values[index]! / sum : 0}
            isFirst={index === 0}
          />
        ))}
      </View>
    </View>
  );
}

/**
 * Shows the value as given, next to its share rounded to whole percent: 0.375 becomes "38%".
 */
const _LegendItemView = ({
  label,
  value = 0,
  color,
  share,
  isFirst,
}: PieSlice & { share: number; isFirst: boolean }) => (
  <View style={{ ...(!isFirst && KIVStyles.topLine), ...KIVStyles.rowAlignCenter, gap: Sizes.dp8, height: Sizes.dp44 }}>
    <View style={{ width: Sizes.dp8, height: Sizes.dp8, borderRadius: Sizes.dp2, backgroundColor: color }} />
    <KivText style={[TextStyles.t14NT2, { flex: 1 }]}>{label}</KivText>
    <KivText style={TextStyles.t16NT1}>{value}</KivText>
    <KivText
      style={[TextStyles.t14NT3, { width: Sizes.dp40, textAlign: "right" }]}
    >{`${Math.round(share * 100)}%`}</KivText>
  </View>
);
