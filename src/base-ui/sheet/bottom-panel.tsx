import { View } from "@host";
import type { ReactElement } from "react";
import { KIVStyles } from "@/theme/kiv-styles";
import { KIVNavigator } from "../navigator/kiv-navigator";
import { Const } from "../utils/const";
import { pxToDp } from "../utils/ui-utils";

export interface BottomPanelOptions<T> {
  /** height of the strip of page above the panel, in layout units */
  topMaskHeight?: number | undefined;
  showMask?: boolean | undefined;
  /** false: for a panel in which a slip of the finger would lose much */
  dismissWhenTouchOutside?: boolean | undefined;
  /** gives the answer of a panel that is closed without one */
  onCancel?: (() => T | undefined) | undefined;
  /** A `UniqueKey` of the opener's: a panel that closes after a slow step uses it with `removeRoute`. */
  _innerKey?: string | undefined;
}

/** Fills the screen with an editor, but for a strip at the top. A tap there closes it. */
export async function showBottomPanel<T = any>(
  view: ReactElement,
  { topMaskHeight = Const.bottomSheetTopMargin, showMask = true, onCancel, ...route }: BottomPanelOptions<T> = {},
): Promise<T | undefined> {
  const answer = await KIVNavigator.showBottomSheet<T>(
    <>
      {/* gives way when the keyboard would leave the panel too little room */}
      <View style={{ height: topMaskHeight, flexShrink: 1, pointerEvents: "none" }} />
      <View style={{ flex: 1, minHeight: pxToDp(240), overflow: "hidden", ...KIVStyles.dialogBaseTopRadius }}>
        {view}
      </View>
    </>,
    { ...(!showMask && { backgroundColor: 0 }), ...route },
  );
  return answer === undefined ? onCancel?.() : answer;
}
