import { type Style, type StyleProp, View } from "@host";
import type { ReactNode } from "react";
import { Colors } from "@/theme/colors";
import { flattenStyles, KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { BaseComponent } from "../base-component";
import { pxToDp } from "../utils/ui-utils";
import { KivText } from "../views/kiv-text";
import { KivTextInput, type KivTextInputProps } from "./kiv-text-input";
import { UnitPanel, type UnitPanelProps } from "./panels";

type BorderType = "bottom" | "none" | "boxBorder" | "all";

export interface CustomInputProps
  extends Pick<
      KivTextInputProps,
      | "customKeyboardBuilder"
      | "customPanelBuilder"
      | "value"
      | "placeholder"
      | "formatter"
      | "autoFocus"
      | "selectTextOnFocus"
      | "onFocus"
    >,
    Partial<Pick<UnitPanelProps, "unitList" | "startUnitListView" | "unitListItemStyle">> {
  borderType?: BorderType | undefined;
  /** "select": the value is chosen on a custom keyboard */
  type?: "input" | "select" | undefined;
  unit?: string | undefined;
  /** Shows the unit even without a number, where the number would mean something else in another unit. */
  showsEmptyUnit?: boolean | undefined;
  /** drawn before the text */
  startView?: (() => ReactNode) | undefined;
  style?: StyleProp;
  containerStyle?: StyleProp;
  textStyle?: StyleProp;
  disable?: boolean | undefined;
  error?: boolean | undefined;
  warring?: boolean | undefined;
  onBlur?: ((text: string) => void) | undefined;
  /** gets `unit` only when the user has chosen another one */
  onChange?: ((text: string, unit?: string) => void) | undefined;
}

/** An input for a number with its unit, or for a value that is chosen on a custom keyboard. */
export class CustomInput extends BaseComponent<CustomInputProps, { selected: boolean }> {
  override state = { selected: false };
  _textInput: KivTextInput | null = null;
  private showsUnit = false;
  private width: Style["width"];

  get value(): string {
    return this._textInput?.value ?? "";
  }

  private readonly _onFocus = (): void => {
    this.setState({ selected: true });
    // "-" means "none" and isn't part of the text to edit
    if (this.props.type !== "select" && this.value === "-") this._textInput?.setValue("");
    this.props.onFocus?.();
  };

  private readonly _onBlur = (): void => {
    this.setState({ selected: false });
    this.props.onBlur?.(this.value);
  };

  private readonly _onChange = (text: string): void => {
    // the input draws its text itself; render only when the unit must appear or disappear, or the box must grow
    if (this.hasUnit(text) !== this.showsUnit || this.boxWidth(text) !== this.width) this.requestRender();
    this.props.onChange?.(text);
  };

  private hasUnit(text: string | undefined): boolean {
    const { unit, showsEmptyUnit } = this.props;
    return !!unit && (!!text || !!showsEmptyUnit);
  }

  /** A box with a fixed width grows with a long number. */
  private boxWidth(text = ""): Style["width"] {
    const width = flattenStyles(this.props.style)?.width ?? Sizes.dp48;
    if (typeof width !== "number") return width;
    const unitWidth = this.hasUnit(text) ? Math.max(minUnitWidth, textWidth(this.props.unit!)) : 0;
    return Math.max(width, numberWidth(text) + unitWidth + 2 * (padding + edge));
  }

  private readonly _handleUnitChange = (unit: string): void => {
    this.props.onChange?.(this.value, unit);
  };

  private readonly renderUnitPanel = (): ReactNode => {
    const { unit, unitList = [], startUnitListView, unitListItemStyle } = this.props;
    return (
      <UnitPanel
        selectItem={unit}
        unitList={unitList}
        startUnitListView={startUnitListView}
        unitListItemStyle={unitListItemStyle}
        onChange={this._handleUnitChange}
      />
    );
  };

  private containerStyle(): Style {
    const { borderType, type, disable, error, warring, containerStyle } = this.props;
    const select = type === "select";
    return {
      ...KIVStyles.rowAlignCenter,
      height: Sizes.dp36,
      paddingHorizontal: padding,
      ...boxStyle(borderType),
      ...(select && { backgroundColor: Colors.whiteSmoke }),
      ...(this.state.selected && {
        backgroundColor: select ? Colors.mainColor_08 : Colors.white,
        borderColor: Colors.mainColor,
      }),
      ...(disable && { backgroundColor: Colors.transparent, borderColor: Colors.transparent }),
      ...(error && { borderWidth: edge, borderColor: Colors.errorBorder, backgroundColor: Colors.white }),
      ...(warring && { borderWidth: edge, borderColor: Colors.Y2, backgroundColor: Colors.Y4 }),
      ...flattenStyles(containerStyle),
      ...(select && { borderWidth: this.state.selected ? edge : 0 }),
    };
  }

  override render(): ReactNode {
    const { value, unit, unitList, disable, style, textStyle, customKeyboardBuilder, customPanelBuilder } = this.props;
    const { placeholder, formatter, autoFocus } = this.props;
    // select the whole number, because the user usually wants to replace it
    const { selectTextOnFocus = this.props.type !== "select" } = this.props;
    const text = this.state.selected ? this.value : value;
    const off = disable && { color: Colors.T3 };
    this.showsUnit = this.hasUnit(text);
    this.width = this.boxWidth(text);
    return (
      <View style={{ ...flattenStyles(style), width: this.width }} onClick={() => this._textInput?.focus()}>
        <View style={this.containerStyle()}>
          {this.props.startView?.()}
          <KivTextInput
            ref={(input) => {
              this._textInput = input;
            }}
            value={value ?? ""}
            placeholder={placeholder}
            formatter={formatter}
            autoFocus={autoFocus}
            selectTextOnFocus={selectTextOnFocus}
            editable={!disable}
            keyboardType="numeric"
            textAlign="right"
            style={{ flex: 1, minWidth: numberWidth(text), ...off, ...flattenStyles(textStyle) }}
            customKeyboardBuilder={customKeyboardBuilder}
            customPanelBuilder={customPanelBuilder ?? (unitList?.length ? this.renderUnitPanel : undefined)}
            enableDefaultToolBar={!customKeyboardBuilder}
            onFocus={this._onFocus}
            onBlur={this._onBlur}
            onChangeText={this._onChange}
          />
          {this.showsUnit && (
            <KivText style={{ ...TextStyles.t16NT2, ...off, minWidth: minUnitWidth, textAlign: "right" }}>
              {unit}
            </KivText>
          )}
        </View>
      </View>
    );
  }
}

const padding = Sizes.dp8;
const minUnitWidth = Sizes.dp22;

/** The width that a text needs at most, in any of the phones' fonts. */
const textWidth = (text: string): number =>
  [...text].reduce((sum, sign) => sum + (sign === "." ? Sizes.dp5 : sign < "\u2e80" ? Sizes.dp10 : Sizes.dp16), 0);

/** All digits must be seen, while other texts may be cut. */
const numberWidth = (text = ""): number => (Number.isNaN(Number(text)) ? 0 : textWidth(text));

/** Drawn in every state, so that the text doesn't move when the border appears. */
const edge = pxToDp(1.5);

function boxStyle(type: BorderType = "all"): Style {
  switch (type) {
    case "none":
      return {};
    case "bottom":
      return { borderBottomWidth: edge, borderColor: Colors.dividerLineColor };
    case "boxBorder":
      return { borderWidth: edge, borderColor: Colors.dividerLineColor, borderRadius: Sizes.dp4 };
    case "all":
      return {
        borderWidth: edge,
        borderColor: Colors.transparent,
        borderRadius: Sizes.dp4,
        backgroundColor: Colors.whiteSmoke,
      };
  }
}
