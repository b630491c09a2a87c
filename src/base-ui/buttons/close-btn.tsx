/*
 * Draws two round close marks, each a cross on a coloured circle inside a `KivView` that receives
 * the caller's props. They differ in how they give the finger room: the red one has padding, which
 * takes up space in the layout, while the gray one uses a `TouchArea`, which takes up none.
 */
import { type Style, View } from "@host";
import { Component, type ReactNode } from "react";
import { Colors } from "@/theme/colors";
import { flattenStyles, KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { BaseComponent } from "../base-component";
import { IconFontView } from "../views/icon-font";
import { KivView, type KivViewProps } from "../views/kiv-view";
import { TouchArea } from "./touch-area";

/**
 * The radius is half the side, which makes the square a circle. Each mark adds its own background.
 */
const circle: Style = { ...KIVStyles.centerChild, width: Sizes.dp16, height: Sizes.dp16, borderRadius: Sizes.dp8 };

/** the mark at a corner that removes an item */
export class CloseBtn extends BaseComponent<KivViewProps> {
  override render(): ReactNode {
    // `style` is taken out to be merged over the defaults. The remaining props follow
    // `airTestKey`, so a caller can replace that key.
    const { style, ...rest } = this.props;
    return (
      <KivView
        airTestKey="删除"
        {...rest}
        style={{ ...KIVStyles.centerChild, padding: Sizes.dp10, ...flattenStyles(style) }}
      >
        <View style={{ ...circle, backgroundColor: Colors.red }}>
          <IconFontView name="cross" size={Sizes.dp10} color={Colors.white} />
        </View>
      </KivView>
    );
  }
}

/** the mark that closes a panel */
export class GrayCloseBtn extends Component<KivViewProps> {
  /**
   * The touch area sticks out on each side by half the difference between dp44 and dp16, that is
   * 14 if these are worth 44 and 16.
   */
  override render(): ReactNode {
    const { style, ...rest } = this.props;
    return (
      <KivView airTestKey="关闭" {...rest} style={{ ...KIVStyles.centerChild, ...flattenStyles(style) }}>
        <View style={{ ...circle, backgroundColor: Colors.P5 }}>
          <IconFontView name="cross_small" size={Sizes.dp12} />
        </View>
        <TouchArea width={Sizes.dp16} height={Sizes.dp16} />
      </KivView>
    );
  }
}
