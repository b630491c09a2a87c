import { Text, View } from "@host";
import type { ReactNode } from "react";
import { Colors } from "@/theme/colors";
import { Sizes } from "@/theme/sizes";
import { FontWeights, TextStyles } from "@/theme/text-styles";

export interface BadgeProps {
  /** none: no badge; "" a dot */
  value?: number | string | undefined;
  maxValue?: number | undefined;
  dotSize?: number | undefined;
  /** how far the mark moves in from its place on the shoulder */
  position?: { right?: number; top?: number } | undefined;
  children?: ReactNode;
}

/** Only whole pixels make a round mark round. */
const [height, defaultDotSize] = [Sizes.dp18, Sizes.dp8].map(Math.round) as [number, number];

/** The red mark itself, for whoever places it alone. */
export function BadgeMark({
  value,
  maxValue = 99,
  dotSize = defaultDotSize,
}: Omit<BadgeProps, "children" | "position">): ReactNode {
  if (value === undefined) return null;
  if (value === "")
    return <View style={{ width: dotSize, height: dotSize, borderRadius: dotSize / 2, backgroundColor: Colors.red }} />;
  return (
    <View
      style={{
        minWidth: height,
        height,
        borderRadius: height / 2,
        paddingHorizontal: Sizes.dp5,
        alignItems: "center",
        justifyContent: "center",
        backgroundColor: Colors.red,
      }}
    >
      <Text numberOfLines={1} style={TextStyles.t12NW.copyWith({ fontWeight: FontWeights.medium })}>
        {Number(value) > maxValue ? `${maxValue}+` : value}
      </Text>
    </View>
  );
}

/** Sits on the shoulder of what it counts. */
export const Badge = ({ children, position: { right = 0, top = 0 } = {}, ...mark }: BadgeProps): ReactNode => (
  <View>
    {children}
    {mark.value !== undefined && (
      <View
        style={{
          position: "absolute",
          left: "100%",
          top: top - Sizes.dp6,
          marginLeft: -Sizes.dp10 - right,
          pointerEvents: "none",
        }}
      >
        <BadgeMark {...mark} />
      </View>
    )}
  </View>
);
