/*
 * Lays out name and value pairs in a two-column grid, in a larger or a smaller set of text styles.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { GridView } from "@/base-ui/views/grid-view";
import { KivText } from "@/base-ui/views/kiv-text";
import type { ReportIndicator } from "@/data/notifications/messages";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";

interface Props {
  indicators: readonly ReportIndicator[] | undefined;
  /** less important figures, shown smaller */
  secondary?: boolean;
}

/** The figures of a report, two to a row. */
export function Indicators({ indicators = [], secondary = false }: Props): ReactNode {
  // A missing list has become an empty one through the default value. Returning null for it leaves
  // no empty grid behind in the cards that use this.
  if (indicators.length === 0) return null;
  // The pair is picked together so that name and value keep matching sizes.
  const [nameStyle, valueStyle] = secondary
    ? [TextStyles.t12NT2, TextStyles.t14NT2]
    : [TextStyles.t14MT2, TextStyles.t18MT1];
  // Names serve as React keys, so they have to differ within one list. Long values shrink and are
  // cut to one line.
  return (
    <GridView crossAxisCount={2} crossAxisSpacing={Sizes.dp16} mainAxisSpacing={Sizes.dp6}>
      {indicators.map(({ name, value }) => (
        <View
          key={name}
          style={{ flexDirection: "row", alignItems: "baseline", gap: secondary ? Sizes.dp8 : Sizes.dp4 }}
        >
          <KivText style={nameStyle}>{name}</KivText>
          <KivText style={[valueStyle, { flexShrink: 1 }]} numberOfLines={1}>
            {value}
          </KivText>
        </View>
      ))}
    </GridView>
  );
}
