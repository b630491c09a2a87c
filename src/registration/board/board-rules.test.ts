import { expect, test } from "vitest";
import type { RegistrationKanbanDailyEmployeeList } from "../data/board-records";
import { layoutDayEvents } from "./day-event-layout";
import { partsOfDay } from "./parts-of-day";

test("bookings that overlap stand side by side, and take what room there is", () => {
  const events = [
    { id: "A", start: 540, end: 600 },
    { id: "B", start: 550, end: 570 },
    { id: "C", start: 560, end: 580 },
    { id: "D", start: 585, end: 620 },
    { id: "alone", start: 620, end: 640 },
  ];
  const places = layoutDayEvents(events).map(({ id, column, columnSpan, columnCount }) => [
    ...[id, column, columnSpan, columnCount],
  ]);
  expect(places).toEqual([
    ["A", 1, 1, 3],
    ["B", 2, 1, 3],
    ["C", 3, 1, 3],
    ["D", 2, 2, 3],
    ["alone", 1, 1, 1],
  ]);
});

test("parts of the day are as high as the fullest column, in the order of the day", () => {
  const day = (...parts: [timeOfDay: string, start: string, places: number][]) =>
    ({
      scheduleDetails: parts.map(([timeOfDay, start, places]) => ({ timeOfDay, start, cells: Array(places).fill({}) })),
    }) as unknown as RegistrationKanbanDailyEmployeeList;
  expect(partsOfDay([day(["下午", "14:00", 2]), day(["上午", "08:00", 6], ["下午", "13:30", 3])])).toEqual([
    { timeOfDay: "上午", top: 0, rows: 6 },
    { timeOfDay: "下午", top: 7, rows: 4 },
  ]);
});
