/*
 * Shows a line chart with fixed points, and below it the safe area and keyboard height views, with
 * a colour given for the bottom safe area.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { KeyboardHeightIOSView } from "@/base-ui/views/keyboard-listener-view";
import { LineChartView } from "@/base-ui/views/line-chart-view";
import { SafeAreaTopView } from "@/base-ui/views/safe-area-view";
import { Colors } from "@/theme/colors";
import { Sample } from "./sample";

/**
 * The index starts at 0, so one is added for the label: 32 becomes "1月" and the seventh value, 64,
 * becomes "7月".
 */
const points = [32, 41, 28, 56, 49, 73, 64].map((value, month) => ({ label: `${month + 1}月`, value }));

export const ChartSection = (): ReactNode => (
  <>
    <Sample label="折线图">
      <View style={{ flex: 1 }}>
        <LineChartView points={points} />
      </View>
    </Sample>
    <Sample label="安全区">
      <SafeAreaTopView style={{ flex: 1 }} bottomSafeAreaColor={Colors.theme4} />
      <KeyboardHeightIOSView />
    </Sample>
  </>
);
