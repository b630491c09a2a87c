/** A file's content, or "directory". */
export type Entry = Blob | "directory";

export interface FileTransaction {
  get(path: string): Promise<Entry | undefined>;
  set(path: string, entry: Entry): Promise<unknown>;
  delete(path: string): Promise<unknown>;
  /** all paths below a directory, at any depth */
  below(path: string): Promise<string[]>;
}

export interface FileStorage {
  /**
   * Runs `work` as a transaction: changes are made in the order of the calls, and none at all if `work` fails. `work`
   * may await only calls of this transaction.
   */
  run<T>(mode: "readonly" | "readwrite", work: (transaction: FileTransaction) => Promise<T>): Promise<T>;
}

/** Keeps files in memory, for tests. */
export class MemoryStorage implements FileStorage {
  private entries = new Map<string, Entry>();
  private last: Promise<unknown> = Promise.resolve();

  run<T>(_mode: "readonly" | "readwrite", work: (transaction: FileTransaction) => Promise<T>): Promise<T> {
    const result = this.last.then(async () => {
      const entries = new Map(this.entries);
      const answer = await work({
        get: async (path) => entries.get(path),
        set: async (path, entry) => entries.set(path, entry),
        delete: async (path) => entries.delete(path),
        below: async (path) => [...entries.keys()].filter((key) => key.startsWith(`${path}/`)),
      });
      this.entries = entries;
      return answer;
    });
    this.last = result.catch(() => {});
    return result;
  }
}
