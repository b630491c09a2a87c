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

/**
 * Sheets that are kept on this device until the service has them: a file for each, and an index of whole copies for the
 * lists. What is called first is done first, in the directory that was current then, so that neither two quick saves nor
 * a clinic switch can mix anything up.
 */
export class DraftStore<T extends object> {
  private index?: { directory: string; drafts: readonly T[] };
  private last: Promise<unknown> = Promise.resolve();

  constructor(private readonly options: DraftStoreOptions<T>) {}

  /** Last saved first. Each change makes a new list. */
  all(): Promise<readonly T[]> {
    return this.inTurn((directory) => this.read(directory));
  }

  load(id: string): Promise<T> {
    return this.inTurn(async (directory) => this.parse(await FileUtils.readAsString(fileOf(directory, id))));
  }

  /** Stores the draft as it is now: it may be changed further at once. */
  save(draft: T): Promise<void> {
    const id = this.options.idOf(draft);
    if (!id) throw new Error("A draft needs an id to be saved");
    const text = JSON.stringify(draft);
    return this.inTurn(async (directory) => {
      await FileUtils.writeAsString(fileOf(directory, id), text);
      await this.write(directory, [this.entryOf(text), ...(await this.allBut(id, directory))]);
    });
  }

  remove(id: string): Promise<void> {
    return this.inTurn(async (directory) => {
      await this.write(directory, await this.allBut(id, directory));
      const file = fileOf(directory, id);
      // the draft is gone with its entry: a file that stays behind harms nobody
      if (await FileUtils.fileExists(file)) await FileUtils.deleteFile(file).catchIgnore();
    });
  }

  private async allBut(id: string, directory: string): Promise<T[]> {
    const drafts = await this.read(directory).catch((error) => {
      // An index that is damaged for good must not keep new work from being saved.
      if (error instanceof SyntaxError) return [];
      throw error;
    });
    return drafts.filter((draft) => this.options.idOf(draft) !== id);
  }

  private async read(directory: string): Promise<readonly T[]> {
    if (this.index?.directory !== directory) {
      const path = indexOf(directory);
      const { allDraft = [] } = (await FileUtils.fileExists(path))
        ? JSON.parse(await FileUtils.readAsString(path))
        : {};
      const drafts = allDraft.map((draft: object) => JsonMapper.deserialize(this.options.record, draft));
      this.index = { directory, drafts };
    }
    return this.index.drafts;
  }

  private async write(directory: string, drafts: T[]): Promise<void> {
    await FileUtils.writeAsString(indexOf(directory), JSON.stringify({ allDraft: drafts }));
    this.index = { directory, drafts };
  }

  private entryOf(text: string): T {
    return Object.assign(this.parse(text), this.options.inIndex);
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
