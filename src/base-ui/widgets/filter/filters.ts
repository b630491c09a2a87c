import type { UsageEvent } from "@/base-business/usage-report";
import { Range } from "@/base-ui/utils/collections";
import { CommonFilterId } from "./filter-ids";
import { FilterUtils } from "./filter-utils";

export { CommonFilterId, FilterGroupId } from "./filter-ids";

/** A function gives the days as they are when somebody asks: a list may stay open overnight. */
type Period = Range<Date> | (() => Range<Date>);

type FilterItemFields = Partial<Omit<FilterItem, "displayTitle" | "timeRange" | "copy" | "takeValue" | "dropValue">> & {
  timeRange?: Period | undefined;
  time?: Date | undefined;
};

export class FilterItem {
  id?: number;
  title?: string;
  /** what a header shows while this default item is chosen: "医生" for "全部医生" */
  defaultTitle?: string;
  select?: boolean;
  isDefault?: boolean;
  /** the only chosen one of its group, whenever it is chosen */
  exclusive?: boolean;
  /** told among the active filters although it is the default */
  alwaysShow?: boolean;
  /** can't be chosen together with these */
  disableWhenSelects?: number[];
  /**
   * Asks the user for the item's value, writes it into the item that it is given, with a title that tells it, and gives
   * that item back; nothing when the user leaves.
   */
  asyncChange?: (item: FilterItem) => Promise<FilterItem | undefined>;
  date?: Date;
  maxDate?: Date;
  /** the record that the choice stands for */
  info?: any;
  statPoint?: UsageEvent;
  rowCount?: number;
  private period?: Period;
  /** what the item was called before the user picked its value */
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

  /** Takes over what the user has picked in a copy of the item. An item without a title only names this one. */
  takeValue(picked: FilterItem): void {
    if (picked.title === undefined) return;
    if (picked.title !== this.title) this.unpicked ??= { title: this.title };
    this.title = picked.title;
    this.date = picked.date;
    this.period = picked.period;
    this.info = picked.info;
  }

  /** Forgets a value that the user has picked; one that the page has given stays. */
  dropValue(): void {
    if (!this.unpicked) return;
    this.title = this.unpicked.title;
    this.unpicked = this.date = this.period = undefined;
  }
}

/** A day of the registration lists. */
export class TimeFilterItem extends FilterItem {
  time?: Date;
}

export class FilterGroup {
  id?: number | string;
  name?: string;
  subTips?: string;
  /** items in a row of the panel */
  rowCount?: number;
  filters: FilterItem[] = [];

  getCurrentItems(): FilterItem[] {
    return this.filters.filter((item) => item.select);
  }
}

export interface FilterGroupFields extends Partial<Omit<FilterGroup, "filters" | "getCurrentItems">> {
  filters?: FilterItemFields[] | undefined;
}

/** Ids may come as texts. */
const sameId = (one: number | string | undefined, other: number | string | undefined) =>
  one !== undefined && String(one) === String(other);

const singleDays: number[] = [
  CommonFilterId.timeToday,
  CommonFilterId.timeYesterday,
  CommonFilterId.timeBeforeYesterday,
  CommonFilterId.time,
];

/**
 * The filters of a list, in groups. What the user chooses travels as a selection: a set with the same groups that holds
 * the chosen items alone.
 */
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

  /** The chosen day as a period; an empty one while the user has yet to pick it. */
  getTimeRanges(): Range<Date> | undefined {
    const item = this.getCurrentItems().find(({ id }) => singleDays.includes(Number(id)));
    if (!item) return undefined;
    const day = Number(item.id) === CommonFilterId.time ? item.date : FilterUtils.filterId2Time(item.id);
    return new Range(day, day);
  }

  /** The titles of the active filters. */
  getEnableTitleNames(): string[] {
    return this.getCurrentItems()
      .filter((item) => !item.isDefault || item.alwaysShow)
      .flatMap((item) => item.displayTitle || []);
  }

  /** whether the choice is another than the default */
  get isFiltered(): boolean {
    return this.getCurrentItems().some((item) => !item.isDefault);
  }

  isDisabled(item: FilterItem): boolean {
    return !!item.disableWhenSelects?.some((id) => this.getFilterItemById(id)?.select);
  }

  /** What a tap on the item does to the choice. */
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

  /** Makes the set show the selection, with the values that were picked. */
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

  /** The selection with the group at its defaults and the others as they are; without a group, all at their defaults. */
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
