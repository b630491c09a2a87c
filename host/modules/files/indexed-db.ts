import { type DBSchema, type IDBPDatabase, openDB } from "idb";
import type { Entry, FileStorage, FileTransaction } from "./storage";

interface Schema extends DBSchema {
  files: { key: string; value: Entry };
}

/**
 * Stores files in the browser's database, where they stay when the page is closed. Overlapping transactions run in the
 * order of their creation.
 */
export class IndexedDbStorage implements FileStorage {
  private database: Promise<IDBPDatabase<Schema>> | undefined;

  constructor(private readonly name: string) {}

  async run<T>(mode: "readonly" | "readwrite", work: (transaction: FileTransaction) => Promise<T>): Promise<T> {
    this.database ??= this.open();
    const transaction = (await this.database).transaction("files", mode as "readwrite");
    const { store } = transaction;
    try {
      const answer = await work({
        get: (path) => store.get(path),
        set: (path, entry) => store.put(entry, path),
        delete: (path) => store.delete(path),
        // "0" is the character that follows "/", so this range holds all paths that begin with `path` and "/"
        below: (path) => store.getAllKeys(IDBKeyRange.bound(`${path}/`, `${path}0`, false, true)),
      });
      await transaction.done;
      return answer;
    } catch (error) {
      transaction.done.catch(() => {});
      try {
        transaction.abort();
      } catch {
        // the database has already aborted the transaction
      }
      throw error;
    }
  }

  private open(): Promise<IDBPDatabase<Schema>> {
    const forget = () => {
      this.database = undefined;
    };
    const database = openDB<Schema>(this.name, 1, {
      upgrade: (created) => void created.createObjectStore("files"),
      terminated: forget,
    });
    database.catch(forget);
    return database;
  }
}
