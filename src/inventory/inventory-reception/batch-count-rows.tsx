/*
 * Draws up to two number fields for one batch, one for packages and one for loose pieces, and
 * writes what is typed straight into the shared entry. The goods decide which fields appear, their
 * units and their decimals, while the limit check looks at both counts together.
 */
import type { ReactNode } from "react";
import { ListSettingNumberItem } from "@/base-ui/settings/list-setting-number-item";
import { LengthLimitingTextInputFormatter, PrecisionLimitFormatter } from "@/base-ui/text-input/formatters";
import type { GoodsInfo } from "@/data/goods/goods-info";
import { type BatchEntry, exceedsLimit } from "./batch-counts";

interface Props {
  goods: GoodsInfo;
  /** Its counts change in place. */
  entry: BatchEntry;
  /** what a count above the limit is told */
  errorHint: string;
  onChanged: () => void;
}

/** The packages and the loose pieces of one batch, as far as the goods has both. */
export function BatchCountRows({ goods, entry, errorHint, onChanged }: Props): ReactNode {
  const { isChineseMedicine, canUseUnits, packageUnit, pieceUnit, pieceNum } = goods;
  // With a limit of 25 and 10 pieces to a package, 25 % 10 leaves 5, so loose pieces get a row. A
  // missing or zero `pieceNum` counts as 1.
  const hasLoosePieces = canUseUnits.length > 1 || entry.limit % (pieceNum || 1) > 0 || !!entry.pieceCount;
  const rows = [
    ...(isChineseMedicine ? [] : [{ member: "packageCount", title: "数量", unit: packageUnit } as const]),
    ...(isChineseMedicine || hasLoosePieces
      ? [{ member: "pieceCount", title: isChineseMedicine ? "数量" : "拆零", unit: pieceUnit } as const]
      : []),
  ];
  return rows.map(({ member, title, unit }, index) => (
    <ListSettingNumberItem
      key={member}
      title={title}
      style={{ paddingHorizontal: 0 }}
      value={entry[member]}
      unit={unit}
      error={index === 0 && exceedsLimit(goods, entry) ? errorHint : undefined}
      formatter={[PrecisionLimitFormatter(isChineseMedicine ? 2 : 0), LengthLimitingTextInputFormatter(8)]}
      onChanged={(count) => {
        // The entry is changed before `onChanged` runs, so the callback already finds the new
        // count in it.
        entry[member] = count;
        onChanged();
      }}
    />
  ));
}
