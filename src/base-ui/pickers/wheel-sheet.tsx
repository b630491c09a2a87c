import { View } from "@host";
import type { ReactNode } from "react";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { Wheel } from "../host-views/wheel";
import { BottomSheetHelper } from "../sheet/sheet-bars";
import { pxToDp } from "../utils/ui-utils";
import { SafeAreaBottomView } from "../views/safe-area-view";

/** The frame of a sheet whose confirm button is at the top. */
export const PickerSheet = ({ height, children }: { height?: number | undefined; children: ReactNode }): ReactNode => (
  <View
    style={{
      ...KIVStyles.panelTopStyle,
      flexShrink: 1,
      height,
      alignSelf: "center",
      width: "100%",
      maxWidth: pxToDp(420),
      overflow: "hidden",
    }}
  >
    {children}
    <SafeAreaBottomView />
  </View>
);

export class AgeWheelHelper {
  /** The bar with cancel and confirm. Without `cancel`, the left button closes the sheet. */
  static creatTitleBar(callback: () => void, cancel?: () => void): ReactNode {
    return BottomSheetHelper.createDefaultHandleBar({ onClick: callback, onCancel: cancel });
  }
}

/** Wheels side by side, filling the available height. */
export const WheelRow = ({ children }: { children: ReactNode }): ReactNode => (
  <View style={{ flexDirection: "row", flexGrow: 1, paddingHorizontal: Sizes.dp16 }}>{children}</View>
);

/** A wheel of numbers for a `WheelRow`. Reports the index at which it stops. */
export const NumberWheel = ({
  values,
  chosen,
  text,
  onChange,
}: {
  values: number[];
  chosen: number;
  text: (value: number) => string;
  onChange: (index: number) => void;
}): ReactNode => (
  <Wheel
    style={{ flex: 1, height: "auto", minHeight: 220 }}
    items={values.map(text)}
    initialIndex={values.indexOf(chosen)}
    onSelectChanged={onChange}
  />
);

export const wholeNumbers = (from: number, to: number): number[] =>
  Array.from({ length: to - from + 1 }, (_, index) => from + index);
