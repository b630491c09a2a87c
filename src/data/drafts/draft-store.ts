import { FileUtils } from "@/common-base-module/file-utils";
import { JsonMapper, type RecordClass } from "@/common-base-module/json-mapper";

export interface DraftStoreOptions<T> {
  record: RecordClass<T>;
  /** Names the draft and its file. */
  idOf: (draft: T) => string | undefined;
  /** Where the drafts lie. It may change from one call to the next, as employee and clinic do. */
  directory: () => Promise<string>;
  /** what the copy in the index has in place of the draft's own members */
  inIndex?: Partial<T>;
}

/** A draft as the index has it. Sheets may be large and are saved often, so it is read only when a list asks for it. */
interface Entry<T> {
  id: string | undefined;
  json: string;
  draft?: T;
}

/**
 * Sheets that are kept on this device until the service has them: a file for each, and an index of whole copies for the
 * lists. What is called first is done first, in the directory that was current then, so that neither two quick saves nor
 * a clinic switch can mix anything up.
 */
export class DraftStore<T extends object> {
  private index?: {
    directory: string;
    entries: readonly Entry<T>[];
    /** its file has older copies */
    isBehind?: boolean;
  };
  private last: Promise<unknown> = Promise.resolve();

  constructor(private readonly options: DraftStoreOptions<T>) {}

  /** Last saved first. Each change makes a new list. */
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

  /** Stores the draft as it is now: it may be changed further at once. */
  save(draft: T): Promise<void> {
    const json = JSON.stringify(draft);
    return this.inTurn(async (directory) => this.write(directory, await this.store(directory, draft, json)));
  }

  /** The same while a sheet is being written. Its copy in the index is renewed by `settle`, once the sheet is left. */
  keep(draft: T, json: string): Promise<void> {
    return this.inTurn(async (directory) => {
      const isListed = (await this.entries(directory)).some(({ id }) => id === this.options.idOf(draft));
      const entries = await this.store(directory, draft, json);
      if (isListed) this.index = { directory, entries, isBehind: true };
      else await this.write(directory, entries);
    });
  }

  settle(): Promise<void> {
    return this.inTurn(async () => {
      if (this.index?.isBehind) await this.write(this.index.directory, this.index.entries);
    });
  }

  remove(id: string): Promise<void> {
    return this.inTurn(async (directory) => {
      const entries = await this.entries(directory);
      await this.write(
        directory,
        entries.filter((entry) => entry.id !== id),
      );
      const file = fileOf(directory, id);
      // the draft is gone with its entry: a file that stays behind harms nobody
      if (await FileUtils.fileExists(file)) await FileUtils.deleteFile(file).catchIgnore();
    });
  }

  /** Writes the draft's file, and answers the entries of the index that go with it. */
  private async store(directory: string, draft: T, json: string): Promise<Entry<T>[]> {
    const id = this.options.idOf(draft);
    if (!id) throw new Error("A draft needs an id to be saved");
    await FileUtils.writeAsString(fileOf(directory, id), json);
    return [{ id, json }, ...(await this.entries(directory)).filter((entry) => entry.id !== id)];
  }

  private entries(directory: string): Promise<readonly Entry<T>[]> {
    return this.read(directory).catch((error) => {
      // An index that is damaged for good must not keep new work from being saved.
      if (error instanceof SyntaxError) return [];
      throw error;
    });
  }

  private async read(directory: string): Promise<readonly Entry<T>[]> {
    if (this.index?.directory !== directory) {
      const path = indexOf(directory);
      const { allDraft = [] } = (await FileUtils.fileExists(path))
        ? JSON.parse(await FileUtils.readAsString(path))
        : {};
      const entries = allDraft.map((json: object) => {
        const draft = JsonMapper.deserialize(this.options.record, json);
        return { id: this.options.idOf(draft), json: JSON.stringify(json), draft };
      });
      this.index = { directory, entries };
    }
    return this.index.entries;
  }

  private async write(directory: string, entries: readonly Entry<T>[]): Promise<void> {
    const { inIndex } = this.options;
    const copies = entries.map(({ json }) => (inIndex ? JSON.stringify({ ...JSON.parse(json), ...inIndex }) : json));
    await FileUtils.writeAsString(indexOf(directory), `{"allDraft":[${copies.join(",")}]}`);
    this.index = { directory, entries };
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

const indexOf = (directory: string): string => `${directory}/index.json`;
const fileOf = (directory: string, id: string): string => `${directory}/${id}.dat`;
