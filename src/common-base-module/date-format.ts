const shortTokens: [RegExp, (date: Date) => number][] = [
  [/M+/, (date) => date.getMonth() + 1],
  [/d+/, (date) => date.getDate()],
  [/H+/, (date) => date.getHours()],
  [/m+/, (date) => date.getMinutes()],
  [/s+/, (date) => date.getSeconds()],
  [/q+/, (date) => Math.floor((date.getMonth() + 3) / 3)],
];

/**
 * Formats a date by a pattern such as "yyyy-MM-dd HH:mm:ss"; `q` is the quarter, `S` the milliseconds. Only the first
 * run of each letter is replaced.
 */
export function formatDateTokens(date: Date, pattern: string): string {
  let text = pattern.replace(/y+/, (run) => {
    const year = String(date.getFullYear());
    return run.length < 4 ? year.slice(-run.length) : year;
  });
  for (const [token, partOf] of shortTokens) {
    text = text.replace(token, (run) => String(partOf(date)).padStart(run.length > 1 ? 2 : 1, "0"));
  }
  return text.replace("S", () => String(date.getMilliseconds()));
}
