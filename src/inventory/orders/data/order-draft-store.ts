import { Subject } from "rxjs";
import { PathUtils } from "@/base-business/path-utils";
import { FileUtils } from "@/common-base-module/file-utils";
import { JsonMapper, type RecordClass } from "@/common-base-module/json-mapper";
import { UUIDGen } from "@/common-base-module/uuid";
import { DraftStore } from "@/data/drafts/draft-store";

export interface OrderDraft {
  __draftId?: string | undefined;
  status?: number | undefined;
}

/** The orders of one kind that were begun on this device. They belong to an employee in a clinic. */
export abstract class OrderDraftStore<Draft extends OrderDraft> {
  /** Emits the id of each draft that was submitted or deleted: it may still be open on another page. */
  static readonly removals = new Subject<string>();
  /** Drafts changed, here or at the service. */
  readonly draftObserver = new Subject<void>();
  private readonly store: DraftStore<Draft>;

  constructor(
    record: RecordClass<Draft>,
    /** below the inventory's directory */
    folder: string,
    /** the status by which lists know a draft of this device */
    listStatus: number,
  ) {
    // the draft of an order that is open at the service keeps that state in its own file
    const inIndex = { status: listStatus } as Partial<Draft>;
    this.store = new DraftStore({
      record,
      idOf: (draft) => draft.__draftId,
      directory: () => draftDir(folder),
      inIndex,
    });
  }

  static generateDraftId(): string {
    return UUIDGen.generate();
  }

  /** Last saved first. */
  async getAllDrafts(): Promise<Draft[]> {
    return (await this.store.all()).map((draft) => JsonMapper.copy(draft));
  }

  async saveDraft(draft: Draft): Promise<void> {
    await this.store.save(draft);
    this.draftObserver.next();
  }

  /** Keeps an order that is still being written. */
  keepDraft(draft: Draft, json: string): Promise<void> {
    return this.store.keep(draft, json);
  }

  /** Its page has closed: the lists show it as it is now. */
  async listDrafts(): Promise<void> {
    await this.store.settle();
    this.draftObserver.next();
  }

  async removeDraft(draftId: string): Promise<void> {
    if (!(await this.store.remove(draftId))) return;
    OrderDraftStore.removals.next(draftId);
    this.draftObserver.next();
  }

  /** Nothing when there is no such draft. */
  async load(id: string): Promise<Draft | undefined> {
    let entry: Draft | undefined;
    try {
      entry = await this.entryOf(id);
    } catch (error) {
      if (!(error instanceof SyntaxError)) throw error;
      // a damaged index must not lock up a draft whose id is known
      return this.store.load(id).catchIgnore();
    }
    // the index has a whole copy, should the file be gone
    return entry && this.store.load(id).catch(() => JsonMapper.copy(entry));
  }

  private async entryOf(id: string): Promise<Draft | undefined> {
    return (await this.store.all()).find(({ __draftId }) => __draftId === id);
  }
}

async function draftDir(folder: string): Promise<string> {
  const directory = `${await PathUtils.getInventoryDir()}/${folder}`;
  if (!(await FileUtils.fileExists(directory))) await FileUtils.createDir(directory);
  return directory;
}
