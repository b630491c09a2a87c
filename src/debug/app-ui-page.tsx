/*
 * Shows the gallery of UI components either as a page of its own or as a live panel above the
 * current page. Both draw the same `Gallery`, so a change to it appears in both.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { KivOverlay, OverlayViewKey } from "@/base-ui/navigator/kiv-overlay";
import { BasePage } from "@/base-ui/pages/base-page";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { LivePanel } from "@/debug/live-panel";
import { Colors } from "@/theme/colors";
import { Sizes } from "@/theme/sizes";
import { AccordionList } from "./ui-gallery/accordion-list";

const Gallery = (): ReactNode => (
  <KivScrollView style={{ flex: 1, padding: Sizes.dp16 }}>
    <AccordionList />
  </KivScrollView>
);

/** The gallery as a panel above the current page. */
export const AppUIOverlayView = (): ReactNode => (
  <LivePanel title="UI组件" shortTitle="组件" place={1} build={Gallery} />
);

/** A gallery of all UI components, to check how they look. */
export class AppUIPage extends BasePage {
  static show(): void {
    KivOverlay.show(<AppUIOverlayView />, OverlayViewKey.uiComponentsPage);
  }

  static hide(): void {
    // This has to be the key that `show` used, because nothing else tells the overlay which panel
    // to remove.
    KivOverlay.hide(OverlayViewKey.uiComponentsPage);
  }

  override getAppBarTitle(): string {
    return "App UI";
  }

  override renderContent(): ReactNode {
    // The background is set here because `Gallery` has none of its own.
    return (
      <View style={{ flex: 1, backgroundColor: Colors.white }}>
        <Gallery />
      </View>
    );
  }
}
