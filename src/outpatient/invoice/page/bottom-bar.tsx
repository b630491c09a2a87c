/*
 * Draws the bar at the foot of the consultation sheet from the bloc's current state. Its left part
 * shows the total and leads to the fee preview, and its right part offers either the editing
 * buttons or one button to start editing. It keeps no state of its own: taps go to the bloc or
 * open the add sheet, and the bar shows what the bloc's state then says.
 */
import { type Style, View } from "@host";
import type { ReactNode } from "react";
import { isWideScreen } from "@/base-ui/panel/sheet-card";
import { ToolBar, ToolBarButtonStyle1, ToolBarButtonStyle2 } from "@/base-ui/tool-bar/tool-bar";
import { pxToDp } from "@/base-ui/utils/ui-utils";
import { IconFontView } from "@/base-ui/views/icon-font";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { TotalAmount } from "@/base-ui/views/total-amount";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { isBilled } from "../../utils/expected-prices";
import { priceOfSheet } from "../../utils/sheet-forms";
import { canAddTo, showAddSheet } from "./add-sheet";
import { useSheetBloc } from "./sheet-context";

/** The bar with the total, which opens the fee preview, and the doctor's next step. */
export function BottomBar(): ReactNode {
  const bloc = useSheetBloc();
  const state = bloc.currentState;
  const { detailData: sheet, isEditing, showTotalPrice } = state;
  // Nothing can be totalled or saved before the sheet is there, and the code below reads it
  // without further checks.
  if (!sheet) return null;
  const canAdd = canAddTo(state);
  // The order of the tests matters: a state with canEditMedical gets the label for saving the
  // record even if the sheet still waits for its visit. Only the text differs, as submitChanges is
  // called in each case.
  const mainAction = state.canEditMedical ? "保存病历" : sheet.isWaitVisit ? "完成接诊" : "保存";
  // After payment the total is called "开单合计", because discounts and refunds may make the paid amount lower.
  const mainStyle: Style = { flexDirection: "row", flexShrink: 1, width: pxToDp(isWideScreen() ? 200 : 128) };
  // If the total is hidden, an empty flexible view takes its place and keeps the buttons at the
  // end of the bar. While notLockingIsEditing is false, the main button stays visible but has no
  // tap handler, whereas the add button goes away, because canAddTo needs the same flag.
  return (
    <ToolBar>
      {showTotalPrice ? (
        <KivView
          airTestKey="费用预览"
          // on narrow phones the button is smaller, so that the whole total is seen
          style={{ flexGrow: 1, flexShrink: 0, paddingLeft: Sizes.dp8 }}
          onClick={() => bloc.requestChargePreview()}
        >
          <View style={{ ...KIVStyles.rowAlignCenter, gap: Sizes.dp2 }}>
            {state.calculateFailed ? (
              <KivText style={TextStyles.t12NR2}>合计未更新</KivText>
            ) : (
              <KivText style={TextStyles.t12NT3}>{isBilled(sheet) ? "开单合计" : "合计"}</KivText>
            )}
            <IconFontView name="Dropup_Triangle" size={Sizes.dp12} color={Colors.P1} />
          </View>
          <TotalAmount amount={priceOfSheet(sheet)} />
        </KivView>
      ) : (
        <View style={{ flex: 1 }} />
      )}
      {isEditing ? (
        <>
          {canAdd && (
            <ToolBarButtonStyle2 text="添加" style={{ width: pxToDp(64) }} onClick={() => showAddSheet(bloc)} />
          )}
          <View style={mainStyle}>
            <ToolBarButtonStyle1
              text={mainAction}
              onClick={state.notLockingIsEditing ? () => bloc.submitChanges() : undefined}
            />
          </View>
        </>
      ) : (
        <View style={mainStyle}>
          <ToolBarButtonStyle2 text="修改" onClick={() => bloc.requestModifyTap()} />
        </View>
      )}
    </ToolBar>
  );
}
