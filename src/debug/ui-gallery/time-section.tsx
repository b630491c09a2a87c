/*
 * Shows the controls for dates and times: wheels, calendars, fields within the page and the dialog
 * for therapy times. The wheels and calendars open without a starting value, and their results are
 * dropped. Two of the fields keep their value in a Kept; the last two have none and show the look
 * without enable and with an error border. The therapy dialog gets a generated day.
 */
import type { ReactNode } from "react";
import { AgePicker } from "@/base-ui/pickers/age-picker";
import { FullTimePicker } from "@/base-ui/pickers/full-time-picker";
import { RangePicker } from "@/base-ui/pickers/range-picker";
import { TimePicker } from "@/base-ui/pickers/time-picker";
import type { Range } from "@/base-ui/utils/collections";
import { StringUtils } from "@/base-ui/utils/string-utils";
import { CalendarType, KivCalendar } from "@/base-ui/widgets/time/kiv-calendar";
import { TherapyTimePickerDialog } from "@/base-ui/widgets/time/therapy-time-picker-dialog";
import { KivTimeRangeView, SingleTimeDialog } from "@/base-ui/widgets/time/time-fields";
import { Kept, Opener, Sample } from "./sample";

/**
 * Counts half hours from midnight: 19 gives hour 9 and a remainder, so it ends in 30. The modulo
 * turns 48 into hour 0, which the last slot of therapistDay needs for its end.
 */
const clock = (halfHours: number) =>
  `${StringUtils.numberWithFillZero(Math.floor(halfHours / 2) % 24)}:${halfHours % 2 ? "30" : "00"}`;

/** The half hours from nine to midnight, two of them taken. */
const therapistDay = Array.from({ length: 30 }, (_, index) => ({
  start: clock(index + 18),
  end: clock(index + 19),
  available: index !== 4 && index !== 11,
  timeOfDay: index < 6 ? "上午" : index < 18 ? "下午" : "晚上",
}));

/**
 * In therapistDay the taken slots are index 4 (11:00) and 11 (14:30), and the part of the day
 * changes at index 6 (12:00) and 18 (18:00). SingleTimeDialog reports hour and minutes apart, so
 * they are joined into the one object that Kept stores.
 */
export const TimeSection = (): ReactNode => (
  <>
    <Sample label="滚轮">
      <Opener text="日期" open={() => TimePicker.show()} />
      <Opener text="日期和时间" open={() => FullTimePicker.show()} />
      <Opener text="日期范围" open={() => RangePicker.show()} />
      <Opener text="年龄" open={() => AgePicker.show()} />
    </Sample>
    <Sample label="日历">
      <Opener text="一天" open={() => KivCalendar.show()} />
      <Opener text="多天" open={() => KivCalendar.show({ type: CalendarType.multiple })} />
      <Opener text="一段时间" open={() => KivCalendar.show({ type: CalendarType.range })} />
    </Sample>
    <Sample label="时间">
      <Kept value={{ hour: "08", minutes: "30" }}>
        {({ hour, minutes }, keep) => (
          <SingleTimeDialog
            enable
            hourTime={hour}
            minutesTime={minutes}
            onChange={(newHour, newMinutes) => keep({ hour: newHour, minutes: newMinutes })}
          />
        )}
      </Kept>
      <Kept<Range<Date> | undefined> value={undefined}>
        {(date, keep) => <KivTimeRangeView enable emptyContent="选择时段" date={date} onChange={keep} />}
      </Kept>
      <KivTimeRangeView />
      <KivTimeRangeView enable showErrorBorder />
    </Sample>
    <Sample label="预约">
      <Opener
        text="理疗时间"
        open={() => TherapyTimePickerDialog.show({ timeRangeList: therapistDay, serviceTime: 60 })}
      />
    </Sample>
  </>
);
