/*
 * Shows one picture across the full width of the screen and scrolls it, taking its height from its
 * proportions once it has loaded.
 */
import { host, Image } from "@host";
import type { ReactNode } from "react";
import { BasePage } from "@/base-ui/pages/base-page";
import { KivScrollView } from "@/base-ui/views/scroll-view";

interface IntroductionProps {
  /** of a picture as wide as the screen */
  url: string;
  supplierName: string;
}

/** Shows the picture with which an outside pharmacy introduces itself. */
export class AirPharmacyIntroductionDiagram extends BasePage<IntroductionProps, { height?: number }> {
  /**
   * Without a height the picture is drawn as a square. One of 750 by 3000 on a screen 375 wide
   * then gets 3000 * 375 / 750 = 1500.
   */
  override state: { height?: number } = {};

  override getAppBarTitle(): string {
    return this.props.supplierName;
  }

  override renderContent(): ReactNode {
    const { width } = host.window;
    return (
      <KivScrollView style={{ flex: 1 }}>
        <Image
          src={this.props.url}
          style={{ width, height: this.state.height ?? width }}
          resizeMode="contain"
          onLoad={(size) => this.setState({ height: (size.height * width) / size.width })}
        />
      </KivScrollView>
    );
  }
}
