/*
 * Adapts views of the UI kit to this package by changing a default or swapping a part, and leaves
 * the drawing to the kit or the host.
 */
import { type HostNode, QRCode } from "@host";
import { Component, type ReactNode } from "react";
import { Colors } from "@/theme/colors";
import type { PictureName } from "@/theme/picture-names";
import type { QRViewProps } from "../host-views/qr-view";
import { KivCollapse } from "../panel/kiv-collapse";
import { KIVEmptyView, KivEmptyItemView as KitEmptyItemView, type KivEmptyItemViewProps } from "../views/empty-view";
import { KivMobileView } from "./kiv-mobile-view";

// Views that differ from their counterparts in the UI kit.

export class KivMobileCollapse extends KivCollapse {
  /**
   * Makes the collapse's taps pass the same gate as the package's other views.
   */
  protected override readonly Button = KivMobileView;
}

export const KivContentEmpty = ({ tips = "", ...rest }: Parameters<typeof KIVEmptyView>[0]): ReactNode => (
  <KIVEmptyView tips={tips} {...rest} />
);

/** Shows a picture only if `imageName` is given. */
export const KivEmptyItemView = ({ imageName, ...rest }: KivEmptyItemViewProps): ReactNode => (
  <KitEmptyItemView imageName={imageName ?? ("" as PictureName)} {...rest} />
);

export class KivQrCode extends Component<QRViewProps> {
  /** the host's view while it is mounted */
  instance: HostNode | null = null;
  /**
   * One function for the component's whole life. A new one at each render would make React call
   * the old with null and the new with the node every time.
   */
  private readonly keep = (node: HostNode | null) => {
    this.instance = node;
  };

  override render(): ReactNode {
    // The default also applies when `color` is passed as undefined.
    const { color = Colors.black, ...rest } = this.props;
    return <QRCode {...rest} ref={this.keep} color={color} />;
  }
}
