import { View } from "@host";
import type { ReactNode } from "react";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { KeyboardListenerView } from "../views/keyboard-listener-view";

export { ToolBarButton, ToolBarButtonStyle1, ToolBarButtonStyle2 } from "./tool-bar-button";

export interface ToolBarProps {
  /** false: the bar stays above the keyboard */
  hideWhenKeyboardShow?: boolean | undefined;
  children?: ReactNode;
}

/** The bar at the lower edge of pages and sheets, with buttons and other content. */
export function ToolBar({ hideWhenKeyboardShow = true, children }: ToolBarProps): ReactNode {
  const bar = (
    <View
      style={{
        ...KIVStyles.rowAlignCenter,
        ...KIVStyles.topLine,
        gap: Sizes.dp8,
        height: Sizes.toolbarHeight,
        paddingHorizontal: Sizes.dp12,
        backgroundColor: Colors.white,
      }}
    >
      {children}
    </View>
  );
  return hideWhenKeyboardShow ? <KeyboardListenerView>{bar}</KeyboardListenerView> : bar;
}
