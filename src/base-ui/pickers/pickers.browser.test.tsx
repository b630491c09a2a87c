/*
 * Opens the range, day-and-time and age pickers in a browser page, taps the texts they show and
 * checks what each sheet answers. Every test holds the promise from `show` while it taps and
 * awaits it only once the sheet has been closed, because it doesn't settle before that.
 */
import { View } from "@host";
import { draw } from "@testing/draw";
import { goBack, tap } from "@testing/user";
import { beforeEach, expect, test } from "vitest";
import { page } from "vitest/browser";
import { KIVNavigator } from "../navigator/kiv-navigator";
import { Age } from "../utils/age";
import { Range } from "../utils/collections";
import { AgePicker } from "./age-picker";
import { FullTimePicker } from "./full-time-picker";
import { RangePicker } from "./range-picker";

/**
 * `Date` counts months from 0, so 4 is May; without a time the result is midnight.
 */
const may = (date: number, hour = 0, minute = 0) => new Date(2026, 4, date, hour, minute);

beforeEach(() => {
  draw(<KIVNavigator initialRoute={{ page: <View /> }} />);
});

test("a date range needs both ends, and keeps them in order", async () => {
  const given = new Range(may(10));
  const chosen = RangePicker.show(given, new Range(may(2), may(12)));
  await tap("确定");
  await expect.element(page.getByText("请选择结束时间")).toBeVisible();
  await tap("结束时间");
  await tap("11日");
  await expect.element(page.getByText("2026-05-11")).toBeVisible();
  await tap("2026-05-10");
  // The start moves to the 12th and so passes the end on the 11th, which is pulled along: both
  // ends become the 12th.
  await tap("12日");
  await tap("确定");
  expect(await chosen).toEqual(new Range(may(12), may(12)));
  expect(given).toEqual(new Range(may(10)));
});

test("looking at a range without turning a wheel leaves it unchanged", async () => {
  const given = new Range(may(10), may(11));
  const left = RangePicker.show(given);
  // This moves the start in the picker's own copy, so after cancelling `given` must still begin on
  // the 10th.
  await tap("9日");
  await tap("取消");
  expect(await left).toBeUndefined();
  expect(given).toEqual(new Range(may(10), may(11)));
});

test("a day and a time are chosen, never later than the last minute allowed", async () => {
  const chosen = FullTimePicker.show(may(10, 9, 30), { maxDate: may(11, 8, 15) });
  await tap("11日");
  // 09:30 on the 11th would be past the limit, so the time to tap is expected to have become
  // 08:15.
  await tap("08:15");
  await tap("14");
  await tap("确定");
  expect(await chosen).toEqual(may(11, 8, 14));
});

test("the age picker begins at forty, or at the known age", async () => {
  const unknown = AgePicker.show();
  await tap("确定");
  expect(await unknown).toEqual(new Age(40, 0, 0));
  const baby = AgePicker.show(new Age(0, 3));
  await tap("4个月");
  await tap("确定");
  expect(await baby).toEqual(new Age(0, 4, 0));
  const left = AgePicker.show();
  await goBack();
  expect(await left).toBeUndefined();
});
