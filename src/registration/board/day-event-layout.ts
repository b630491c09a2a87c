export interface DayEvent {
  /** in minutes */
  start: number;
  end: number;
}

export interface EventPlace {
  /** from 1 */
  column: number;
  /** how many columns are free for it, its own included */
  columnSpan: number;
  /** of all events that share this stretch of the day */
  columnCount: number;
}

/** Who comes when another one leaves needs no column of his own. */
const overlap = (one: DayEvent, other: DayEvent) => one.start < other.end && other.start < one.end;

const isFree = (column: DayEvent[] | undefined, event: DayEvent) => !column?.some((other) => overlap(other, event));

/** Lays events that overlap side by side, each as wide as its neighbours let it be. */
export function layoutDayEvents<T extends DayEvent>(events: readonly T[]): (T & EventPlace)[] {
  const sorted = [...events].sort((one, other) => one.start - other.start || other.end - one.end);
  return groupDayEvents(sorted).flatMap(arrangeDayEvents);
}

/** Events of different groups never overlap. */
function groupDayEvents<T extends DayEvent>(sorted: readonly T[]): T[][] {
  const groups: T[][] = [];
  let end = Number.NEGATIVE_INFINITY;
  for (const event of sorted) {
    if (event.start >= end) groups.push([]);
    groups.at(-1)!.push(event);
    end = Math.max(end, event.end);
  }
  return groups;
}

function arrangeDayEvents<T extends DayEvent>(group: readonly T[]): (T & EventPlace)[] {
  const columns: T[][] = [];
  const placed = group.map((event) => {
    const found = columns.findIndex((column) => isFree(column, event));
    const index = found < 0 ? columns.push([]) - 1 : found;
    columns[index]!.push(event);
    return { event, index };
  });
  return placed.map(({ event, index }) => {
    let right = index + 1;
    while (right < columns.length && isFree(columns[right], event)) right++;
    return { ...event, column: index + 1, columnSpan: right - index, columnCount: columns.length };
  });
}
