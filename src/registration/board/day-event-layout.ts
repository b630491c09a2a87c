export interface DayEvent {
  /** in minutes */
  start: number;
  end: number;
}

export interface EventPlace {
  /** from 1 */
  _column: number;
  /** how many columns it covers, its own included */
  _columnSpan: number;
  /** the number of columns of its whole group */
  _columnCnt: number;
}

interface Placed extends DayEvent, EventPlace {
  /** the nearest overlapping events on the left and on the right */
  _preEvent?: Placed | undefined;
  _nextEvent?: Placed | undefined;
}

/** Events that only touch can share a column. */
const overlap = (one: DayEvent, other: DayEvent) => one.start < other.end && other.start < one.end;

/** Places overlapping events side by side, and distributes the width among them. Returns copies. */
export function layoutDayEvents<T extends DayEvent>(events: readonly T[]): (T & EventPlace)[] {
  const placed = events.map((event) => ({ ...event, _column: 1, _columnSpan: 1, _columnCnt: 1 }));
  placed.sort((one, other) => one.start - other.start || other.end - one.end);
  for (const group of groupDayEvents(placed)) new DayEventLayoutEngine(group).arrangeDayEvents();
  return placed;
}

/** Splits the events into groups that don't overlap each other. */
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

/** Only events with at least this many columns give some to others. */
const leastToShare = 3;

const lastColumnOf = ({ _column, _columnSpan }: EventPlace) => _column + _columnSpan - 1;

const findRightColumnCnt = ({ _nextEvent }: Placed): number => (_nextEvent ? 1 + findRightColumnCnt(_nextEvent) : 0);

/** Arranges one group, in place. */
class DayEventLayoutEngine {
  constructor(private readonly group: readonly Placed[]) {}

  arrangeDayEvents(): void {
    const columns: Placed[][] = [];
    const firstIn = (column: number, event: Placed) => columns[column - 1]?.find((other) => overlap(other, event));
    for (const event of this.group) {
      while (firstIn(event._column, event)) event._preEvent = firstIn(event._column++, event);
      columns[event._column - 1] ??= [];
      columns[event._column - 1]!.push(event);
    }
    const byColumn = columns.flat();
    for (const event of byColumn) {
      event._columnCnt = columns.length;
      while (lastColumnOf(event) < columns.length && !firstIn(lastColumnOf(event) + 1, event)) event._columnSpan++;
      event._nextEvent = firstIn(lastColumnOf(event) + 1, event);
    }
    for (const event of byColumn.filter(({ _columnSpan }) => _columnSpan >= leastToShare))
      this.adjustFromRightToLeft(event, Math.ceil(lastColumnOf(event) / event._column));
  }

  /** Makes a wide event narrower in favour of events on its left, down to its fair share. */
  private adjustFromRightToLeft(event: Placed, share: number): void {
    if (event._columnSpan < leastToShare) return;
    for (const partner of this.findPreEvents(event)) {
      const isDirect = partner === event._preEvent;
      const gap = isDirect ? event._columnSpan - share : event._column - lastColumnOf(partner) - 1;
      if (gap <= 0) continue;
      let moved = 0;
      while (moved < gap && this.isFree(lastColumnOf(partner) + 1 + moved, partner, event)) moved++;
      partner._columnSpan += moved;
      if (isDirect) {
        event._column += moved;
        event._columnSpan -= moved;
      }
      if (moved === gap) {
        if (isDirect) this.adjustFromRightToLeft(partner, share);
      } else if (event._columnSpan > share + 1) {
        const room = event._columnCnt - event._column + 1;
        this.adjustFromLeftToRight(event, Math.floor(room / (findRightColumnCnt(event) + 1)));
      }
    }
  }

  /** Gives the remaining columns to the event on its right. */
  private adjustFromLeftToRight(event: Placed, share: number): void {
    const next = event._nextEvent;
    if (!next || event._columnSpan < leastToShare) return;
    let moved = 0;
    while (moved < event._columnSpan - share && this.isFree(next._column - 1 - moved, next, event)) moved++;
    if (moved === 0) return;
    event._columnSpan -= moved;
    next._column -= moved;
    next._columnSpan += moved;
    this.adjustFromLeftToRight(next, share);
  }

  /**
   * The events whose right neighbour is this event, beginning with the nearest. Those more than three columns further
   * left are ignored.
   */
  private findPreEvents(event: Placed): Placed[] {
    const nearest = event._preEvent?._column ?? 0;
    return this.group
      .filter(({ _nextEvent, _column }) => _nextEvent === event && nearest - 3 <= _column && _column <= nearest)
      .sort((one, other) => other._column - one._column);
  }

  /** Whether the event can extend into a column after `leaving` has left it. */
  private isFree(column: number, event: Placed, leaving: Placed): boolean {
    const isInTheWay = (other: Placed) =>
      other._column <= column && column <= lastColumnOf(other) && overlap(other, event);
    return !this.group.some((other) => other !== event && other !== leaving && isInTheWay(other));
  }
}
