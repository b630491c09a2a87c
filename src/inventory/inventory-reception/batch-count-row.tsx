import type { ReactNode } from "react";
import type { GoodsInfo } from "@/data/goods/goods-info";
import { CountRow } from "@/inventory/orders/take-out/count-row";
import { type BatchEntry, exceedsLimit } from "./batch-counts";

interface Props {
  goods: GoodsInfo;
  /** The quantities of this entry are changed in place. */
  entry: BatchEntry;
  /** shown if the quantity is above the limit */
  errorHint: string;
  onChanged: () => void;
}

/** A row for the quantity taken from a batch. */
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
