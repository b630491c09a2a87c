/*
 * Provides the common look, place and entrance of the banners. `Banner` lays out picture, texts
 * and right end in a row, while `bannerPlace` and `bannerMotion` are for the element around it, so
 * the owner decides where the banner stands and when it moves.
 */
import { type Style, View } from "@host";
import type { ReactNode } from "react";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView, type KivViewProps } from "@/base-ui/views/kiv-view";
import { Colors } from "@/theme/colors";
import { createShadowStyle, KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";

/**
 * `style` is left out because the banner sets its own. The other view props, such as `onClick`,
 * are passed on and may replace the default `airTestKey`, which is the title.
 */
interface BannerProps extends Omit<KivViewProps, "children" | "style"> {
  picture: ReactNode;
  title: string;
  text: string;
  /** lines of the text */
  lines?: number;
  /** shown at the right end */
  children?: ReactNode;
}

/** A message with picture, title and text that slides in above the current page. */
export const Banner = ({ picture, title, text, lines = 1, children, ...rest }: BannerProps): ReactNode => (
  <KivView
    airTestKey={title}
    {...rest}
    style={{
      ...KIVStyles.rowAlignCenter,
      minHeight: Sizes.dp76,
      gap: Sizes.dp12,
      paddingLeft: Sizes.dp12,
      borderRadius: Sizes.dp12,
      backgroundColor: Colors.white,
      ...createShadowStyle({ shadowColor: "#0F1A2038", shadowOffset: { x: 0, y: 6 }, shadowRadius: 24 }),
    }}
  >
    {picture}
    <View style={{ flex: 1, paddingVertical: Sizes.dp12 }}>
      <KivText style={TextStyles.t16MT1} numberOfLines={1}>
        {title}
      </KivText>
      <KivText style={TextStyles.t14NT2} numberOfLines={lines}>
        {text}
      </KivText>
    </View>
    {children ?? <View style={{ width: Sizes.dp4 }} />}
  </KivView>
);

/**
 * Left and right are both fixed, so the width follows from the parent. Callers that stack banners
 * have to work out `top` themselves.
 */
export const bannerPlace = (top: number): Style => ({
  position: "absolute",
  left: Sizes.dp8,
  right: Sizes.dp8,
  top,
});

/** Slides the banner in from above the screen. */
export const bannerMotion = {
  translateY: {
    startValue: -Sizes.dp200,
    toValue: 0,
    duration: 240,
    timingFunction: "cubic-bezier(0.2, 0, 0, 1)",
  },
};
