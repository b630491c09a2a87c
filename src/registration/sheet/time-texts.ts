import { TimeUtils } from "@/common-base-module/time-utils";
import { RegistrationMoveReason } from "../data/registration-codes";
import type { RegistrationFormItem } from "../data/registration-records";
import { DefaultRegistrationTimeOptions } from "../data/schedule-records";
import type { MovedTime } from "./moved-time-mark";

/** From when to when. A whole morning, afternoon or evening goes by its name alone. */
export function timePeriodText({ timeOfDay, reserveTime }: RegistrationFormItem, isFlexibleMode = false): string {
  const { start, end = "" } = reserveTime ?? {};
  const range = start ? `${start} ~ ${end}` : "";
  if (isFlexibleMode) return range;
  const isWhole = DefaultRegistrationTimeOptions.some((part) => part.range.start === start && part.range.end === end);
  return [timeOfDay, !isWhole && range].filter(Boolean).join(" ");
}

/** Nothing for a booking that has kept its time. `visit` is what the patient comes for. */
export function movedTimeOf(
  {
    oldReserveInfo,
    reserveDate,
    reserveTime,
  }: Pick<RegistrationFormItem, "oldReserveInfo" | "reserveDate" | "reserveTime">,
  visit: "就诊" | "理疗" = "就诊",
): MovedTime | undefined {
  if (!oldReserveInfo) return undefined;
  const reasonTexts: Record<RegistrationMoveReason, string> = {
    [RegistrationMoveReason.signedInEarlier]: "提前签到",
    [RegistrationMoveReason.signedInLater]: "延后签到",
    [RegistrationMoveReason.earlier]: `提前${visit}`,
    [RegistrationMoveReason.later]: `延后${visit}`,
  };
  const planned = `预计${visit}时间：${oldReserveInfo.reserveDate ?? ""} ${oldReserveInfo.reserveStart ?? ""}`;
  const actual = `实际${visit}时间：${TimeUtils.formatDate(reserveDate) ?? ""} ${reserveTime?.start ?? ""}`;
  return { reason: reasonTexts[oldReserveInfo.reason!] ?? "", tip: `${planned}\n${actual}` };
}
