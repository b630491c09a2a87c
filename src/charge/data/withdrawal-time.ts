import { TimeUtils } from "@/common-base-module/time-utils";

/** When the patient fetches the medicine. */
export function getWithdrawalTimeStr(time: Date): string {
  return TimeUtils.isToday(time) ? `今天 ${time.format("HH:mm")}` : time.format("MM-dd HH:mm");
}
