/*
 * Draws an info icon that, when tapped, shows a tip next to itself with the yield as a percentage.
 * The icon is measured through a ref at each tap, because the tip needs its place in the window at
 * that moment.
 */
import { type HostNode, View } from "@host";
import { type ReactNode, useRef } from "react";
import { OverlayTips } from "@/base-ui/toast/overlay-tips";
import { UiUtils } from "@/base-ui/utils/ui-utils";
import { IconFontView } from "@/base-ui/views/icon-font";
import { KivView } from "@/base-ui/views/kiv-view";
import { NumberUtils } from "@/common-base-module/number-utils";
import { multiply } from "@/data/goods/quantities";
import { Colors } from "@/theme/colors";
import { Sizes } from "@/theme/sizes";

/**
 * Explains how much medicine an outside pharmacy gets from the herbs. `finishedRate` is the remaining share of their
 * weight.
 */
export function ChinesePrescriptionInfoFooter({ finishedRate = 0 }: { finishedRate?: number | undefined }): ReactNode {
  const glyph = useRef<HostNode>(null);
  const _showTip = async () => {
    // The rate is a share of one, so 0.85 is multiplied to 85 before it is formatted.
    const percentage = NumberUtils.percent(multiply(finishedRate, 100));
    const layout = await UiUtils.measureInWindow(glyph.current);
    await OverlayTips.show(`加工出品率约为${percentage}，成品重量以实际为准`, layout, { hideBorder: true });
  };
  // The negative margin cancels the padding: the area to tap grows, but the row's layout does not.
  return (
    <KivView airTestKey="出品率" style={{ padding: Sizes.dp12, margin: -Sizes.dp12 }} onClick={() => void _showTip()}>
      <View ref={glyph}>
        <IconFontView name="info" size={Sizes.dp20} color={Colors.mainColor} />
      </View>
    </KivView>
  );
}
