import { View } from "@host";
import type { ReactElement } from "react";
import { KIVStyles } from "@/theme/kiv-styles";
import { KIVNavigator } from "../navigator/kiv-navigator";
import type { RouteOptions } from "../navigator/route";
import { Const } from "../utils/const";
import { pxToDp } from "../utils/ui-utils";

export interface BottomPanelOptions<T> {
  /** height of the strip above the panel where the page stays visible, in layout units */
  topMaskHeight?: number | undefined;
  showMask?: boolean | undefined;
  /** false or a function of its own for a panel where an accidental tap outside would lose much work */
  dismissWhenTouchOutside?: RouteOptions["dismissWhenTouchOutside"];
  /** answers what the panel is closed with when the user cancels */
  onCancel?: (() => T | undefined) | undefined;
}

/** Opens an editor over the screen except for a strip at the top. A tap on the strip closes it. */
export async function showBottomPanel<T = unknown>(
  view: ReactElement,
  { topMaskHeight = Const.bottomSheetTopMargin, showMask = true, onCancel, ...route }: BottomPanelOptions<T> = {},
): Promise<T | undefined> {
  const answer = await KIVNavigator.showBottomSheet<T>(
    <>
      {/* shrinks when the keyboard would leave too little room for the panel */}
      <View style={{ height: topMaskHeight, flexShrink: 1, pointerEvents: "none" }} />
      <View style={{ flex: 1, minHeight: pxToDp(240), overflow: "hidden", ...KIVStyles.dialogBaseTopRadius }}>
        {view}
      </View>
    </>,
    { ...(!showMask && { backgroundColor: 0 }), ...route },
  );
  return answer === undefined ? onCancel?.() : answer;
}
