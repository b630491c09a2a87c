import { View } from "@host";
import type { ReactElement } from "react";
import { Colors } from "@/theme/colors";
import { Sizes } from "@/theme/sizes";
import { KIVNavigator, type SheetOptions } from "../navigator/kiv-navigator";
import { TransitionType } from "../navigator/route";
import { Const } from "../utils/const";
import { DeviceUtils } from "../utils/device-utils";
import { pxToDp } from "../utils/ui-utils";
import { KivView } from "../views/kiv-view";
import { SafeAreaBottomView } from "../views/safe-area-view";
import { KivScrollView } from "../views/scroll-view";
import { BottomSheetHelper } from "./sheet-bars";

/**
 * Slides a view up from the bottom, as high as it is and never over the whole page. A view that can be longer lets its
 * scroll view shrink (`flexShrink: 1` from the outer view down to it), so that its buttons stay in reach.
 */
export function showBottomSheet<T = any>(view: ReactElement, options: SheetOptions = {}): Promise<T | undefined> {
  return KIVNavigator.showBottomSheet<T>(
    <KivView
      tagName="bottomsheet"
      style={{
        flexShrink: 1,
        alignSelf: "center",
        width: "100%",
        maxWidth: pxToDp(420),
        marginTop: Const.bottomSheetTopMargin,
        backgroundColor: DeviceUtils.isOhos() ? Colors.white : undefined,
      }}
    >
      {view}
    </KivView>,
    options,
  );
}

/** A view under a title. */
export function showModel<T = any>({
  title,
  view,
  showRadius = false,
}: {
  title: string;
  view: ReactElement;
  showRadius?: boolean | undefined;
}): Promise<T | undefined> {
  // with a fraction one side of the corner comes out wrong on some devices
  const radius = showRadius ? Math.floor(Sizes.dp6) : undefined;
  return showBottomSheet<T>(
    <View
      style={{
        flexShrink: 1,
        backgroundColor: Colors.white,
        borderTopLeftRadius: radius,
        borderTopRightRadius: radius,
        overflow: showRadius ? "hidden" : undefined,
      }}
    >
      {BottomSheetHelper.createTitle(title, true, true)}
      <KivScrollView>{view}</KivScrollView>
      <SafeAreaBottomView />
    </View>,
  );
}

/** Shows a view over the whole height of the right edge. Motion and mask are the view's own. */
export function showRightSheet<T = any>(view: ReactElement): Promise<T | undefined> {
  return KIVNavigator.navigateToPage<T>(
    <View style={{ flex: 1, flexDirection: "row", justifyContent: "flex-end", pointerEvents: "box-none" }}>
      {view}
    </View>,
    { transitionType: TransitionType.none, backgroundColor: 0, dismissWhenTouchOutside: true },
  );
}
