import { type StyleProp, View } from "@host";
import type { ReactNode } from "react";
import { Colors } from "@/theme/colors";
import { flattenStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { DeviceUtils } from "../utils/device-utils";
import { KivView } from "../views/kiv-view";

export interface KivBasePanelProps {
  /** position and shape of the card */
  panelStyle?: StyleProp;
  contentStyle?: StyleProp;
  airTestKey?: string | undefined;
  onClick?: (() => void) | undefined;
  children?: ReactNode;
}

/** A white card that groups related content on sheets and in lists. */
export function KivBasePanel({ panelStyle, contentStyle, children, ...rest }: KivBasePanelProps): ReactNode {
  const style = flattenStyles(panelStyle);
  return (
    <View
      style={{
        position: "relative",
        ...style,
        borderRadius: style?.borderRadius ?? Sizes.dp6,
        backgroundColor: style?.backgroundColor || Colors.white,
        // not on Android, where it would cut off the shadows of the content
        overflow: DeviceUtils.isAndroid() ? undefined : "hidden",
      }}
    >
      <KivView {...rest} style={{ flex: 1, ...flattenStyles(contentStyle) }}>
        {children}
      </KivView>
    </View>
  );
}
