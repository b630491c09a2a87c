/*
 * Checks the texts, bounds, ages and spans that `TimeUtils` gives, against a clock stopped at
 * 10:30 on Sunday, 31 March 2024. That day ends both a week and a month, so slips in counting
 * either show up. Expected times are local, and some hold only where local time is UTC+8.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { DifferenceDate, TimeUtils } from "./time-utils";

/**
 * With "T" and no offset the text is read as local time. A day alone would be read as UTC, so
 * callers give a time too.
 */
const at = (text: string) => new Date(text.replace(" ", "T"));
const shown = (date: Date) => TimeUtils.formatDate(date, "yyyy-MM-dd HH:mm:ss");
const setNow = (text: string) => vi.setSystemTime(at(text));

beforeEach(() => {
  vi.useFakeTimers();
  setNow("2024-03-31 10:30:00");
});
afterEach(() => {
  vi.useRealTimers();
});

test("dates go out as days; without one there is nothing to send", () => {
  expect(TimeUtils.formatDate(at("2024-03-05 09:07:03"))).toBe("2024-03-05");
  expect(TimeUtils.formatDate("2024-03-05T09:07:03+0800", "HH:mm")).toBe("09:07");
  expect(TimeUtils.formatDate(undefined)).toBeUndefined();
  expect(TimeUtils.formatDate("soon")).toBeUndefined();
});

test.each([
  ["2024-04-02 00:00:00", "后天 00:00"],
  ["2024-04-01 23:59:00", "明天 23:59"],
  ["2024-03-31 08:00:00", "今天 08:00"],
  ["2024-03-30 08:00:00", "昨天 08:00"],
  ["2024-03-29 23:59:59", "前天 23:59"],
  ["2024-03-28 08:00:00", "2024-03-28 08:00"],
])("%s is %s", (date, text) => {
  // Calendar days count, not hours: 23:59:59 on 29 March is only 34.5 hours ago and yet the day
  // before yesterday.
  expect(TimeUtils.formatDatetimeAsRecent(at(date))).toBe(text);
});

test('the recent form leaves out the year, the time or "今天" when asked to', () => {
  expect(TimeUtils.formatDatetimeAsRecent(at("2024-03-21 08:00"), { year: false, time: false })).toBe("03-21");
  expect(TimeUtils.formatDatetimeAsRecent(at("2024-03-31 08:00"), { today_zh: false })).toBe(" 08:00");
  expect(TimeUtils.formatDateTimeAsThreeDays(at("2024-03-31 08:00"))).toBe("08:00");
  expect(TimeUtils.formatDateTimeAsThreeDays(at("2024-03-30 08:00"), { time: false })).toBe("昨天");
  expect(TimeUtils.formatDatetimeAsRecent(null)).toBe("");
});

test("parts of a day and days of a week", () => {
  expect(TimeUtils.formatDatetimeInOneDay(at("2024-03-31 12:30"))).toBe("上午 12:30");
  expect(TimeUtils.formatDatetimeInOneDay(at("2024-03-31 13:00"), false)).toBe("下午");
  expect([TimeUtils.getDayOfWeek(new Date()), TimeUtils.getDayOfWeek(at("2024-04-06 08:00"))]).toEqual([
    "星期日",
    "星期六",
  ]);
  const days = ["2024-03-30 23:00", "2024-03-31 23:00", "2024-04-01 01:00", "2024-04-02 01:00"];
  expect(days.map((day) => TimeUtils.getDayOfWeekRecent(at(day)))).toEqual(["周六", "今天", "明天", "周二"]);
});

test("durations", () => {
  expect(TimeUtils.formatDuration(90_000)).toBe("0小时2分");
  // 59.5 minutes round to 60, which isn't carried over into the hours.
  expect(TimeUtils.formatDuration(3_570_000)).toBe("0小时60分");
  expect(TimeUtils.formatDuration(3_600_000, true, true, true)).toBe("1小时");
  expect(TimeUtils.formatDuration(Number.NaN, true, true, true)).toBe("");
  expect(TimeUtils.formatDuration(90_000, false, false, false, true)).toBe("00:01:30");
  expect(TimeUtils.formatDuration(360_000_000, false)).toBe("100:00");
});

test("parseTime shortens near days and reads seconds", () => {
  expect(TimeUtils.parseTime()).toBe("");
  expect(TimeUtils.parseTime(new Date(), "y-m-d")).toBe("今天");
  expect(TimeUtils.parseTime(at("2024-01-02 08:00"), "y-m-d")).toBe("01-02");
  expect(TimeUtils.parseTime(at("2023-01-02 08:05"))).toBe("2023-01-02 08:05:00");
  expect(TimeUtils.parseTime(new Date(), "h:i", true)).toBe("10:30");
  expect(TimeUtils.parseTime("2023-03-05", "y-m-d")).toBe("2023-03-05");
  // Digits alone are seconds since 1970: 1672617900 is 00:05 UTC, which is 08:05 at UTC+8.
  expect(TimeUtils.parseTime("1672617900", "y-m-d h:i")).toBe("2023-01-02 08:05");
});

