import { View } from "@host";
import type { ReactNode } from "react";
import { Sizes } from "@/theme/sizes";

/** Makes a small mark easier to tap: extends the area around it to 44 × 44. Place it inside the mark. */
export function TouchArea({ width, height }: { width: number; height: number }): ReactNode {
  const [x, y] = [width, height].map((size) => Math.min(0, (size - Sizes.dp44) / 2));
  return <View style={{ position: "absolute", left: x, right: x, top: y, bottom: y }} />;
}
