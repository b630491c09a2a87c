import type { ComponentProps, ReactNode } from "react";
import { StatTextItemView } from "./figure-rows";
import { NothingInCard } from "./stat-card";

/** A table of a report, or a text if it has no rows. */
export function TextRows({
  rows = [],
  tips = "暂无数据",
}: {
  rows: readonly ComponentProps<typeof StatTextItemView>[] | undefined;
  tips?: string;
}): ReactNode {
  if (rows.length === 0) return <NothingInCard tips={tips} />;
  return rows.map((row, index) => <StatTextItemView key={index} {...row} drawTopLine={index > 0} />);
}
