/*
 * Small stateless views for the top and bottom of the order list pages: a title with a place, an
 * add button and a bar of totals. They keep no data and only render what the page passes in.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { AppBarIcon } from "@/base-ui/buttons/app-bar-icon";
import { IconFontView } from "@/base-ui/views/icon-font";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";

interface TitleProps {
  title: string;
  /** the name of the store room */
  place?: string | undefined;
  /**
   * Decides both whether the title reacts to taps and whether the arrow is shown.
   */
  onClick?: (() => void) | undefined;
}

/**
 * An empty or missing place leaves out the parentheses too. A long one shrinks and is cut to one
 * line, so that the title and the arrow keep their room.
 */
export const TitleWithPlace = ({ title, place, onClick }: TitleProps): ReactNode => (
  <KivView style={{ ...KIVStyles.rowAlignCenter, gap: Sizes.dp4, height: Sizes.dp44 }} onClick={onClick}>
    <KivText style={TextStyles.t18MT1}>{title}</KivText>
    {!!place && (
      <KivText style={[TextStyles.t14NT2, { flexShrink: 1 }]} numberOfLines={1}>
        ({place})
      </KivText>
    )}
    {onClick && <IconFontView name="arrow_down" size={Sizes.dp16} color={Colors.T2} />}
  </KivView>
);

export const InventoryModuleQLAddView = ({ onClick }: { onClick: () => void }): ReactNode => (
  <AppBarIcon name="plus_line" label="新建" onClick={onClick} />
);

/** The totals of a list, shown at the bottom. Without a text the bar keeps their place. */
export const InventoryModuleQLSummaryDisplay = ({ text }: { text?: string | undefined }): ReactNode => (
  <View style={{ ...KIVStyles.topLine, minHeight: Sizes.dp36, padding: Sizes.dp10, backgroundColor: Colors.white }}>
    <KivText style={[TextStyles.t12NT2, { textAlign: "center", wordBreak: "keep-all" }]}>{text}</KivText>
  </View>
);
