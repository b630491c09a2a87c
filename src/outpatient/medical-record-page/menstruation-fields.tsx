/*
 * Renders the rows for menstrual data and reports each edit as a partial change that holds just
 * the touched property. Nothing is stored here: values come in through `value` and leave through
 * `onChange`, so the parent has to merge the change and render again with the result. Ages and
 * ranges share one numeric input, in which an empty text and zero both mean that no number is
 * given. The date row takes no text but opens a picker.
 */
import { View } from "@host";
import { isValid } from "date-fns";
import type { ReactNode } from "react";
import { TimePicker } from "@/base-ui/pickers/time-picker";
import { PrecisionLimitFormatter } from "@/base-ui/text-input/formatters";
import { KivTextInput } from "@/base-ui/text-input/kiv-text-input";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { TimeUtils } from "@/common-base-module/time-utils";
import type { ObstetricalHistory } from "@/data/medical-record/record-parts";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";

interface FieldRowProps {
  label: string;
  /**
   * Without a unit the cell stays blank but keeps its width, so the fields of all rows line up.
   */
  unit?: string;
  children: ReactNode;
}

const FieldRow = ({ label, unit, children }: FieldRowProps): ReactNode => (
  <View style={{ ...KIVStyles.rowAlignCenter, gap: Sizes.dp8, height: Sizes.dp48, marginHorizontal: Sizes.dp16 }}>
    <KivText style={[TextStyles.t16NT1, KIVStyles.flex1]}>{label}</KivText>
    {children}
    <KivText style={[TextStyles.t16NT2, { width: Sizes.dp20 }]}>{unit ?? ""}</KivText>
  </View>
);

interface CountFieldProps {
  label: string;
  count: number | undefined;
  onChange: (count: number | undefined) => void;
}

/**
 * Turns digits into a count and back. "28" reports 28 and "05" reports 5, while "", "0" and text
 * that is no number report undefined, because `Number(text)` is then 0 or NaN. The display follows
 * the same rule: a count of 0 or undefined shows an empty field. Two characters at most keep
 * counts below 100.
 */
const CountField = ({ label, count, onChange }: CountFieldProps): ReactNode => (
  <KivTextInput
    accessibilityLabel={label}
    keyboardType="numeric"
    textAlign="center"
    maxLength={2}
    formatter={PrecisionLimitFormatter(0)}
    value={count ? String(count) : ""}
    onChangeText={(text) => onChange(Number(text) || undefined)}
    style={{
      ...TextStyles.t16NT1,
      width: Sizes.dp56,
      height: Sizes.dp32,
      borderRadius: Sizes.dp4,
      backgroundColor: Colors.whiteSmoke,
    }}
  />
);

interface RangeFieldProps {
  label: string;
  /**
   * Lower and upper bound, in this order. Either may be missing, as may the whole array.
   */
  range: readonly (number | undefined)[] | undefined;
  /**
   * Gets both places at each edit, the untouched one as it was: with [5, 7], typing 8 into the
   * second field gives [5, 8]. With no range yet, typing 5 into the first gives [5, undefined].
   */
  onChange: (range: number[]) => void;
}

/** Two fields for a range. One number is enough if it never varies. */
const RangeField = ({ label, range = [], onChange }: RangeFieldProps): ReactNode => {
  // A range of one number, such as [5], fills the first field and leaves the second empty.
  const [from, to] = range;
  return (
    <>
      <CountField label={`${label}最少`} count={from} onChange={(count) => onChange([count, to] as number[])} />
      <KivText style={TextStyles.t16NT2}>~</KivText>
      <CountField label={`${label}最多`} count={to} onChange={(count) => onChange([from, count] as number[])} />
    </>
  );
};

interface MenstruationFieldsProps {
  value: ObstetricalHistory;
  onChange: (change: Partial<ObstetricalHistory>) => void;
}

export const MenstruationFields = ({ value, onChange }: MenstruationFieldsProps): ReactNode => {
  // Starts the picker at the stored date, or at today if there is none, and reports the choice as
  // formatted text, the form in which the entry holds it.
  const chooseDate = async (): Promise<void> => {
    const today = new Date();
    // what was typed needn't be a date
    const last = new Date(value.menopauseDate ?? today);
    // A text such as "上月" makes an Invalid Date, so the picker then opens at today. Today is also
    // the latest date on offer, since a period that has begun can't lie in the future.
    const date = await TimePicker.show(isValid(last) ? last : today, { maxDate: today });
    // Without a chosen date nothing is reported, and the stored one stays.
    if (date) onChange({ menopauseDate: TimeUtils.formatDate(date) });
  };
  return (
    <View style={{ paddingVertical: Sizes.dp8 }}>
      <FieldRow label="初潮年龄" unit="岁">
        <CountField
          label="初潮年龄"
          count={value.menophaniaAge}
          onChange={(menophaniaAge) => onChange({ menophaniaAge })}
        />
      </FieldRow>
      <FieldRow label="行经天数" unit="天">
        <RangeField
          label="行经天数"
          range={value.menstruationDays}
          onChange={(menstruationDays) => onChange({ menstruationDays })}
        />
      </FieldRow>
      <FieldRow label="月经周期" unit="天">
        <RangeField
          label="月经周期"
          range={value.menstrualCycle}
          onChange={(menstrualCycle) => onChange({ menstrualCycle })}
        />
      </FieldRow>
      <KivView onClick={chooseDate}>
        <FieldRow label="末次月经日期">
          <KivText style={value.menopauseDate ? TextStyles.t16NT1 : TextStyles.t16NT4}>
            {value.menopauseDate ?? "请选择"}
          </KivText>
        </FieldRow>
      </KivView>
      <FieldRow label="绝经年龄" unit="岁">
        <CountField
          label="绝经年龄"
          count={value.menopauseAge}
          onChange={(menopauseAge) => onChange({ menopauseAge })}
        />
      </FieldRow>
    </View>
  );
};
