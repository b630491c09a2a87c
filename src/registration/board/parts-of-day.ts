import type { RegistrationKanbanDailyEmployeeList, ScheduleDetailDepartment } from "../data/board-records";
import { minutesOf } from "../data/time-segments";

/** The rows that a part of the day has in all columns. */
export interface PartOfDay {
  timeOfDay: string;
  /** its first row on the board; before the places there is a row for the department */
  top: number;
  rows: number;
}

/** The lowest number of rows for a part of the day. */
const leastRows = 4;

/** The doctor's departments in a part of the day; there may be several. */
export const partsIn = (
  { scheduleDetails = [] }: RegistrationKanbanDailyEmployeeList,
  timeOfDay: string,
): ScheduleDetailDepartment[] => scheduleDetails.filter((one) => (one.timeOfDay ?? "") === timeOfDay);

/** The doctor's rows in a part of the day: undefined for the row with the department's name, then its places. */
export const rowsIn = (employee: RegistrationKanbanDailyEmployeeList, timeOfDay: string) =>
  partsIn(employee, timeOfDay).flatMap(({ cells = [] }) => [undefined, ...cells]);

/** The parts of the day in their order. Each is as high as its fullest column. */
export function partsOfDay(employees: readonly RegistrationKanbanDailyEmployeeList[]): PartOfDay[] {
  const parts = new Map<string, { start: number; rows: number }>();
  for (const employee of employees)
    for (const { timeOfDay = "", start, cells = [] } of employee.scheduleDetails ?? []) {
      const { start: earliest, rows } = parts.get(timeOfDay) ?? { start: Number.POSITIVE_INFINITY, rows: leastRows };
      const begins = minutesOf(start ?? cells[0]?.start) ?? earliest;
      parts.set(timeOfDay, {
        start: Math.min(earliest, begins),
        rows: Math.max(rows, rowsIn(employee, timeOfDay).length - 1),
      });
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
