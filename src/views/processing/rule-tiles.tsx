/*
 * Lays out one tag for each processing rule in rows that wrap; the choice is kept by the caller,
 * who answers `isChosen` and learns of a tap through `onClick`.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { KivTag } from "@/base-ui/panel/kiv-tag";
import type { ProcessRule } from "@/charge/data/charge-settings";
import { Sizes } from "@/theme/sizes";

interface Props {
  /**
   * The names have to differ within the list, because they serve as React keys.
   */
  rules: readonly ProcessRule[];
  isChosen: (rule: ProcessRule) => boolean;
  onClick: (rule: ProcessRule) => void;
}

/** Ways to process herbs, of which one is chosen. */
export const RuleTiles = ({ rules, isChosen, onClick }: Props): ReactNode => (
  <View style={{ flexDirection: "row", flexWrap: "wrap", gap: Sizes.dp8 }}>
    {rules.map((rule) => (
      <KivTag
        key={rule.name}
        text={rule.name}
        textNumberOfLines={1}
        value={rule}
        checked={isChosen(rule)}
        continuousClick
        onClick={onClick}
      />
    ))}
  </View>
);
