import type { UsageEvent } from "@/base-business/usage-report";
import { Range } from "@/base-ui/utils/collections";
import { CommonFilterId } from "./filter-ids";
import { FilterUtils } from "./filter-utils";

export { CommonFilterId, FilterGroupId } from "./filter-ids";

/** A function, where the days must be worked out anew each time, because a list may stay open past midnight. */
type Period = Range<Date> | (() => Range<Date>);

type FilterItemFields = Partial<Omit<FilterItem, "displayTitle" | "timeRange" | "copy" | "takeValue" | "dropValue">> & {
  timeRange?: Period | undefined;
  time?: Date | undefined;
};

export class FilterItem {
  id?: number;
  title?: string;
  /** shown in the header while this default item is chosen: "医生" for "全部医生" */
  defaultTitle?: string;
  select?: boolean;
  isDefault?: boolean;
  /** whether choosing it clears the other items of its group */
  exclusive?: boolean;
  /** whether it is listed among the active filters even if it is the default */
  alwaysShow?: boolean;
  /** ids of items that exclude this one: while one of them is chosen, it can't be */
  disableWhenSelects?: number[];
  /**
   * Asks the user for the item's value. Writes the value, and a title that describes it, into the given item and
   * answers that item; answers undefined if the user cancels.
   */
  asyncChange?: (item: FilterItem) => Promise<FilterItem | undefined>;
  date?: Date;
  maxDate?: Date;
  /** the record that the item represents */
  info?: any;
  statPoint?: UsageEvent;
  rowCount?: number;
  private period?: Period;
  /** the title before the user picked a value */
  private unpicked?: { title: string | undefined };

  static from(fields: FilterItemFields): FilterItem {
    if (fields instanceof FilterItem) return fields;
    return Object.assign("time" in fields ? new TimeFilterItem() : new FilterItem(), fields);
  }

  get timeRange(): Range<Date> | undefined {
    return typeof this.period === "function" ? this.period() : this.period;
  }

  set timeRange(period: Period | undefined) {
    this.period = period;
  }

  get displayTitle(): string | undefined {
    return this.title;
  }

  copy(): this {
    return Object.assign(Object.create(Object.getPrototypeOf(this)), this);
  }

  /**
   * Takes over the value that the user has picked in a copy of this item. A copy without a title has no value, and
   * changes nothing.
   */
  takeValue(picked: FilterItem): void {
    if (picked.title === undefined) return;
    if (picked.title !== this.title) this.unpicked ??= { title: this.title };
    this.title = picked.title;
    this.date = picked.date;
    this.period = picked.period;
    this.info = picked.info;
  }

  /** Forgets a value that the user has picked. A value set by the page is kept. */
  dropValue(): void {
    if (!this.unpicked) return;
    this.title = this.unpicked.title;
    this.unpicked = this.date = this.period = undefined;
  }
}

/** A day for the registration lists. */
export class TimeFilterItem extends FilterItem {
  time?: Date;
}

export class FilterGroup {
  id?: number | string;
  name?: string;
  subTips?: string;
  /** how many items are in one row of the panel */
  rowCount?: number;
  filters: FilterItem[] = [];

  getCurrentItems(): FilterItem[] {
    return this.filters.filter((item) => item.select);
  }
}

export interface FilterGroupFields extends Partial<Omit<FilterGroup, "filters" | "getCurrentItems">> {
  filters?: FilterItemFields[] | undefined;
}

/** Ids are sometimes numbers and sometimes texts. */
const sameId = (one: number | string | undefined, other: number | string | undefined) =>
  one !== undefined && String(one) === String(other);

const singleDays: number[] = [
  CommonFilterId.timeToday,
  CommonFilterId.timeYesterday,
  CommonFilterId.timeBeforeYesterday,
  CommonFilterId.time,
];

/** The filters of a list, in groups. A selection has the same class and groups, but contains only the chosen items. */
export class Filters {
  filters: FilterGroup[];

  constructor(groups: FilterGroupFields[] = []) {
    this.filters = groups.map(({ filters = [], ...group }) =>
      Object.assign(new FilterGroup(), group, { filters: filters.map(FilterItem.from) }),
    );
  }

  static createFilters(groups: FilterGroupFields[]): Filters {
    return new Filters(groups);
  }

  private get items(): FilterItem[] {
    return this.filters.flatMap((group) => group.filters);
  }

  getFilterItemById(id: number | string): FilterItem | undefined {
    return this.items.find((item) => sameId(item.id, id));
  }

  getCurrentItems(): FilterItem[] {
    return this.items.filter((item) => item.select);
  }

  collectSelectIds(): Set<number> {
    return new Set(this.getCurrentItems().flatMap((item) => item.id ?? []));
  }

  /** The chosen day as a period. The period is empty while the user hasn't picked the day yet. */
  getTimeRanges(): Range<Date> | undefined {
    const item = this.getCurrentItems().find(({ id }) => singleDays.includes(Number(id)));
    if (!item) return undefined;
    const day = Number(item.id) === CommonFilterId.time ? item.date : FilterUtils.filterId2Time(item.id);
    return new Range(day, day);
  }

  /** The titles of the active filters, to be shown below the search field. */
  getEnableTitleNames(): string[] {
    return this.getCurrentItems()
      .filter((item) => !item.isDefault || item.alwaysShow)
      .flatMap((item) => item.displayTitle || []);
  }

  /** whether anything but the defaults is chosen */
  get isFiltered(): boolean {
    return this.getCurrentItems().some((item) => !item.isDefault);
  }

  isDisabled(item: FilterItem): boolean {
    return !!item.disableWhenSelects?.some((id) => this.getFilterItemById(id)?.select);
  }

  /** Chooses or clears the item as a tap on it does. */
  check(item: FilterItem): void {
    if (this.isDisabled(item)) return;
    const group = this.filters.find(({ filters }) => filters.includes(item))!;
    const isChosen = item.exclusive || !item.select;
    for (const other of group.filters) {
      if (other !== item && isChosen && (item.exclusive || other.exclusive)) choose(other, false);
    }
    choose(item, isChosen);
    if (group.getCurrentItems().length === 0) for (const other of group.filters) choose(other, !!other.isDefault);
    for (const other of this.getCurrentItems()) if (this.isDisabled(other)) choose(other, false);
  }

  /** Chooses the items of the selection, and takes over the values that the user has picked. */
  fillSelectAttrs(selection: Filters): void {
    for (const item of this.items) {
      const chosen = item.id === undefined ? undefined : selection.getFilterItemById(item.id);
      choose(item, !!chosen);
      if (chosen) item.takeValue(chosen);
    }
  }

  getSelection(): Filters {
    return this.copyWith((item) => !!item.select);
  }

  /** A selection in which the group has its default items again; without a group, all groups have. */
  getDefaultFilter(group?: FilterGroup): Filters {
    const selection = this.copyWith((item, owner) =>
      Boolean(!group || owner === group || sameId(owner.id, group.id) ? item.isDefault : item.select),
    );
    for (const item of selection.items) item.select = true;
    return selection;
  }

  copy(): Filters {
    return this.copyWith(() => true);
  }

  private copyWith(isKept: (item: FilterItem, group: FilterGroup) => boolean): Filters {
    const copy = new Filters();
    copy.filters = this.filters.map((group) =>
      Object.assign(new FilterGroup(), group, {
        filters: group.filters.filter((item) => isKept(item, group)).map((item) => item.copy()),
      }),
    );
    return copy;
  }
}

function choose(item: FilterItem, isChosen: boolean): void {
  item.select = isChosen;
  if (!isChosen) item.dropValue();
}
