import { DefaultRegistrationTimeOptions } from "@/registration/data/schedule-records";
import { clockOf, minutesOf } from "@/registration/data/time-segments";

/** The length of a visit if the clinic hasn't set one. */
const usualMinutes = 30;
const [opening, closing] = [6 * 60, 23 * 60];

export interface ReserveTime {
  /** "HH:mm" */
  start: string;
  end: string;
}

const minutesAt = (time: Date): number => time.getHours() * 60 + time.getMinutes();

/** No visit goes on after 23:00. */
const getReserveEndTime = (start: string, minutes: number): string =>
  clockOf(Math.min((minutesOf(start) ?? closing) + minutes, closing));

/** The time that a patient who is here now gets: from the next quarter of an hour on. */
export function handleReserveTimeRange(now = new Date(), minutes = usualMinutes): ReserveTime {
  const start = clockOf(Math.min(Math.max(Math.ceil(minutesAt(now) / 15) * 15, opening), closing));
  return { start, end: getReserveEndTime(start, minutes) };
}

/** Starts at the first of a doctor's free times; without any, as soon as possible. */
export function getReserveTime([start]: readonly string[], minutes = usualMinutes): ReserveTime {
  return start ? { start, end: getReserveEndTime(start, minutes) } : handleReserveTimeRange(new Date(), minutes);
}

export const handleRegistrationTimeOfDay = (now = new Date()): string | undefined =>
  DefaultRegistrationTimeOptions.find(({ range }) => clockOf(minutesAt(now)) < range.end!)?.timeOfDay;
