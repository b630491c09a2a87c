/*
 * Shows a number between a minus and a plus button and reports each change to its owner. Buttons
 * go through _onAdd and typing through _onChangeText; both put the number into the state and then
 * call onChanged. When the owner renders again, getDerivedStateFromProps replaces that number with
 * the owner's value, so the owner has to store what is reported to it. The limits are applied
 * twice: clamp holds for the steps, and the formatters for typed text.
 */
import { type StyleProp, View } from "@host";
import { createRef, type ReactNode } from "react";
import { NumberUtils } from "@/common-base-module/number-utils";
import { Colors } from "@/theme/colors";
import { flattenStyles, KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { BaseComponent } from "../../base-component";
import { StepButton } from "../../buttons/step-button";
import { NumberKeyboardBuilder } from "../../keyboards/number-keyboard";
import { MinMaxLimitFormat, PrecisionLimitFormatter } from "../../text-input/formatters";
import { KivTextInput } from "../../text-input/kiv-text-input";
import { pxToDp } from "../../utils/ui-utils";

export interface NumberStepperInputViewProps {
  value?: number | undefined;
  /**
   * Without a least count the minus button goes below 0; without a greatest, plus has no end.
   */
  minCount?: number | undefined;
  maxCount?: number | undefined;
  /** how many decimals can be typed */
  floatPrecisionLength?: number | undefined;
  /** Gets NaN when the field is empty. `stepped` is true if a button changed the number. */
  onChanged?: ((value: number, unit?: null, stepped?: true) => void) | undefined;
  style?: StyleProp;
}

interface StepperState {
  /** the latest props, to notice when the owner changes them */
  owner: NumberStepperInputViewProps;
  /**
   * undefined if the owner gave no number, NaN after the field was emptied; textOf shows both as
   * an empty text.
   */
  value: number | undefined;
  error: boolean;
  focused: boolean;
}

const keyboard = new NumberKeyboardBuilder();

type Limits = Pick<NumberStepperInputViewProps, "minCount" | "maxCount">;

/**
 * A missing limit becomes infinite and so has no effect. NaN passes through as NaN.
 */
const clamp = (value: number, { minCount = Number.NEGATIVE_INFINITY, maxCount = Number.POSITIVE_INFINITY }: Limits) =>
  Math.min(Math.max(value, minCount), maxCount);

/** Whether the text is a quantity within the limits; an empty one isn't. */
function isValid(text: string, limits: Limits): boolean {
  // An empty text parses to NaN, which isn't equal to itself, so the comparison below fails for it
  // without a check of its own.
  const value = Number.parseFloat(text);
  return clamp(value, limits) === value;
}

const textOf = (value: number | undefined) => (value === undefined || Number.isNaN(value) ? "" : String(value));

/** A quantity that can be typed, or changed with plus and minus. */
export class NumberStepperInputView extends BaseComponent<NumberStepperInputViewProps, StepperState> {
  override state: StepperState = { owner: this.props, value: this.props.value, error: false, focused: false };
  private readonly _textInput = createRef<KivTextInput>();

  static getDerivedStateFromProps(
    owner: NumberStepperInputViewProps,
    state: StepperState,
  ): Partial<StepperState> | null {
    // setState keeps the same props object, so a number typed or stepped here survives its own
    // render. Only new props from the owner reset it.
    if (owner === state.owner) return null;
    // New props can clear the error but never raise it; that is left to typing and to leaving the
    // field.
    return { owner, value: owner.value, error: state.error && !isValid(textOf(owner.value), owner) };
  }

  focus(): void {
    this._textInput.current?.focus();
  }

  private stepped(step: number): number {
    // An empty field counts as 0. Rounding removes the tail of binary fractions, and the limits
    // come last: with a maximum of 5, 4.5 + 1 becomes 5.
    return clamp(Number(NumberUtils.formatMaxFixed((this.state.value || 0) + step)), this.props);
  }

  private _onAdd(step: number): void {
    const value = this.stepped(step);
    this._textInput.current?.setValue(textOf(value), { syncDefaultValue: true });
    // A stepped number is already within the limits, so the error is dropped without validating.
    this.setState({ value, error: false });
    this.props.onChanged?.(value, null, true);
  }

  private readonly _onFocus = (): void => this.setState({ focused: true });

  private readonly _onBlur = (): void => {
    this.setState({ focused: false });
    // Leaving an empty field marks it as an error, even if nothing was typed.
    this._valueValidate(this._textInput.current?.value ?? "");
  };

  private _valueValidate(text: string): void {
    this.setState({ error: !isValid(text, this.props) });
  }

  private readonly _onChangeText = (text: string): void => {
    this._valueValidate(text);
    const value = Number.parseFloat(text);
    // "20." after "20" is the same number and isn't reported again. Validation has to run before
    // this return, because it depends on the text.
    if (value === this.state.value) return;
    this.setState({ value });
    this.props.onChanged?.(value);
  };

  private renderButton(step: 1 | -1): ReactNode {
    // At a limit the step gives the same number, and the button gets no handler. An empty field
    // counts as 0 here too: with a least count of 1, even minus leads to 1.
    const changes = this.stepped(step) !== (this.state.value || 0);
    return <StepButton step={step} onClick={changes ? () => this._onAdd(step) : undefined} />;
  }

  override render(): ReactNode {
    const { minCount, maxCount, floatPrecisionLength = 0, style } = this.props;
    const { value, error, focused } = this.state;
    // An error outranks the focus, so a wrong number stays marked while it is being edited.
    const edge = error ? Colors.errorBorder : focused ? Colors.mainColor : Colors.transparent;
    return (
      <View style={{ ...KIVStyles.rowAlignCenter, gap: Sizes.dp4, ...flattenStyles(style) }}>
        {this.renderButton(-1)}
        <KivTextInput
          ref={this._textInput}
          value={textOf(value)}
          keyboardType="numeric"
          textAlign="center"
          style={{
            flex: 1,
            height: Sizes.dp36,
            borderRadius: Sizes.dp4,
            borderWidth: pxToDp(1.5),
            borderColor: edge,
            backgroundColor: error || focused ? Colors.white : Colors.whiteSmoke,
          }}
          selectTextOnFocus
          customKeyboardBuilder={keyboard}
          formatter={[PrecisionLimitFormatter(floatPrecisionLength), MinMaxLimitFormat(minCount, maxCount)]}
          onChangeText={this._onChangeText}
          onFocus={this._onFocus}
          onBlur={this._onBlur}
        />
        {this.renderButton(1)}
      </View>
    );
  }
}
