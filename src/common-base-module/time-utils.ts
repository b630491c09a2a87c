import { Age } from "@/base-ui/utils/age";
import { KIVUtils } from "@/base-ui/utils/kiv-utils";
import { formatDateTokens } from "./date-format";
import { fromJsonToDate } from "./json-mapper";

const minuteMs = 60_000;
const hourMs = 60 * minuteMs;
const dayMs = 24 * hourMs;

/** A date, or what the service and stored records hold in its place. */
export type DateLike = Date | string | number | null | undefined;

interface RecentDateOptions {
  /** the year in front of days further away */
  year?: boolean;
  time?: boolean;
  /** "今天" for today; without it today is told by the time alone */
  today_zh?: boolean;
}

interface DateFields {
  year: number;
  /** from 0 */
  month: number;
  date: number;
  hour?: number;
  minute?: number;
  second?: number;
  millSeconds?: number;
}

/** A span of time; each view is the whole span in its unit. */
export class DifferenceDate {
  constructor(readonly differenceTime: number) {}

  get inDays(): number {
    return Math.floor(this.differenceTime / dayMs);
  }

  get inHours(): number {
    return Math.floor(this.differenceTime / hourMs);
  }

  get inMinutes(): number {
    return Math.floor(this.differenceTime / minuteMs);
  }

  get inSeconds(): number {
    // rounding a short negative span gives -0
    return Math.round(this.differenceTime / 1000) || 0;
  }

  get inMillisecond(): number {
    return Math.round(this.differenceTime);
  }
}

export class TimeUtils {
  /** in milliseconds */
  static readonly ONE_A_HALF_YEAR = 1.5 * 365 * dayMs;

  /** The counts of a weekly report with the labels in front of them. */
  static readonly WeeksCountRecordKey = [
    { key: "mondayCount", keyStr: "周一" },
    { key: "tuesdayCount", keyStr: "周二" },
    { key: "wednesdayCount", keyStr: "周三" },
    { key: "thursdayCount", keyStr: "周四" },
    { key: "fridayCount", keyStr: "周五" },
    { key: "saturdayCount", keyStr: "周六" },
    { key: "sundayCount", keyStr: "周日" },
  ] as const;

  // ---------------------------------------------------------------- texts

  /** The service's form of a day by default. Nothing for no date, so that a request leaves the member out. */
  static formatDate(date: Date, pattern?: string): string;
  static formatDate(date: DateLike, pattern?: string): string | undefined;
  static formatDate(date: DateLike, pattern = "yyyy-MM-dd"): string | undefined {
    const read = readDate(date);
    return read && formatDateTokens(read, pattern);
  }

  /** "昨天 08:00", "2024-03-05 08:00" */
  static formatDatetimeAsRecent(date: DateLike, options: RecentDateOptions = {}): string {
    const { year = true, time = true, today_zh = true } = options;
    const read = readDate(date);
    if (!read) return "";
    const names: Record<number, string | undefined> = {
      [-2]: "后天",
      [-1]: "明天",
      0: today_zh ? "今天" : "",
      1: "昨天",
      2: "前天",
    };
    const day = names[daysBetween(read, new Date())] ?? formatDateTokens(read, year ? "yyyy-MM-dd" : "MM-dd");
    return day + (time ? formatDateTokens(read, " HH:mm") : "");
  }

  /** Today is told by the time alone. */
  static formatDateTimeAsThreeDays(date: DateLike, options: Omit<RecentDateOptions, "today_zh"> = {}): string {
    const read = readDate(date);
    if (read && TimeUtils.isToday(read)) return formatDateTokens(read, "HH:mm");
    return TimeUtils.formatDatetimeAsRecent(read, options);
  }

  /** Noon still counts as the morning. */
  static formatDatetimeInOneDay(date: DateLike, time = true): string {
    const read = readDate(date);
    if (!read) return "";
    return (read.getHours() <= 12 ? "上午" : "下午") + (time ? formatDateTokens(read, " HH:mm") : "");
  }

  /** "1小时5分", or "01:05" when not Chinese. A started minute counts whole unless the seconds are shown. */
  static formatDuration(
    durationInMS: number,
    chinese = true,
    ignoreZero = false,
    f2fz = false,
    withSec = false,
  ): string {
    const seconds = durationInMS / 1000;
    const hours = Math.floor(seconds / 3600);
    const exactMinutes = (seconds % 3600) / 60;
    const minutes = withSec ? Math.floor(exactMinutes) : Math.ceil(exactMinutes);
    if (chinese) {
      const hoursText = hours || !ignoreZero ? `${hours}小时` : "";
      return hoursText + (minutes || !ignoreZero ? `${minutes}${f2fz ? "分钟" : "分"}` : "");
    }
    const parts = withSec ? [hours, minutes, Math.floor(seconds % 60)] : [hours, minutes];
    return parts.map(twoDigits).join(":");
  }

