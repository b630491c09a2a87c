import { type FilterGroupFields, FilterGroupId, type Filters } from "@/base-ui/widgets/filter/filters";
import { TimeFilterGroupConfig } from "@/base-ui/widgets/filter/time-filters";

/** The period is always told: older orders must not seem to be gone. */
export const periodGroup = (): FilterGroupFields => ({
  id: FilterGroupId.time,
  name: "时间",
  filters: TimeFilterGroupConfig().map((item) => Object.assign(item, { alwaysShow: true })),
});

/** A group of which one is chosen, at first "全部…". Its items take the ids from `firstId` on. */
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

/** The value that is chosen in a group; nothing for all. */
export const choiceOf = <Value = number>(filters: Filters, groupId: string): Value | undefined =>
  filters.filters.find(({ id }) => id === groupId)?.getCurrentItems()[0]?.info;
