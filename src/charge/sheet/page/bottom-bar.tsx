/*
 * Draws the bar from what barOf derives from the current state, and nothing if that gives no bar.
 * Each button names a method of the bloc instead of bringing a callback, and a tap calls that
 * method, so which steps are offered is decided outside this component.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { isWideScreen } from "@/base-ui/panel/sheet-card";
import { ToolBar, ToolBarButtonStyle1, ToolBarButtonStyle2 } from "@/base-ui/tool-bar/tool-bar";
import { pxToDp } from "@/base-ui/utils/ui-utils";
import { KivText } from "@/base-ui/views/kiv-text";
import { TotalAmount } from "@/base-ui/views/total-amount";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { barOf } from "./sheet-bar";
import { useSheetBloc } from "./sheet-context";

/** The bar with the most important amount and the next steps. */
export function BottomBar(): ReactNode {
  const bloc = useSheetBloc();
  const bar = barOf(bloc.currentState);
  if (!bar) return null;
  const { caption, amount, others, main } = bar;
  // On a narrow screen the main button shrinks to 88 beside two or more other buttons and has 128
  // otherwise. Without a main button, the others take this width themselves.
  const mainWidth = pxToDp(isWideScreen() ? 200 : others.length > 1 ? 88 : 128);
  return (
    <ToolBar>
      <View style={{ flex: 1, paddingLeft: Sizes.dp8 }}>
        <KivText style={TextStyles.t12NT3}>{caption}</KivText>
        <TotalAmount amount={amount} />
      </View>
      {others.map(({ text, danger, request }) => (
        <ToolBarButtonStyle2
          key={text}
          text={text}
          danger={danger}
          style={{ width: main ? pxToDp(others.length > 1 ? 56 : 64) : mainWidth }}
          onClick={() => bloc[request]()}
        />
      ))}
      {main && (
        <ToolBarButtonStyle1 text={main.text} style={{ width: mainWidth }} onClick={() => bloc[main.request]()} />
      )}
    </ToolBar>
  );
}
