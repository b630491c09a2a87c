import { View } from "@host";
import type { ReactNode } from "react";

/** Draws a panel below the line that is `offsetY` units from the top of the screen. */
export const TopPanelBuilder = ({ offsetY, children }: { offsetY: number; children?: ReactNode }): ReactNode => (
  <View style={{ marginTop: offsetY, overflow: "hidden" }}>{children}</View>
);
