/*
 * Provides the small building blocks from which report cards are made: a part of a total with its
 * bar, a figure under its title, and a table row. They hold no state and load nothing. Apart from
 * the percentage and the amount beside it, texts and figures are shown as the caller passes them,
 * so formatting is up to the caller.
 */
import { type StyleProp, View } from "@host";
import type { ReactNode } from "react";
import { KIVUtils } from "@/base-ui/utils/kiv-utils";
import { KivText } from "@/base-ui/views/kiv-text";
import { Colors } from "@/theme/colors";
import { flattenStyles, KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";

/** A part of a total, with a bar for its percentage. */
export const PercentItemView = ({
  name,
  percent,
  amount,
  drawTopLine,
}: {
  name: string;
  /** from 0 to 1 */
  percent: number;
  /**
   * Formatted with its sign and independent of `percent`; nothing here checks that the two fit
   * together.
   */
  amount: number;
  /**
   * Lists set it for every row but the first, so that lines appear only between rows.
   */
  drawTopLine?: boolean | undefined;
}): ReactNode => (
  <View style={{ ...(drawTopLine && KIVStyles.topLine), paddingVertical: Sizes.dp12, gap: Sizes.dp8 }}>
    <View style={{ ...KIVStyles.rowAlignCenter, gap: Sizes.dp12 }}>
      <KivText style={[TextStyles.t16NT1, { flex: 1 }]} numberOfLines={1}>
        {name}
      </KivText>
      <KivText style={TextStyles.t14NT3}>{`${(percent * 100).toFixed(1).replace("-", "−")}%`}</KivText>
      <KivText style={[TextStyles.t16NT1, { minWidth: Sizes.dp88, textAlign: "right" }]}>
        {KIVUtils.formatSigned(amount)}
      </KivText>
    </View>
    <View
      style={{ height: Sizes.dp4, borderRadius: Sizes.dp2, backgroundColor: Colors.window_bg, flexDirection: "row" }}
    >
      <View style={{ flex: clamp(percent), borderRadius: Sizes.dp2, backgroundColor: Colors.mainColor }} />
      <View style={{ flex: 1 - clamp(percent) }} />
    </View>
  </View>
);

/**
 * Limits only the bar, not the text. A share of 1.2 reads "120.0%" with a full bar, and −0.05
 * reads "−5.0%" with an empty one. The filled and the empty part always add up to a flex of 1, so
 * a share of 0.25 fills a quarter of the width.
 */
const clamp = (share: number) => Math.min(1, Math.max(0, share));

/** A figure under its name. */
export const StatItem = ({
  title,
  count,
  style,
}: {
  title: string;
  /**
   * Shown unchanged; a caller that wants signs or separators passes a finished string.
   */
  count: number | string;
  /**
   * Spread after the defaults, so it can override them, as `PerformanceStatItem` does with `flex:
   * 0`.
   */
  style?: StyleProp;
}): ReactNode => (
  <View style={{ flex: 1, gap: Sizes.dp4, ...flattenStyles(style) }}>
    <KivText style={TextStyles.t14NT2} numberOfLines={1}>
      {title}
    </KivText>
    <KivText style={TextStyles.t18MT1} numberOfLines={1}>
      {count}
    </KivText>
  </View>
);

/** A row of a table in a report: a name, a quantity and a figure at the end. */
export const StatTextItemView = ({
  title,
  content1,
  tailContent,
  drawTopLine,
}: {
  title: string | undefined;
  /**
   * Without it the middle text is empty, and the title takes up the space.
   */
  content1?: string | undefined;
  tailContent: string;
  drawTopLine?: boolean | undefined;
}): ReactNode => (
  <View
    style={{
      ...(drawTopLine && KIVStyles.topLine),
      ...KIVStyles.rowAlignCenter,
      gap: Sizes.dp12,
      minHeight: Sizes.listItemHeight,
    }}
  >
    <KivText style={[TextStyles.t16NT1, { flex: 1 }]} numberOfLines={1}>
      {title}
    </KivText>
    <KivText style={TextStyles.t14NT2}>{content1}</KivText>
    <KivText style={[TextStyles.t16NT1, { minWidth: Sizes.dp88, textAlign: "right" }]}>{tailContent}</KivText>
  </View>
);
