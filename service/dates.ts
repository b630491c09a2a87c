import { endOfDay, format, intervalToDuration, isValid, parse, startOfDay } from "date-fns";

// Points in time are sent as Dates, which JSON writes in UTC. Days are sent as text.

/** "yyyy-MM-dd" */
export const toDay = (date: Date) => format(date, "yyyy-MM-dd");

/** The start of a day, given as "yyyy-MM-dd" or as a point in time. Undefined if there is no such day. */
export function fromDay(text: string | undefined): Date | undefined {
  if (!text) return undefined;
  const date = text.length > 10 ? new Date(text) : parse(text, "yyyy-MM-dd", new Date(0));
  return isValid(date) ? startOfDay(date) : undefined;
}

/** Whether a moment lies between two days, both included. A missing day means no limit. */
export function isWithin(date: Date, firstDay: string | undefined, lastDay: string | undefined): boolean {
  const first = fromDay(firstDay);
  const last = fromDay(lastDay);
  return (!first || date >= first) && (!last || date <= endOfDay(last));
}

/** The age in whole years, months and days, as the client's records expect it. */
export function ageOn(date: Date, birthday: string): { year: number; month: number; day: number } {
  const { years = 0, months = 0, days = 0 } = intervalToDuration({ start: fromDay(birthday)!, end: date });
  return { year: years, month: months, day: days };
}

/** Converts "HH:mm" to minutes since midnight; "24:00" is the end of the day. Undefined if it isn't a time. */
export function minutesOf(time: unknown): number | undefined {
  const [, hours, minutes] = /^([01]\d|2[0-4]):([0-5]\d)$/.exec(String(time)) ?? [];
  const sum = Number(hours) * 60 + Number(minutes);
  return sum <= 24 * 60 ? sum : undefined;
}

/** "HH:mm" */
export const timeOf = (minutes: number): string =>
  [Math.floor(minutes / 60), minutes % 60].map((part) => String(part).padStart(2, "0")).join(":");

/** "HH:mm" of a moment */
export const timeOn = (date: Date): string => timeOf(date.getHours() * 60 + date.getMinutes());
