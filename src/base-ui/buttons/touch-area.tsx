import { View } from "@host";
import type { ReactNode } from "react";
import { Sizes } from "@/theme/sizes";

/** Inside a small mark that can be tapped: a thumb may miss it by as much as is left of 44 × 44. */
export function TouchArea({ width, height }: { width: number; height: number }): ReactNode {
  const [x, y] = [width, height].map((size) => Math.min(0, (size - Sizes.dp44) / 2));
  return <View style={{ position: "absolute", left: x, right: x, top: y, bottom: y }} />;
}
