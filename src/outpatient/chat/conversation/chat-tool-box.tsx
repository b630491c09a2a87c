/*
 * Draws a chat's additional tools as a grid of icons with titles and reports a tap by the tool's
 * id. It keeps no state; the panel height is exported for the toolbar, which opens its panel to
 * that height.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { IconFontView } from "@/base-ui/views/icon-font";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { Colors } from "@/theme/colors";
import type { IconName } from "@/theme/icon-glyphs";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";

/** room for two rows of tools */
export const kExpandPanelHeight = Sizes.dp200;

/**
 * Id is the caller's own type and comes back unchanged in onClickItem. Titles must differ within
 * one box, since they serve as React keys.
 */
export interface ChatTool<Id> {
  id: Id;
  title: string;
  icon: IconName;
}

/** Up to eight tools under a chat's input row. */
export function ChatToolBox<Id>(props: { tools: readonly ChatTool<Id>[]; onClickItem(id: Id): void }): ReactNode {
  // At 25% each, four tools fill a row and a fifth begins the second. Two rows of dp96 take 192 of
  // the panel's 200, so a third wouldn't fit.
  return (
    <View style={{ flexDirection: "row", flexWrap: "wrap", paddingHorizontal: Sizes.dp8 }}>
      {props.tools.map(({ id, title, icon }) => (
        <KivView
          key={title}
          airTestKey={title}
          style={{ ...KIVStyles.centerChild, gap: Sizes.dp6, width: "25%", height: Sizes.dp96 }}
          onClick={() => props.onClickItem(id)}
        >
          <View
            style={{
              ...KIVStyles.centerChild,
              width: Sizes.dp56,
              height: Sizes.dp56,
              borderRadius: Sizes.dp6,
              backgroundColor: Colors.bg1,
            }}
          >
            <IconFontView name={icon} size={Sizes.dp26} color={Colors.mainColor} />
          </View>
          <KivText style={TextStyles.t12NT2}>{title}</KivText>
        </KivView>
      ))}
    </View>
  );
}
