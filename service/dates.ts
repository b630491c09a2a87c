import { endOfDay, format, intervalToDuration, isValid, parse, startOfDay } from "date-fns";

// Points in time go out as Dates, which JSON writes in UTC. A day is a text of its own.

/** "yyyy-MM-dd" */
export const toDay = (date: Date) => format(date, "yyyy-MM-dd");

/** The first moment of the day that a client names, by "yyyy-MM-dd" or by a point in time. Nothing for a day that doesn't exist. */
export function fromDay(text: string | undefined): Date | undefined {
  if (!text) return undefined;
  const date = text.length > 10 ? new Date(text) : parse(text, "yyyy-MM-dd", new Date(0));
  return isValid(date) ? startOfDay(date) : undefined;
}

/** Whether a moment lies within two days, both included. An absent day is no limit. */
export function isWithin(date: Date, firstDay: string | undefined, lastDay: string | undefined): boolean {
  const first = fromDay(firstDay);
  const last = fromDay(lastDay);
  return (!first || date >= first) && (!last || date <= endOfDay(last));
}

/** In whole years, months and days, as the client's records have it. */
export function ageOn(date: Date, birthday: string): { year: number; month: number; day: number } {
  const { years = 0, months = 0, days = 0 } = intervalToDuration({ start: fromDay(birthday)!, end: date });
  return { year: years, month: months, day: days };
}

/** Minutes since midnight of "HH:mm"; "24:00" ends the day. Nothing for what is no time of day. */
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
