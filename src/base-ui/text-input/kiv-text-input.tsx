import { type HostNode, host, TextInput, type TextInputHandle, type TextInputProps } from "@host";
import { Component, createRef, type ReactNode } from "react";
import { eventBus } from "@/common-base-module/event-bus";
import { Colors } from "@/theme/colors";
import { flattenStyles } from "@/theme/kiv-styles";
import { TextStyles } from "@/theme/text-styles";
import { DeviceUtils } from "../utils/device-utils";
import { focusedInput } from "./focused-input";
import type { TextFormatter } from "./formatters";

/** Draws what an input is typed on in place of the system keyboard: keys, or a choice that fills the input. */
export interface KeyboardBuilder {
  build(input: KivTextInput): ReactNode;
  /** in layout units */
  keyboardHeight(): number;
  /** of the strip below the keyboard, which the system's gesture bar lies on */
  bottomSafeAreaColor?: string | undefined;
}

export interface KivTextInputProps extends Omit<TextInputProps, "ref" | "customKeyboard" | "onChangeText"> {
  /** Followed while nobody types. */
  value?: string | undefined;
  /** The first text. Only another one takes back what was typed since. */
  defaultValue?: string | undefined;
  /** Of a list, the first that objects to an edit decides. */
  formatter?: TextFormatter | TextFormatter[] | undefined;
  customKeyboardBuilder?: KeyboardBuilder | undefined;
  /** the bar above the keyboard */
  customPanelBuilder?: ((input: KivTextInput) => ReactNode) | undefined;
  /** asks for the bar that closes the keyboard */
  enableDefaultToolBar?: boolean | undefined;
  /** After the editing, show what the owner has made of the text. */
  syncTextOnBlur?: boolean | undefined;
  onChangeText?: ((text: string, input: KivTextInput) => void) | undefined;
  /** with each text that is stored, by whomever */
  onSyncChangeText?: ((text: string) => void) | undefined;
}

const ownersText = ({ value, defaultValue }: KivTextInputProps) => value ?? defaultValue ?? "";

/**
 * The client's text input. The text belongs to its owner, except while the user edits it: then new props change nothing,
 * so that a page may render again with every key.
 */
export class KivTextInput extends Component<KivTextInputProps> {
  /** the input that has the focus */
  static get focusInput(): KivTextInput | undefined {
    return focusedInput.current as KivTextInput | undefined;
  }

  focused = false;
  /** the user has put the custom keyboard away */
  forceUseSystemKeyboard = false;
  private _value = "";
  /** the owner's text that this input has taken over; none when the owner has changed it since */
  private _defaultValue: string | undefined;
  /** there while the user types what the custom keyboard doesn't offer */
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

  /** Replaces the text without a word to the owner, or, with `shouldChange`, as if it had been typed. */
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

  /** Ends the editing; the owner hears of it as of any other end. */
  finishEditing(): void {
    this.blur();
  }

  /** at the caret, as if typed */
  insertText(text: string): void {
    this.nativeTextInput.current?.insertText(text);
  }

  deleteCurrentChar(): void {
    this.nativeTextInput.current?.deleteCurrentChar();
  }

  /** Changes between the custom keyboard and the system's, until the next call. */
  async toggleSystemKeyboard(): Promise<void> {
    const { focused } = this;
    this.forceUseSystemKeyboard = !this.forceUseSystemKeyboard;
    // Phones change the kind of keyboard with the focus only, and open one only while they handle the tap: no pause here.
    this.changesKeyboard = focused;
    if (focused) this.blur();
    await new Promise<void>((rendered) => this.setState({}, rendered));
    if (focused) this.focus();
    this.changesKeyboard = false;
  }

  /** For a text that the custom keyboard doesn't offer: an empty field and the system's keyboard, for this editing only. */
  async typeFreely(maxLength?: number): Promise<void> {
    this.clear();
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

  private readonly _onChangeText = (text: string): void => {
    if (text === this._value) return;
    const kept = this._formatText(this._value, text);
    if (kept !== text) {
      // the formatters see their own text too, until none of them objects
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
    // another input may have taken the focus, and the keyboard with it
    if (focusedInput.current === this) {
      focusedInput.current = undefined;
      this.setSurfacesFocus(false);
    }
    // the editing goes on: its owner would show the next field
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
    // Android tells pixels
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
        onChangeText={this._onChangeText}
        onFocus={this._onFocus}
        onBlur={this._onBlur}
        onKeyboardWillShow={this._onKeyboardWillShow}
      />
    );
  }
}
