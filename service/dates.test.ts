/*
 * Checks how days and moments convert; the expected values hold when the process runs in UTC+8.
 */
import { expect, test } from "vitest";
import { fromDay, isWithin, toDay } from "./dates";

test("a day reaches from its first to its last moment in the clinic's time zone", () => {
  // This is 23:59:59.999 local time, the last millisecond of 5 March.
  const lateEvening = new Date("2024-03-05T15:59:59.999Z");
  const afterMidnight = new Date("2024-03-05T16:00:00Z");
  expect([lateEvening, afterMidnight].map((date) => isWithin(date, "2024-03-05", "2024-03-05"))).toEqual([true, false]);
  expect(isWithin(lateEvening, undefined, undefined)).toBe(true);
  expect(toDay(fromDay("2024-03-05T20:00:00.000Z")!)).toBe("2024-03-06");
  expect(fromDay("2024-02-30")).toBeUndefined();
});
