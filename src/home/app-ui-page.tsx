/*
 * Shows one scrollable accordion gallery in two frames: a full page with an app bar title, and an
 * overlay pinned to the lower half of the screen. Both frames draw the same `Gallery`, so a change
 * to it appears in both. The overlay needs no page instance, since it is opened and closed through
 * static methods.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { KivOverlay, OverlayViewKey } from "@/base-ui/navigator/kiv-overlay";
import { BasePage } from "@/base-ui/pages/base-page";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { Colors } from "@/theme/colors";
import { createShadowStyle, KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { AccordionList } from "./ui-gallery/accordion-list";

const Gallery = (): ReactNode => (
  <KivScrollView style={{ flex: 1, padding: Sizes.dp16 }}>
    <AccordionList />
  </KivScrollView>
);

/** The gallery over the lower half of whatever page is open, which stays in use. */
export const AppUIOverlayView = (): ReactNode => (
  <View
    style={{
      ...KIVStyles.panelTopStyle,
      ...createShadowStyle({ shadowColor: "#0F1A2038", shadowRadius: 40 }),
      position: "absolute",
      left: 0,
      right: 0,
      bottom: 0,
      height: "50%",
    }}
  >
    <Gallery />
  </View>
);

/** The gallery of the UI kit, for whoever judges its look. */
export class AppUIPage extends BasePage {
  /**
   * The overlay is known by its key alone: `hide` must pass the same `OverlayViewKey`, or this one
   * stays on the screen.
   */
  static show(): void {
    KivOverlay.show(<AppUIOverlayView />, OverlayViewKey.uiComponentsPage);
  }

  static hide(): void {
    KivOverlay.hide(OverlayViewKey.uiComponentsPage);
  }

  override getAppBarTitle(): string {
    return "App UI";
  }

  override renderContent(): ReactNode {
    return (
      <View style={{ flex: 1, backgroundColor: Colors.white }}>
        <Gallery />
      </View>
    );
  }
}
