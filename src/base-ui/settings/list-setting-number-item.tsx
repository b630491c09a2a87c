/*
 * Shows a number with its unit in a settings row and reports edits to the owner. The number
 * travels as text inside the input: value goes in through String, and each change comes back
 * through typedNumber. The row keeps no state of its own, so the owner has to pass the new number,
 * unit and messages back as props.
 */
import { View } from "@host";
import type { ReactNode, Ref } from "react";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { NumberKeyboardBuilder } from "../keyboards/number-keyboard";
import { CustomInput, type CustomInputProps } from "../text-input/custom-input";
import { typedNumber } from "../text-input/typed-number";
import { pxToDp } from "../utils/ui-utils";
import { KivText } from "../views/kiv-text";
import { ListSettingItem, type ListSettingItemProps } from "./list-setting-item";

export interface ListSettingNumberItemProps
  extends Pick<ListSettingItemProps, "title" | "starTitle" | "bottomLine" | "style">,
    Pick<CustomInputProps, "unit" | "formatter" | "placeholder"> {
  value: number | undefined;
  /** why the number is wrong */
  error?: string | undefined;
  /** a note on an unusual number, which is still accepted */
  warning?: string | undefined;
  /** The units that the keyboard offers. */
  unitList?: string[] | undefined;
  /**
   * Called from the number keyboard. The owner must hand the new unit back as `unit`, because the
   * row doesn't remember it.
   */
  onChangeUnit?: ((unit: string) => void) | undefined;
  /** called with each change; undefined for an empty input */
  onChanged: (value: number | undefined) => void;
  /**
   * Runs when the input loses focus. It carries no number, so the owner has to use the last one
   * given to onChanged.
   */
  onEndEditing?: (() => void) | undefined;
  inputRef?: Ref<CustomInput> | undefined;
}

/** A row with a number input at its end. */
export function ListSettingNumberItem(props: ListSettingNumberItemProps): ReactNode {
  const { value, unit, unitList, error, warning, formatter, placeholder, onChanged, onChangeUnit, onEndEditing } =
    props;
  // An error hides the warning: with both set, just the error text is drawn, in R2, and the input
  // is flagged with error but not with warring. The checks are for undefined, so an empty string
  // still counts as a message.
  const hint = error ?? warning;
  return (
    <ListSettingItem
      title={props.title}
      starTitle={props.starTitle}
      bottomLine={props.bottomLine}
      style={props.style}
      contentStyle={{ paddingVertical: 0 }}
      contentBuilder={() => (
        <View style={{ ...KIVStyles.rowAlignCenter, justifyContent: "flex-end", gap: Sizes.dp12 }}>
          {hint !== undefined && (
            <KivText style={TextStyles.t14NT1.copyWith({ color: error === undefined ? Colors.Y2 : Colors.R2 })}>
              {hint}
            </KivText>
          )}
          <CustomInput
            ref={props.inputRef}
            value={value === undefined ? "" : String(value)}
            unit={unit}
            placeholder={placeholder}
            error={error !== undefined}
            warring={hint !== undefined && error === undefined}
            formatter={formatter}
            customKeyboardBuilder={new NumberKeyboardBuilder({ selectUnit: unit, unitList, onChangeUnit })}
            style={{ width: pxToDp(112) }}
            onChange={(text) => onChanged(typedNumber(text))}
            onBlur={onEndEditing}
          />
        </View>
      )}
    />
  );
}
