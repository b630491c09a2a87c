/*
 * Checks at which cells a service may start and which cells it then occupies, using generated
 * schedules of half hours. Several cases reach the end of the day, where the clock returns to
 * "00:00" although the time goes on.
 */
import { expect, test } from "vitest";
import { canStartAt, cellsTaken, freeRanges, type TimeCell } from "./free-time";

/** Consecutive half hours; those in `taken` aren't free. */
function halfHours(from: number, to: number, ...taken: string[]): TimeCell[] {
  // Counts half hours from midnight: 17 gives "08:30", and 48 wraps around to "00:00".
  const clock = (half: number) => `${String(Math.floor(half / 2) % 24).padStart(2, "0")}:${half % 2 ? "30" : "00"}`;
  return Array.from({ length: (to - from) * 2 }, (_, index) => {
    const half = from * 2 + index;
    return { start: clock(half), end: clock(half + 1), available: !taken.includes(clock(half)) };
  });
}

const starts = (cells: TimeCell[], serviceTime: number) =>
  cells.filter((cell) => canStartAt(cell, serviceTime, freeRanges(cells))).map((cell) => cell.start);

// With "09:30" taken, the free times are 08:00 to 09:30 and 10:00 to 11:00. An hour from 09:00
// would end at 10:00, past the first of them, so 09:00 is missing.
test.each([
  ["the end of the shift", halfHours(8, 10), 60, ["08:00", "08:30", "09:00"]],
  ["a taken cell", halfHours(8, 11, "09:30"), 60, ["08:00", "08:30", "10:00"]],
  ["a gap between shifts", [...halfHours(8, 9), ...halfHours(10, 11)], 60, ["08:00", "10:00"]],
  ["midnight", halfHours(22, 24), 60, ["22:00", "22:30", "23:00"]],
  ["nothing, from midnight on", halfHours(0, 2), 90, ["00:00", "00:30"]],
])("a service ends before %s", (_name, cells, serviceTime, expected) => {
  expect(starts(cells, serviceTime)).toEqual(expected);
});

test("a service occupies every cell that it overlaps, but none at the other end of the day", () => {
  const cells = halfHours(9, 24);
  const taken = (first: string, minutes: number) =>
    cellsTaken(cells, cells.find((cell) => cell.start === first)!, minutes).map((cell) => cell.start);
  expect(taken("09:00", 60)).toEqual(["09:00", "09:30"]);
  // 45 minutes end at 09:45, within the second cell, which is then occupied as a whole.
  expect(taken("09:00", 45)).toEqual(["09:00", "09:30"]);
  expect(taken("23:00", 60)).toEqual(["23:00", "23:30"]);
});
