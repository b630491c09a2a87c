/*
 * Opens a dialog around one text input and turns the way it is closed into a promise. Each change
 * of the text goes into a local variable, and both the confirm button and the keyboard's done key
 * pop the navigator with that variable. The popped value is what the dialog's own promise yields,
 * and its type decides between a text and a cancel.
 */
import { View } from "@host";
import { Colors } from "@/theme/colors";
import { Sizes } from "@/theme/sizes";
import { KIVNavigator } from "../navigator/kiv-navigator";
import { KivTextInput, type KivTextInputProps } from "../text-input/kiv-text-input";
import { pxToDp } from "../utils/ui-utils";
import { DialogBuilder } from "./dialog-builder";
import { DialogButtonBuilder, DialogIndex } from "./dialog-buttons";

export interface InputDialogOptions
  extends Pick<
    KivTextInputProps,
    "placeholder" | "maxLength" | "enableDefaultToolBar" | "customKeyboardBuilder" | "formatter" | "selectTextOnFocus"
  > {
  title: string;
  /** the initial text */
  value?: string | undefined;
  /** allows several lines */
  multiline?: boolean | undefined;
}

/** Asks for a text. */
export class ShowInputDialog {
  /** Answers with the text, or with undefined if the user cancels. */
  static async show({
    title,
    value = "",
    multiline = false,
    ...input
  }: InputDialogOptions): Promise<string | undefined> {
    // Starts as the initial value, so confirming without typing answers with that value. The input
    // gets only a defaultValue, so nothing has to be drawn again while the user types.
    let text = value;
    const confirm = () => KIVNavigator.pop(text);
    const dialog = Object.assign(new DialogBuilder(), {
      title,
      content: (
        <View
          style={{
            height: multiline ? Sizes.dp96 : Sizes.dp40,
            justifyContent: "center",
            paddingHorizontal: Sizes.dp10,
            paddingVertical: multiline ? Sizes.dp8 : 0,
            // as any input with the focus
            borderWidth: pxToDp(1.5),
            borderColor: Colors.mainColor,
            borderRadius: Sizes.dp4,
          }}
        >
          <KivTextInput
            {...input}
            autoFocus
            multiline={multiline}
            defaultValue={value}
            returnKeyType="done"
            style={multiline ? { flex: 1 } : undefined}
            onChangeText={(typed) => {
              text = typed;
            }}
            onSubmitEditing={confirm}
          />
        </View>
      ),
      button: new DialogButtonBuilder()
        .appendButton({ text: "取消", id: DialogIndex.negative })
        .appendButton({ text: "确定", onClick: confirm }),
    });
    // Only a popped string counts as confirmed. A confirmed empty input therefore answers "",
    // which callers must keep apart from undefined.
    const answer = await dialog.show<string | DialogIndex>({ titleToContentSpace: Sizes.dp16 });
    return typeof answer === "string" ? answer : undefined;
  }
}
