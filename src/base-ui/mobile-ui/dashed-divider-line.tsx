import { View } from "@host";
import type { ReactNode } from "react";
import { Colors } from "@/theme/colors";
import { Sizes } from "@/theme/sizes";

export interface DashedDividerLineProps {
  direction?: "row" | "column" | undefined;
  /** space on both sides of the line */
  lineMargin?: number | undefined;
  lineHeight?: number | undefined;
  color?: string | undefined;
  /** length of a dash and of the gap after it */
  dashedWidth?: number | undefined;
}

export function DashedDividerLine(props: DashedDividerLineProps): ReactNode {
  const { direction = "row", lineMargin = 0, lineHeight = 0.5, dashedWidth = Sizes.dp2 } = props;
  const { color = Colors.dividerLineColor } = props;
  // a thinner line can disappear between two pixels
  const thickness = Math.max(lineHeight, 1);
  const dashes = (angle: number) =>
    `repeating-linear-gradient(${angle}deg, ${color} 0 ${dashedWidth}px, transparent 0 ${2 * dashedWidth}px)`;
  return (
    <View
      style={
        direction === "row"
          ? { height: thickness, marginVertical: lineMargin, backgroundImage: dashes(90) }
          : { width: thickness, alignSelf: "stretch", marginHorizontal: lineMargin, backgroundImage: dashes(180) }
      }
    />
  );
}
