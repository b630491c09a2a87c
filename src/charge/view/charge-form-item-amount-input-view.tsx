/*
 * Draws a charge line with its title, an amount field, the price and, while selected, a row of
 * actions. The parent owns the amount and the selection: typing and unit changes go out through
 * `onChange`, gaining the focus through `onFocus`, and the new values come back as props.
 * Selection runs both ways, since a tap focuses the field and `isFocused` set from outside does so
 * too. Leaving the field without an amount is reported separately, so that the parent can decide
 * what becomes of the line.
 */
import { View } from "@host";
import { type ReactNode, useEffect, useRef } from "react";
import { NumberKeyboardBuilder } from "@/base-ui/keyboards/number-keyboard";
import { CustomInput } from "@/base-ui/text-input/custom-input";
import { NumberOnlyFormatter, PrecisionLimitFormatter } from "@/base-ui/text-input/formatters";
import { KIVUtils } from "@/base-ui/utils/kiv-utils";
import { pxToDp } from "@/base-ui/utils/ui-utils";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { StatusTag } from "@/base-ui/views/status-mark";
import type { GoodsInfo } from "@/data/goods/goods-info";
import { countFormat } from "@/data/goods/quantities";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { MedicineTitle } from "@/views/medicine-title";

export interface RowAction {
  text: string;
  /** Whether the action can't be undone. */
  isDanger?: boolean;
  onClick(): void;
}

export interface ChargeFormItemAmountInputProps {
  name: string;
  spec?: string | undefined;
  /** marks a line that differs from the others */
  tag?: string | undefined;
  tagColor?: string | undefined;
  note?: string | undefined;
  /**
   * Undefined and 0 both show an empty field with the placeholder.
   */
  unitCount: number | undefined;
  unit: string;
  /** in which the goods are sold */
  units: string[];
  /** With it, only possible amounts can be entered. */
  goods?: GoodsInfo | undefined;
  price: number;
  /** Whether the line is selected: then its amount has the focus, and its actions are shown. */
  isFocused: boolean;
  /**
   * The texts serve as React keys, so they must differ within a line. The automatic margin of a
   * dangerous action pushes it, with those after it, to the right.
   */
  actions: RowAction[];
  /** shown between the row and its actions */
  children?: ReactNode;
  scrollName?: string | undefined;
  /**
   * Typing passes the count alone, or undefined for empty and 0; choosing a unit passes the
   * present count with the new unit.
   */
  onChange(unitCount: number | undefined, unit?: string): void;
  onFocus(): void;
  /** Called when the keyboard closes without an amount. `isNought`: the user has typed 0. */
  onLeftEmpty?(isNought: boolean): void;
  /** Called when the amount is confirmed on the keyboard. */
  onEnter?(): void;
}

const anyNumber = [NumberOnlyFormatter(), PrecisionLimitFormatter(2)];

/** A line whose amount is typed. */
export function ChargeFormItemAmountInputView(props: ChargeFormItemAmountInputProps): ReactNode {
  const { name, spec, tag, tagColor, note, price, isFocused, actions, children, scrollName } = props;
  const { unitCount, unit, units, onChange } = props;
  const input = useRef<CustomInput>(null);
  // Runs on mounting and when `isFocused` changes. After a tap the field already has the focus
  // when the parent sets `isFocused`, and the check keeps it from being focused a second time.
  // Losing the selection doesn't blur the field here.
  useEffect(() => {
    const field = input.current?._textInput;
    if (isFocused && !field?.focused) field?.focus();
  }, [isFocused]);
  const keyboard = new NumberKeyboardBuilder({
    selectUnit: unit,
    unitList: units,
    onChangeUnit: (chosen) => onChange(unitCount, chosen),
    onConfirm: props.onEnter,
  });
  return (
    <View scrollName={scrollName}>
      <View style={{ ...KIVStyles.rowAlignCenter, minHeight: Sizes.dp44, paddingVertical: Sizes.dp4, gap: Sizes.dp12 }}>
        <KivView style={{ flex: 1 }} onClick={() => input.current?._textInput?.focus()}>
          <MedicineTitle name={name} spec={spec}>
            {tag ? <StatusTag text={tag} color={tagColor} /> : null}
          </MedicineTitle>
          {note ? <KivText style={TextStyles.t14NT3}>{note}</KivText> : null}
        </KivView>
        <CustomInput
          ref={input}
          value={unitCount ? String(unitCount) : ""}
          unit={unit}
          placeholder="数量"
          selectTextOnFocus
          customKeyboardBuilder={keyboard}
          formatter={props.goods ? [countFormat({ unit, goods: props.goods })] : anyNumber}
          style={{ width: pxToDp(88) }}
          onFocus={props.onFocus}
          onChange={(text) => onChange(Number(text) || undefined)}
          onBlur={(text) => {
            // An empty text gives false, "0" or "0.00" gives true, and "5" makes no call. The text
            // decides and not `unitCount`, because `onChange` has already turned 0 into undefined,
            // which can't be told from an empty field.
            if (!Number(text)) props.onLeftEmpty?.(!!text);
          }}
        />
        <KivText style={[TextStyles.t16NT1, { minWidth: pxToDp(56), textAlign: "right" }]}>
          {KIVUtils.formatPrice(price)}
        </KivText>
      </View>
      {children}
      {isFocused && (
        <View style={{ ...KIVStyles.rowAlignCenter, height: Sizes.dp44, gap: Sizes.dp20 }}>
          {actions.map(({ text, isDanger, onClick }) => (
            <KivView
              key={text}
              style={{ ...KIVStyles.centerChild, height: Sizes.dp44, ...(isDanger && { marginLeft: "auto" }) }}
              onClick={onClick}
            >
              <KivText style={TextStyles.t14NM.copyWith({ color: isDanger ? Colors.R2 : Colors.mainColor })}>
                {text}
              </KivText>
            </KivView>
          ))}
        </View>
      )}
    </View>
  );
}
