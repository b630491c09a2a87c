import { Subject } from "rxjs";
import { PathUtils } from "@/base-business/path-utils";
import { FileUtils } from "@/common-base-module/file-utils";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { UUIDGen } from "@/common-base-module/uuid";
import { DraftStore } from "@/data/drafts/draft-store";
import { userCenter } from "@/user-center/user-center";
import { InventoryInDetailStatus } from "./stock-in-codes";
import { InventoryDraft } from "./stock-in-drafts";

/** The one draft that goods are scanned into. */
export const inventoryInTypeScanDraftFileName = "scan";

/** Stock-in orders that were begun on this device. They belong to an employee in a clinic. */
export class InventoryInDraftManage {
  static readonly inventoryInDraftManageInstance = new InventoryInDraftManage();

  /** Drafts changed, here or at the service. */
  readonly draftObserver = new Subject<void>();
  private readonly store = new DraftStore({
    record: InventoryDraft,
    idOf: (draft) => draft.__draftId,
    directory: draftDir,
  });

  static generateDraftId(): string {
    return UUIDGen.generate();
  }

  /** Last saved first. */
  async getAllDrafts(): Promise<InventoryDraft[]> {
    const drafts = await this.store.all();
    // the draft of an order that is open at the service keeps that state in its own file
    return drafts.map((draft) =>
      JsonMapper.deserialize(InventoryDraft, { ...draft, status: InventoryInDetailStatus.draft }),
    );
  }

  /** An id without a draft opens an empty one to scan into. */
  async loadInventoryInDraft(id: string): Promise<InventoryDraft> {
    const isKnown = (await this.store.all()).some(({ __draftId }) => __draftId === id);
    if (isKnown) return this.store.load(id);
    const draft = new InventoryDraft();
    draft.clinicId = userCenter.clinic?.clinicId;
    draft.__draftId = inventoryInTypeScanDraftFileName;
    return draft;
  }

  async saveDraft(draft: InventoryDraft): Promise<void> {
    await this.store.save(draft);
    this.draftObserver.next();
  }

  async removeDraft(draftId: string): Promise<void> {
    await this.store.remove(draftId);
    this.draftObserver.next();
  }
}

async function draftDir(): Promise<string> {
  const directory = `${await PathUtils.getInventoryDir()}/stock_in`;
  if (!(await FileUtils.fileExists(directory))) await FileUtils.createDir(directory);
  return directory;
}
