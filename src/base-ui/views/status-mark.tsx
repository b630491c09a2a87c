/*
 * Draws two kinds of small label from a text and one colour, with a shared text style. The pill
 * uses the colour for its outline as well, while the tag derives a filled ground from it.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { Colors } from "@/theme/colors";
import { hexa2hex, KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { FontSizes, FontWeights, TextStyle } from "@/theme/text-styles";
import { KivText } from "./kiv-text";

/**
 * The line height of `dp16` has to fit into the lower of the two labels, which is `dp18` high.
 */
const textStyle = (color: string) => new TextStyle(FontSizes.size12, FontWeights.normal, color, Sizes.dp16);

/** Shows the state of a visit. */
export const StatusPill = ({ text, color = Colors.T3 }: { text: string; color?: string | undefined }): ReactNode => (
  <View
    style={{
      ...KIVStyles.centerChild,
      height: Sizes.dp20,
      paddingHorizontal: Sizes.dp8,
      borderRadius: Sizes.dp10,
      borderWidth: Sizes.dpHalf,
      borderColor: color,
    }}
  >
    <KivText style={textStyle(color)}>{text}</KivText>
  </View>
);

/** Shows the state of a payment or of goods: grey when done, amber or red when something is wrong. */
export function StatusTag({ text, color = Colors.T2 }: { text: string; color?: string | undefined }): ReactNode {
  // Two colours have a fixed ground, and any other gets one computed from itself. With `Colors.Y2`
  // the first comparison fails and the second gives `Colors.Y4`; a red matches neither and goes
  // through `hexa2hex`, so it must be in a form that function takes.
  const ground = color === Colors.T2 ? Colors.whiteSmoke : color === Colors.Y2 ? Colors.Y4 : hexa2hex(color, 0.9);
  return (
    <View
      style={{
        ...KIVStyles.centerChild,
        height: Sizes.dp18,
        paddingHorizontal: Sizes.dp5,
        borderRadius: Sizes.dp3,
        backgroundColor: ground,
      }}
    >
      <KivText style={textStyle(color)}>{text}</KivText>
    </View>
  );
}
