/*
 * Checks the two calculations behind the board: how overlapping bookings share a column's width,
 * and how many rows each part of the day takes. Worked examples fix the exact places, and a
 * thousand generated days check the rules that must hold for any layout.
 */
import { expect, test } from "vitest";
import type { RegistrationKanbanDailyEmployeeList } from "../data/board-records";
import { layoutDayEvents } from "./day-event-layout";
import { partsOfDay } from "./parts-of-day";

test("bookings that overlap stand side by side, and take what room there is", () => {
  // In minutes. A overlaps B, C and D, and three columns are needed at 560. D starts at 585, when
  // B and C are over, so it gets columns 2 and 3. The last one starts at 620, just as D ends;
  // touching isn't overlapping, so it has the full width.
  const events = [
    { id: "A", start: 540, end: 600 },
    { id: "B", start: 550, end: 570 },
    { id: "C", start: 560, end: 580 },
    { id: "D", start: 585, end: 620 },
    { id: "alone", start: 620, end: 640 },
  ];
  const places = layoutDayEvents(events).map(({ id, _column, _columnSpan, _columnCnt }) => [
    ...[id, _column, _columnSpan, _columnCnt],
  ]);
  expect(places).toEqual([
    ["A", 1, 1, 3],
    ["B", 2, 1, 3],
    ["C", 3, 1, 3],
    ["D", 2, 2, 3],
    ["alone", 1, 1, 1],
  ]);
});

test("a wide booking shares its room with the one to its left", () => {
  // Five bookings start together and fill five columns. At 570 only the first, until 600, is still
  // there. The two later ones overlap each other and split the four free columns: 2 and 3, then 4
  // and 5.
  const crowd = [600, 560, 550, 548, 545].map((end) => ({ start: 540, end }));
  const events = [...crowd, { start: 570, end: 620 }, { start: 580, end: 610 }];
  const before = structuredClone(events);
  expect(layoutDayEvents(events).slice(-2)).toMatchObject([
    { _column: 2, _columnSpan: 2 },
    { _column: 4, _columnSpan: 2 },
  ]);
  // The layout must leave the bookings it is given unchanged.
  expect(events).toEqual(before);
});

test("however crowded a day is, no booking covers another or leaves the board", () => {
  // A fixed seed gives the same days in each run, so a failure can be repeated. The first step is
  // 7 * 48271 = 337897, and 337897 % 16 = 9, so the first day has 3 + 9 = 12 bookings.
  let seed = 7;
  const random = (below: number) => {
    seed = (seed * 48271) % 2147483647;
    return seed % below;
  };
  for (let day = 0; day < 1000; day++) {
    const starts = Array.from({ length: 3 + random(16) }, () => random(16) * 15);
    const placed = layoutDayEvents(starts.map((start) => ({ start, end: start + 15 * (1 + random(6)) })));
    const misplaced = placed.filter((one) => {
      // The first column to the right of the booking. Columns count from 1, so with three columns
      // it may be 4 at most.
      const right = one._column + one._columnSpan;
      // Looks only for others that begin within this booking's columns. That is enough, because
      // every booking is checked in turn and an overlapping pair is found from the one further
      // left.
      const isCovered = (other: typeof one) =>
        other !== one &&
        other.start < one.end &&
        one.start < other.end &&
        one._column <= other._column &&
        other._column < right;
      return one._column < 1 || one._columnSpan < 1 || right > one._columnCnt + 1 || placed.some(isCovered);
    });
    expect(misplaced).toHaveLength(0);
  }
});

test("parts of the day are as high as the fullest column, in the order of the day", () => {
  const day = (...parts: [timeOfDay: string, start: string, places: number][]) =>
    ({
      scheduleDetails: parts.map(([timeOfDay, start, places]) => ({ timeOfDay, start, cells: Array(places).fill({}) })),
    }) as unknown as RegistrationKanbanDailyEmployeeList;
  // The afternoon comes first in the input but second in the result. The morning has 6 rows from 0
  // and the afternoon starts at 7, so one row lies between them.
  expect(partsOfDay([day(["下午", "14:00", 2]), day(["上午", "08:00", 6], ["下午", "13:30", 3])])).toEqual([
    { timeOfDay: "上午", top: 0, rows: 6 },
    { timeOfDay: "下午", top: 7, rows: 4 },
  ]);
  // two departments in one morning, so there is a second row with a name
  expect(partsOfDay([day(["上午", "08:00", 3], ["上午", "10:00", 4])])).toEqual([
    { timeOfDay: "上午", top: 0, rows: 8 },
  ]);
});
