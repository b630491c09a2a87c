/*
 * Puts rows of controls above the keyboard, built on one shared white strip. The arrow button
 * closes whichever input has the focus, read from focusedInput at the moment of the tap, so the
 * bars that contain it need no input passed in. The toggle bar is instead handed its input and
 * changes it directly. The unit bar keeps no selection of its own: a tap goes out through
 * onChange, and the highlight moves when the caller passes a new selectItem.
 */
import { ScrollView, type StyleProp, View } from "@host";
import { memo, type ReactNode, useReducer } from "react";
import { Colors } from "@/theme/colors";
import { flattenStyles, KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { IconFontView } from "../views/icon-font";
import { KivText } from "../views/kiv-text";
import { KivView } from "../views/kiv-view";
import { focusedInput } from "./focused-input";
import type { KivTextInput } from "./kiv-text-input";

/**
 * Children are packed to the right end. A child with flex 1, like the unit list, takes the free
 * width and still leaves the arrow button at that end.
 */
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

/** Memoised, because bars that show the text are drawn again with every key. */
const FinishButton = memo(() => (
  <KivView
    accessibilityLabel="收起键盘"
    continuousClick
    style={{ ...KIVStyles.centerChild, width: Sizes.dp64 }}
    onClick={() => focusedInput.current?.blur()}
  >
    <IconFontView name="arrow_down" size={Sizes.dp24} color={Colors.P1} />
  </KivView>
));

/** The bar above the keyboard with the button that closes it. */
export const SimpleFinishPanel = memo(() => (
  <PanelBar>
    <FinishButton />
  </PanelBar>
));

/** The bar that switches an input between its custom keyboard and the system's. */
export function ToggleSystemKeyboardPanel({ textInput }: { textInput: KivTextInput | null | undefined }): ReactNode {
  // Which keyboard is in use is stored on the input object, where React doesn't notice a change.
  // The counter's value is never read; raising it just makes this bar draw again.
  const [, render] = useReducer((count: number) => count + 1, 0);
  return (
    <PanelBar>
      <KivView
        continuousClick
        style={{ ...KIVStyles.rowAlignCenter, paddingHorizontal: Sizes.listHorizontalMargin }}
        onClick={() => {
          // The label names the keyboard that the next tap brings, not the current one: while the
          // system keyboard is forced it reads "简易键盘". It is read from the input during the
          // redraw, so the toggle comes first.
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

export interface UnitPanelProps {
  /**
   * Compared with the units by exact text. With undefined, or a text that isn't in the list, no
   * unit is highlighted.
   */
  selectItem: string | undefined;
  /**
   * The texts serve as React keys too, so they must differ from each other. An empty list still
   * leaves the arrow button at the right.
   */
  unitList: string[];
  onChange(unit: string): void;
  /** drawn before the first unit */
  startUnitListView?: ReactNode;
  /**
   * Spread last over each unit's own style, so it also overrides the colours that mark the
   * selected one.
   */
  unitListItemStyle?: StyleProp;
}

/** The bar with the units to choose from and a button that closes the keyboard. */
export function UnitPanel(props: UnitPanelProps): ReactNode {
  return (
    <PanelBar>
      <ScrollView
        horizontal
        showsHorizontalScrollIndicator={false}
        style={{ flex: 1 }}
        contentContainerStyle={{ alignItems: "center", gap: Sizes.dp8, paddingLeft: Sizes.listHorizontalMargin }}
      >
        {props.startUnitListView}
        {props.unitList.map((unit) => {
          const selected = unit === props.selectItem;
          return (
            <KivView
              key={unit}
              continuousClick
              style={{
                ...KIVStyles.centerChild,
                minWidth: Sizes.dp44,
                height: Sizes.dp32,
                paddingHorizontal: Sizes.dp12,
                borderWidth: Sizes.dp1,
                borderRadius: Sizes.dp4,
                borderColor: selected ? Colors.mainColor : Colors.transparent,
                backgroundColor: selected ? Colors.mainColor_08 : Colors.whiteSmoke,
                ...flattenStyles(props.unitListItemStyle),
              }}
              onClick={() => {
                // A tap on the unit that is already selected is swallowed, so callers may treat
                // each onChange as a real change.
                if (!selected) props.onChange(unit);
              }}
            >
              <KivText style={selected ? TextStyles.t14NM : TextStyles.t14NT2}>{unit}</KivText>
            </KivView>
          );
        })}
      </ScrollView>
      <FinishButton />
    </PanelBar>
  );
}
