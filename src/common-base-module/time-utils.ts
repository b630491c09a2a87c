import { Age } from "@/base-ui/utils/age";
import { KIVUtils } from "@/base-ui/utils/kiv-utils";
import { formatDateTokens } from "./date-format";
import { fromJsonToDate } from "./json-mapper";

const minuteMs = 60_000;
const hourMs = 60 * minuteMs;
const dayMs = 24 * hourMs;

/** A date, or the forms in which the service and stored records hold one. */
export type DateLike = Date | string | number | null | undefined;

interface RecentDateOptions {
  /** shows the year for days other than yesterday, today and tomorrow */
  year?: boolean;
  time?: boolean;
  /** puts "今天" before today's time; false shows the time alone */
  today_zh?: boolean;
}

interface DateFields {
  year: number;
  /** 0 is January */
  month: number;
  date: number;
  hour?: number;
  minute?: number;
  second?: number;
  millSeconds?: number;
}

/** A span of time; each getter gives the whole span in its own unit. */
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
  /** one and a half years in milliseconds */
  static readonly ONE_A_HALF_YEAR = 1.5 * 365 * dayMs;

  /** The members of a weekly report with their labels. */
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

  /**
   * Formats a day as the service expects it, unless given another pattern. No date gives undefined, so that a request
   * leaves the member out.
   */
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

  /** Like `formatDatetimeAsRecent`, but shows only the time for today. */
  static formatDateTimeAsThreeDays(date: DateLike, options: Omit<RecentDateOptions, "today_zh"> = {}): string {
    const read = readDate(date);
    if (read && TimeUtils.isToday(read)) return formatDateTokens(read, "HH:mm");
    return TimeUtils.formatDatetimeAsRecent(read, options);
  }

  /** "上午 08:30" or "下午 15:00". The hour from 12:00 still counts as the morning. */
  static formatDatetimeInOneDay(date: DateLike, time = true): string {
    const read = readDate(date);
    if (!read) return "";
    return (read.getHours() <= 12 ? "上午" : "下午") + (time ? formatDateTokens(read, " HH:mm") : "");
  }

  /** "1小时5分", or "01:05" when not Chinese. Unless seconds are shown, a started minute counts as a whole one. */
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
   * Formats by the letters y, m, d, h, i, s and a (the weekday), each value with at least two digits. Unless
   * `noSameYearOrDay` is set, today becomes "今天" and other days of this year "MM-dd".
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

  /** The Monday of the date's week. Changes the given date itself. */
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

  /** The first day of the month that lies `months` months back. */
  static getRecentMonthsFirstDay(months: number): Date {
    const now = new Date();
    return new Date(now.getFullYear(), now.getMonth() - months, 1);
  }

  static create(fields: DateFields): Date {
    const { year, month, date, hour = 0, minute = 0, second = 0, millSeconds = 0 } = fields;
    return new Date(year, month, date, hour, minute, second, millSeconds);
  }

  // ---------------------------------------------------------------- differences and ages

  /** The time from the first date to the second; zero when one of them is missing. */
  static difference(date1: DateLike, date2: DateLike): DifferenceDate {
    const from = readDate(date1);
    const to = readDate(date2);
    return new DifferenceDate(from && to ? to.getTime() - from.getTime() : 0);
  }

  static isToday(date: Date): boolean {
    return daysBetween(date, new Date()) === 0;
  }

  /** `month` counts from 1. */
  static getMaxDaysOfMonth(year: number, month: number): number {
    if (!(month >= 1 && month <= 12)) throw new RangeError(`月份只能[1-12]，不能为:${month}`);
    return new Date(year, month, 0).getDate();
  }

  /**
   * The birthday of somebody of this age, with the present time of day. A day that the month doesn't have rolls over
   * into the next month.
   */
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
      // can be negative for somebody born on the 31st when last month was short
      days = Math.max(0, days + lengthOfLastMonth);
    }
    if (months < 0) {
      years -= 1;
      months += 12;
    }
    return new Age(years, months, days);
  }

  /** Turns "08:30" into minutes; any other text gives 0. */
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

  /** The days between two dates, at least 1. */
  static calculateDaysByTimePeriod(startDate: Date, endDate = new Date()): number {
    return Math.round(Math.max(1, Math.abs(endDate.getTime() - startDate.getTime()) / dayMs));
  }

  /** A date whose local fields (`getHours()` …) show the time in the zone that is `timezone` hours ahead of UTC. */
  static Date2GMTByTimeZone(date = new Date(), timezone = 8): Date {
    return new Date(date.getTime() + date.getTimezoneOffset() * minuteMs + timezone * hourMs);
  }

  /** Whether goods can't be used any more. The expiry date is the last day on which they can. */
  static isExpired(expiryDate: Date | undefined, now = new Date()): boolean {
    return !!expiryDate && expiryDate < TimeUtils.getStartOfDate(now);
  }

  /** Whether the goods expire less than `diffTime` after they were made. */
  static validateExpirationTime(
    productionDate: DateLike,
    expiryDate: DateLike,
    diffTime = TimeUtils.ONE_A_HALF_YEAR,
  ): boolean {
    const made = readDate(productionDate);
    const expires = readDate(expiryDate);
    return !!made && !!expires && expires.getTime() - made.getTime() < diffTime;
  }

  /** Reads a date and time of the service; a `Date` is accepted too. */
  static formatTimeForDateParse(text: DateLike): Date | undefined {
    return readDate(text);
  }
}

/** Undefined for a missing or unreadable date. */
function readDate(value: DateLike): Date | undefined {
  const read = fromJsonToDate(value);
  const date = typeof read === "number" ? new Date(read) : (read as Date | null | undefined);
  return date && !Number.isNaN(date.getTime()) ? date : undefined;
}

/** Calendar days between two dates, whatever their times of day. */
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
