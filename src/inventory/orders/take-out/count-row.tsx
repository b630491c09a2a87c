/*
 * Lets a quantity be typed in each usable unit of a goods at once, with the inputs side by side in
 * a settings row. The quantities are held by the caller: the inputs show `counts`, and an edit
 * goes up through `onChanged` as an object with a single member. The caller has to merge it into
 * its counts, because replacing them would lose the quantity in the other unit.
 */
import { View } from "@host";
import type { ReactNode, Ref } from "react";
import { NumberKeyboardBuilder } from "@/base-ui/keyboards/number-keyboard";
import { ListSettingItem, type ListSettingItemProps } from "@/base-ui/settings/list-setting-item";
import { CustomInput } from "@/base-ui/text-input/custom-input";
import { typedNumber } from "@/base-ui/text-input/typed-number";
import { pxToDp } from "@/base-ui/utils/ui-utils";
import { KivText } from "@/base-ui/views/kiv-text";
import type { GoodsInfo } from "@/data/goods/goods-info";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { stockCountFormat } from "../../data/stock-count-format";
import { type Counts, isPackageUnit } from "./take-out-rules";

interface Props extends Pick<ListSettingItemProps, "style" | "bottomLine"> {
  title: string;
  goods: GoodsInfo;
  counts: Counts;
  error: string | undefined;
  /** the ref for the first input */
  inputRef?: Ref<CustomInput>;
  /** called with the changed quantity only */
  onChanged: (counts: Counts) => void;
}

/** An input for each unit of a goods. */
export function CountRow({ goods, counts, error, inputRef, onChanged, ...row }: Props): ReactNode {
  // The unit decides which member an input edits: with the units 盒 and 片, typing 3 for 片 reports
  // `{ pieceCount: 3 }`. Chinese medicine goes into `pieceCount` even if its package unit has the
  // same name. An undefined count leaves the input empty, while 0 is shown as 0.
  const inputs = goods.canUseUnits.map((unit, index) => {
    const member = isPackageUnit(goods, unit) ? "packageCount" : "pieceCount";
    return (
      <CustomInput
        key={unit}
        ref={index === 0 ? inputRef : undefined}
        value={counts[member] === undefined ? "" : String(counts[member])}
        unit={unit}
        placeholder={unit}
        error={!!error}
        formatter={stockCountFormat(goods, unit)}
        customKeyboardBuilder={new NumberKeyboardBuilder()}
        style={{ width: pxToDp(112) }}
        onChange={(text) => onChanged({ [member]: typedNumber(text) })}
      />
    );
  });
  return (
    <ListSettingItem
      {...row}
      contentStyle={{ alignItems: "flex-end", gap: Sizes.dp4, paddingVertical: Sizes.dp6 }}
      contentBuilder={() => (
        <>
          <View style={{ ...KIVStyles.rowAlignCenter, gap: Sizes.dp8 }}>{inputs}</View>
          {!!error && <KivText style={TextStyles.t14NR2}>{error}</KivText>}
        </>
      )}
    />
  );
}
