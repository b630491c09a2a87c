import { type ElementProps, Wheel as HostWheel } from "@host";
import type { ReactNode } from "react";

export interface WheelProps extends ElementProps {
  items: string[];
  /** -1: none of them */
  initialIndex: number;
  onSelectChanged?: ((index: number, item: string) => void) | undefined;
}

export const Wheel = ({ onSelectChanged, ...rest }: WheelProps): ReactNode => (
  <HostWheel {...rest} onSelect={({ index }) => onSelectChanged?.(index, rest.items[index]!)} />
);
