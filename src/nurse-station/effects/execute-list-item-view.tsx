import { View } from "@host";
import type { ReactNode } from "react";
import { KivText } from "@/base-ui/views/kiv-text";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";

/** A titled part of a dialog. */
export const ExecuteListItemView = ({ title = "", children }: { title?: string; children?: ReactNode }): ReactNode => (
  <View style={{ ...KIVStyles.listHorizontalMargin, marginBottom: Sizes.dp24 }}>
    <KivText style={[TextStyles.t16NT1, { marginBottom: Sizes.dp16 }]}>{title}</KivText>
    {children}
  </View>
);
