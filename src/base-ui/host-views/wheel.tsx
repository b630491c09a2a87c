/*
 * Draws the host's wheel in the app's font size and text colour, which the caller's style can
 * override because it is spread last.
 */
import { type ElementProps, Wheel as HostWheel } from "@host";
import type { ReactNode } from "react";
import { Colors } from "@/theme/colors";
import { flattenStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";

export interface WheelProps extends ElementProps {
  items: string[];
  /** -1: no row is chosen */
  initialIndex: number;
  /**
   * The host reports only the index; the item is looked up in `items`.
   */
  onSelectChanged?: ((index: number, item: string) => void) | undefined;
}

export const Wheel = ({ onSelectChanged, style, ...rest }: WheelProps): ReactNode => (
  <HostWheel
    {...rest}
    style={{ fontSize: Sizes.dp18, color: Colors.T1, ...flattenStyles(style) }}
    onSelect={({ index }) => onSelectChanged?.(index, rest.items[index]!)}
  />
);
