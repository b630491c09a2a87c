/*
 * Shows the reason for a moved appointment with an info icon, and opens the explanation on a tap.
 * The position of the icon is measured at that moment, and the tip is then displayed from it.
 */
import { type HostNode, View } from "@host";
import { type ReactNode, useRef } from "react";
import { OverlayTips } from "@/base-ui/toast/overlay-tips";
import { UiUtils } from "@/base-ui/utils/ui-utils";
import { IconFontView } from "@/base-ui/views/icon-font";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import type { MovedTime } from "../data/time-texts";

/** A mark beside an appointment's time, which explains that it was moved. */
export function MovedTimeMark({ reason, tip }: MovedTime): ReactNode {
  // Refers to the icon alone, so the tip is placed by the icon and not by the whole mark.
  const icon = useRef<HostNode>(null);
  const showTip = async () => {
    const look = { backgroundColor: Colors.black, hideBorder: true, textStyle: TextStyles.t14NW };
    await OverlayTips.show(tip, await UiUtils.measureInWindow(icon.current), look);
  };
  // The negative margin cancels the padding of the same size: the area for taps grows by 12 above
  // and below, while the row keeps its height.
  return (
    <KivView
      airTestKey="改期说明"
      style={{ ...KIVStyles.rowAlignCenter, gap: Sizes.dp4, paddingVertical: Sizes.dp12, marginVertical: -Sizes.dp12 }}
      onClick={() => void showTip()}
    >
      <KivText style={TextStyles.t14NY1}>{reason}</KivText>
      <View ref={icon}>
        <IconFontView name="info" size={Sizes.dp16} color={Colors.mainColor} />
      </View>
    </KivView>
  );
}
