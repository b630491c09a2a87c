/*
 * Lays out found names as a wrapping row of chips and hands the tapped name to the caller, which
 * decides what becomes of it.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { KivIntelligenceChip } from "@/base-ui/widgets/kiv-intelligence-chip";
import { Sizes } from "@/theme/sizes";

interface TermChipsProps {
  /**
   * A name without an id serves as the React key, so such names must differ.
   */
  terms: readonly { id?: string | undefined; name?: string | undefined }[];
  type: string;
  onChoose: (name: string) => void;
}

/** Names that were found for what is being typed. */
export const TermChips = ({ terms, type, onChoose }: TermChipsProps): ReactNode => (
  <View style={{ flexDirection: "row", flexWrap: "wrap", gap: Sizes.dp8, padding: Sizes.dp16 }}>
    {terms.map(({ id, name = "" }) => (
      <KivIntelligenceChip key={id ?? name} text={name} type={type} onClick={() => onChoose(name)} />
    ))}
  </View>
);
