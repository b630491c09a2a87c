import { View } from "@host";
import type { ReactNode } from "react";
import { BottomSheetHelper } from "@/base-ui/sheet/sheet-bars";
import { SafeAreaBottomView } from "@/base-ui/views/safe-area-view";
import { Colors } from "@/theme/colors";

/** The frame of a bottom panel in which something about a goods is chosen. */
export const OptionPanel = ({ title, children }: { title: string; children: ReactNode }): ReactNode => (
  <View style={{ flex: 1, backgroundColor: Colors.white }}>
    {BottomSheetHelper.createTitleBar(title)}
    {children}
    <SafeAreaBottomView />
  </View>
);
