/*
 * Draws an asset picture and renders it again on each theme event until the component is disposed
 * of.
 */
import type { ReactNode } from "react";
import { ThemeManager } from "@/theme/theme-manager";
import { AssetImageView, type AssetImageViewProps } from "../views/asset-image";
import { KivBaseComponent } from "./base-component";

/** A picture that changes when the theme is switched. */
export class KivAssetImage extends KivBaseComponent<AssetImageViewProps> {
  override componentDidMount(): void {
    super.componentDidMount();
    ThemeManager.themeObserver.subscribe(() => this.requestRender()).addToDisposableBag(this);
  }

  override render(): ReactNode {
    // A `style` from the caller replaces this default as a whole, so it should give both width and
    // height.
    return <AssetImageView style={{ width: 24, height: 24 }} {...this.props} />;
  }
}