  static getDayOfWeek(time: DateLike, prefix = "星期"): string {
    const read = readDate(time);
    return read ? prefix + (read.getDay() === 0 ? "日" : KIVUtils.toChineseNum(read.getDay())) : "";
  }

  static getDayOfWeekRecent(time: DateLike): string {
    const read = readDate(time);
    if (!read) return "";
    const days = daysBetween(new Date(), read);
    if (days === 0) return "今天";
    return days === 1 ? "明天" : TimeUtils.getDayOfWeek(read, "周");
  }

  /**
   * Letters y, m, d, h, i, s and a (the weekday), every value with two digits at least. Unless `noSameYearOrDay`, today
   * is "今天" and a day of this year "MM-dd".
   */
  static parseTime(time?: DateLike, cFormat = "y-m-d h:i:s", noSameYearOrDay = false): string {
    const isSeconds = /^\d{10}$/.test(String(time));
    const date = readDate(isSeconds ? Number(time) * 1000 : time);
    if (!date) return "";
    if (!noSameYearOrDay) {
      if (TimeUtils.isToday(date)) return "今天";
      if (date.getFullYear() === new Date().getFullYear()) return formatDateTokens(date, "MM-dd");
    }
    const values: Record<string, number> = {
      y: date.getFullYear(),
      m: date.getMonth() + 1,
      d: date.getDate(),
      h: date.getHours(),
      i: date.getMinutes(),
      s: date.getSeconds(),
      a: date.getDay(),
    };
    return cFormat.replace(/[ymdhisa]+/g, (run) => twoDigits(values[run.at(-1)!]!));
  }

  // ---------------------------------------------------------------- bounds of days, weeks, months and years

  static getStartOfDate(date: Date): Date {
    return new Date(date.getFullYear(), date.getMonth(), date.getDate());
  }

  static getEndOfDate(date: Date): Date {
    return endOfDay(date.getFullYear(), date.getMonth(), date.getDate());
  }

  static getTodayStart(): Date {
    return TimeUtils.getStartOfDate(new Date());
  }

  static getTodayEnd(): Date {
    return TimeUtils.getEndOfDate(new Date());
  }

  static getYesterdayStart(): Date {
    return TimeUtils.getStartOfDate(TimeUtils.yesterday());
  }

  static yesterday(): Date {
    return daysFromNow(-1);
  }

  static beforeYesterday(): Date {
    return daysFromNow(-2);
  }

  static tomorrow(): Date {
    return daysFromNow(1);
  }

  static afterTomorrow(): Date {
    return daysFromNow(2);
  }

  /** Moves the date given to the Monday of its week. */
  static getThisWeekFirstDay(date = new Date()): Date {
    const daysSinceMonday = (date.getDay() + 6) % 7;
    date.setDate(date.getDate() - daysSinceMonday);
    date.setHours(0, 0, 0, 0);
    return date;
  }

  static getThisMonthFirstDay(date = new Date()): Date {
    return new Date(date.getFullYear(), date.getMonth(), 1);
  }

  static getThisMonthEndDay(date = new Date()): Date {
    return endOfDay(date.getFullYear(), date.getMonth() + 1, 0);
  }

  static getLastMonthFirstDay(date = new Date()): Date {
    return new Date(date.getFullYear(), date.getMonth() - 1, 1);
  }

  static getLastMonthEndDay(date = new Date()): Date {
    return endOfDay(date.getFullYear(), date.getMonth(), 0);
  }

  static getNextMonthFirstDay(date: Date): Date {
    return new Date(date.getFullYear(), date.getMonth() + 1, 1);
  }

  static getThisYearFirstDay(): Date {
    return new Date(new Date().getFullYear(), 0, 1);
  }

  static getLastYearFirstDay(): Date {
    return new Date(new Date().getFullYear() - 1, 0, 1);
  }

  static getLastYearEndDay(): Date {
    return endOfDay(new Date().getFullYear() - 1, 11, 31);
  }

  /** The first day of the month that lies so many months back. */
  static getRecentMonthsFirstDay(months: number): Date {
    const now = new Date();
    return new Date(now.getFullYear(), now.getMonth() - months, 1);
  }

  static create(fields: DateFields): Date {
    const { year, month, date, hour = 0, minute = 0, second = 0, millSeconds = 0 } = fields;
    return new Date(year, month, date, hour, minute, second, millSeconds);
  }

