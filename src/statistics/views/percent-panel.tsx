/*
 * Opens bottom panels for lists that are too long for a card. `showPercentPanel` builds a list of
 * percentages and passes it to `showRowsPanel`, which works for any rows and supplies the title
 * bar and the scrolling. Both return the promise of the underlying panel.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { showBottomPanel } from "@/base-ui/sheet/bottom-panel";
import { BottomSheetHelper } from "@/base-ui/sheet/sheet-bars";
import { pxToDp } from "@/base-ui/utils/ui-utils";
import { SafeAreaBottomView } from "@/base-ui/views/safe-area-view";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import type { NamedAmount } from "../data/revenue-records";
import { sumOf } from "../data/shares";
import { PercentList } from "./percent-list";

/** All parts of a sum, where a card has no room for them. */
export const showPercentPanel = ({
  title,
  data,
  totalFee = sumOf(data),
}: {
  title: string;
  /**
   * If undefined, the list shows its empty text, provided that no shares result from it.
   */
  data: readonly NamedAmount[] | undefined;
  /**
   * Worked out from `data` if the caller gives no total. Pass one if the percentages should relate
   * to something other than the sum of these parts.
   */
  totalFee?: number;
}): Promise<void> => showRowsPanel(title, <PercentList parts={data} total={totalFee} gainsOnly />);

/** A list that belongs to a row or card of a report. */
export function showRowsPanel(title: string, rows: ReactNode): Promise<void> {
  // Only the rows scroll; the title bar and the space for the safe area stay in place around them.
  return showBottomPanel(
    <View style={{ flex: 1, backgroundColor: Colors.white }}>
      {BottomSheetHelper.createTitleBar(title)}
      <KivScrollView style={KIVStyles.flex1} contentContainerStyle={{ paddingHorizontal: Sizes.dp16 }}>
        {rows}
      </KivScrollView>
      <SafeAreaBottomView />
    </View>,
    { topMaskHeight: pxToDp(160) },
  );
}
