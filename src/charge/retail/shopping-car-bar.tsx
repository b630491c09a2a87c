/*
 * Draws the bar purely from the state it is handed, so whoever uses it must draw it again after a
 * change. The picking page passes onOpen, which makes the left part open the list of chosen goods.
 * The dialog with that list leaves it out, and then there is neither an arrow nor a reaction to a
 * tap.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { isWideScreen } from "@/base-ui/panel/sheet-card";
import { ToolBar, ToolBarButtonStyle1 } from "@/base-ui/tool-bar/tool-bar";
import { pxToDp } from "@/base-ui/utils/ui-utils";
import { IconFontView } from "@/base-ui/views/icon-font";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { TotalAmount } from "@/base-ui/views/total-amount";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import type { State } from "./direct-charge-medicine-add-page-bloc";

interface Props {
  /**
   * Only selectedMedicines and totalSelectPrice are read.
   */
  state: State;
  /**
   * The button isn't held back when nothing is chosen, so checking is up to this function.
   */
  onSave: () => void;
  /** opens the list of chosen goods */
  onOpen?: (() => void) | undefined;
}

/** The bar with the number of chosen goods and their price. */
export const ShoppingCarBar = ({ state, onSave, onOpen }: Props): ReactNode => (
  <ToolBar>
    <KivView
      airTestKey="已选"
      style={{ flex: 1, paddingLeft: Sizes.dp8 }}
      onClick={state.selectedMedicines.length > 0 ? onOpen : undefined}
    >
      <View style={{ ...KIVStyles.rowAlignCenter, gap: Sizes.dp4 }}>
        <KivText style={TextStyles.t12NT3}>{`已选${state.selectedMedicines.length}项`}</KivText>
        {onOpen && state.selectedMedicines.length > 0 && (
          <IconFontView name="arrow-up-big" size={Sizes.dp12} color={Colors.T3} />
        )}
      </View>
      <TotalAmount amount={state.totalSelectPrice} />
    </KivView>
    <ToolBarButtonStyle1 text="完成" style={{ width: pxToDp(isWideScreen() ? 200 : 128) }} onClick={onSave} />
  </ToolBar>
);
