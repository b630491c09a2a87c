/*
 * Writes texts to the browser's console, with the method that fits their level.
 */
import type { HostModule } from "./module";

const DEBUG = 1;
const INFO = 2;
const WARNING = 3;
export const ERROR = 4;

let threshold = DEBUG;

export function setLogLevel(level: number): void {
  threshold = level;
}

export function writeLog(level: number, text: string): void {
  // The threshold itself is still written: at 3, warnings and errors appear, and level 2 is
  // dropped.
  if (level < threshold) return;
  if (level <= DEBUG) console.debug(text);
  else if (level === INFO) console.info(text);
  else if (level === WARNING) console.warn(text);
  else console.error(text);
}

export const log: HostModule = {
  write: ({ level, text }: { level: number; text: string }) => writeLog(level, text),
};
