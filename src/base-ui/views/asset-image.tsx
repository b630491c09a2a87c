import { Image, type ImageProps } from "@host";
import { Component, type ReactNode } from "react";
import { flattenStyles } from "@/theme/kiv-styles";
import type { PictureName } from "@/theme/picture-names";
import { ThemeManager, ThemeType } from "@/theme/theme-manager";

const themeFolders: Record<ThemeType, string> = {
  [ThemeType.normal]: "default-theme",
  [ThemeType.chineseMedicine]: "chinese-medicine-theme",
};

/** where the host finds files of the plugin */
const localFileScheme = "asset://";

export interface AssetImageOptions {
  /** false: use the picture of the current theme */
  ignoreTheme?: boolean | undefined;
  ext?: string | undefined;
}

export const imageRoot = (ignoreTheme?: boolean): string =>
  `assets/images/${themeFolders[ignoreTheme ? ThemeType.normal : ThemeManager.getCurrentTheme()]}/`;

export const assetImagePath = (
  name: PictureName,
  { ignoreTheme = true, ext = "png" }: AssetImageOptions = {},
): string => `${imageRoot(ignoreTheme)}${name}.${ext}`;

/** The picture's full address, for host views that need one, such as a background picture. */
export function fullAssetImagePath(name: PictureName, options: AssetImageOptions = {}): string {
  const path = assetImagePath(name, options);
  return !/^https?:\/\//.test(path) && path.includes("assets") ? `${localFileScheme}./${path}` : path;
}

export interface AssetImageViewProps extends Omit<ImageProps, "ref">, AssetImageOptions {
  name?: PictureName | undefined;
}

/** A picture of the plugin, or the one at `src` if given. */
export class AssetImageView extends Component<AssetImageViewProps> {
  override render(): ReactNode {
    const { name, src, ignoreTheme, ext, style, ...rest } = this.props;
    return (
      <Image
        accessibilityLabel={name}
        {...rest}
        src={src || (name && assetImagePath(name, { ignoreTheme, ext }))}
        style={{ backgroundColor: "transparent", ...flattenStyles(style) }}
      />
    );
  }
}
