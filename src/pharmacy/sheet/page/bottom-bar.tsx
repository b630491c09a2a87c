/*
 * Draws the total price and up to two buttons for the next steps of the sheet. actionsOf picks the
 * steps from the current state, and each step carries the name of the bloc method that its button
 * calls. The bar disappears when there is no step, and the price with it.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { isWideScreen } from "@/base-ui/panel/sheet-card";
import { ToolBar, ToolBarButtonStyle1, ToolBarButtonStyle2 } from "@/base-ui/tool-bar/tool-bar";
import { pxToDp } from "@/base-ui/utils/ui-utils";
import { KivText } from "@/base-ui/views/kiv-text";
import { TotalAmount } from "@/base-ui/views/total-amount";
import { add } from "@/data/goods/quantities";
import { Colors } from "@/theme/colors";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { actionsOf } from "./sheet-actions";
import { useSheetBloc } from "./sheet-context";

/** The bar with the price of the medicines and the next steps. */
export function BottomBar(): ReactNode {
  const bloc = useSheetBloc();
  const state = bloc.currentState;
  const { main, second } = actionsOf(state);
  if (!main && !second) return null;
  // Width of the main button, or of the second one when it stands alone. Beside a main button the
  // second shrinks to 64.
  const mainWidth = pxToDp(isWideScreen() ? 200 : 128);
  // looks disabled, but a tap still tells who has locked the sheet
  const off = state.orderIsLocking ? { backgroundColor: Colors.bdColor, borderColor: Colors.bdColor } : {};
  // Without a sheet or forms the list is empty. Otherwise the total adds up the forms' own prices,
  // so 12.5 and 30 show as 42.5.
  const forms = state.invoiceDetail?.dispensingForms ?? [];
  // The requests are called on the bloc itself, so the methods keep their this. The grey style
  // goes to the main button alone, whose tap handler stays active.
  return (
    <ToolBar>
      <View style={{ flex: 1, paddingLeft: Sizes.dp8 }}>
        {state.showTotalPrice && (
          <>
            <KivText style={TextStyles.t12NT3}>合计</KivText>
            <TotalAmount amount={add(...forms.map((form) => Number(form.formTotalPrice)))} />
          </>
        )}
      </View>
      {second && (
        <ToolBarButtonStyle2
          text={second.text}
          danger={second.danger}
          style={{ width: main ? pxToDp(64) : mainWidth }}
          onClick={() => bloc[second.request]()}
        />
      )}
      {main && (
        <ToolBarButtonStyle1
          text={main.text}
          style={{ width: mainWidth, ...off }}
          onClick={() => bloc[main.request]()}
        />
      )}
    </ToolBar>
  );
}
