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

/** takes the room that its neighbours leave */
export const Spacer = (): ReactNode => <View style={{ flex: 1 }} />;
