import type { ReactNode } from "react";
import { KivTag } from "../panel/kiv-tag";

/** What a tap on a chip reports. */
export interface ChipTap<Info = any> {
  type: string;
  info: Info;
}

export interface KivIntelligenceChipProps {
  text: string;
  /** the group to which the chip belongs */
  type: string;
  /** reported instead of the text */
  info?: unknown;
  onClick(tap: ChipTap): void;
}

/** A phrase that is added to a text when tapped. */
export const KivIntelligenceChip = ({ text, type, info = text, onClick }: KivIntelligenceChipProps): ReactNode => (
  <KivTag text={text} continuousClick onClick={() => onClick({ type, info })} />
);
