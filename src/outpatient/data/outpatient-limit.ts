import { TimeUtils } from "@/common-base-module/time-utils";
import { limitDays, type OutpatientLimitType } from "./outpatient-codes";

/**
 * Whether a completed visit can't be changed any more. `now` is the service's time. False for a visit that isn't
 * completed, and for an unknown limit.
 */
export function isEditWindowOver(limit: OutpatientLimitType | undefined, visited?: Date, now?: Date): boolean {
  const window = limit && limitDays[limit];
  return !!window && TimeUtils.currentDateOutLimit(visited, now, window);
}
