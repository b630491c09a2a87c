/*
 * Provides the keys that the keyboards share, with their common height and spacing. The keys hold
 * no text: a tap calls insertText or deleteCurrentChar on the input they are given. Key sets the
 * look and spreads the caller's style last, so a keyboard can size or recolour a key.
 */
import type { Style } from "@host";
import { memo, type ReactNode } from "react";
import { Colors } from "@/theme/colors";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { KivButton, type KivButtonProps } from "../buttons/kiv-button";
import type { KivTextInput } from "../text-input/kiv-text-input";
import { pxToDp } from "../utils/ui-utils";
import { IconFontView } from "../views/icon-font";

export const keySpacing = pxToDp(6);
export const keyHeight = pxToDp(44);

/** A key that accepts every tap, however fast they follow. */
export const Key = ({ style, ...rest }: KivButtonProps & { style?: Style }): ReactNode => (
  <KivButton
    {...rest}
    continuousClick
    showShadow
    pressColor={Colors.buttonPressed}
    style={{ padding: 0, borderRadius: Sizes.dp4, backgroundColor: Colors.white, ...style }}
  />
);

interface InputKeyProps {
  textInput: KivTextInput;
  /**
   * Pass an object that is made once. memo compares props by identity, so a style literal built
   * during each drawing would draw the key again each time.
   */
  style?: Style | undefined;
}

/** Memoised, because a keyboard is drawn again with every change of its input. */
export const CharacterKey = memo(({ textInput, character, style }: InputKeyProps & { character: string }) => (
  <Key
    text={character}
    textStyle={TextStyles.t22NT1.copyWith({ lineHeight: Sizes.dp32 })}
    style={style}
    onClick={() => textInput.insertText(character)}
  />
));

export const DeleteKey = memo(({ textInput, style }: InputKeyProps) => (
  <Key accessibilityLabel="删除" style={style} onClick={() => textInput.deleteCurrentChar()}>
    <IconFontView name="delete" size={Sizes.dp20} color={Colors.t2} />
  </Key>
));
