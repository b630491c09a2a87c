/*
 * Draws a tappable share icon and passes its own props unchanged to the share dialog, so whoever
 * renders the button decides what is shared.
 */
import type { ReactNode } from "react";
import { BaseComponent } from "@/base-ui/base-component";
import { AssetImageView } from "@/base-ui/views/asset-image";
import { KivView } from "@/base-ui/views/kiv-view";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { ShareMenuDialog, type ShareParams } from "./share-menu-dialog";

/** The share button in a report's app bar. */
export class StatisticsShareButton extends BaseComponent<ShareParams> {
  /**
   * As an arrow field it keeps `this` when handed over as `onClick`; the props are read at the
   * tap, not at construction.
   */
  private readonly handleShare = (): void => void ShareMenuDialog.show(this.props);

  override render(): ReactNode {
    return (
      <KivView
        airTestKey="分享"
        style={{ ...KIVStyles.centerChild, width: Sizes.dp44, height: Sizes.dp44 }}
        onClick={this.handleShare}
      >
        <AssetImageView name="share_btn" ignoreTheme={false} style={{ width: Sizes.dp24, height: Sizes.dp24 }} />
      </KivView>
    );
  }
}
