import { Text, View } from "@host";
import type { ReactNode } from "react";
import { Colors } from "@/theme/colors";
import { Sizes } from "@/theme/sizes";
import { FontWeights, TextStyles } from "@/theme/text-styles";

export interface BadgeProps {
  /** undefined: no badge; "": a dot */
  value?: number | string | undefined;
  maxValue?: number | undefined;
  dotSize?: number | undefined;
  /** how far the badge moves inwards from the corner */
  position?: { right?: number; top?: number } | undefined;
  children?: ReactNode;
}

/** Whole numbers of pixels, or the mark wouldn't be round. */
const [height, defaultDotSize] = [Sizes.dp18, Sizes.dp8].map(Math.round) as [number, number];

/** Only the red mark, to be placed by the caller. */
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

/** Draws the red mark at the upper right corner of its children. */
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
