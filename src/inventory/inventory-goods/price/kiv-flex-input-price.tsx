/*
 * Draws a price input in a row with an optional currency sign and a unit, where a tap anywhere on
 * the row focuses the input.
 */
import { type StyleProp, View } from "@host";
import type { ReactNode } from "react";
import { BaseComponent } from "@/base-ui/base-component";
import { NumberKeyboardBuilder } from "@/base-ui/keyboards/number-keyboard";
import { KivTextInput, type KivTextInputProps } from "@/base-ui/text-input/kiv-text-input";
import { pxToDp } from "@/base-ui/utils/ui-utils";
import { KivText } from "@/base-ui/views/kiv-text";
import config from "@/language/config";
import { flattenStyles, KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";

export interface KivFlexInputPriceProps extends KivTextInputProps {
  unit?: string | undefined;
  /** whether to show the currency sign before the price */
  showPriceIcon?: boolean | undefined;
  /** the style of the row with sign, price and unit */
  contentStyle?: StyleProp;
}

/** An input for a price, with its unit. The owner has to check the value. */
export class KivFlexInputPrice extends BaseComponent<KivFlexInputPriceProps> {
  /**
   * Public so that an owner can focus the input. It is null before mounting and after unmounting.
   */
  textInput: KivTextInput | null = null;
  /**
   * Kept in a field so that each render passes the same builder.
   */
  private readonly keyboard = new NumberKeyboardBuilder();

  override render(): ReactNode {
    // What remains in input is spread after the defaults below, so an owner can replace the
    // placeholder or the keyboard. The ref comes after the spread and can't be replaced.
    const { unit, showPriceIcon, contentStyle, style, ...input } = this.props;
    // Only an explicit false gives the style for a locked input, as a missing editable means that
    // typing is allowed.
    const textStyle = input.editable === false ? TextStyles.t16NT2 : TextStyles.t16NT1;
    return (
      <View
        style={{ ...KIVStyles.rowAlignCenter, gap: Sizes.dp2, ...flattenStyles(contentStyle) }}
        onClick={() => this.textInput?.focus()}
      >
        {showPriceIcon && <KivText style={textStyle}>{config.t("¥")}</KivText>}
        <KivTextInput
          placeholder="点击输入"
          keyboardType="numeric"
          returnKeyType="done"
          selectTextOnFocus
          customKeyboardBuilder={this.keyboard}
          {...input}
          ref={(textInput) => {
            this.textInput = textInput;
          }}
          style={[textStyle, { width: pxToDp(76) }, style]}
        />
        {!!unit && <KivText style={TextStyles.t16NT2}>/{unit}</KivText>}
      </View>
    );
  }
}
