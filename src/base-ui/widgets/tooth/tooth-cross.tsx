/*
 * Draws the cross in which dentists note teeth. `ToothNosDetailInfo` divides the numbers into
 * quadrants, from which one column width is derived for both sides, and each half is then drawn as
 * a row of symbols or, if complete, as a word. When both halves are complete, a single word
 * replaces the cross and its lines.
 */
import { type Style, View } from "@host";
import type { ReactNode } from "react";
import { Colors } from "@/theme/colors";
import { Sizes } from "@/theme/sizes";
import { FontFamilies, TextStyles } from "@/theme/text-styles";
import { pxToDp } from "../../utils/ui-utils";
import { KivText } from "../../views/kiv-text";
import { KivToothUtils, ToothNosDetailInfo } from "./tooth-numbers";

export interface ToothCrossProps {
  toothNos?: readonly number[] | undefined;
  /** width of a quadrant; for lists in rows below each other, pass `commonToothWidth` */
  width?: number | undefined;
  textLineHeight?: number | undefined;
}

const symbolWidth = Sizes.dp8;
/** space between the symbols and the lines of the cross */
const spacing = Sizes.dpHalf;

/** Shows a list of teeth as dentists write it: the teeth's positions in the four quadrants of a cross. */
export function ToothCross({ toothNos, width, textLineHeight = Sizes.dp13 }: ToothCrossProps): ReactNode {
  const teeth = new ToothNosDetailInfo(toothNos);
  const text: Style = { ...TextStyles.t12NB, lineHeight: textLineHeight, textAlign: "center" };
  const line: Style = { borderColor: Colors.P1 };

  const top = teeth.isTopAll ? [] : [teeth.topLeft, teeth.topRight];
  const bottom = teeth.isBottomAll ? [] : [teeth.bottomLeft, teeth.bottomRight];
  // The leading 0 covers a full mouth, where both lists are empty and `Math.max` would otherwise
  // give -Infinity. For 11, 12, 13 and 21 the quadrants hold 3, 1, 0 and 0 symbols, so this is 3.
  const symbols = Math.max(0, ...[...top, ...bottom].map((quadrant) => quadrant.length));
  // at least as wide as the symbols, whose size follows the screen's scale
  const column = Math.max(pxToDp(width ?? teeth.maxQuadrantWidth), symbols * symbolWidth);

  // Positions can serve as keys because each occurs once in a quadrant, even if the list repeats a
  // tooth.
  const quadrant = (positions: number[]) =>
    positions.map((position) => (
      <KivText key={position} style={{ ...text, width: symbolWidth, fontFamily: FontFamilies.KarlaRegulars }}>
        {teeth.isChildTooth ? KivToothUtils.numberTransChart(position) : position}
      </KivText>
    ));
  // An empty pair stands for a complete half and gives the word; an empty quadrant is still an
  // array and keeps its space. The left side is sorted downwards and the right upwards, so that
  // position 1 is next to the midline on both: 11, 13 and 21 read 3 1 | 1. The fixed width on the
  // left puts the vertical line at the same place in both halves.
  const half = ([left, right]: number[][], whole: string) =>
    left && right ? (
      <View style={{ flexDirection: "row", height: textLineHeight }}>
        <View
          style={{ flexDirection: "row", justifyContent: "flex-end", width: column + spacing, paddingRight: spacing }}
        >
          {quadrant(left.toSorted((one, other) => other - one))}
        </View>
        <View style={{ ...line, borderLeftWidth: Sizes.dp1, flexDirection: "row", flex: 1, paddingLeft: spacing }}>
          {quadrant(right.toSorted((one, other) => one - other))}
        </View>
      </View>
    ) : (
      <KivText style={text}>{whole}</KivText>
    );

  // Besides the two columns, the width holds the spacings, the vertical line and the side padding.
  // The minimum height keeps a single word as tall as two rows.
  return (
    <View
      accessibilityLabel={`牙位${toothNos?.join("、") ?? ""}`}
      style={{
        justifyContent: "center",
        width: 2 * column + Sizes.dp2 + Sizes.dp8,
        minHeight: 2 * textLineHeight + Sizes.dp1,
        paddingHorizontal: Sizes.dp4,
      }}
    >
      {teeth.isTopAll && teeth.isBottomAll ? (
        <KivText style={text}>全口</KivText>
      ) : (
        <>
          {half(top, "上半口")}
          <View style={{ ...line, borderTopWidth: Sizes.dp1 }}>{half(bottom, "下半口")}</View>
        </>
      )}
    </View>
  );
}
