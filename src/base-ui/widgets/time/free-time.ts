import { Range } from "@/base-ui/utils/collections";
import { TimeUtils } from "@/common-base-module/time-utils";

/** A part of a schedule, from "HH:mm" to "HH:mm". */
export interface TimeCell {
  start: string;
  end: string;
  available: boolean;
}

const minutesOfDay = 24 * 60;

export const startMinute = (cell: Pick<TimeCell, "start">): number => TimeUtils.strTime2MinuteUnit(cell.start);

/** The minute of the day at which the cell ends; "00:00" means the following midnight. */
export const endMinute = (cell: Pick<TimeCell, "end">): number =>
  TimeUtils.strTime2MinuteUnit(cell.end) || minutesOfDay;

/** The free times of a day in minutes. Adjacent free cells are joined. */
export function freeRanges(cells: TimeCell[]): Range<number>[] {
  const ranges: Range<number>[] = [];
  for (const cell of cells) {
    if (!cell.available) continue;
    const last = ranges.at(-1);
    if (last?.end === startMinute(cell)) last.end = endMinute(cell);
    else ranges.push(new Range(startMinute(cell), endMinute(cell)));
  }
  return ranges;
}

/** Whether a service of `serviceTime` minutes that starts with this cell fits into the free time. */
export function canStartAt(cell: TimeCell, serviceTime: number, free: Range<number>[]): boolean {
  const start = startMinute(cell);
  return free.some((range) => range.start! <= start && start < range.end! && start + serviceTime <= range.end!);
}

/** The cells that a service occupies if it starts with `first`. */
export function cellsTaken<T extends TimeCell>(cells: T[], first: T, serviceTime: number): T[] {
  const start = startMinute(first);
  return cells.filter((cell) => startMinute(cell) >= start && startMinute(cell) < start + serviceTime);
}
