/*
 * Lays out children in a flex container whose settings are plain props, by default an unwrapped
 * row with everything at the start. The caller's `style` is flattened and spread last, so an
 * `alignItems` in it wins over the `align` prop.
 */
import { type Style, type StyleProp, View } from "@host";
import type { ReactNode } from "react";
import { flattenStyles } from "@/theme/kiv-styles";

export interface KivFlexProps {
  vertical?: boolean | undefined;
  wrap?: Style["flexWrap"];
  justify?: Style["justifyContent"];
  align?: Style["alignItems"];
  alignContent?: Style["alignContent"];
  style?: StyleProp;
  children?: ReactNode;
}

export const KivFlex = ({
  vertical,
  wrap = "nowrap",
  justify = "flex-start",
  align = "flex-start",
  alignContent = "flex-start",
  style,
  children,
}: KivFlexProps): ReactNode => (
  <View
    style={{
      flexDirection: vertical ? "column" : "row",
      flexWrap: wrap,
      justifyContent: justify,
      alignItems: align,
      alignContent,
      ...flattenStyles(style),
    }}
  >
    {children}
  </View>
);
