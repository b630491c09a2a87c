import type { RegistrationKanbanDailyEmployeeList, ScheduleDetailDepartment } from "../data/board-records";
import { minutesOf } from "./time-segments";

/** A part of the day as it stands in all columns, in rows. */
export interface PartOfDay {
  timeOfDay: string;
  /** the first row, counted over the whole board; each part has a row for its department before them */
  top: number;
  rows: number;
}

/** A part of the day is never lower. */
const leastRows = 4;

export const partIn = (
  { scheduleDetails = [] }: RegistrationKanbanDailyEmployeeList,
  timeOfDay: string,
): ScheduleDetailDepartment | undefined => scheduleDetails.find((one) => one.timeOfDay === timeOfDay);

/** As high as the fullest column needs them, in the order of the day. */
export function partsOfDay(employees: readonly RegistrationKanbanDailyEmployeeList[]): PartOfDay[] {
  const parts = new Map<string, { start: number; rows: number }>();
  for (const { timeOfDay = "", start, cells = [] } of employees.flatMap((one) => one.scheduleDetails ?? [])) {
    const { start: earliest, rows } = parts.get(timeOfDay) ?? { start: Number.POSITIVE_INFINITY, rows: leastRows };
    const begins = minutesOf(start ?? cells[0]?.start) ?? earliest;
    parts.set(timeOfDay, { start: Math.min(earliest, begins), rows: Math.max(rows, cells.length) });
  }
  let top = 0;
  return [...parts]
    .sort(([, one], [, other]) => one.start - other.start)
    .map(([timeOfDay, { rows }]) => {
      const part = { timeOfDay, top, rows };
      top += rows + 1;
      return part;
    });
}
