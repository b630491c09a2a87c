import { endOfDay, format, isValid, parse, startOfDay } from "date-fns";

// Points in time go out as Dates, which JSON writes in UTC. A day is a text of its own.

/** "yyyy-MM-dd" */
export const toDay = (date: Date) => format(date, "yyyy-MM-dd");

/** The first moment of a "yyyy-MM-dd" (a time behind it is ignored); nothing for anything else, 30 February included. */
export function fromDay(text: string | undefined): Date | undefined {
  const date = parse(text?.slice(0, 10) ?? "", "yyyy-MM-dd", new Date(0));
  return isValid(date) ? date : undefined;
}

/** Whether a moment lies within two days, both included. An absent day is no limit. */
export function isWithin(date: Date, firstDay: string | undefined, lastDay: string | undefined): boolean {
  const first = fromDay(firstDay);
  const last = fromDay(lastDay);
  return (!first || date >= startOfDay(first)) && (!last || date <= endOfDay(last));
}
