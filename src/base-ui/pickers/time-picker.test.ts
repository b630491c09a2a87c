/*
 * Checks how the day picker limits its choice, without drawing it. A subclass sets the year or
 * month as a turned wheel would, has the lists adjusted, and exposes the chosen date and the first
 * and last entries of the month and day lists for comparison.
 */
import { expect, test } from "vitest";
import { TimePicker, type TimePickerProps } from "./time-picker";

class Turned extends TimePicker {
  constructor(props: TimePickerProps, turn: { year?: number; month?: number } = {}) {
    super(props);
    this._year = turn.year ?? this._year;
    this._month = turn.month ?? this._month;
    // Has to follow the assignments above, since the days that exist depend on the year and month.
    this._adjustSelectList(false);
  }

  get date() {
    return [this._year, this._month, this._day];
  }
  get months() {
    return [this.monthsList[0], this.monthsList.at(-1)];
  }
  get days() {
    return [this.daysList[0], this.daysList.at(-1)];
  }
}

/**
 * Takes months from 1, like the picker's `_month`, so the expected arrays can be read as ordinary
 * dates.
 */
const day = (year: number, month: number, date: number) => new Date(year, month - 1, date);

test("when a month or year is turned to where the day doesn't exist, the last existing day is chosen", () => {
  const leapDay = { initialDate: day(2024, 2, 29) };
  expect(new Turned(leapDay).days).toEqual([1, 29]);
  expect(new Turned(leapDay, { year: 2023 }).date).toEqual([2023, 2, 28]);
  expect(new Turned({ initialDate: day(2024, 3, 31) }, { month: 4 }).date).toEqual([2024, 4, 30]);
});

// Columns: name, bounds, initial date, then the expected date, month limits and day limits. With
// 20 May 2024 as the last day, 31 May becomes 20 May and the lists end at 5 and 20; December 2023
// keeps all 12 months and 31 days.
test.each([
  ["the last month", { maxDate: day(2024, 5, 20) }, day(2024, 5, 31), [2024, 5, 20], [1, 5], [1, 20]],
  ["a month before the last", { maxDate: day(2024, 5, 20) }, day(2024, 4, 30), [2024, 4, 30], [1, 5], [1, 30]],
  ["a year before the last", { maxDate: day(2024, 5, 20) }, day(2023, 12, 31), [2023, 12, 31], [1, 12], [1, 31]],
  ["the first month", { minDate: day(2024, 3, 10) }, day(2024, 3, 1), [2024, 3, 10], [3, 12], [10, 31]],
  ["a year before the first", { minDate: day(2024, 3, 10) }, day(2020, 1, 1), [2024, 3, 10], [3, 12], [10, 31]],
  [
    "one month between both bounds",
    { minDate: day(2024, 3, 10), maxDate: day(2024, 3, 12) },
    day(2024, 3, 11),
    [2024, 3, 11],
    [3, 3],
    [10, 12],
  ],
])("bounds: %s", (_name, bounds, initialDate, date, months, days) => {
  const picker = new Turned({ ...bounds, initialDate });
  expect([picker.date, picker.months, picker.days]).toEqual([date, months, days]);
});
