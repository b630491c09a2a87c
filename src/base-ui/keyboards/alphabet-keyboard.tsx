import { View } from "@host";
import type { ReactNode } from "react";
import { Colors } from "@/theme/colors";
import type { KeyboardBuilder, KivTextInput } from "../text-input/kiv-text-input";
import { CharacterKey, DeleteKey, keyHeight, keySpacing } from "./keys";

const rows = ["qwertyuiop", "asdfghjkl", "zxcvbnm"];
export const kKeyboardHeight = rows.length * keyHeight + (rows.length + 1) * keySpacing;

/** Key widths as shares of a row. The last row ends with a wide delete key and has equal space at its start. */
const letter = 32;
const wide = 47;

/** A keyboard with letters only, for pinyin initials, so that no Chinese input method interferes. */
export class AlphabetKeyboardBuilder implements KeyboardBuilder {
  build(textInput: KivTextInput): ReactNode {
    return <AlphabetKeyboard textInput={textInput} />;
  }

  keyboardHeight(): number {
    return kKeyboardHeight;
  }
}

export const AlphabetKeyboard = ({ textInput }: { textInput: KivTextInput }): ReactNode => (
  <View
    accessibilityLabel="字母键盘"
    style={{ height: kKeyboardHeight, gap: keySpacing, padding: keySpacing, backgroundColor: Colors.keyboardBg }}
  >
    {rows.map((letters, row) => (
      <View key={letters} style={{ flex: 1, flexDirection: "row", gap: keySpacing }}>
        {row > 0 && <View style={{ flex: row === 1 ? letter / 2 : wide }} />}
        {[...letters].map((character) => (
          <CharacterKey key={character} character={character} textInput={textInput} style={letterKey} />
        ))}
        {row === 1 && <View style={{ flex: letter / 2 }} />}
        {row === 2 && <DeleteKey textInput={textInput} style={deleteKey} />}
      </View>
    ))}
  </View>
);

const letterKey = { flex: letter };
const deleteKey = { flex: wide };
