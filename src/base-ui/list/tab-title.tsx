/*
 * Draws one title of the tab header, with its badge and the bar under the chosen one. Badge and
 * bar are positioned absolutely, so they take no room and the titles don't shift when either
 * appears.
 */
import { type StyleProp, View } from "@host";
import type { ReactNode } from "react";
import { Colors } from "@/theme/colors";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { BadgeMark } from "../views/badge";
import { KivText } from "../views/kiv-text";
import { KivView, type KivViewProps } from "../views/kiv-view";

export interface TabTitleStyles {
  tabStyle?: StyleProp;
  /** style of the chosen title */
  currentStyle?: StyleProp;
  badgeDotSize?: number | undefined;
}

interface TabTitleProps extends TabTitleStyles, Pick<KivViewProps, "onClick" | "scrollName"> {
  title: string;
  /**
   * `BadgeMark` gets "" for true and the number itself for 3, while 0, false and undefined all
   * reach it as undefined.
   */
  badge: boolean | number | undefined;
  selected: boolean;
  /** whether this is the only tab */
  alone: boolean;
}

export function TabTitle(props: TabTitleProps): ReactNode {
  // What remains in `rest` is `onClick` and `scrollName`. They belong on the outer view, so that
  // the whole height reacts to a tap and the header can scroll to it by name.
  const { title, badge, selected, alone, tabStyle, currentStyle, badgeDotSize, ...rest } = props;
  const style = selected ? [TextStyles.t18MT1, tabStyle, currentStyle] : [TextStyles.t16NT2, tabStyle];
  return (
    <KivView {...rest} style={{ height: "100%", paddingHorizontal: Sizes.dp12, justifyContent: "center" }}>
      <View>
        <KivText style={style}>{title}</KivText>
        <View style={{ position: "absolute", left: "100%", top: -Sizes.dp8, marginLeft: -Sizes.dp2 }}>
          <BadgeMark value={badge === true ? "" : badge || undefined} dotSize={badgeDotSize} />
        </View>
      </View>
      {selected && !alone && (
        <View
          style={{
            position: "absolute",
            left: "50%",
            bottom: 0,
            width: Sizes.dp20,
            height: Sizes.dp3,
            marginLeft: -Sizes.dp10,
            borderRadius: Sizes.dp3,
            backgroundColor: Colors.mainColor,
          }}
        />
      )}
    </KivView>
  );
}
