import { TimeUtils } from "@/common-base-module/time-utils";
import { CommonFilterId } from "./filter-ids";

const days: Record<number, () => Date> = {
  [CommonFilterId.timeToday]: () => new Date(),
  [CommonFilterId.timeYesterday]: TimeUtils.yesterday,
  [CommonFilterId.timeBeforeYesterday]: TimeUtils.beforeYesterday,
  [CommonFilterId.timeTomorrow]: TimeUtils.tomorrow,
  [CommonFilterId.timeAfterTomorrow]: TimeUtils.afterTomorrow,
};

export class FilterUtils {
  /** The day that an item of a time filter means; undefined if it means several days. */
  static filterId2Time(id: number | undefined): Date | undefined {
    return id === undefined ? undefined : days[id]?.();
  }
}
