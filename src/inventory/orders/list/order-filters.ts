import { type FilterGroupFields, FilterGroupId, type Filters } from "@/base-ui/widgets/filter/filters";
import { TimeFilterGroupConfig } from "@/base-ui/widgets/filter/time-filters";

/** The filter for a period. The period is always shown, so that older orders don't seem to be missing. */
export const periodGroup = (): FilterGroupFields => ({
  id: FilterGroupId.time,
  name: "时间",
  filters: TimeFilterGroupConfig().map((item) => Object.assign(item, { alwaysShow: true })),
});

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
