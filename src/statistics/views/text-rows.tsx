/*
 * Prepares goods as table rows and renders such rows as a table. The row builders return the props
 * of `StatTextItemView`, so their results can go straight into `TextRows`.
 */
import type { ComponentProps, ReactNode } from "react";
import { NumberUtils } from "@/common-base-module/number-utils";
import type { ChargeGoodsAchievement } from "../data/work-records";
import { StatTextItemView } from "./figure-rows";
import { NothingInCard } from "./stat-card";

/**
 * A count of 3 with the unit "盒" gives "3盒"; undefined arguments fall back to 0 or no unit.
 */
export const goodsRow = (title: string | undefined, count = 0, unit = "", amount = 0) => ({
  title,
  content1: `${count}${unit}`,
  tailContent: NumberUtils.formatPriceToFixedWithoutZero(amount),
});

export const billedGoodsRows = (goods: readonly ChargeGoodsAchievement[] = []) =>
  goods.map(({ name, count, unit, amount }) => goodsRow(name, count, unit, amount));

/** A table of a report, or a text if it has no rows. */
export function TextRows({
  rows = [],
  tips = "暂无数据",
}: {
  rows: readonly ComponentProps<typeof StatTextItemView>[] | undefined;
  tips?: string;
}): ReactNode {
  // Also reached for undefined rows, through the default.
  if (rows.length === 0) return <NothingInCard tips={tips} />;
  return rows.map((row, index) => <StatTextItemView key={index} {...row} drawTopLine={index > 0} />);
}
