import { SvgView, View } from "@host";
import type { ReactNode } from "react";
import { IconFontView } from "@/base-ui/views/icon-font";
import { Colors } from "@/theme/colors";
import { Sizes } from "@/theme/sizes";

/** The tick in the lower right corner of a chosen button. */
export const SelectIconView = (): ReactNode => (
  <View
    style={{
      position: "absolute",
      right: 0,
      bottom: 0,
      width: Sizes.dp12,
      height: Sizes.dp12,
      borderBottomRightRadius: Sizes.dp4,
      overflow: "hidden",
      pointerEvents: "none",
    }}
  >
    <SvgView
      viewBox="0 0 12 12"
      paths={[{ d: "M12 0V12H0Z", fill: Colors.mainColor }]}
      style={{ width: Sizes.dp12, height: Sizes.dp12 }}
    />
    <View style={{ position: "absolute", right: Sizes.dp1, bottom: Sizes.dp1 }}>
      <IconFontView name="check-line" size={Sizes.dp6} color={Colors.white} />
    </View>
  </View>
);
