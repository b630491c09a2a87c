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
 * Slides a view up from the bottom. It is as high as its content, but never covers the whole page. If the content can
 * be longer, set `flexShrink: 1` from the outer view down to its scroll view, so that the buttons stay visible.
 */
export function showBottomSheet<T = unknown>(view: ReactElement, options: SheetOptions = {}): Promise<T | undefined> {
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

/** Shows a view in a bottom sheet with a title. */
export function showModel<T = unknown>({
  title,
  view,
  showRadius = false,
}: {
  title: string;
  view: ReactElement;
  showRadius?: boolean | undefined;
}): Promise<T | undefined> {
  // with a fractional radius, one side of the corner is drawn wrong on some devices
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

/** Shows a view at the right edge over the whole height. The view brings its own animation and mask. */
export function showRightSheet<T = unknown>(view: ReactElement): Promise<T | undefined> {
  return KIVNavigator.navigateToPage<T>(
    <View style={{ flex: 1, flexDirection: "row", justifyContent: "flex-end", pointerEvents: "box-none" }}>
      {view}
    </View>,
    { transitionType: TransitionType.none, backgroundColor: 0, dismissWhenTouchOutside: true },
  );
}
