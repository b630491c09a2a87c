import { View } from "@host";
import { type ReactNode, useReducer } from "react";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { IconFontView } from "../views/icon-font";
import { KivText } from "../views/kiv-text";
import { KivView } from "../views/kiv-view";
import { focusedInput } from "./focused-input";
import type { KivTextInput } from "./kiv-text-input";

function PanelBar({ children }: { children: ReactNode }): ReactNode {
  return (
    <View
      style={{
        ...KIVStyles.topLine,
        flexDirection: "row",
        justifyContent: "flex-end",
        height: Sizes.listItemHeight,
        backgroundColor: Colors.white,
      }}
    >
      {children}
    </View>
  );
}

/** The bar above the keyboard with the button that closes it. */
export function SimpleFinishPanel(): ReactNode {
  return (
    <PanelBar>
      <KivView
        accessibilityLabel="收起键盘"
        style={{ ...KIVStyles.centerChild, width: Sizes.dp64 }}
        onClick={() => focusedInput.current?.blur()}
      >
        <IconFontView name="arrow_down" size={Sizes.dp24} color={Colors.P1} />
      </KivView>
    </PanelBar>
  );
}

/** The bar that changes an input between its own keyboard and the system's. */
export function ToggleSystemKeyboardPanel({ textInput }: { textInput: KivTextInput | null | undefined }): ReactNode {
  const [, render] = useReducer((count: number) => count + 1, 0);
  return (
    <PanelBar>
      <KivView
        style={{ ...KIVStyles.rowAlignCenter, paddingHorizontal: Sizes.listHorizontalMargin }}
        onClick={() => {
          textInput?.toggleSystemKeyboard();
          render();
        }}
      >
        <IconFontView name="keyboard" size={Sizes.dp20} color={Colors.mainColor} />
        <KivText style={{ ...TextStyles.t14NM, marginLeft: Sizes.dp4 }}>
          {textInput?.forceUseSystemKeyboard ? "简易键盘" : "系统键盘"}
        </KivText>
      </KivView>
    </PanelBar>
  );
}

export { ToggleSystemKeyboardPanel as KivToggleSystemKeyboardPanel };
