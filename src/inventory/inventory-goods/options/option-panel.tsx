import { View } from "@host";
import type { ReactNode } from "react";
import { BottomSheetHelper } from "@/base-ui/sheet/sheet-bars";
import { SafeAreaBottomView } from "@/base-ui/views/safe-area-view";
import { Colors } from "@/theme/colors";

/** The frame of the panels in which details of a goods are chosen. */
export const OptionPanel = ({ title, children }: { title: string; children: ReactNode }): ReactNode => (
  <View style={{ flex: 1, backgroundColor: Colors.white }}>
    {BottomSheetHelper.createTitleBar(title)}
    {children}
    <SafeAreaBottomView />
  </View>
);
