import { type HostNode, host, TextInput, type TextInputHandle, type TextInputProps } from "@host";
import { Component, createRef, type ReactNode } from "react";
import { eventBus } from "@/common-base-module/event-bus";
import { Colors } from "@/theme/colors";
import { flattenStyles } from "@/theme/kiv-styles";
import { TextStyles } from "@/theme/text-styles";
import { DeviceUtils } from "../utils/device-utils";
import { focusedInput } from "./focused-input";
import type { TextFormatter } from "./formatters";

/** Draws a custom keyboard for an input: keys, or a list of values to choose from. */
export interface KeyboardBuilder {
  build(input: KivTextInput): ReactNode;
  /** in layout units */
  keyboardHeight(): number;
  /** Whether the value is one of its keys: characters of a real keyboard are ignored. */
  isChoice?: boolean;
  /** colour of the strip below the keyboard, under the system's gesture bar */
  bottomSafeAreaColor?: string | undefined;
}

export interface KivTextInputProps extends Omit<TextInputProps, "ref" | "customKeyboard" | "onChangeText"> {
  /** The text to show. Changes are ignored while the user edits. */
  value?: string | undefined;
  /** The first text. A later value replaces what was typed only if it differs from the one before. */
  defaultValue?: string | undefined;
  /** In a list, the first formatter that changes the edit decides. */
  formatter?: TextFormatter | TextFormatter[] | undefined;
  customKeyboardBuilder?: KeyboardBuilder | undefined;
  /** draws the bar above the keyboard */
  customPanelBuilder?: ((input: KivTextInput) => ReactNode) | undefined;
  /** shows the standard bar with a button that closes the keyboard */
  enableDefaultToolBar?: boolean | undefined;
  /** Whether to show the owner's `value` when the editing ends, in case the owner has changed the text. */
  syncTextOnBlur?: boolean | undefined;
  onChangeText?: ((text: string, input: KivTextInput) => void) | undefined;
  /** called with each new text, whether typed or set by the owner */
  onSyncChangeText?: ((text: string) => void) | undefined;
}

const ownersText = ({ value, defaultValue }: KivTextInputProps) => value ?? defaultValue ?? "";

/**
 * The client's text input. It shows its owner's text, except while the user edits: props can't change the text then, so
 * a page may render again with every key.
 */
export class KivTextInput extends Component<KivTextInputProps> {
  /** the input that has the focus */
  static get focusInput(): KivTextInput | undefined {
    return focusedInput.current as KivTextInput | undefined;
  }

  focused = false;
  /** the user has switched from the custom keyboard to the system's */
  forceUseSystemKeyboard = false;
  private _value = "";
  /** the owner's text that this input shows; undefined if the owner has changed it since */
  private _defaultValue: string | undefined;
  /** set while the user types a value that the custom keyboard doesn't offer */
  private freeText: { maxLength: number | undefined } | undefined;
  private changesKeyboard = false;
  private readonly nativeTextInput = createRef<TextInputHandle>();

  constructor(props: KivTextInputProps) {
    super(props);
    this._syncProps(props);
  }

  get hostNode(): HostNode | null {
    return this.nativeTextInput.current?.hostNode ?? null;
  }

  get value(): string {
    return this._value;
  }

  set value(text: string) {
    this._value = text;
    this.props.onSyncChangeText?.(text);
  }

  /** Replaces the text. The owner is told only with `shouldChange`, as if it had been typed. */
  setValue(text: string, { shouldChange = false, syncDefaultValue = false } = {}): string {
    this.nativeTextInput.current?.setValue(text);
    if (shouldChange) this._onChangeText(text);
    else this.value = text;
    if (syncDefaultValue) this._defaultValue = text;
    return text;
  }

  focus(): void {
    this.nativeTextInput.current?.focus();
  }

  blur(): void {
    this.nativeTextInput.current?.blur();
  }

  clear(): void {
    this.nativeTextInput.current?.clear();
  }

  /** Ends the editing; the owner is told as usual. */
  finishEditing(): void {
    this.blur();
  }

  /** inserts at the caret, as if typed */
  insertText(text: string): void {
    this.nativeTextInput.current?.insertText(text);
  }

  deleteCurrentChar(): void {
    this.nativeTextInput.current?.deleteCurrentChar();
  }

  /** Switches between the custom keyboard and the system's. */
  async toggleSystemKeyboard(): Promise<void> {
    const { focused } = this;
    this.forceUseSystemKeyboard = !this.forceUseSystemKeyboard;
    // Phones switch the keyboard only when the focus changes, and open one only while they handle the tap. So don't
    // wait here.
    this.changesKeyboard = focused;
    if (focused) this.blur();
    await new Promise<void>((rendered) => this.setState({}, rendered));
    if (focused) this.focus();
    this.changesKeyboard = false;
  }

