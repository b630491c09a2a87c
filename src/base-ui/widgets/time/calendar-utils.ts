import { TimeUtils } from "@/common-base-module/time-utils";

export interface DayCell {
  date: Date;
  /** false for days of the months before and after, which fill the grid */
  isToMonth: boolean;
  isToday: boolean;
  /** Whether the day lies within the bounds. */
  enabled: boolean;
}

/** Six weeks, enough for any month, so that the grid always has the same height. */
const cellCount = 6 * 7;

export class CalendarUtils {
  /** The days in the grid of a month; weeks begin on Sunday. */
  static getMouthDayList(firstDay: Date, { min, max }: { min?: Date | undefined; max?: Date | undefined }): DayCell[] {
    const [year, month, weekday] = [firstDay.getFullYear(), firstDay.getMonth(), firstDay.getDay()];
    const today = TimeUtils.getTodayStart().getTime();
    return Array.from({ length: cellCount }, (_, index) => {
      const date = new Date(year, month, 1 - weekday + index);
      return {
        date,
        isToMonth: date.getMonth() === month,
        isToday: date.getTime() === today,
        enabled: !(min && date < min) && !(max && date > max),
      };
    });
  }
}
