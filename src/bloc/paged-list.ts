import type { Observable, Subscription } from "rxjs";
import { newsOf } from "./page-news";

export interface ListPage<Row> {
  rows: readonly Row[];
  /** the rows of all pages; when the reply doesn't tell, a full page means that there may be more */
  totalCount: number | undefined;
}

/** A list that loads page by page and follows changes on the service while it is open. */
export class PagedList<Row extends { id?: string | undefined } = any> {
  rows: readonly Row[] = [];
  hasMore = false;
  /** whether the user waits for rows; false during a quiet reload */
  loading = false;
  /** the error of the latest load, unless that was a quiet reload */
  error: unknown;

  /** how many rows the list should hold after the next load */
  private wanted: number;
  /** Whether the rows may have changed: the next load then starts from the first row. */
  private isOutdated = true;
  private latest = 0;

  constructor(
    /** loads one page of the rows that match now */
    private readonly query: (offset: number, limit: number) => Promise<ListPage<Row>>,
    private readonly onChange: () => void,
    private readonly pageSize = 20,
  ) {
    this.wanted = pageSize;
  }

  /** Clears the rows and loads the first page, for a new search or filter. */
  restart(): Promise<void> {
    this.rows = [];
    this.hasMore = false;
    this.wanted = this.pageSize;
    return this.reload();
  }

  /** Loads the rows anew. The old ones stay on the screen until then. */
  reload(): Promise<void> {
    this.isOutdated = true;
    return this.load();
  }

  async loadMore(): Promise<void> {
    if (this.loading || !this.hasMore) return;
    this.wanted = this.rows.length + this.pageSize;
    await this.load();
  }

  /** Loads the rows anew without showing that it does. */
  refresh(): void {
    this.isOutdated = true;
    void this.ask();
  }

  /** Refreshes the list whenever one of `changes` emits or changes may have been missed. */
  follow(...changes: Observable<unknown>[]): Subscription {
    return newsOf(...changes).subscribe(() => this.refresh());
  }

  private load(): Promise<void> {
    this.loading = true;
    this.error = undefined;
    this.onChange();
    return this.ask();
  }

  /** Replaces a load that is still under way: this one brings its rows too. */
  private async ask(): Promise<void> {
    const request = ++this.latest;
    const offset = this.isOutdated ? 0 : this.rows.length;
    const limit = this.wanted - offset;
    try {
      const page = await this.query(offset, limit);
      if (request !== this.latest) return;
      this.take(page, offset, limit);
    } catch (error) {
      // A quiet reload hides its failure; the next load makes up for it.
      if (request !== this.latest || !this.loading) return;
      this.error = error;
    }
    this.loading = false;
    this.onChange();
  }

  private take({ rows, totalCount }: ListPage<Row>, offset: number, limit: number): void {
    const before = this.rows.slice(0, offset);
    // a new row on the service moves the others on by one, so the page may begin with a row that we have
    const known = new Set(before.map(({ id }) => id));
    this.rows = [...before, ...rows.filter(({ id }) => id === undefined || !known.has(id))];
    const isLast = totalCount === undefined ? rows.length < limit : offset + rows.length >= totalCount;
    this.hasMore = rows.length > 0 && !isLast;
    this.isOutdated = false;
    this.error = undefined;
  }
}
