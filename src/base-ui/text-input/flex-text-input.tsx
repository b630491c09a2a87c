import type { ReactNode } from "react";
import { BaseComponent } from "../base-component";
import { KivTextInput, type KivTextInputProps } from "./kiv-text-input";

/** A one-line input that is as wide as its text, for values at the right edge with their unit after them. */
export class KivFlexTextInput extends BaseComponent<KivTextInputProps> {
  _textInput: KivTextInput | null = null;

  get value(): string {
    return this._textInput?.value ?? "";
  }

  override render(): ReactNode {
    return (
      <KivTextInput
        textAlign="right"
        {...this.props}
        ref={(input) => {
          this._textInput = input;
        }}
        multiline={false}
        selectTextOnFocus={false}
      />
    );
  }
}
