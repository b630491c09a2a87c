import { type FilterGroupFields, FilterGroupId, Filters } from "@/base-ui/widgets/filter/filters";
import { TimeFilterGroupConfig } from "@/base-ui/widgets/filter/time-filters";

export enum StatFilterEnumID {
  includingRegistrationID = 2,
  excludingRegistrationID = 3,
}

/** The filters of a report. The first group is the period. */
export class StatFilter extends Filters {
  constructor({ canRegistration = false }: { canRegistration?: boolean } = {}) {
    const groups: FilterGroupFields[] = [{ id: FilterGroupId.time, name: "时间", filters: TimeFilterGroupConfig() }];
    if (canRegistration) {
      const { includingRegistrationID, excludingRegistrationID } = StatFilterEnumID;
      groups.push({
        name: "挂号费",
        filters: [
          { id: includingRegistrationID, title: "计入收入", exclusive: true, isDefault: true, select: true },
          { id: excludingRegistrationID, title: "不计入收入", exclusive: true },
        ],
      });
    }
    super(groups);
  }
}

/** What a report asks for, read from the filter bar's selection. */
export function queryOf(selection: Filters) {
  return {
    timeRange: selection.filters[0]?.getCurrentItems()[0]?.timeRange,
    isIncludeReg: !selection.collectSelectIds().has(StatFilterEnumID.excludingRegistrationID),
  };
}
