/*
 * Turns a count into editable text and reports each edit as a number. It holds no count itself, so
 * the parent has to pass the new one back in.
 */
import type { ReactNode } from "react";
import { NumberKeyboardBuilder } from "@/base-ui/keyboards/number-keyboard";
import { CustomInput } from "@/base-ui/text-input/custom-input";
import { MinMaxLimitFormat, PrecisionLimitFormatter } from "@/base-ui/text-input/formatters";
import { pxToDp } from "@/base-ui/utils/ui-utils";

interface Props {
  /**
   * 0 is shown as an empty field, which leaves room for the placeholder.
   */
  count: number;
  /**
   * The upper limit for typing; the lower one is 0.
   */
  most: number;
  unit: string;
  decimals?: number | undefined;
  /** 0 when it was emptied */
  onChange(count: number): void;
}

/** So much of a line. */
export const CountInput = ({ count, most, unit, decimals = 2, onChange }: Props): ReactNode => (
  <CustomInput
    value={count ? String(count) : ""}
    unit={unit}
    placeholder="数量"
    selectTextOnFocus
    customKeyboardBuilder={new NumberKeyboardBuilder()}
    formatter={[PrecisionLimitFormatter(decimals), MinMaxLimitFormat(0, most)]}
    style={{ width: pxToDp(88) }}
    onChange={(text) => onChange(Number(text))}
  />
);
