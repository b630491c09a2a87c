import { addMinutes, format, roundToNearestMinutes, set } from "date-fns";

/** What a visit takes when the clinic hasn't settled it. */
const usualMinutes = 30;
const [opening, closing] = [6, 23];

export interface ReserveTime {
  /** "HH:mm" */
  start: string;
  end: string;
}

/** The time that a patient who is here now gets: from the next quarter of an hour on. No visit goes on after 23:00. */
export function handleReserveTimeRange(now = new Date(), minutes = usualMinutes): ReserveTime {
  const at = (hours: number) => set(now, { hours, minutes: 0, seconds: 0, milliseconds: 0 });
  const next = roundToNearestMinutes(set(now, { seconds: 0, milliseconds: 0 }), {
    nearestTo: 15,
    roundingMethod: "ceil",
  });
  const within = (time: Date) => new Date(Math.min(Math.max(Number(time), Number(at(opening))), Number(at(closing))));
  const start = within(next);
  return { start: format(start, "HH:mm"), end: format(within(addMinutes(start, minutes)), "HH:mm") };
}
