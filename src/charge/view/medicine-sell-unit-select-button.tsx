/*
 * Draws the unit of an article as a button that opens a sheet of units, or as plain text when
 * there is no choice.
 */
import type { ReactNode } from "react";
import { showOptionsBottomSheet } from "@/base-ui/sheet/options-sheet";
import { pxToDp } from "@/base-ui/utils/ui-utils";
import { DropdownArrowView } from "@/base-ui/views/icon-font";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";

interface MedicineSellUnitSelectButtonProps {
  unit?: string | undefined;
  units: readonly string[];
  onUnitSelected(unit: string): void;
}

/** The unit in which goods are counted. There is nothing to choose when they have only one. */
export function MedicineSellUnitSelectButton(props: MedicineSellUnitSelectButtonProps): ReactNode {
  const { unit, units, onUnitSelected } = props;
  const canChoose = units.length > 1;
  const choose = async () => {
    // The sheet works with positions: with the units 盒 and 片, the unit 片 preselects 1, and
    // choosing position 0 reports 盒. A unit that isn't in the list gives -1, which is the position
    // of no option.
    const initialSelectIndexes = [units.indexOf(unit ?? "")];
    const chosen = await showOptionsBottomSheet({ title: "单位", options: [...units], initialSelectIndexes });
    // Closing the sheet without a choice reports nothing. Choosing the present unit again is still
    // reported.
    if (chosen) onUnitSelected(units[chosen[0]!]!);
  };
  return (
    <KivView
      airTestKey="单位"
      style={{
        ...KIVStyles.rowAlignCenter,
        justifyContent: "center",
        gap: Sizes.dp4,
        minWidth: pxToDp(64),
        height: Sizes.dp36,
        paddingHorizontal: Sizes.dp8,
        borderRadius: Sizes.dp4,
        backgroundColor: canChoose ? Colors.whiteSmoke : Colors.transparent,
      }}
      onClick={canChoose ? () => void choose() : undefined}
    >
      <KivText style={canChoose ? TextStyles.t16NT1 : TextStyles.t16NT3}>{unit}</KivText>
      {canChoose && <DropdownArrowView />}
    </KivView>
  );
}
