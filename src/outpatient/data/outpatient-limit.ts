import { TimeUtils } from "@/common-base-module/time-utils";

/** How long after a visit its medical record, or its prescriptions, can still be changed. */
export enum OutpatientLimitType {
  anyTime = 0,
  withTheLastOneMonth = 1,
  withTheLastSevenDays = 3,
  withTheLastThreeDays = 4,
  withTheDay = 5,
  withTheLastTwoDays = 6,
  withTheLastFourteenDays = 7,
  withTheLastThreeWeeks = 8,
  withTheLastTwoMonths = 9,
  withTheLastThreeMonths = 10,
}

const days: Partial<Record<OutpatientLimitType, number>> = {
  [OutpatientLimitType.withTheLastOneMonth]: 30,
  [OutpatientLimitType.withTheLastSevenDays]: 7,
  [OutpatientLimitType.withTheLastThreeDays]: 3,
  [OutpatientLimitType.withTheDay]: 1,
  [OutpatientLimitType.withTheLastTwoDays]: 2,
  [OutpatientLimitType.withTheLastFourteenDays]: 14,
  [OutpatientLimitType.withTheLastThreeWeeks]: 21,
  [OutpatientLimitType.withTheLastTwoMonths]: 60,
  [OutpatientLimitType.withTheLastThreeMonths]: 90,
};

/** `now` is the service's clock. Never over before a visit has ended, nor under a limit that this client doesn't know. */
export function isEditWindowOver(limit: OutpatientLimitType | undefined, visited?: Date, now?: Date): boolean {
  const window = limit && days[limit];
  return !!window && TimeUtils.currentDateOutLimit(visited, now, window);
}

/** The shortest that lasts as many days as a setting says; settings without days set no limit. */
export function limitOfDays(count?: number): OutpatientLimitType {
  const limits = Object.entries(days).sort(([, one], [, other]) => one - other);
  const limit = count && limits.find(([, window]) => window >= count);
  return limit ? Number(limit[0]) : OutpatientLimitType.anyTime;
}
