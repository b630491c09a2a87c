/*
 * Draws separators for pages and lists: a line of adjustable thickness and two kinds of band. They
 * hold no state, and their look follows from their props alone.
 */
import { type Style, type StyleProp, View } from "@host";
import type { ReactNode } from "react";
import { Colors } from "@/theme/colors";
import { flattenStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";

interface DividerLineProps {
  lineMargin?: number | undefined;
  lineHeight?: number | undefined;
  color?: string | undefined;
  style?: StyleProp;
}

/** Thin lines are drawn as borders, because a box half a unit high can disappear between two pixels. */
function lineOf(lineHeight: number, color: string): Style {
  // A line of 0.5 becomes a top border on a box without a height; a line of 1 or more becomes a
  // filled box of that height.
  return lineHeight < 1
    ? { borderTopWidth: lineHeight, borderColor: color }
    : { height: lineHeight, backgroundColor: color };
}

/**
 * `style` is spread last and can replace the margins and the color. For a thin line the color is
 * `borderColor`, for a thick one `backgroundColor`.
 */
export const DividerLine = ({
  lineMargin = 0,
  lineHeight = 0.5,
  color = Colors.dividerLineColor,
  style,
}: DividerLineProps): ReactNode => (
  <View
    style={{ ...lineOf(lineHeight, color), marginTop: lineMargin, marginBottom: lineMargin, ...flattenStyles(style) }}
  />
);

export const GroupDivider = ({
  height = Sizes.dp8,
  borderLine = false,
  backgroundColor,
}: {
  height?: number;
  borderLine?: boolean;
  backgroundColor?: string;
}): ReactNode => (
  <View
    style={{
      height,
      backgroundColor,
      ...(borderLine && { borderTopWidth: 0.5, borderBottomWidth: 0.5, borderColor: Colors.dividerLineColor }),
    }}
  />
);

/**
 * `style` goes to the outer box, so it can't change the height or color of the band inside.
 */
export const GradualChangeDividerLine = ({ lineMargin = 0, style }: DividerLineProps): ReactNode => (
  <View style={style}>
    <View
      style={{ height: Sizes.dp10, backgroundColor: Colors.bg1, marginTop: lineMargin, marginBottom: lineMargin }}
    />
  </View>
);
