import { type StyleProp, View } from "@host";
import type { ReactNode } from "react";
import { Colors } from "@/theme/colors";
import { flattenStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { DeviceUtils } from "../utils/device-utils";
import { KivView } from "../views/kiv-view";

export interface KivBasePanelProps {
  /** place and shape of the card */
  panelStyle?: StyleProp;
  contentStyle?: StyleProp;
  airTestKey?: string | undefined;
  onClick?: (() => void) | undefined;
  children?: ReactNode;
}

/** The white card in which sheets and lists group what belongs together. */
export function KivBasePanel({ panelStyle, contentStyle, children, ...rest }: KivBasePanelProps): ReactNode {
  const style = flattenStyles(panelStyle);
  return (
    <View
      style={{
        position: "relative",
        ...style,
        borderRadius: style?.borderRadius ?? Sizes.dp6,
        backgroundColor: style?.backgroundColor || Colors.white,
        // shadows of the content are cut off there
        overflow: DeviceUtils.isAndroid() ? undefined : "hidden",
      }}
    >
      <KivView {...rest} style={{ flex: 1, ...flattenStyles(contentStyle) }}>
        {children}
      </KivView>
    </View>
  );
}