test("bounds of weeks, months and years", () => {
  // Weeks begin on Monday, so this Sunday still belongs to the week of 25 March.
  expect(shown(TimeUtils.getThisWeekFirstDay())).toBe("2024-03-25 00:00:00");
  expect(shown(TimeUtils.getThisWeekFirstDay(at("2024-04-01 08:00")))).toBe("2024-04-01 00:00:00");
  // Merely lowering the month would give 31 February, which `Date` turns into 2 March.
  expect(shown(TimeUtils.getLastMonthFirstDay())).toBe("2024-02-01 00:00:00");
  expect(shown(TimeUtils.getLastMonthEndDay())).toBe("2024-02-29 23:59:59");
  expect(shown(TimeUtils.getThisMonthEndDay())).toBe("2024-03-31 23:59:59");
  expect(shown(TimeUtils.getNextMonthFirstDay(at("2024-12-31 08:00")))).toBe("2025-01-01 00:00:00");
  expect(shown(TimeUtils.getLastYearEndDay())).toBe("2023-12-31 23:59:59");
  expect(shown(TimeUtils.getRecentMonthsFirstDay(480))).toBe("1984-03-01 00:00:00");
  expect(shown(TimeUtils.tomorrow())).toBe("2024-04-01 10:30:00");
  expect([1900, 2000, 2024].map((year) => TimeUtils.getMaxDaysOfMonth(year, 2))).toEqual([28, 29, 29]);
  expect(() => TimeUtils.getMaxDaysOfMonth(2024, 13)).toThrow("月份只能[1-12]，不能为:13");
});

test.each([
  ["2020-01-15", "2024-03-10", [4, 1, 24]],
  ["2020-01-15", "2024-03-15", [4, 2, 0]],
  ["2023-12-20", "2024-01-10", [0, 0, 21]],
  ["2023-12-31", "2024-03-01", [0, 2, 0]],
])("born on %s, on %s", (birthday, today, age) => {
  // On 10 March the second month isn't full yet: one month leads to 15 February, and 24 days
  // follow in a leap year. From 31 December to 1 March two months and no days are expected,
  // although February has no 31st.
  const { year, month, day } = TimeUtils.birthday2age(birthday, at(`${today} 08:00`))!;
  expect([year, month, day]).toEqual(age);
});

test("an age leads back to a birthday", () => {
  expect(shown(TimeUtils.age2birthday({ year: 4, month: 1, day: 2 }))).toBe("2020-02-29 10:30:00");
  // The result fits a count of at most 11 months and 30 days: 11 months back is April 2023, and 31
  // minus 30 is its 1st.
  expect(shown(TimeUtils.age2birthday({ month: 20, day: 40 }))).toBe("2023-04-01 10:30:00");
  expect(TimeUtils.birthday2age(undefined)).toBeUndefined();
});

test("spans of time", () => {
  const instant = new DifferenceDate(-1);
  // -1 is rounded down to a whole day but gives 0 seconds, so the units don't round alike.
  expect([instant.inDays, instant.inSeconds]).toEqual([-1, 0]);
  // Midnight UTC is 08:00 at UTC+8, 25 hours before 09:00 on the next day.
  expect(TimeUtils.difference("2024-03-01T00:00:00Z", at("2024-03-02 09:00")).inHours).toBe(25);
  expect(TimeUtils.difference(undefined, new Date()).differenceTime).toBe(0);
  // "08:30" is 8 × 60 + 30; "8" has no colon and gives 0, not 480.
  expect(["08:30", "8", "a:b", undefined].map(TimeUtils.strTime2MinuteUnit)).toEqual([510, 0, 0, 0]);
});

test("limits count calendar days", () => {
  const saturdayNight = at("2024-03-30 23:59");
  // Two minutes across midnight count as a day, nearly 24 hours within one don't.
  expect(TimeUtils.currentDateOutLimit(saturdayNight, at("2024-03-31 00:01"), 1)).toBe(true);
  expect(TimeUtils.currentDateOutLimit(at("2024-03-31 00:01"), at("2024-03-31 23:59"), 1)).toBe(false);
  expect(TimeUtils.calculateDaysByTimePeriod(saturdayNight)).toBe(1);
  // 517 days between the dates pass, 549 don't.
  expect(TimeUtils.validateExpirationTime("2024-01-01", "2025-06-01")).toBe(true);
  expect(TimeUtils.validateExpirationTime("2024-01-01", "2025-07-03")).toBe(false);
  expect(TimeUtils.validateExpirationTime(undefined, "2025-07-03")).toBe(false);
});

test("the clock of another time zone", () => {
  // The result is a date whose local fields show the other zone's clock, 9 hours ahead of UTC.
  expect(shown(TimeUtils.Date2GMTByTimeZone(new Date("2024-03-05T00:00:00Z"), 9))).toBe("2024-03-05 09:00:00");
});
