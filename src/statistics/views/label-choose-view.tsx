/*
 * Draws a row of tags and reports the index of a tapped one. It doesn't remember the choice: the
 * caller has to pass the new `selectIndex` back for the mark to move. The normal form shares the
 * width equally among the tags, the compact one fits each to its text.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { KivTag } from "@/base-ui/panel/kiv-tag";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";

/** Short labels in a row, one of them chosen. */
export const LabelChooseView = ({
  labels,
  selectIndex,
  onChanged,
  compact = false,
}: {
  /**
   * Must differ from each other, since they serve as keys.
   */
  labels: readonly string[];
  /**
   * An index outside the list, such as −1 from `findIndex`, marks none.
   */
  selectIndex: number;
  onChanged: (index: number) => void;
  /** small enough for a card's title row */
  compact?: boolean;
}): ReactNode => (
  <View
    style={{
      ...KIVStyles.rowAlignCenter,
      ...(compact ? { gap: Sizes.dp4 } : { gap: Sizes.dp8, paddingVertical: Sizes.dp12 }),
    }}
  >
    {labels.map((label, index) => (
      <KivTag
        key={label}
        text={label}
        checked={index === selectIndex}
        style={compact ? { minHeight: Sizes.dp28, paddingHorizontal: Sizes.dp6 } : { flex: 1, paddingHorizontal: 0 }}
        textStyle={compact ? { fontSize: Sizes.dp12 } : undefined}
        continuousClick
        onClick={() => onChanged(index)}
      />
    ))}
  </View>
);
