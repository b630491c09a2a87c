/*
 * Draws a number field that translates between the count of a line and the typed text. A count of
 * 0 appears as an empty field, and an empty field is reported as 0, so the owner deals with
 * numbers only.
 */
import type { ReactNode } from "react";
import { NumberKeyboardBuilder } from "@/base-ui/keyboards/number-keyboard";
import { CustomInput } from "@/base-ui/text-input/custom-input";
import { MinMaxLimitFormat } from "@/base-ui/text-input/formatters";
import { typedNumber } from "@/base-ui/text-input/typed-number";
import { pxToDp } from "@/base-ui/utils/ui-utils";
import type { GoodsInfo } from "@/data/goods/goods-info";
import { countFormat } from "@/data/goods/quantities";

interface Props {
  count: number;
  /**
   * The upper limit of the entry, with 0 as the lower one. It also goes to countFormat as the held
   * quantity.
   */
  most: number;
  unit: string;
  /** Without it, only whole numbers can be entered. */
  goods?: GoodsInfo | undefined;
  /** 0 if the field is empty */
  onChange(count: number): void;
}

/** An input for the quantity of a line. */
export const CountInput = ({ count, most, unit, goods, onChange }: Props): ReactNode => (
  <CustomInput
    value={count ? String(count) : ""}
    unit={unit}
    placeholder="数量"
    selectTextOnFocus
    customKeyboardBuilder={new NumberKeyboardBuilder()}
    formatter={[countFormat({ goods, unit, held: most }), MinMaxLimitFormat(0, most)]}
    style={{ width: pxToDp(88) }}
    onChange={(text) => onChange(typedNumber(text) ?? 0)}
  />
);
