import type { ReactNode } from "react";
import { KivTag } from "../panel/kiv-tag";

/** What a tapped chip tells. */
export interface ChipTap<Info = any> {
  type: string;
  info: Info;
}

export interface KivIntelligenceChipProps {
  text: string;
  /** the group to which the chip belongs */
  type: string;
  /** handed back in place of the text */
  info?: unknown;
  onClick(tap: ChipTap): void;
}

/** A ready phrase that a tap puts into a text. */
export const KivIntelligenceChip = ({ text, type, info = text, onClick }: KivIntelligenceChipProps): ReactNode => (
  <KivTag text={text} continuousClick onClick={() => onClick({ type, info })} />
);
