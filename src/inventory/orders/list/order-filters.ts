import { subDays } from "date-fns";
import { Range } from "@/base-ui/utils/collections";
import {
  CommonFilterId,
  type FilterGroupFields,
  FilterGroupId,
  FilterItem,
  type Filters,
} from "@/base-ui/widgets/filter/filters";
import { TimeFilterGroupConfig } from "@/base-ui/widgets/filter/time-filters";

/**
 * The filter for a period. It is always shown, so that older orders don't seem to be missing. At first it isn't the
 * month, which would hide what has been waiting since its last days.
 */
export function periodGroup(): FilterGroupFields {
  const { timeRange: id } = CommonFilterId;
  const recent = FilterItem.from({
    id,
    title: "近30天",
    exclusive: true,
    isDefault: true,
    select: true,
    timeRange: () => new Range(subDays(new Date(), 29), new Date()),
  });
  const items = [recent, ...TimeFilterGroupConfig(id)].map((item) => Object.assign(item, { alwaysShow: true }));
  return { id: FilterGroupId.time, name: "时间", filters: items };
}

/** A filter with one chosen option, at first "全部…". The ids of its items begin with `firstId`. */
export function oneOf(
  id: string,
  name: string,
  firstId: number,
  options: readonly (readonly [title: string, value: unknown])[],
): FilterGroupFields {
  return {
    id,
    name,
    filters: [
      { id: firstId, title: `全部${name}`, exclusive: true, isDefault: true, select: true },
      ...options.map(([title, info], index) => ({ id: firstId + index + 1, title, exclusive: true, info })),
    ],
  };
}

/** The chosen value of a filter; undefined means all. */
export const choiceOf = <Value = number>(filters: Filters, groupId: string): Value | undefined =>
  filters.filters.find(({ id }) => id === groupId)?.getCurrentItems()[0]?.info;
