import { View } from "@host";
import type { ReactNode } from "react";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { KivText } from "../views/kiv-text";

/** The first row of a card. The children, such as a sum or buttons, are at the right end. */
export const KivCardHeader = ({
  title,
  caption,
  children,
}: {
  title: string;
  /** a note beside the title */
  caption?: string | undefined;
  children?: ReactNode;
}): ReactNode => (
  <View style={{ ...KIVStyles.rowAlignCenter, ...KIVStyles.bottomLine, height: Sizes.dp40, gap: Sizes.dp8 }}>
    <View style={{ ...KIVStyles.rowAlignCenter, flex: 1, gap: Sizes.dp8 }}>
      <KivText style={[TextStyles.t16MT1, { flexShrink: caption ? 0 : 1 }]} numberOfLines={1}>
        {title}
      </KivText>
      {caption ? (
        <KivText style={[TextStyles.t14NT3, { flexShrink: 1, paddingTop: Sizes.dp2 }]} numberOfLines={1}>
          {caption}
        </KivText>
      ) : null}
    </View>
    {children}
  </View>
);
