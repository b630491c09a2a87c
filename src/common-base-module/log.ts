import { host } from "@host";
import { Subject } from "rxjs";
import { formatDateTokens } from "./date-format";

/** Keep these numbers: the host's logger gets them as they are. */
export enum LogLevel {
  DEBUG = 1,
  INFO = 2,
  WARNING = 3,
  ERROR = 4,
}

const MAX_KEPT_LINES = 1000;

export class LogUtils {
  /** emits each line that is kept, for views that show the log live */
  static readonly keptLine = new Subject<string>();
  private static level = LogLevel.WARNING;
  private static keepRecent = false;
  private static lines: string[] = [];

  static d(...args: unknown[]): void {
    LogUtils.write(LogLevel.DEBUG, args);
  }

  static i(...args: unknown[]): void {
    LogUtils.write(LogLevel.INFO, args);
  }

  static w(...args: unknown[]): void {
    LogUtils.write(LogLevel.WARNING, args);
  }

  static e(...args: unknown[]): void {
    LogUtils.write(LogLevel.ERROR, args);
  }

  static setLogLevel(level: LogLevel, keepRecentLog = false): void {
    LogUtils.level = level;
    LogUtils.keepRecent = keepRecentLog;
  }

  /** Ask this first when a line's text is costly to make. */
  static isLogged(level: LogLevel): boolean {
    return level >= LogUtils.level;
  }

  static get keepsRecentLog(): boolean {
    return LogUtils.keepRecent;
  }

  /** oldest first */
  static get allLogs(): readonly string[] {
    return LogUtils.lines;
  }

  static dumpLogs(): string {
    return LogUtils.lines.join("\n");
  }

  static clearAllLogs(): void {
    LogUtils.lines = [];
  }

  private static write(level: LogLevel, args: unknown[]): void {
    if (!LogUtils.isLogged(level)) return;
    const text = args.map(textOf).join(" ");
    // a failing logger must not disturb the code that logs
    host.call("Log", "write", { level, text }).catch(() => {});
    if (!LogUtils.keepRecent) return;
    // The developer's log page cuts lines at ", " and " = ": neither may stand before the message.
    const line = `${formatDateTokens(new Date(), "yyyy-MM-dd HH:mm:ss")} ${LogLevel[level][0]} ${text}`;
    LogUtils.lines.push(line);
    if (LogUtils.lines.length > MAX_KEPT_LINES) LogUtils.lines.shift();
    LogUtils.keptLine.next(line);
  }
}

function textOf(value: unknown): string {
  if (typeof value === "string") return value;
  if (value instanceof Error) return value.stack ?? String(value);
  try {
    return JSON.stringify(value) ?? String(value);
  } catch {
    return String(value);
  }
}
