import type { Range } from "@/base-ui/utils/collections";
import { TimeUtils } from "@/common-base-module/time-utils";
import { RegistrationMoveReason } from "../data/registration-codes";
import type { RegistrationFormItem } from "../data/registration-records";
import { DefaultRegistrationTimeOptions } from "../data/schedule-records";

export interface MovedTime {
  reason: string;
  /** the time that was planned, and the one that holds */
  tip: string;
}

/** The time as it was offered with a number, else as chosen, else as the service has stored it. */
export function bookedTime({
  _registrationReserveTime: offered,
  reserveTime,
  reserveStart: start,
  reserveEnd: end,
}: Partial<RegistrationFormItem>): Partial<Range<string>> | undefined {
  if (offered?.start) return offered;
  return reserveTime?.start ? reserveTime : start ? { start, ...(end && { end }) } : undefined;
}

/** From when to when. A whole morning, afternoon or evening goes by its name alone. */
export function timePeriodText(line: RegistrationFormItem, isFlexibleMode = false): string {
  const { timeOfDay } = line;
  const { start, end = "" } = bookedTime(line) ?? {};
  const range = start ? `${start} ~ ${end}` : "";
  if (isFlexibleMode) return range;
  const isWhole = DefaultRegistrationTimeOptions.some((part) => part.range.start === start && part.range.end === end);
  return [timeOfDay, !isWhole && range].filter(Boolean).join(" ");
}

/** Who comes on another day than agreed is signed in for today: title, text and answer of what is asked before that. */
export function signInQuestion(reserveDate: Date | undefined): [string, string, string] | undefined {
  if (!reserveDate || TimeUtils.isToday(reserveDate)) return undefined;
  return ["确认签到？", `预约日期是${TimeUtils.formatDate(reserveDate, "M月d日")}，签到后改为今天`, "签到"];
}

/** Nothing for a booking that has kept its time. `visit` is what the patient comes for. */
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
