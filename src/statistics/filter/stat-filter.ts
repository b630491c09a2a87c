import { chainSharedPreferences } from "@/base-business/preferences";
import { Range } from "@/base-ui/utils/collections";
import {
  CommonFilterId,
  type FilterGroupFields,
  FilterGroupId,
  FilterItem,
  Filters,
} from "@/base-ui/widgets/filter/filters";
import { TimeFilterGroupConfig } from "@/base-ui/widgets/filter/time-filters";
import { TimeUtils } from "@/common-base-module/time-utils";
import type { EmployeesSelectionItem } from "../data/revenue-records";
import { EmployeeTypeEnum } from "../data/stat-codes";
import { StatisticsUtils } from "./statistics-utils";

export enum StatFilterEnumID {
  achievementEmployeeID = 0,
  includeWriterEmployeeID = 1,
  includingRegistrationID = 2,
  excludingRegistrationID = 3,
  achievementIncludeWriterID = 4,
  excludeIncludeWriterID = 5,
  includeWriterID = 6,
  excludeWriterID = 7,
}

export const SAVE_STATISTICS_OPERATION_FILTER_STATUS = "statisticsOperationFilter";
export const SAVE_STATISTICS_REVENUE_FILTER_STATUS = "statisticsRevenueFilter";

/** How a report counts. These choices are remembered, unlike the period and the employee. */
export interface CountingRules {
  isIncludeReg: boolean;
  /** whether bills count for an employee if somebody else has entered them for him */
  isContainOthersWriterAchievement: boolean;
  /** whether employees who enter bills for others have their own rows */
  isIncludeWriter: boolean;
}

export interface StatFilterOptions {
  canRegistration?: boolean;
  canIncludeWriter?: boolean;
  canSelectEmployee?: boolean;
  sharedPreferencesKey?: string;
  /** the initial day, if it isn't today */
  date?: Date | undefined;
  /** the initial period, as chosen in another report */
  period?: FilterItem | undefined;
}

const ids = StatFilterEnumID;

type Choice = [id: StatFilterEnumID, title: string];

/** A filter with two options. The first one is the default. */
function either(name: string, usual: Choice, other: Choice, isOther = false): FilterGroupFields {
  return {
    name,
    filters: [
      { id: usual[0], title: usual[1], exclusive: true, isDefault: true, select: !isOther },
      { id: other[0], title: other[1], exclusive: true, select: isOther },
    ],
  };
}

function groupsOf(options: StatFilterOptions, saved: Partial<CountingRules>): FilterGroupFields[] {
  const groups: FilterGroupFields[] = [
    { id: FilterGroupId.time, name: "时间", filters: TimeFilterGroupConfig(CommonFilterId.timeToday) },
  ];
  if (options.canSelectEmployee) {
    const kinds = either("人员", [ids.achievementEmployeeID, "开单人"], [ids.includeWriterEmployeeID, "代录人"]);
    groups.push({ ...kinds, id: FilterGroupId.statEmployee });
  }
  if (options.canRegistration && StatisticsUtils.containVisits()) {
    const isLeftOut = saved.isIncludeReg === false;
    groups.push(
      either(
        "挂号费",
        [ids.includingRegistrationID, "含挂号费"],
        [ids.excludingRegistrationID, "不含挂号费"],
        isLeftOut,
      ),
    );
  }
  if (options.canIncludeWriter) {
    const isLeftOut = saved.isContainOthersWriterAchievement === false;
    groups.push(
      either(
        "开单业绩",
        [ids.achievementIncludeWriterID, "含他人代录"],
        [ids.excludeIncludeWriterID, "不含他人代录"],
        isLeftOut,
      ),
      either(
        "代录人业绩",
        [ids.excludeWriterID, "不显示代录人"],
        [ids.includeWriterID, "显示代录人"],
        saved.isIncludeWriter,
      ),
    );
  }
  return groups;
}

/** The filters of a report. The first group is the period. */
export class StatFilter extends Filters {
  private readonly sharedPreferencesKey: string | undefined;

  constructor(options: StatFilterOptions = {}) {
    const { sharedPreferencesKey: key, date, period = date && singleDay(date) } = options;
    super(groupsOf(options, (key && chainSharedPreferences.getObject<CountingRules>(key)) || {}));
    this.sharedPreferencesKey = key;
    const item = period?.id === undefined ? undefined : this.getFilterItemById(period.id);
    if (!item) return;
    this.check(item);
    item.takeValue(period!);
  }

  /** Stores the chosen rules for reports with the same key. */
  remember(selection: Filters): void {
    if (this.sharedPreferencesKey) chainSharedPreferences.setObject(this.sharedPreferencesKey, rulesOf(selection));
  }
}

const singleDay = (date: Date): FilterItem =>
  FilterItem.from({
    id: CommonFilterId.asyncFilter,
    title: TimeUtils.formatDate(date),
    timeRange: new Range(date, date),
  });

/** The employees to choose from: those who bill, and those who enter bills for others. */
export interface EmployeeChoices {
  achievementEmployeesSelectionData?: EmployeesSelectionItem[] | undefined;
  includeEmployeesSelectionData?: EmployeesSelectionItem[] | undefined;
}

export const employeesOf = (choices: EmployeeChoices, type: EmployeeTypeEnum): EmployeesSelectionItem[] | undefined =>
  type === EmployeeTypeEnum.AGENT ? choices.includeEmployeesSelectionData : choices.achievementEmployeesSelectionData;

/** Shows the figures of all employees again. */
export function dropEmployee({ filters }: Filters): void {
  for (const kind of filters.find(({ id }) => id === FilterGroupId.statEmployee)?.filters ?? []) kind.info = undefined;
}

function rulesOf(selection: Filters): CountingRules {
  const chosen = selection.collectSelectIds();
  return {
    isIncludeReg: !chosen.has(ids.excludingRegistrationID),
    isContainOthersWriterAchievement: !chosen.has(ids.excludeIncludeWriterID),
    isIncludeWriter: chosen.has(ids.includeWriterID),
  };
}

export const employeeTypeOf = (itemId: number | undefined): EmployeeTypeEnum =>
  itemId === ids.includeWriterEmployeeID ? EmployeeTypeEnum.AGENT : EmployeeTypeEnum.SELLER;

/** Converts the selected filters to a query. */
export function queryOf(selection: Filters) {
  const kind = selection.filters.find(({ id }) => id === FilterGroupId.statEmployee)?.getCurrentItems()[0];
  return {
    timeRange: selection.filters[0]?.getCurrentItems()[0]?.timeRange,
    employee: kind?.info as EmployeesSelectionItem | undefined,
    employeeType: employeeTypeOf(kind?.id),
    ...rulesOf(selection),
  };
}

/** A period like "2026-03-01 ~ 2026-03-31", or just the date of a single day. */
export function periodText({ start, end }: Range<Date>): string {
  const days = [start, end].map((date) => TimeUtils.formatDate(date ?? new Date()));
  return [...new Set(days)].join(" ~ ");
}

/** A day like "2026年03月01日 星期日", shown instead of filters in reports on a single day. */
export const dayText = (date: Date): string =>
  `${TimeUtils.formatDate(date, "yyyy年MM月dd日")} ${TimeUtils.getDayOfWeek(date)}`;
