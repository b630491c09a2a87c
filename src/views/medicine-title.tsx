import { View } from "@host";
import type { ReactNode } from "react";
import { KivText } from "@/base-ui/views/kiv-text";
import { Sizes } from "@/theme/sizes";
import { type TextStyle, TextStyles } from "@/theme/text-styles";

interface Props {
  name: string | undefined;
  /** the package size */
  spec?: string | false | undefined;
  nameStyle?: TextStyle | undefined;
  /** marks after the package size */
  children?: ReactNode;
}

/** The name of a line. What doesn't fit beside it goes to the next line, because a size or dose must never be cut. */
export const MedicineTitle = ({ name, spec, nameStyle = TextStyles.t16NT1, children }: Props): ReactNode => (
  <View style={{ flexDirection: "row", flexWrap: "wrap", alignItems: "baseline", columnGap: Sizes.dp8 }}>
    <KivText style={[nameStyle, { flexShrink: 1 }]}>{name}</KivText>
    {spec ? <KivText style={[TextStyles.t14NT3, { flexShrink: 1 }]}>{spec}</KivText> : null}
    {children}
  </View>
);
