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

/** A doctor may work in more than one department in a part of the day. */
export const partsIn = (
  { scheduleDetails = [] }: RegistrationKanbanDailyEmployeeList,
  timeOfDay: string,
): ScheduleDetailDepartment[] => scheduleDetails.filter((one) => (one.timeOfDay ?? "") === timeOfDay);

/** What stands in each row of a doctor's part of the day: nothing where a department's name does. */
export const rowsIn = (employee: RegistrationKanbanDailyEmployeeList, timeOfDay: string) =>
  partsIn(employee, timeOfDay).flatMap(({ cells = [] }) => [undefined, ...cells]);

/** As high as the fullest column needs them, in the order of the day. */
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
