/*
 * Turns `Figure` records into a grid of titled numbers. `FigureGrid` lays them out and uses each
 * title as a key, so titles within a card must differ. Each item formats its count and adds small
 * lines for principal and present amounts.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { KIVUtils } from "@/base-ui/utils/kiv-utils";
import { GridView } from "@/base-ui/views/grid-view";
import { KivText } from "@/base-ui/views/kiv-text";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import type { Figure } from "../data/figures";
import { StatItem } from "./figure-rows";

/**
 * With `showNum` the count is shown as it is, as is a text that isn't a number, such as "3人".
 * Everything else, including a numeric string like "12", is formatted as a signed amount.
 */
const formatDisplayValue = (count: number | string, showNum: boolean | undefined) =>
  showNum || Number.isNaN(Number(count)) ? count : KIVUtils.formatSigned(Number(count));

/**
 * The lines for 本金 and 赠金 are left out if their value is missing or 0.
 */
export const PerformanceStatItem = ({ title, count = 0, showNum, principal, present }: Figure): ReactNode => (
  <View style={{ gap: Sizes.dp2 }}>
    <StatItem title={title} count={formatDisplayValue(count, showNum)} style={{ flex: 0 }} />
    {Object.entries({ 本金: principal, 赠金: present }).map(([name, value]) =>
      value ? (
        <KivText key={name} style={TextStyles.t12NT3}>{`${name} ${KIVUtils.formatSigned(value)}`}</KivText>
      ) : null,
    )}
  </View>
);

/** The figures of a card, three in a row. */
export const FigureGrid = ({ figures, columns = 3 }: { figures: readonly Figure[]; columns?: number }): ReactNode => (
  <GridView crossAxisCount={columns} mainAxisSpacing={Sizes.dp16} style={{ paddingVertical: Sizes.dp12 }}>
    {figures.map((figure) => (
      <PerformanceStatItem key={figure.title} {...figure} />
    ))}
  </GridView>
);
