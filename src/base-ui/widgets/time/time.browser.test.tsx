/*
 * Drives the time widgets in a browser through the texts and labels that a user sees. Before each
 * test a navigator with one time tag is drawn afresh, and where a dialog's result matters, its
 * promise is awaited only after the taps that settle it. Months passed to `Date` count from zero,
 * so 4 is May.
 */
import { View } from "@host";
import { draw, pause } from "@testing/draw";
import { tap, tapLabel } from "@testing/user";
import { beforeEach, expect, test } from "vitest";
import { page } from "vitest/browser";
import { KIVNavigator } from "../../navigator/kiv-navigator";
import { Range } from "../../utils/collections";
import { CalendarType, KivCalendar } from "./kiv-calendar";
import { TherapyTimePickerDialog } from "./therapy-time-picker-dialog";
import { KivTimeRangeView } from "./time-fields";

/**
 * Not emptied between tests. The last test compares the whole array, which works because no other
 * test taps the tag.
 */
const told: Range<Date>[] = [];
const at = (hour: number, minute: number) => new Date(2026, 4, 3, hour, minute);

beforeEach(() => {
  const tag = <KivTimeRangeView enable date={new Range(at(9, 0), at(9, 30))} onChange={(range) => told.push(range)} />;
  draw(<KIVNavigator initialRoute={{ page: <View>{tag}</View> }} />);
});

test("free time up to midnight can be booked", async () => {
  const timeRangeList = [
    { start: "22:00", end: "22:30", available: false, timeOfDay: "下午" },
    { start: "22:30", end: "23:00", available: true, timeOfDay: "晚上" },
    { start: "23:00", end: "23:30", available: true, timeOfDay: "晚上" },
    { start: "23:30", end: "00:00", available: true, timeOfDay: "晚上" },
  ];
  const chosen = TherapyTimePickerDialog.show({ timeRangeList, serviceTime: 60 });
  // The first four taps must not settle the dialog: 22:00 is taken, and 23:30 leaves just 30 of
  // the 60 minutes before midnight.
  for (const text of ["确定", "22:00", "23:30", "确定", "23:00"]) await tap(text);
  await expect.element(page.getByText("23:00-00:00")).toBeVisible();
  await tap("确定");
  const { date, timeOfDay } = (await chosen)!;
  expect(timeOfDay).toBe("晚上");
  expect(date.start).toEqual(new Date(new Date().setHours(23, 0, 0, 0)));
  // Hour 24 rolls over to 00:00 of the next day, so the end lies after the start.
  expect(date.end).toEqual(new Date(new Date().setHours(24, 0, 0, 0)));
});

test("a calendar with bounds in two months shows only these, and a period can reach from one into the other", async () => {
  const [minDate, maxDate] = [new Date(2024, 11, 5), new Date(2025, 0, 10)];
  const options = { type: CalendarType.range, minDate, maxDate, showAllDate: false } as const;
  const chosen = KivCalendar.show(options);
  await expect.element(page.getByText("2025年1月")).toBeVisible();
  await tapLabel("下个月");
  // One day past `maxDate`, so this tap must not become an end of the period.
  await tapLabel("2025-01-11");
  await tapLabel("2025-01-03");
  await tapLabel("上个月");
  await expect.element(page.getByText("2024年12月")).toBeVisible();
  await tapLabel("上个月");
  await tapLabel("2024-12-30");
  await tap("确定");
  // The later day was tapped first, yet the range must run from the earlier one.
  expect(await chosen).toEqual(new Range(new Date(2024, 11, 30), new Date(2025, 0, 3)));
});

test("a calendar for a single day closes when one is tapped, and shows it when opened again", async () => {
  const year = new Date().getFullYear() + 1;
  const minDate = new Date(year, 4, 3);
  const chosen = KivCalendar.show({ minDate });
  await tapLabel(`${year}-05-04`);
  expect(await chosen).toEqual(new Date(year, 4, 4));
  void KivCalendar.show({ minDate, initialDate: new Date(year, 7, 9, 12) });
  await expect.element(page.getByText(`${year}年8月`)).toBeVisible();
});

test("a tag shows a time range and reports a new one", async () => {
  await tap("09:00-09:30");
  // the wheels turn to their first rows a moment after the sheet has opened
  await pause(500);
  // The last match belongs to the end time: the expected range keeps its start at 09:00.
  await page.getByText("09:45", { exact: true }).last().click();
  await tap("确定");
  await expect.poll(() => told).toEqual([new Range(at(9, 0), at(9, 45))]);
});
