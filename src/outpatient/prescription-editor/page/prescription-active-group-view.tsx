/*
 * Draws a row of equally wide buttons, each with an icon and a text, and skips drawing again while
 * the texts stay the same in number and order.
 */
import { View } from "@host";
import { memo } from "react";
import { IconFontView } from "@/base-ui/views/icon-font";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { Colors } from "@/theme/colors";
import type { IconName } from "@/theme/icon-glyphs";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";

export interface PrescriptionAction {
  /**
   * A new icon shows up only along with a changed text, because the comparison looks at texts
   * alone.
   */
  icon: IconName;
  /**
   * Also serves as the React key, so it must be unique within a list.
   */
  text: string;
  /**
   * A callback from an earlier render stays in use while the texts are unchanged. It should
   * therefore look up changing data when it is called and not capture it.
   */
  onClick: () => void;
}

interface Props {
  list: readonly PrescriptionAction[];
}

/** The same texts always stand for the same actions. */
const isSameList = (one: Props, other: Props) =>
  one.list.length === other.list.length && one.list.every(({ text }, index) => text === other.list[index]!.text);

/** Actions for the whole prescription, above its lines. */
export const PrescriptionActiveGroupView = memo(
  ({ list }: Props) => (
    <View style={{ ...KIVStyles.bottomLine, flexDirection: "row", height: Sizes.dp44, backgroundColor: Colors.white }}>
      {list.map(({ icon, text, onClick }) => (
        <KivView
          key={text}
          style={{ ...KIVStyles.centerChild, flex: 1, flexDirection: "row", gap: Sizes.dp4 }}
          onClick={onClick}
        >
          <IconFontView name={icon} size={Sizes.dp16} color={Colors.mainColor} />
          <KivText style={TextStyles.t14NM}>{text}</KivText>
        </KivView>
      ))}
    </View>
  ),
  isSameList,
);
