import { FileUtils } from "@/common-base-module/file-utils";
import { JsonMapper, type RecordClass } from "@/common-base-module/json-mapper";

export interface DraftStoreOptions<T> {
  record: RecordClass<T>;
  /** the draft's id, which also names its file */
  idOf: (draft: T) => string | undefined;
  /** The directory of the drafts. It is asked for at each call, because it depends on employee and clinic. */
  directory: () => Promise<string>;
  /** members that are replaced in the index's copy of a draft */
  inIndex?: Partial<T>;
}

/**
 * A draft in the index. It is stored as text, and parsed only when a list needs it, because sheets can be large and are
 * saved often.
 */
interface Entry<T> {
  id: string | undefined;
  json: string;
  draft?: T;
}

/**
 * Stores sheets on the device until the service has them: one file for each, and an index with full copies for lists.
 * Calls are carried out in their order, each in the directory that was current when it was made. So neither two fast
 * saves nor a clinic switch can mix drafts up.
 */
export class DraftStore<T extends object> {
  private index?: {
    directory: string;
    /** The file as it was last seen. Another window may write it too. */
    text: string;
    entries: readonly Entry<T>[];
    /** the drafts that are newer here than in the file */
    ahead: ReadonlySet<string | undefined>;
  };
  private last: Promise<unknown> = Promise.resolve();

  constructor(private readonly options: DraftStoreOptions<T>) {}

  /** The draft saved last comes first. Each change makes a new list. */
  all(): Promise<readonly T[]> {
    return this.inTurn(async (directory) =>
      (await this.read(directory)).map((entry) => {
        entry.draft ??= Object.assign(this.parse(entry.json), this.options.inIndex);
        return entry.draft;
      }),
    );
  }

  load(id: string): Promise<T> {
    return this.inTurn(async (directory) => this.parse(await FileUtils.readAsString(fileOf(directory, id))));
  }

  /** Saves the draft as it is now. The caller may go on changing it at once. */
  save(draft: T): Promise<void> {
    const json = JSON.stringify(draft);
    return this.inTurn(async (directory) => {
      const entry = await this.store(directory, draft, json);
      await this.write(directory, withFirst(entry, await this.entries(directory)));
    });
  }

  /**
   * A cheaper `save` for a sheet that is being edited: its copy in the index file is only written by `settle`, when the
   * user leaves the sheet.
   */
  keep(draft: T, json: string): Promise<void> {
    return this.inTurn(async (directory) => {
      const entry = await this.store(directory, draft, json);
      const isAhead = this.index?.directory === directory && this.index.ahead.has(entry.id);
      const listed = isAhead ? this.index!.entries : await this.entries(directory);
      const entries = withFirst(entry, listed);
      if (this.index && listed.some(({ id }) => id === entry.id))
        this.index = { ...this.index, entries, ahead: new Set([...this.index.ahead, entry.id]) };
      else await this.write(directory, entries);
    });
  }

  settle(): Promise<void> {
    return this.inTurn(async () => {
      if (this.index?.ahead.size) await this.write(this.index.directory, await this.entries(this.index.directory));
    });
  }

  /** Answers whether there was such a draft. */
  remove(id: string): Promise<boolean> {
    return this.inTurn(async (directory) => {
      const entries = await this.entries(directory);
      const others = entries.filter((entry) => entry.id !== id);
      await this.write(directory, others);
      const file = fileOf(directory, id);
      // without its entry in the index the draft is gone, so a file that can't be deleted does no harm
      if (await FileUtils.fileExists(file)) await FileUtils.deleteFile(file).catchIgnore();
      return others.length < entries.length;
    });
  }

  /** Writes the draft's file, and answers its entry for the index. */
  private async store(directory: string, draft: T, json: string): Promise<Entry<T>> {
    const id = this.options.idOf(draft);
    if (!id) throw new Error("A draft needs an id to be saved");
    await FileUtils.writeAsString(fileOf(directory, id), json);
    return { id, json };
  }

  private entries(directory: string): Promise<readonly Entry<T>[]> {
    return this.read(directory).catch((error) => {
      // Ignore a damaged index, which would otherwise keep new drafts from being saved.
      if (error instanceof SyntaxError) return this.index?.directory === directory ? this.index.entries : [];
      throw error;
    });
  }

  private async read(directory: string): Promise<readonly Entry<T>[]> {
    const path = indexOf(directory);
    const text = (await FileUtils.fileExists(path)) ? await FileUtils.readAsString(path) : "{}";
    const mine = this.index?.directory === directory ? this.index : undefined;
    if (mine?.text === text) return mine.entries;
    const { allDraft = [] } = JSON.parse(text);
    const listed: Entry<T>[] = allDraft.map((json: object) => {
      const draft = JsonMapper.deserialize(this.options.record, json);
      return { id: this.options.idOf(draft), json: JSON.stringify(json), draft };
    });
    // the application may have ended before the index had a draft's last changes
    const stored = mine ? listed : await Promise.all(listed.map((entry) => this.latest(directory, entry)));
    const ahead = mine?.ahead ?? new Set();
    const newer = mine?.entries.filter(({ id }) => ahead.has(id)) ?? [];
    const entries = [...newer, ...stored.filter(({ id }) => !ahead.has(id))];
    this.index = { directory, text, entries, ahead };
    return entries;
  }

  /** The entry as its own file has it, unless that can't be read. */
  private async latest(directory: string, entry: Entry<T>): Promise<Entry<T>> {
    try {
      const json = await FileUtils.readAsString(fileOf(directory, entry.id!));
      JSON.parse(json);
      return { id: entry.id, json };
    } catch {
      return entry;
    }
  }

  private async write(directory: string, entries: readonly Entry<T>[]): Promise<void> {
    const { inIndex } = this.options;
    const copies = entries.map(({ json }) => (inIndex ? JSON.stringify({ ...JSON.parse(json), ...inIndex }) : json));
    const text = `{"allDraft":[${copies.join(",")}]}`;
    await FileUtils.writeAsString(indexOf(directory), text);
    this.index = { directory, text, entries, ahead: new Set() };
  }

  private parse(text: string): T {
    return JsonMapper.deserialize(this.options.record, JSON.parse(text) as object);
  }

  private inTurn<R>(step: (directory: string) => Promise<R>): Promise<R> {
    const turn = Promise.all([this.options.directory(), this.last]).then(([directory]) => step(directory));
    this.last = Promise.allSettled([this.last, turn]).then(() => undefined);
    return turn;
  }
}

const withFirst = <T>(entry: Entry<T>, others: readonly Entry<T>[]): Entry<T>[] => [
  entry,
  ...others.filter(({ id }) => id !== entry.id),
];
const indexOf = (directory: string): string => `${directory}/index.json`;
const fileOf = (directory: string, id: string): string => `${directory}/${id}.dat`;
