import { View } from "@host";
import type { ReactNode } from "react";
import { KivCheckbox } from "@/base-ui/buttons/kiv-checkbox";
import { KivView } from "@/base-ui/views/kiv-view";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";

interface Props {
  isTicked: boolean;
  /** absent: it can't be ticked */
  onClick: (() => void) | undefined;
  isLast: boolean;
  /** shown below the row while it is ticked */
  details: ReactNode;
  children: ReactNode;
}

/** A row of a `SheetCard` that a tap anywhere ticks. */
export const TickRow = ({ isTicked, onClick, isLast, details, children }: Props): ReactNode => (
  <View style={isLast ? undefined : KIVStyles.bottomLine}>
    <KivView onClick={onClick}>
      <View style={{ ...KIVStyles.rowAlignCenter, gap: Sizes.dp12, pointerEvents: "none" }}>
        <KivCheckbox size={Sizes.dp18} enable={!!onClick} check={isTicked} />
        <View style={{ flex: 1 }}>{children}</View>
      </View>
    </KivView>
    {isTicked && <View style={{ paddingLeft: Sizes.dp18 + Sizes.dp12, paddingBottom: Sizes.dp4 }}>{details}</View>}
  </View>
);
