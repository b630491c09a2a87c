import { View } from "@host";
import { Colors } from "@/theme/colors";
import { Sizes } from "@/theme/sizes";
import { KIVNavigator } from "../navigator/kiv-navigator";
import { KivTextInput } from "../text-input/kiv-text-input";
import { DialogBuilder } from "./dialog-builder";
import { DialogButtonBuilder, DialogIndex } from "./dialog-buttons";

/** Asks for one line of text. */
export class ShowInputDialog {
  /** Answers with the text, or with nothing when the user doesn't want to give one. */
  static async show({
    title,
    placeholder,
  }: {
    title: string;
    placeholder?: string | undefined;
  }): Promise<string | undefined> {
    let text = "";
    const confirm = () => KIVNavigator.pop(text);
    const dialog = Object.assign(new DialogBuilder(), {
      title,
      content: (
        <View
          style={{
            height: Sizes.dp40,
            justifyContent: "center",
            paddingHorizontal: Sizes.dp10,
            borderRadius: Sizes.dp4,
            backgroundColor: Colors.whiteSmoke,
          }}
        >
          <KivTextInput
            autoFocus
            placeholder={placeholder}
            returnKeyType="done"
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
    const answer = await dialog.show<string | DialogIndex>({ titleToContentSpace: Sizes.dp16 });
    return typeof answer === "string" ? answer : undefined;
  }
}