  /**
   * Clears the input and opens the system's keyboard, for this editing only, to type a value that the custom keyboard
   * doesn't offer.
   */
  async typeFreely(maxLength?: number): Promise<void> {
    this.setValue("", { shouldChange: true });
    this.freeText = { maxLength };
    await this.toggleSystemKeyboard();
  }

  override componentDidUpdate(previous: KivTextInputProps): void {
    const text = ownersText(this.props);
    if (text !== ownersText(previous)) this._defaultValue = undefined;
    const follows = this.props.value !== undefined || text !== this._defaultValue;
    if (previous !== this.props && follows && !this.focused && !this.changesKeyboard) this.takeOwnersText();
    if (this.focused) eventBus.emit("update", this.accessoryOwner(), this.keyboardOwner());
  }

  private _syncProps(props: KivTextInputProps): void {
    if (this.focused) return;
    this._defaultValue = ownersText(props);
    this.value = this._defaultValue;
  }

  private takeOwnersText(): void {
    this._syncProps(this.props);
    this.nativeTextInput.current?.setValue(this._value);
  }

  private _needCustomKeyboardView(): boolean {
    const { customKeyboardBuilder, editable } = this.props;
    return !!customKeyboardBuilder && !this.forceUseSystemKeyboard && editable !== false;
  }

  private _needInputAccessoryView(): boolean {
    return !!(this.props.customPanelBuilder || this.props.enableDefaultToolBar);
  }

  private accessoryOwner(): KivTextInput | undefined {
    return this._needInputAccessoryView() ? this : undefined;
  }

  private keyboardOwner(): KivTextInput | undefined {
    return this._needCustomKeyboardView() ? this : undefined;
  }

  private _formatText(oldText: string, newText: string): string {
    for (const formatter of [this.props.formatter ?? []].flat()) {
      const kept = formatter(oldText, newText);
      if (kept !== newText) return kept;
    }
    return newText;
  }

  /** what the user types or presses on a custom keyboard */
  private readonly onEdit = (text: string): void => {
    const isChosen = this._needCustomKeyboardView() && this.props.customKeyboardBuilder?.isChoice;
    if (isChosen) this.nativeTextInput.current?.setValue(this._value);
    else this._onChangeText(text);
  };

  private readonly _onChangeText = (text: string): void => {
    if (text === this._value) return;
    const kept = this._formatText(this._value, text);
    if (kept !== text) {
      // the changed text goes through the formatters again, until none of them changes it
      this.setValue(kept, { shouldChange: true });
      return;
    }
    this.value = text;
    this.props.onChangeText?.(text, this);
    if (this.focused) eventBus.inputAccessView?.updateText(text);
  };

  private readonly _onFocus = (): void => {
    this.focused = true;
    focusedInput.current = this;
    eventBus.emit("visibleAccessoryView", this.accessoryOwner());
    eventBus.emit("visibleCustomKeyboard", this.keyboardOwner());
    this.setSurfacesFocus(true);
    if (!this.changesKeyboard) this.props.onFocus?.();
  };

  private readonly _onBlur = (): void => {
    this.focused = false;
    // another input may already have the focus and the keyboard
    if (focusedInput.current === this) {
      focusedInput.current = undefined;
      this.setSurfacesFocus(false);
    }
    // the editing goes on; reporting its end would make the owner go to the next input
    if (this.changesKeyboard) return;
    if (this.freeText) {
      this.freeText = undefined;
      this.forceUseSystemKeyboard = false;
      this.setState({});
    }
    this.props.onBlur?.();
    this.props.onEndEditing?.(this._value);
    if (this.props.syncTextOnBlur) this.takeOwnersText();
  };

  private setSurfacesFocus(focused: boolean): void {
    eventBus.inputAccessView?.setFocus(focused);
    eventBus.customKeyboardHandler?.setFocus(focused);
  }

  private readonly _onKeyboardWillShow = ({ keyboardHeight }: { keyboardHeight: number }): void => {
    // Android reports pixels
    const unit = DeviceUtils.isAndroid() ? host.screen.scale : 1;
    this.props.onKeyboardWillShow?.({ keyboardHeight: keyboardHeight / unit });
  };

  override render(): ReactNode {
    const { value, defaultValue, style, onEndEditing, placeholderTextColor = Colors.T4, ...rest } = this.props;
    return (
      <TextInput
        {...rest}
        ref={this.nativeTextInput}
        defaultValue={this._value}
        maxLength={this.freeText?.maxLength ?? this.props.maxLength}
        style={{ ...TextStyles.t16NT1, ...flattenStyles(style) }}
        placeholderTextColor={placeholderTextColor}
        customKeyboard={this._needCustomKeyboardView()}
        onChangeText={this.onEdit}
        onFocus={this._onFocus}
        onBlur={this._onBlur}
        onKeyboardWillShow={this._onKeyboardWillShow}
      />
    );
  }
}
