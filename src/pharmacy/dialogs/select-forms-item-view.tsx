/*
 * Draws one prescription as a row to tick, with a second row for the collection time if the parent
 * passes `onChangeTime`. No state is kept here: a tap calls back with the form and the wanted
 * value, and the parent answers with new props. `memo` compares those props by identity, so a
 * change inside `form` alone doesn't draw the row again.
 */
import { View } from "@host";
import { memo, type ReactNode } from "react";
import { FullTimePicker } from "@/base-ui/pickers/full-time-picker";
import { RightArrowView } from "@/base-ui/views/icon-font";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { TimeUtils } from "@/common-base-module/time-utils";
import { joinTexts } from "@/outpatient/data/medicine/usage-text";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { ChargeCheckMark } from "@/views/charge/charge-medicine-list-item";
import type { DispensingForm } from "../data/dispensing-form";
import { herbsOf } from "../sheet/page/line-facts";

interface Props {
  form: DispensingForm;
  title: string;
  /** passed separately from the form, because the form is changed in place */
  takeMedicationTime: string | undefined;
  isChosen: boolean;
  /**
   * Takes the tap handler from the prescription's row. The row for the collection time doesn't
   * look at it and can still be changed.
   */
  isLocked: boolean;
  /** the amount of work, as a text */
  summary?: string | undefined;
  /**
   * Gets the wanted state, not the present one: a tap on a chosen prescription passes false.
   */
  onChange(form: DispensingForm, isChosen: boolean): void;
  onChangeTime?: ((form: DispensingForm, time: Date) => void) | undefined;
}

/** A prescription that can pass a step, with its medicines. */
export const SelectFormsItemView = memo(function SelectFormsItemView(props: Props): ReactNode {
  const { form, title, takeMedicationTime, isChosen, isLocked, summary, onChange, onChangeTime } = props;
  const medicines = herbsOf(form).map(({ displayName }) => displayName);
  return (
    <View style={{ ...KIVStyles.bottomLine, paddingVertical: Sizes.dp8 }}>
      <KivView
        airTestKey={title}
        style={{ flexDirection: "row", gap: Sizes.dp12, paddingVertical: Sizes.dp3 }}
        onClick={isLocked ? undefined : () => onChange(form, !isChosen)}
      >
        <View style={{ marginTop: Sizes.dp1 }}>
          <ChargeCheckMark isChecked={isChosen} isLocked={isLocked} />
        </View>
        <View style={{ flex: 1 }}>
          <View style={{ flexDirection: "row", alignItems: "baseline", gap: Sizes.dp8 }}>
            <KivText style={TextStyles.t16NT1}>{title}</KivText>
            <KivText style={TextStyles.t14NT3}>
              {joinTexts([
                form.isChinesePrescription && `${form.remainingDoseCount ?? 1}剂`,
                form.processName,
                summary,
              ])}
            </KivText>
          </View>
          <KivText style={TextStyles.t14NT2} numberOfLines={2}>
            {medicines.join("、")}
          </KivText>
        </View>
      </KivView>
      {onChangeTime && (
        <PickUpTime
          time={TimeUtils.formatTimeForDateParse(takeMedicationTime)}
          onChange={(time) => onChangeTime(form, time)}
        />
      )}
    </View>
  );
});

/** Asks when a prescription can be collected. Once that is set, day and time can be changed separately. */
function PickUpTime({ time, onChange }: { time: Date | undefined; onChange(time: Date): void }): ReactNode {
  // `showYYYY` has three cases: undefined while no time is set, true from the cell with the day,
  // and false from the cell with the hours and minutes.
  const choose = async (showYYYY?: boolean) => {
    const chosen = await FullTimePicker.show(time, { showYYYY });
    // Without a result from the picker, the time stays as it was.
    if (chosen) onChange(chosen);
  };
  // Stays undefined without a time, which makes the cell below show the prompt in the hint style.
  // Today is shown as a word, another day as a date such as 2024-05-09.
  const day = time && (TimeUtils.isToday(time) ? "今天" : time.format("yyyy-MM-dd"));
  return (
    <View style={{ ...KIVStyles.rowAlignCenter, paddingLeft: Sizes.dp32 }}>
      <KivText style={[TextStyles.t16NT2, { flex: 1 }]}>取药时间</KivText>
      <Cell text={day ?? "选择日期"} isHint={!day} onClick={() => void choose(time && true)} />
      {time && <Cell text={time.format("HH:mm")} onClick={() => void choose(false)} />}
      <RightArrowView />
    </View>
  );
}

/**
 * The text is also the test key, so the key changes with the chosen day or time.
 */
const Cell = ({ text, isHint, onClick }: { text: string; isHint?: boolean; onClick(): void }): ReactNode => (
  <KivView
    airTestKey={text}
    style={{ ...KIVStyles.rowAlignCenter, height: Sizes.dp44, paddingHorizontal: Sizes.dp8 }}
    onClick={onClick}
  >
    <KivText style={isHint ? TextStyles.t16NT4 : TextStyles.t16NT1}>{text}</KivText>
  </KivView>
);
