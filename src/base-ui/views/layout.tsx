/*
 * Boxes that only take up room in a layout: `SizedBox` has a given size, `Spacer` grows.
 */
import { View } from "@host";
import type { ReactNode } from "react";

export const SizedBox = ({
  width,
  height,
  children,
}: {
  width?: number | undefined;
  height?: number | undefined;
  children?: ReactNode;
}): ReactNode => <View style={{ width, height }}>{children}</View>;

/** fills the remaining space */
export const Spacer = (): ReactNode => <View style={{ flex: 1 }} />;
