import { merge, type Observable, type Subscription, throttleTime } from "rxjs";
import { onlineMessageManager } from "@/base-business/online-message/online-message-manager";

export interface ListPage<Row> {
  rows: readonly Row[];
  /** of all pages; where a reply doesn't tell, a full page means that there may be more */
  totalCount: number | undefined;
}

/** The rows of a list that comes page by page, and that is kept as it is on the service while it is open. */
export class PagedList<Row extends { id?: string | undefined } = any> {
  rows: readonly Row[] = [];
  hasMore = false;
  /** somebody waits for rows */
  loading = false;
  /** of the latest load, unless nobody has asked for it */
  error: unknown;

  /** how many rows the list shall hold once it has loaded */
  private wanted: number;
  /** The rows may have changed: the next load begins with the first one. */
  private isOutdated = true;
  private latest = 0;

  constructor(
    /** answers the rows that match at this moment */
    private readonly query: (offset: number, limit: number) => Promise<ListPage<Row>>,
    private readonly onChange: () => void,
    private readonly pageSize = 20,
  ) {
    this.wanted = pageSize;
  }

  /** Something else is looked for: the rows so far go. */
  restart(): Promise<void> {
    this.rows = [];
    this.hasMore = false;
    this.wanted = this.pageSize;
    return this.reload();
  }

  /** The rows stay on the screen until the new ones are there. */
  reload(): Promise<void> {
    this.isOutdated = true;
    return this.load();
  }

  async loadMore(): Promise<void> {
    if (this.loading || !this.hasMore) return;
    this.wanted = this.rows.length + this.pageSize;
    await this.load();
  }

  /**
   * Whatever `changes` tells of, the list may show it, and so it may what nobody could tell while the push channel was
   * lost. One step on the service can be told several times.
   */
  follow(changes: Observable<unknown>): Subscription {
    return merge(changes, onlineMessageManager.reconnectedObserver)
      .pipe(throttleTime(300, undefined, { leading: true, trailing: true }))
      .subscribe(() => {
        this.isOutdated = true;
        void this.ask();
      });
  }

  private load(): Promise<void> {
    this.loading = true;
    this.error = undefined;
    this.onChange();
    return this.ask();
  }

  /** What is still on its way is no longer waited for: this load brings it as well. */
  private async ask(): Promise<void> {
    const request = ++this.latest;
    const offset = this.isOutdated ? 0 : this.rows.length;
    const limit = this.wanted - offset;
    try {
      const page = await this.query(offset, limit);
      if (request !== this.latest) return;
      this.take(page, offset, limit);
    } catch (error) {
      // Nobody has asked for a quiet load, and the next one makes up for it.
      if (request !== this.latest || !this.loading) return;
      this.error = error;
    }
    this.loading = false;
    this.onChange();
  }

  private take({ rows, totalCount }: ListPage<Row>, offset: number, limit: number): void {
    const before = this.rows.slice(0, offset);
    // a row that is new on the service moves the others on by one
    const known = new Set(before.map(({ id }) => id));
    this.rows = [...before, ...rows.filter(({ id }) => id === undefined || !known.has(id))];
    const isLast = totalCount === undefined ? rows.length < limit : offset + rows.length >= totalCount;
    this.hasMore = rows.length > 0 && !isLast;
    this.isOutdated = false;
    this.error = undefined;
  }
}
