/*
 * Draws icons as characters of a font, looked up by name in `iconGlyphs`. The small views at the
 * end fix a name and default sizes or colors, and leave the drawing to `IconFontView`. `kiv-text`
 * uses this view, so only a type is imported from there, which avoids a circular import at run
 * time.
 */
import { type Style, Text } from "@host";
import { Component, type ReactNode } from "react";
import { LogUtils } from "@/common-base-module/log";
import { Colors } from "@/theme/colors";
import { type IconName, iconGlyphs } from "@/theme/icon-glyphs";
import { flattenStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import type { KivTextProps } from "./kiv-text";

export interface IconFontViewProps extends KivTextProps {
  name: IconName;
  size?: number | string | undefined;
  color?: string | undefined;
  fontFamily?: string | undefined;
}

/** An icon of the icon font. An unknown name draws nothing. */
export class IconFontView extends Component<IconFontViewProps> {
  static dropDown(): ReactNode {
    LogUtils.d("dropDown()");
    return <DropdownArrowView />;
  }

  override render(): ReactNode {
    const { name, size = Sizes.dp24, color = Colors.T3, fontFamily = "iconfont", style, ...rest } = this.props;
    // A size may be a string, but only a plain number: "20" gives 20, while "20px" would give NaN.
    const fontSize = Number(size);
    // Spread after the caller's `style`, so font, size and color can be changed only through the
    // props. The line height equals the font size only if no `style` is given; a caller with a
    // style sets its own.
    const glyphStyle: Style = { fontFamily, fontSize, color };
    return (
      <Text
        {...rest}
        accessibilityLabel={name}
        style={style ? { ...flattenStyles(style), ...glyphStyle } : { lineHeight: fontSize, ...glyphStyle }}
      >
        {iconGlyphs[name] ?? ""}
      </Text>
    );
  }
}

export default IconFontView;

type FixedIconProps = Omit<IconFontViewProps, "name">;

/**
 * `rest` comes first, so it can't replace the name.
 */
export const RightArrowView = ({ size = Sizes.dp16, color = Colors.P1, ...rest }: FixedIconProps): ReactNode => (
  <IconFontView {...rest} name="Arrow_Right" size={size} color={color} />
);

export const DropdownArrowView = (): ReactNode => (
  <IconFontView name="Dropdown_Triangle" size={Sizes.dp14} color={Colors.P1} />
);

export const TreeDotView = ({ size = Sizes.dp20, color = Colors.black, ...rest }: FixedIconProps): ReactNode => (
  <IconFontView {...rest} name="three_dot" size={size} color={color} />
);

/**
 * The color is fixed: it is set after `rest`, so one passed in has no effect.
 */
export const PositiveSelectView = ({ size = Sizes.dp14, ...rest }: FixedIconProps): ReactNode => (
  <IconFontView {...rest} name="Positive_Selected" size={size} color={Colors.mainColor} />
);
