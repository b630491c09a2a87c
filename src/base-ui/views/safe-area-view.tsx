import { type StyleProp, View } from "@host";
import type { ReactNode } from "react";
import { Colors } from "@/theme/colors";
import { flattenStyles } from "@/theme/kiv-styles";
import { UiUtils } from "../utils/ui-utils";
import { KeyboardListenerView } from "./keyboard-listener-view";
import { KivView } from "./kiv-view";

export interface SafeAreaBottomViewProps {
  bottomSafeAreaColor?: string | undefined;
  showBottomSafeAreaWhenKeyboardShow?: boolean | undefined;
}

/** Leaves space for the system's gesture bar on tall screens. */
export function SafeAreaBottomView(props: SafeAreaBottomViewProps): ReactNode {
  const { bottomSafeAreaColor = Colors.white, showBottomSafeAreaWhenKeyboardShow = false } = props;
  const height = UiUtils.safeAreaBottomHeight();
  const strip = height > 0 ? <View style={{ height, backgroundColor: bottomSafeAreaColor }} /> : null;
  if (showBottomSafeAreaWhenKeyboardShow && strip) return strip;
  return <KeyboardListenerView>{strip}</KeyboardListenerView>;
}

export interface SafeAreaViewProps extends SafeAreaBottomViewProps {
  style?: StyleProp;
  backgroundColor?: string | undefined;
  showStatusBar?: boolean | undefined;
  statusBarColor?: string | undefined;
  showBottomSafeArea?: boolean | undefined;
  /** whether a touch on an empty area closes the keyboard */
  touchEmptyBlurTextInput?: boolean | undefined;
  airTestKey?: string | undefined;
  children?: ReactNode;
}

/** The frame of a page, which keeps clear of the status bar and the gesture bar. */
export function SafeAreaView(props: SafeAreaViewProps): ReactNode {
  const { showStatusBar = true, statusBarColor = Colors.white, showBottomSafeArea = true } = props;
  return (
    <KivView
      airTestKey={props.airTestKey}
      blurTextInputWhenClick={props.touchEmptyBlurTextInput ?? true}
      continuousClick
      style={{ flex: 1, backgroundColor: props.backgroundColor, ...flattenStyles(props.style) }}
    >
      {showStatusBar && <View style={{ height: UiUtils.safeStatusHeight(), backgroundColor: statusBarColor }} />}
      {props.children}
      {showBottomSafeArea && <SafeAreaBottomView {...props} />}
    </KivView>
  );
}

/** The space for the gesture bar in a view of its own, for a view that is laid over the top of a page. */
export const SafeAreaTopView = ({
  style,
  bottomSafeAreaColor,
}: Pick<SafeAreaViewProps, "style" | "bottomSafeAreaColor">): ReactNode => (
  <View style={style}>
    <SafeAreaBottomView bottomSafeAreaColor={bottomSafeAreaColor} />
  </View>
);
