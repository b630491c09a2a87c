/*
 * Shows a picture with a line of text below it where there is no content. Both views pass
 * `ignoreTheme={false}`, because `AssetImageView` would otherwise take the picture of the default
 * theme.
 */
import { type StyleProp, View } from "@host";
import type { ReactNode } from "react";
import { Colors } from "@/theme/colors";
import { flattenStyles } from "@/theme/kiv-styles";
import type { PictureName } from "@/theme/picture-names";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { pxToDp } from "../utils/ui-utils";
import { AssetImageView } from "./asset-image";
import { KivText } from "./kiv-text";

/**
 * A given `style` replaces the default one as a whole, so it must bring its own padding and
 * centering. An empty `tips` shows no text; only a missing one gets the default words.
 */
export const KIVEmptyView = ({ tips, style }: { tips?: string; style?: StyleProp }): ReactNode => (
  <View style={style || { paddingTop: 80, flex: 1, alignItems: "center", backgroundColor: Colors.white }}>
    <AssetImageView
      name="search_empty"
      ignoreTheme={false}
      style={{ width: Sizes.dp80, height: Sizes.dp80, marginBottom: Sizes.dp12 }}
    />
    <KivText style={TextStyles.t14NT3}>{tips ?? "暂无数据"}</KivText>
  </View>
);

export interface KivEmptyItemViewProps {
  tips?: string | undefined;
  imageName?: PictureName | undefined;
  /**
   * Only "search" has an effect, and it wins over `imageName`. With another value the picture is
   * `imageName`, or "search_empty" without one.
   */
  type?: "search" | string | undefined;
  style?: StyleProp;
}

export function KivEmptyItemView({ tips, imageName, type, style }: KivEmptyItemViewProps): ReactNode {
  // `textAlign` is meant for the text, so it is taken out here and handed to it below. What
  // remains is merged over the box's default style, unlike in `KIVEmptyView`.
  const { textAlign, ...rest } = flattenStyles(style) ?? {};
  return (
    <View style={{ flex: 1, paddingTop: pxToDp(193), alignItems: "center", backgroundColor: Colors.white, ...rest }}>
      <AssetImageView
        ignoreTheme={false}
        name={type === "search" ? "search_empty_v2" : (imageName ?? "search_empty")}
        style={{ width: Sizes.dp72, height: Sizes.dp72, marginBottom: Sizes.dp12 }}
      />
      <KivText style={[TextStyles.t14NT3, { color: Colors.t3, lineHeight: Sizes.dp20, textAlign }]}>{tips}</KivText>
    </View>
  );
}
