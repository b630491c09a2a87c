import { View } from "@host";
import type { ReactNode } from "react";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { KivText } from "../views/kiv-text";

/** The first row of a card. Its children, a sum or tools, stand at the right end. */
export const KivCardHeader = ({ title, children }: { title: string; children?: ReactNode }): ReactNode => (
  <View style={{ ...KIVStyles.rowAlignCenter, ...KIVStyles.bottomLine, height: Sizes.dp40, gap: Sizes.dp8 }}>
    <KivText style={[TextStyles.t16MT1, { flex: 1 }]} numberOfLines={1}>
      {title}
    </KivText>
    {children}
  </View>
);
