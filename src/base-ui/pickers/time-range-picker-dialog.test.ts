/*
 * Checks that the time range sheet keeps its start before its end, both at the beginning and after
 * one end is turned. A subclass replaces one end and runs the same check as a turned wheel;
 * nothing is drawn, so the wheel refs are null and the scrolling is skipped.
 */
import { expect, test } from "vitest";
import { Range } from "../utils/collections";
import { TimeRangePickerDialog, type TimeRangePickerParams } from "./time-range-picker-dialog";

/**
 * Without a zone the string is read as local time, which the picker's rows use too.
 */
const at = (time: string) => new Date(`2026-05-03T${time}:00`);
const clocks = (range: Range<Date>) => [range.start, range.end].map((time) => time?.toTimeString().slice(0, 5));

class Turned extends TimeRangePickerDialog {
  constructor(params: TimeRangePickerParams, start?: string, end?: string) {
    super(params);
    // Takes the picker's own row object, as a wheel does.
    const pick = (time: string) => this.dataList[this.findTimeIndex(at(time))];
    if (start) this.date = new Range(pick(start), this.date.end);
    if (end) this.date = new Range(this.date.start, pick(end));
    this.checkRangeTime(!end);
  }
  get clocks() {
    return clocks(this.date);
  }
}

// 23:50 falls in the last row, 23:45, which can't be a start, so the start steps back to 23:30.
test.each([
  ["a start alone", { date: new Range(at("10:00"), at("10:00")) }, ["10:00", "10:15"]],
  ["the range chosen before", { date: new Range(at("10:00"), at("11:00")), special: true }, ["10:00", "11:00"]],
  ["a time between two rows", { date: new Range(at("10:07"), at("10:07")), special: true }, ["10:00", "10:15"]],
  ["the last time of the day", { date: new Range(at("23:50"), at("23:50")) }, ["23:30", "23:45"]],
])("begins with %s", (_name, params, expected) => {
  expect(new Turned(params).clocks).toEqual(expected);
});

test("turning one end past the other moves the other one too", () => {
  const params = { date: new Range(at("10:00"), at("11:00")), special: true };
  expect(new Turned(params, "12:00").clocks).toEqual(["12:00", "12:15"]);
  expect(new Turned(params, "23:45").clocks).toEqual(["23:30", "23:45"]);
  expect(new Turned(params, undefined, "09:30").clocks).toEqual(["09:15", "09:30"]);
  // No row comes before 00:00, so the start stays there and the end moves to 00:15.
  expect(new Turned(params, undefined, "00:00").clocks).toEqual(["00:00", "00:15"]);
});
