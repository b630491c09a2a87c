import type { Range } from "@/base-ui/utils/collections";
import { TimeUtils } from "@/common-base-module/time-utils";
import { RegistrationMoveReason } from "./registration-codes";
import type { RegistrationFormItem } from "./registration-records";
import { DefaultRegistrationTimeOptions } from "./schedule-records";

export interface MovedTime {
  reason: string;
  /** tells the planned and the current time */
  tip: string;
}

/** The booked time: the one offered with a number, or else the chosen one, or else the stored one. */
export function bookedTime({
  _registrationReserveTime: offered,
  reserveTime,
  reserveStart: start,
  reserveEnd: end,
}: Partial<RegistrationFormItem>): Partial<Range<string>> | undefined {
  if (offered?.start) return offered;
  return reserveTime?.start ? reserveTime : start ? { start, ...(end && { end }) } : undefined;
}

/** Whether a time has passed, so that it can't be booked any more. */
export function isPast(day: Date | undefined, clock = "23:59"): boolean {
  return new Date(`${TimeUtils.formatDate(day)}T${clock}`) < new Date();
}

/** The text for a time. Whole mornings, afternoons and evenings are only named. */
export function timePeriodText(line: RegistrationFormItem, isFlexibleMode = false): string {
  const { timeOfDay } = line;
  const { start, end = "" } = bookedTime(line) ?? {};
  const range = start ? `${start} ~ ${end}` : "";
  if (isFlexibleMode) return range;
  const isWhole = DefaultRegistrationTimeOptions.some((part) => part.range.start === start && part.range.end === end);
  return [timeOfDay, !isWhole && range].filter(Boolean).join(" ");
}

/**
 * The question before signing in a patient who comes on an earlier day than booked, since the day is then changed to
 * today: title, text and button. For who comes too late, the service says what is possible.
 */
export function signInQuestion(reserveDate: Date | undefined): [string, string, string] | undefined {
  if (!reserveDate || TimeUtils.isToday(reserveDate) || reserveDate < new Date()) return undefined;
  return ["确认签到？", `预约日期是${TimeUtils.formatDate(reserveDate, "M月d日")}，签到后改为今天`, "签到"];
}

/** Explains that a booking was moved; undefined if it wasn't. `visit` is the kind of booking. */
export function movedTimeOf(
  line: Partial<RegistrationFormItem>,
  visit: "就诊" | "理疗" = "就诊",
): MovedTime | undefined {
  const { oldReserveInfo, reserveDate } = line;
  if (!oldReserveInfo) return undefined;
  const reasonTexts: Record<RegistrationMoveReason, string> = {
    [RegistrationMoveReason.signedInEarlier]: "提前签到",
    [RegistrationMoveReason.signedInLater]: "延后签到",
    [RegistrationMoveReason.earlier]: `提前${visit}`,
    [RegistrationMoveReason.later]: `延后${visit}`,
  };
  const planned = `预计${visit}时间：${oldReserveInfo.reserveDate ?? ""} ${oldReserveInfo.reserveStart ?? ""}`;
  const actual = `实际${visit}时间：${TimeUtils.formatDate(reserveDate) ?? ""} ${bookedTime(line)?.start ?? ""}`;
  return { reason: reasonTexts[oldReserveInfo.reason!] ?? "", tip: `${planned}\n${actual}` };
}
