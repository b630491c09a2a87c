/*
 * Draws the bottom row of a card: a divider and below it a title at either end, both optional. The
 * subclass shares the props but replaces the whole drawing, leaving out the line, the left title
 * and the fixed height.
 */
import { type StyleProp, View } from "@host";
import { Component, type ReactNode } from "react";
import { Colors } from "@/theme/colors";
import { flattenStyles, KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { DividerLine } from "../views/dividers";
import { KivText } from "../views/kiv-text";
import { Spacer } from "../views/layout";

export interface CardFooterProps {
  leftTitle?: string | undefined;
  rightTitle?: string | undefined;
}

/** The last row of a card, under a line. */
export class CardFooter<P extends CardFooterProps = CardFooterProps> extends Component<P> {
  /**
   * The spacer is drawn whatever titles there are, so a right title stays at the right edge even
   * without a left one.
   */
  override render(): ReactNode {
    const { leftTitle, rightTitle } = this.props;
    return (
      <View style={{ backgroundColor: Colors.white }}>
        <DividerLine style={{ marginLeft: Sizes.dp16 }} />
        <View style={{ ...KIVStyles.rowAlignCenter, ...KIVStyles.listHorizontalPadding, height: Sizes.dp40 }}>
          {leftTitle && <KivText style={TextStyles.t16NT2}>{leftTitle}</KivText>}
          <Spacer />
          {rightTitle && <KivText style={TextStyles.t16NT2}>{rightTitle}</KivText>}
        </View>
      </View>
    );
  }
}

/** Only the right title, to be placed in an existing row. */
export class NewCardFooter extends CardFooter<
  CardFooterProps & { rightTextStyle?: StyleProp; containerStyle?: StyleProp }
> {
  /**
   * Fills the free width of the caller's row; containerStyle is spread last and can change that. A
   * leftTitle is accepted but not drawn.
   */
  override render(): ReactNode {
    const { rightTitle, rightTextStyle, containerStyle } = this.props;
    return (
      <View style={{ flex: 1, alignItems: "flex-end", justifyContent: "center", ...flattenStyles(containerStyle) }}>
        <KivText style={rightTextStyle ?? TextStyles.t14NT6}>{rightTitle}</KivText>
      </View>
    );
  }
}
