/*
 * Draws a small rounded label, tinted when checked, that reports its value when tapped. It keeps
 * no state: the parent gets the value through onClick and must pass a new checked to change the
 * look.
 */
import type { Style, StyleProp } from "@host";
import { Component, type ReactNode } from "react";
import { Colors } from "@/theme/colors";
import { flattenStyles, KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { TouchArea } from "../buttons/touch-area";
import { KivText } from "../views/kiv-text";
import { KivView } from "../views/kiv-view";

export interface KivTagProps<T> {
  text?: string | undefined;
  textStyle?: StyleProp;
  /**
   * Merged over the defaults, so a background or border colour given here also replaces the one
   * that marks a checked tag.
   */
  style?: StyleProp;
  textNumberOfLines?: number | undefined;
  /**
   * Handed to onClick as it is; if left out, the handler receives undefined.
   */
  value?: T | undefined;
  checked?: boolean | undefined;
  /** true for tags that are tapped quickly one after the other */
  continuousClick?: boolean | undefined;
  /**
   * Without it the tag only displays its text and gets no touch area.
   */
  onClick?: ((value: T) => void) | undefined;
  scrollName?: string | undefined;
  /** drawn after the text */
  children?: ReactNode;
}

/** A short text that can be chosen. */
export class KivTag<T = any> extends Component<KivTagProps<T>> {
  private readonly choose = () => this.props.onClick?.(this.props.value as T);

  override render(): ReactNode {
    const { text, textStyle, style, textNumberOfLines, checked, continuousClick, onClick, scrollName, children } =
      this.props;
    // The border is there even when unchecked, only transparent, so checking a tag doesn't change
    // its size.
    const tag: Style = {
      ...KIVStyles.centerChild,
      flexDirection: "row",
      gap: Sizes.dp4,
      minHeight: Sizes.dp32,
      paddingHorizontal: Sizes.dp12,
      borderRadius: Sizes.dp4,
      borderWidth: Sizes.dp1,
      borderColor: checked ? Colors.mainColor : Colors.transparent,
      backgroundColor: checked ? Colors.mainColor_08 : Colors.whiteSmoke,
      ...flattenStyles(style),
    };
    // The touch area takes its height from the merged style: a fixed height if there is one,
    // otherwise the minimum height.
    return (
      <KivView style={tag} scrollName={scrollName} continuousClick={continuousClick} onClick={onClick && this.choose}>
        {onClick && <TouchArea width={Sizes.dp44} height={Number(tag.height ?? tag.minHeight)} />}
        <KivText style={[checked ? TextStyles.t14NM : TextStyles.t14NT1, textStyle]} numberOfLines={textNumberOfLines}>
          {text}
        </KivText>
        {children}
      </KivView>
    );
  }
}
