/*
 * Draws a picture that turns by means of one host animation owned by the instance. The animation
 * is created with the component, started after mounting and destroyed at unmounting.
 */
import { HostAnimation, type StyleProp } from "@host";
import { Component, type ReactNode } from "react";
import { flattenStyles } from "@/theme/kiv-styles";
import type { PictureName } from "@/theme/picture-names";
import { AssetImageView } from "./asset-image";

export interface LoadingViewProps {
  /** the picture that rotates */
  name?: PictureName | undefined;
  size?: number | undefined;
  /** The picture is white, for dark boxes and filled buttons. On a light background, set a colour. */
  color?: string | undefined;
  style?: StyleProp;
  ignoreTheme?: boolean | undefined;
  /** false: it doesn't rotate */
  withAnimation?: boolean | undefined;
}

export class LoadingView extends Component<LoadingViewProps> {
  /**
   * One turn takes 1000 ms. 0 and 360 degrees look the same, so a new round begins without a jump.
   */
  private readonly rotation = new HostAnimation({ startValue: 0, toValue: 360, duration: 1000, repeatCount: -1 });

  override componentDidMount(): void {
    // Read at mounting only: a later change of `withAnimation` neither starts nor stops the
    // picture.
    if (this.props.withAnimation !== false) this.rotation.start();
  }

  override componentWillUnmount(): void {
    this.rotation.destroy();
  }

  override render(): ReactNode {
    const { name = "loading", size = 24, color, style, ignoreTheme = true } = this.props;
    // `style` may override the size, but not the rotation, because `transform` comes after it.
    return (
      <AssetImageView
        name={name}
        ignoreTheme={ignoreTheme}
        {...(color && { tintColor: color })}
        style={{ width: size, height: size, ...flattenStyles(style), transform: [{ rotate: this.rotation }] }}
      />
    );
  }
}
