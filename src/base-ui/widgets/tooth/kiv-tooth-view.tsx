/*
 * Shows teeth as a cross inside a field that behaves like a text input. A tap focuses a hidden
 * input, whose custom keyboard is the tooth panel, and the input's focus and blur switch the
 * field's highlight. The panel reports choices straight to the owner's `onChange`, so the cross
 * changes only once new `toothNos` arrive as a prop.
 */
import { type Style, type StyleProp, View } from "@host";
import { createRef, type ReactNode } from "react";
import { Colors } from "@/theme/colors";
import { flattenStyles, KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { BaseComponent } from "../../base-component";
import { KivTextInput } from "../../text-input/kiv-text-input";
import { KivView } from "../../views/kiv-view";
import { ToothCross, type ToothCrossProps } from "./tooth-cross";
import { _ToothViewKeyboardView, type KivToothPanelViewProps } from "./tooth-panel";

export interface KivToothViewProps extends ToothCrossProps, Pick<KivToothPanelViewProps, "copyToothNos" | "onChange"> {
  /** Whether the teeth are only shown. */
  disable?: boolean | undefined;
  style?: StyleProp;
}

/** The teeth that an item concerns. A tap opens the tooth panel instead of a keyboard. */
export class KivToothView extends BaseComponent<KivToothViewProps, { selected: boolean }> {
  /**
   * Follows the focus of the hidden input, not which teeth are chosen.
   */
  override state = { selected: false };
  private readonly _textInput = createRef<KivTextInput>();

  private readonly handleClick = (): void => this._textInput.current?.focus();

  /** An input in which nobody types. It opens the panel, and makes the page scroll the teeth into view above it. */
  private _renderToothInputView(): ReactNode {
    // The panel reads `toothNos` when it is constructed and then keeps its own choice, so a list
    // passed back while it is open doesn't reset it.
    const { toothNos, copyToothNos, onChange } = this.props;
    return (
      <KivTextInput
        ref={this._textInput}
        maxLength={0}
        enableDefaultToolBar
        customKeyboardBuilder={new _ToothViewKeyboardView({ toothNos, copyToothNos, onChange })}
        onFocus={() => this.setState({ selected: true })}
        onBlur={() => this.setState({ selected: false })}
        style={{ ...KIVStyles.absoluteFill, opacity: 0, pointerEvents: "none" }}
      />
    );
  }

  override render(): ReactNode {
    const { toothNos, width, textLineHeight, disable, style } = this.props;
    const { selected } = this.state;
    // Without focus the border turns transparent but keeps its width, so that the teeth don't
    // shift when the field is selected.
    const field: Style = {
      borderWidth: Sizes.dp1,
      borderColor: selected ? Colors.mainColor : Colors.transparent,
      backgroundColor: selected ? Colors.mainColor_08 : Colors.whiteSmoke,
    };
    // The outer view has the full width and handles the tap, so a tap beside the teeth counts too.
    // `style` is spread last and can override the field's colours, even the highlight.
    return (
      <KivView
        airTestKey="牙位"
        style={{ justifyContent: "center", width: "100%", flexShrink: 1 }}
        onClick={disable ? undefined : this.handleClick}
      >
        <View
          style={{
            alignSelf: "flex-start",
            paddingVertical: Sizes.dp4,
            borderRadius: Sizes.dp2,
            ...(!disable && field),
            ...flattenStyles(style),
          }}
        >
          {!disable && this._renderToothInputView()}
          <ToothCross toothNos={toothNos} width={width} textLineHeight={textLineHeight} />
        </View>
      </KivView>
    );
  }
}
