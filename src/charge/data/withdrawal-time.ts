import { TimeUtils } from "@/common-base-module/time-utils";

/** The time at which the patient will collect the medicine, as a text. */
export function getWithdrawalTimeStr(time: Date): string {
  return TimeUtils.isToday(time) ? `今天 ${time.format("HH:mm")}` : time.format("MM-dd HH:mm");
}
