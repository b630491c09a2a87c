import { View } from "@host";
import type { ReactNode } from "react";

/** Hangs a panel from the line `offsetY` units below the top of the screen. */
export const TopPanelBuilder = ({ offsetY, children }: { offsetY: number; children?: ReactNode }): ReactNode => (
  <View style={{ marginTop: offsetY, overflow: "hidden" }}>{children}</View>
);
