import { Subject } from "rxjs";
import { PathUtils } from "@/base-business/path-utils";
import { FileUtils } from "@/common-base-module/file-utils";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { LogUtils } from "@/common-base-module/log";
import { userCenter } from "@/user-center/user-center";
import { InventoryDraft } from "./stock-in-drafts";

const draftFile = async () => `${await PathUtils.getInventoryDir()}/draft.json`;

/**
 * No page uses it any more: the older way to keep a stock-in order, one draft a clinic in one file. Today's drafts are
 * kept by `InventoryInDraftManage`.
 */
export class InventoryDraftManager {
  static readonly instance = new InventoryDraftManager();

  /** After each clinic change, saving and removal, with the draft that is held then. */
  readonly draftChangeObserver = new Subject<{ draft?: InventoryDraft | undefined }>();
  private _draft: InventoryDraft | undefined;
  /** counts what outdates a file that is still being read */
  private changes = 0;

  private constructor() {
    userCenter.sClinicChangeObserver.subscribe(async () => {
      this.hold(undefined);
      this.draftChangeObserver.next({ draft: await this.loadDraft() });
    });
  }

  /** Nothing when there is none, or none that can be read. */
  async loadDraft(): Promise<InventoryDraft | undefined> {
    if (this._draft) return this._draft;
    const { changes } = this;
    try {
      const text = await FileUtils.readAsString(await draftFile());
      if (text && changes === this.changes) this._draft = JsonMapper.deserialize(InventoryDraft, JSON.parse(text));
    } catch (error) {
      LogUtils.d(`loadDraft = str = ${error}`);
    }
    return this._draft;
  }

  async saveDraft(draft: InventoryDraft): Promise<void> {
    const clinicId = userCenter.clinic?.clinicId;
    await FileUtils.writeAsString(await draftFile(), JSON.stringify(draft));
    if (clinicId !== userCenter.clinic?.clinicId) return;
    this.hold(draft);
    this.draftChangeObserver.next({ draft });
  }

  /** Never fails. */
  async removeDraft(): Promise<void> {
    try {
      await FileUtils.deleteFile(await draftFile());
    } catch (error) {
      LogUtils.d(`e =${error}`);
    }
    this.hold(undefined);
    this.draftChangeObserver.next({});
  }

  private hold(draft: InventoryDraft | undefined): void {
    this._draft = draft;
    this.changes++;
  }
}
