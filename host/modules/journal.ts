const KEPT = 50;

/** The last entries of one kind, newest first, to be shown in the developer panel. */
export class Journal<T> {
  entries: readonly { id: number; time: Date; entry: T }[] = [];
  private count = 0;
  private readonly listeners = new Set<() => void>();

  add(entry: T): void {
    this.entries = [{ id: ++this.count, time: new Date(), entry }, ...this.entries].slice(0, KEPT);
    for (const listener of this.listeners) listener();
  }

  readonly subscribe = (listener: () => void): (() => void) => {
    this.listeners.add(listener);
    return () => this.listeners.delete(listener);
  };
}
