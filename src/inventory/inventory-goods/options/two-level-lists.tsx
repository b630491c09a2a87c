/*
 * Draws a two-level tree as two lists of equal width, both with the same row renderer. It holds no
 * state: the caller decides which rows are open or chosen, handles the taps and passes new rows
 * after a change.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { KivListView } from "@/base-ui/list/kiv-list-view";
import { PositiveSelectView, RightArrowView } from "@/base-ui/views/icon-font";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";

/**
 * Flags left out count as false, so a caller sets only those that its list uses.
 */
export interface LevelRow {
  name: string | undefined;
  /** Whether the second list shows the rows below this one. */
  isOpen?: boolean;
  isChosen?: boolean;
  hasArrow?: boolean;
  /** before the name */
  mark?: ReactNode;
  onClick(): void;
}

export function renderLevelRow({ name, isOpen, isChosen, hasArrow, mark, onClick }: LevelRow): ReactNode {
  // Chosen wins over open for the text style. A first-level row without children can be both: it
  // then has the chosen style and the check mark, but also the white background of an open row.
  const nameStyle = isChosen ? TextStyles.t16NM : isOpen ? TextStyles.t16MT1 : TextStyles.t16NT1;
  return (
    <KivView
      style={{
        ...KIVStyles.rowAlignCenter,
        ...KIVStyles.listHorizontalPadding,
        gap: Sizes.dp4,
        minHeight: Sizes.listItemHeight,
        backgroundColor: isOpen ? Colors.white : undefined,
      }}
      onClick={onClick}
    >
      {mark}
      <KivText style={[nameStyle, { flex: 1 }]}>{name}</KivText>
      {isChosen && <PositiveSelectView size={Sizes.dp16} />}
      {hasArrow && <RightArrowView />}
    </KivView>
  );
}

/** Shows a tree with two levels as two lists side by side. */
export function TwoLevelLists({ first, second }: { first: LevelRow[]; second: LevelRow[] }): ReactNode {
  return (
    <View style={{ flex: 1, flexDirection: "row" }}>
      <KivListView
        dataSource={first}
        renderRow={renderLevelRow}
        style={{ flex: 1, backgroundColor: Colors.window_bg }}
      />
      <KivListView dataSource={second} renderRow={renderLevelRow} style={{ flex: 1 }} />
    </View>
  );
}
