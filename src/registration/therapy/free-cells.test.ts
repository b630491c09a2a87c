/*
 * Checks at which cells of a day a therapy can begin, and which cells it then occupies.
 */
import { expect, test } from "vitest";
import { FreeCells } from "./free-cells";

const cell = (reserveStart: string, reserveEnd: string, isAvailable = 1) => ({ reserveStart, reserveEnd, isAvailable });
/**
 * Three obstacles: a booked cell at 10:00, a break from 11:30 to 13:30, and a limit of 30 minutes
 * at 14:00.
 */
const shiftCells = [
  cell("09:00", "09:30"),
  cell("09:30", "10:00"),
  cell("10:00", "10:30", 0),
  cell("10:30", "11:00"),
  cell("11:00", "11:30"),
  cell("13:30", "14:00"),
  { ...cell("14:00", "14:30"), serviceMaxMinutes: 30 },
  cell("14:30", "15:00"),
];

// The limit at 14:00 binds only therapies that begin there, so 90 minutes from 13:30 still fit.
test.each([
  [30, ["09:00", "09:30", "10:30", "11:00", "13:30", "14:00", "14:30"]],
  [60, ["09:00", "10:30", "13:30"]],
  [90, ["13:30"]],
  [120, []],
])("a therapy of %i minutes begins where it fits", (minutes, starts) => {
  const day = new FreeCells({ shiftCells });
  const fitting = shiftCells.filter((one) => day.canStartAt(one, minutes));
  expect(fitting.map(({ reserveStart }) => reserveStart)).toEqual(starts);
});

test("a therapy books every cell that it overlaps", () => {
  const taken = new FreeCells({ shiftCells }).takenFrom(shiftCells[0]!, 45);
  expect(taken.map(({ reserveEnd }) => reserveEnd)).toEqual(["09:30", "10:00"]);
});
