import { View } from "@host";
import type { ReactNode } from "react";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { type TextStyle, TextStyles } from "@/theme/text-styles";
import { KivButton } from "../buttons/kiv-button";
import { KIVNavigator } from "../navigator/kiv-navigator";

/** The button that was tapped. Anything but `positive`, also no answer, means no. */
export enum DialogIndex {
  negative = 0,
  positive = 1,
}

export interface DialogButton {
  text: string;
  textStyle?: TextStyle | undefined;
  /** When given, the dialog stays open until this function closes it. */
  onClick?: (() => void) | undefined;
  /** Without `onClick`, a tap closes the dialog with this answer. A button that has neither is disabled. */
  id?: DialogIndex | undefined;
}

/** The buttons of a dialog, from left to right. */
export class DialogButtonBuilder {
  private readonly buttons: DialogButton[] = [];

  appendButton(button: DialogButton): this {
    this.buttons.push(button);
    return this;
  }

  buildBar(): ReactNode {
    if (this.buttons.length === 0) return null;
    return (
      <View style={{ flexDirection: "row", height: Sizes.dp52, ...KIVStyles.topLine }}>
        {this.buttons.map((button, index) => {
          const onClick = tapOf(button);
          return (
            <KivButton
              key={index}
              text={button.text}
              textStyle={
                button.textStyle ?? (button.id === DialogIndex.negative ? TextStyles.t16NT6 : TextStyles.t18MM)
              }
              pressColor={onClick ? Colors.dialogBtnPress : Colors.transparent}
              style={{
                flex: 1,
                borderRadius: 0,
                borderLeftWidth: index > 0 ? Sizes.dpHalf : 0,
                borderColor: Colors.dividerLineColor,
              }}
              onClick={onClick}
            />
          );
        })}
      </View>
    );
  }
}

function tapOf({ onClick, id }: DialogButton): (() => void) | undefined {
  return onClick ?? (id === undefined ? undefined : () => KIVNavigator.pop(id));
}
