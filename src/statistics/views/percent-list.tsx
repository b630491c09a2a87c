import type { ReactNode } from "react";
import type { NamedAmount } from "../data/revenue-records";
import { sharesOf } from "../data/shares";
import { PercentItemView } from "./figure-rows";
import { NothingInCard } from "./stat-card";

/** The parts of a sum; unless it is given, of their own. */
export function PercentList({
  parts,
  total,
  tips = "暂无数据",
}: {
  parts: readonly NamedAmount[] | undefined;
  total?: number;
  tips?: string;
}): ReactNode {
  const shares = sharesOf(parts, total);
  if (shares.length === 0) return <NothingInCard tips={tips} />;
  return shares.map((share, index) => <PercentItemView key={index} {...share} drawTopLine={index > 0} />);
}
