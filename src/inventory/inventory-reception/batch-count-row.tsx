import type { ReactNode } from "react";
import type { GoodsInfo } from "@/data/goods/goods-info";
import { CountRow } from "@/inventory/orders/take-out/count-row";
import { type BatchEntry, exceedsLimit } from "./batch-counts";

interface Props {
  goods: GoodsInfo;
  /** Its counts change in place. */
  entry: BatchEntry;
  /** what a count above the limit is told */
  errorHint: string;
  onChanged: () => void;
}

/** How much is taken of one batch. */
export const BatchCountRow = ({ goods, entry, errorHint, onChanged }: Props): ReactNode => (
  <CountRow
    title="数量"
    style={{ paddingHorizontal: 0 }}
    goods={goods}
    counts={entry}
    error={exceedsLimit(goods, entry) ? errorHint : undefined}
    onChanged={(counts) => {
      Object.assign(entry, counts);
      onChanged();
    }}
  />
);
