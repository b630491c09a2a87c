import { type StyleProp, View } from "@host";
import type { ReactNode } from "react";
import { Colors } from "@/theme/colors";
import type { IconName } from "@/theme/icon-glyphs";
import { flattenStyles, KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { KivButton } from "../buttons/kiv-button";
import { IconFontView } from "../views/icon-font";
import { KivText } from "../views/kiv-text";

export interface KivStepperProps {
  value: number;
  /** what to add to the value */
  onChange?: ((step: number) => void) | undefined;
  /** of the two buttons */
  iconStyle?: StyleProp;
}

export function KivStepper({ value, onChange, iconStyle }: KivStepperProps): ReactNode {
  const button = (icon: IconName, label: string, step: number) => (
    <KivButton
      airTestKey={label}
      continuousClick
      pressColor={Colors.buttonPressed}
      style={{
        width: Sizes.dp36,
        height: Sizes.dp36,
        padding: 0,
        borderRadius: Sizes.dp4,
        backgroundColor: Colors.whiteSmoke,
        ...flattenStyles(iconStyle),
      }}
      onClick={() => onChange?.(step)}
    >
      <IconFontView name={icon} size={Sizes.dp16} color={Colors.mainColor} />
    </KivButton>
  );
  return (
    <View style={{ ...KIVStyles.rowAlignCenter, alignSelf: "flex-start" }}>
      {button("Minus", "减少", -1)}
      <KivText style={[TextStyles.t16NT1, { minWidth: Sizes.dp44, textAlign: "center" }]}>{value}</KivText>
      {button("add", "增加", 1)}
    </View>
  );
}
