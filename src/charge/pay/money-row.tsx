import { View } from "@host";
import type { ReactNode } from "react";
import { KivText } from "@/base-ui/views/kiv-text";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";

/** A row with a name, and an amount or an input on the right. */
export const MoneyRow = ({ title, children }: { title: string; children: ReactNode }): ReactNode => (
  <View style={{ ...KIVStyles.rowAlignCenter, gap: Sizes.dp12, minHeight: Sizes.dp48 }}>
    <KivText style={TextStyles.t16NT2}>{title}</KivText>
    <View style={{ ...KIVStyles.rowAlignCenter, flex: 1, justifyContent: "flex-end", gap: Sizes.dp12 }}>
      {children}
    </View>
  </View>
);
