/*
 * Turns a tab's filter into the groups of the filter bar and a selection in that bar back into a
 * filter. `createTabFilters` marks the items that match the current filter, and `filterOf` reads
 * the chosen ones, so both must agree on the group ids and on how item ids are computed. Days
 * travel as filter items: `dayItem` wraps a date and `dayOf` resolves the item when the date is
 * needed.
 */
import { FilterUtils } from "@/base-ui/widgets/filter/filter-utils";
import { CommonFilterId, FilterItem, Filters } from "@/base-ui/widgets/filter/filters";
import { shortDate } from "@/base-ui/widgets/filter/time-filters";
import { TimeUtils } from "@/common-base-module/time-utils";
import { RegistrationStatus, RegistrationTabType } from "../data/registration-codes";
import type { RegistrationsDoctorListItem } from "../data/registration-replies";

/** The filter of a tab. */
export interface RegistrationFilter {
  /** The chosen item instead of a date, because a list of today may stay open overnight. */
  day: FilterItem;
  displayStatus: RegistrationStatus;
  /** empty for all doctors */
  doctorId: string;
}

enum Group {
  time = "time",
  status = "status",
  doctor = "doctor",
}

/**
 * The first entry becomes the default of its group, so the order matters beyond the display.
 */
const presetDays: [id: CommonFilterId, title: string][] = [
  [CommonFilterId.timeToday, "今天"],
  [CommonFilterId.timeTomorrow, "明天"],
  [CommonFilterId.timeAfterTomorrow, "后天"],
];

const { all, signed, waitSign, wait, visited, refunded } = RegistrationStatus;

/**
 * Each list starts with `all`, because `createTabFilters` makes the item at index 0 the default.
 */
const statuses: Record<RegistrationTabType, [status: RegistrationStatus, title: string][]> = {
  [RegistrationTabType.registration]: [
    [all, "全部状态"],
    [signed, "已签"],
    [waitSign, "待签"],
    [wait, "待诊"],
    [visited, "已诊"],
    [refunded, "已退"],
  ],
  [RegistrationTabType.appointment]: [
    [all, "全部状态"],
    [waitSign, "待签"],
    [signed, "已签"],
    [refunded, "已退"],
  ],
};

/**
 * A date in the item wins. A preset has none and is worked out at each call, so "今天" moves on
 * after midnight.
 */
export const dayOf = ({ id, date }: FilterItem): Date => date ?? FilterUtils.filterId2Time(id) ?? new Date();

/** The filter item for a day. */
export function dayItem(date = new Date()): FilterItem {
  // Formatted dates are compared, which leaves the time of day out.
  const isSame = (id: CommonFilterId) =>
    TimeUtils.formatDate(FilterUtils.filterId2Time(id)) === TimeUtils.formatDate(date);
  const [id, title] = presetDays.find(([preset]) => isSame(preset)) ?? [];
  // On 10 March, 11 March becomes the preset "明天" without a date, while 20 March becomes a `time`
  // item that carries its date.
  return FilterItem.from(id ? { id, title } : { id: CommonFilterId.time, title: shortDate(date), date });
}

/** Creates the filters of a tab, with the doctors of the day. */
export function createTabFilters(
  type: RegistrationTabType,
  filter: RegistrationFilter,
  doctors: readonly RegistrationsDoctorListItem[],
): Filters {
  const [kind, everybody] = type === RegistrationTabType.appointment ? ["理疗师", "全部理疗师"] : ["医生", "全部医生"];
  const exclusive = true;
  const first = (index: number) => ({ exclusive, isDefault: index === 0 });
  // Status ids are `allStatus` plus the status. Doctor ids are `others` plus the position, so with
  // "everybody" at 0 the second doctor gets `others + 2`. That id changes with the list, which is
  // why the doctor travels in `info`.
  const filters = new Filters([
    {
      id: Group.time,
      filters: [
        ...presetDays.map(([id, title], index) => ({ id, title, ...first(index), select: id === filter.day.id })),
        {
          id: CommonFilterId.time,
          title: "指定时间",
          exclusive,
          select: filter.day.id === CommonFilterId.time,
          maxDate: new Date(2100, 1, 1),
        },
      ],
    },
    {
      id: Group.status,
      filters: statuses[type].map(([status, title], index) => ({
        id: CommonFilterId.allStatus + status,
        title,
        select: status === filter.displayStatus,
        ...first(index),
      })),
    },
    {
      id: Group.doctor,
      filters: [{ id: undefined, name: everybody }, ...doctors].map((doctor, index) => ({
        id: CommonFilterId.others + index,
        title: doctor.name,
        info: doctor,
        select: (doctor.id ?? "") === filter.doctorId,
        ...first(index),
        ...(index === 0 && { defaultTitle: kind }),
      })),
    },
  ]);
  // The item for a chosen date was built above without that date, so the filter's own item is
  // handed over.
  filters.getFilterItemById(filter.day.id!)?.takeValue(filter.day);
  return filters;
}

/** Reads the filter from a selection. */
export function filterOf(selection: Filters): RegistrationFilter {
  // Takes the first item of a group, so `selection` must hold just the chosen items. With the full
  // set, this would read the defaults.
  const chosen = (id: Group) => selection.filters.find((group) => group.id === id)?.filters[0];
  return {
    day: chosen(Group.time) ?? dayItem(),
    displayStatus: (chosen(Group.status)?.id ?? CommonFilterId.allStatus) - CommonFilterId.allStatus,
    doctorId: chosen(Group.doctor)?.info.id ?? "",
  };
}
