/*
 * Shows the unit of an amount and opens a bottom sheet to pick another one. The button keeps no
 * state: a choice goes to onUnitSelected, and the new unit appears once the owner passes it back
 * in.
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

interface Props {
  unit: string | undefined;
  units: readonly string[];
  onUnitSelected(unit: string): void;
}

/** A button with the unit of an amount. It does nothing if there is no other unit. */
export function MedicineSellUnitSelectButton({ unit = "", units, onUnitSelected }: Props): ReactNode {
  const choose = async () => {
    // This is [-1] if the current unit is not among the units.
    const initialSelectIndexes = [units.indexOf(unit)];
    // A sheet that gives no result is treated like an empty list, which leaves index undefined.
    const [index] = (await showOptionsBottomSheet({ title: "单位", options: [...units], initialSelectIndexes })) ?? [];
    // Compared with undefined because index 0, the first unit, is a valid choice.
    if (index !== undefined) onUnitSelected(units[index]!);
  };
  // the goods may have got another unit since
  const hasChoice = units.some((other) => other !== unit);
  return (
    <KivView
      airTestKey="单位"
      style={{
        ...KIVStyles.centerChild,
        flexDirection: "row",
        gap: Sizes.dp4,
        width: pxToDp(64),
        height: Sizes.dp36,
        borderRadius: Sizes.dp4,
        backgroundColor: hasChoice ? Colors.whiteSmoke : Colors.transparent,
      }}
      onClick={hasChoice ? () => void choose() : undefined}
    >
      <KivText style={TextStyles.t16NT1}>{unit}</KivText>
      {hasChoice && <DropdownArrowView />}
    </KivView>
  );
}
