import { TimeUtils } from "@/common-base-module/time-utils";
import { limitDays, type OutpatientLimitType } from "./outpatient-codes";

export { OutpatientLimitType } from "./outpatient-codes";

/** `now` is the service's clock. Never over before a visit has ended, nor under a limit that this client doesn't know. */
export function isEditWindowOver(limit: OutpatientLimitType | undefined, visited?: Date, now?: Date): boolean {
  const window = limit && limitDays[limit];
  return !!window && TimeUtils.currentDateOutLimit(visited, now, window);
}
