import { View } from "@host";
import type { ReactElement } from "react";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { TextInputSurfaces } from "@/base-ui/text-input/text-input-surfaces";
import { draw } from "./draw";

/** Draws a page with a navigator, so that other pages, dialogs and keyboards can open. */
export function drawNavigator(page: ReactElement = <View style={{ flex: 1 }} />, routeName?: string): HTMLElement {
  return draw(
    <View style={{ flex: 1 }}>
      <KIVNavigator initialRoute={{ page, ...(routeName && { routeName }) }} />
      <TextInputSurfaces />
    </View>,
  );
}
