import { View } from "@host";
import type { ReactNode } from "react";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { KivTag } from "../panel/kiv-tag";

/** The bar above the wheels where a sheet has two values to choose, such as start and end. */
export const PickerTabBar = ({ children }: { children: ReactNode }): ReactNode => (
  <View
    style={{
      flexDirection: "row",
      alignItems: "center",
      gap: Sizes.dp8,
      paddingHorizontal: Sizes.listHorizontalMargin,
      paddingTop: Sizes.dp12,
      paddingBottom: Sizes.dp8,
    }}
  >
    {children}
  </View>
);

export interface PickerTabProps {
  /** Whether the wheels change this value now. */
  active: boolean;
  text?: string | undefined;
  /** shown while there is no text */
  hint?: string | undefined;
  onClick: () => void;
}

export const PickerTab = ({ active, text, hint, onClick }: PickerTabProps): ReactNode => (
  <KivTag
    text={text || hint}
    textStyle={text ? (active ? TextStyles.t16NM : TextStyles.t16NT1) : TextStyles.t16NT2}
    style={{ flex: 1, height: Sizes.dp44 }}
    checked={active}
    onClick={onClick}
  />
);
