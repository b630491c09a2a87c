export interface TimeSegment {
  /** "HH:mm" */
  timeFrom: string;
  timeTo: string;
  /** begins on the hour */
  seg: boolean;
  title: string;
}

/** Minutes since midnight; nothing of what is no clock time. */
export function minutesOf(clock: string | undefined): number | undefined {
  const [, hour, minute] = /^(\d{1,2}):(\d{2})/.exec(clock ?? "") ?? [];
  return hour === undefined ? undefined : Number(hour) * 60 + Number(minute);
}

export const clockOf = (minutes: number): string =>
  [Math.floor(minutes / 60), minutes % 60].map((part) => String(part).padStart(2, "0")).join(":");

/** The rows of a time axis. The last one may end after `end`. */
export function timeSeg(start = "09:00", end = "14:00", step = 15): TimeSegment[] {
  const first = minutesOf(start) ?? 0;
  const count = Math.ceil(((minutesOf(end) ?? 0) - first) / step);
  return Array.from({ length: Math.max(count, 0) }, (_, index) => {
    const from = first + index * step;
    const hour = Math.floor(from / 60);
    return {
      ...{ timeFrom: clockOf(from), timeTo: clockOf(from + step), seg: from % 60 === 0 },
      title: `${hour < 12 ? "上午" : "下午"}${hour}点`,
    };
  });
}