  // ---------------------------------------------------------------- reckoning

  /** From the first to the second; nothing when one of them is missing. */
  static difference(date1: DateLike, date2: DateLike): DifferenceDate {
    const from = readDate(date1);
    const to = readDate(date2);
    return new DifferenceDate(from && to ? to.getTime() - from.getTime() : 0);
  }

  static isToday(date: Date): boolean {
    return daysBetween(date, new Date()) === 0;
  }

  /** The month counts from 1. */
  static getMaxDaysOfMonth(year: number, month: number): number {
    if (!(month >= 1 && month <= 12)) throw new RangeError(`月份只能[1-12]，不能为:${month}`);
    return new Date(year, month, 0).getDate();
  }

  /** Keeps the time of day. A day that the shorter month lacks rolls over into the next one. */
  static age2birthday(age: Pick<Age, "year" | "month" | "day">): Date {
    const date = new Date();
    date.setDate(date.getDate() - Math.min(age.day ?? 0, 30));
    date.setMonth(date.getMonth() - Math.min(age.month ?? 0, 11));
    date.setFullYear(date.getFullYear() - (age.year ?? 0));
    return date;
  }

  static birthday2age(birthday: DateLike, today = new Date()): Age | undefined {
    const born = readDate(birthday);
    if (!born) return undefined;
    let years = today.getFullYear() - born.getFullYear();
    let months = today.getMonth() - born.getMonth();
    let days = today.getDate() - born.getDate();
    if (days < 0) {
      months -= 1;
      const lengthOfLastMonth = new Date(today.getFullYear(), today.getMonth(), 0).getDate();
      // born on the 31st, counted on 1 March: the short month doesn't make up for it
      days = Math.max(0, days + lengthOfLastMonth);
    }
    if (months < 0) {
      years -= 1;
      months += 12;
    }
    return new Age(years, months, days);
  }

  /** "08:30" in minutes; 0 for any other text. */
  static strTime2MinuteUnit(duration: string | null | undefined): number {
    const fields = (duration ?? "").split(":");
    return fields.length === 2 ? Number(fields[0]) * 60 + Number(fields[1]) || 0 : 0;
  }

  /** Whether the two days lie at least `limit` days apart. */
  static currentDateOutLimit(targetDate: DateLike, currentDate: DateLike, limit: number): boolean {
    const target = readDate(targetDate);
    const current = readDate(currentDate);
    return !!target && !!current && Math.abs(daysBetween(target, current)) >= limit;
  }

  /** At least one day. */
  static calculateDaysByTimePeriod(startDate: Date, endDate = new Date()): number {
    return Math.round(Math.max(1, Math.abs(endDate.getTime() - startDate.getTime()) / dayMs));
  }

  /** A date whose local fields show the clock of the time zone so many hours ahead of UTC. */
  static Date2GMTByTimeZone(date = new Date(), timezone = 8): Date {
    return new Date(date.getTime() + date.getTimezoneOffset() * minuteMs + timezone * hourMs);
  }

  /** Whether goods expire too soon after they were made. */
  static validateExpirationTime(
    productionDate: DateLike,
    expiryDate: DateLike,
    diffTime = TimeUtils.ONE_A_HALF_YEAR,
  ): boolean {
    const made = readDate(productionDate);
    const expires = readDate(expiryDate);
    return !!made && !!expires && expires.getTime() - made.getTime() < diffTime;
  }

  /** Reads a date-time of the service, which may be a date already. */
  static formatTimeForDateParse(text: DateLike): Date | undefined {
    return readDate(text);
  }
}

/** Nothing for what is missing or unreadable. */
function readDate(value: DateLike): Date | undefined {
  const read = fromJsonToDate(value);
  const date = typeof read === "number" ? new Date(read) : (read as Date | null | undefined);
  return date && !Number.isNaN(date.getTime()) ? date : undefined;
}

/** Calendar days from the one to the other, whatever their times of day. */
function daysBetween(from: Date, to: Date): number {
  const dayNumber = (date: Date) => Date.UTC(date.getFullYear(), date.getMonth(), date.getDate()) / dayMs;
  return dayNumber(to) - dayNumber(from);
}

function daysFromNow(days: number): Date {
  const date = new Date();
  date.setDate(date.getDate() + days);
  return date;
}

function endOfDay(year: number, month: number, date: number): Date {
  return new Date(year, month, date, 23, 59, 59, 999);
}

function twoDigits(value: number): string {
  return String(value).padStart(2, "0");
}
