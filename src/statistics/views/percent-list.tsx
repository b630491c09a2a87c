import type { ReactNode } from "react";
import type { NamedAmount } from "../data/revenue-records";
import { sharesOf } from "../data/shares";
import { PercentItemView } from "./figure-rows";
import { NothingInCard } from "./stat-card";

/** The parts of a total with their percentages. Without `total`, their sum is used. */
export function PercentList({
  parts,
  total,
  gainsOnly = false,
  tips = "暂无数据",
}: {
  parts: readonly NamedAmount[] | undefined;
  total?: number;
  /** If true, parts with a negative amount are shown with 0 %. */
  gainsOnly?: boolean;
  tips?: string;
}): ReactNode {
  const shares = sharesOf(parts, total);
  if (shares.length === 0) return <NothingInCard tips={tips} />;
  return shares.map(({ percent, ...part }, index) => (
    <PercentItemView
      key={index}
      {...part}
      percent={gainsOnly ? Math.max(0, percent) : percent}
      drawTopLine={index > 0}
    />
  ));
}
