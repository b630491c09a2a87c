/** Minutes since midnight; undefined if the text isn't a time. */
export function minutesOf(clock: string | undefined): number | undefined {
  const [, hour, minute] = /^(\d{1,2}):(\d{2})/.exec(clock ?? "") ?? [];
  return hour === undefined ? undefined : Number(hour) * 60 + Number(minute);
}

export const clockOf = (minutes: number): string =>
  [Math.floor(minutes / 60), minutes % 60].map((part) => String(part).padStart(2, "0")).join(":");

/** The rows of a time axis, by the minutes at which they begin. The last one may end after `end`. */
export const timeSeg = (start: number, end: number, step: number): number[] =>
  Array.from({ length: Math.max(Math.ceil((end - start) / step), 0) }, (_, index) => start + index * step);

export function hourTitle(minutes: number): string {
  const hour = Math.floor(minutes / 60);
  return `${hour < 12 ? "上午" : "下午"}${hour}点`;
}
