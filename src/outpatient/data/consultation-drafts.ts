import { Subject } from "rxjs";
import { UUIDGen } from "@/common-base-module/uuid";
import { DraftStore } from "@/data/drafts/draft-store";
import { OutpatientInvoiceDetail } from "./consultation-sheet";
import { OutpatientConst } from "./outpatient-constants";

/** The drafts on this device changed. */
export class DraftEvent {}

/**
 * Consultations that the service doesn't have yet, or not as the doctor left them. A draft belongs to one employee in one
 * clinic. It stays until somebody removes it: once the service has confirmed the sheet, or the doctor drops it.
 */
export class OutpatientDraftManager {
  static readonly clinicInstance = new OutpatientDraftManager();

  readonly observer = new Subject<DraftEvent>();
  private readonly store: DraftStore<OutpatientInvoiceDetail>;

  /** `clinicScope` false: the drafts of the whole chain, kept apart from those of its clinics */
  constructor(readonly clinicScope = true) {
    this.store = new DraftStore({
      record: OutpatientInvoiceDetail,
      idOf: (sheet) => sheet.draftId,
      directory: () => directoryOf(clinicScope),
    });
  }

  static generateDraftId(): string {
    return UUIDGen.generate();
  }

  /** Last saved first. The list is shared: copy it before changing it. */
  getAllDrafts(): Promise<readonly OutpatientInvoiceDetail[]> {
    return this.store.all();
  }

  loadOutpatientDraft(id: string): Promise<OutpatientInvoiceDetail> {
    return this.store.load(id);
  }

  /** Stores the sheet as it is now, whatever happens to it next. `refreshList`: the lists of drafts shall know. */
  async saveDraft(sheet: OutpatientInvoiceDetail, refreshList = false): Promise<void> {
    await this.store.save(sheet);
    if (refreshList) this.observer.next(new DraftEvent());
  }

  async removeDraft(draftId: string): Promise<void> {
    await this.store.remove(draftId);
    this.observer.next(new DraftEvent());
  }
}

async function directoryOf(clinicScope: boolean): Promise<string> {
  const directory = await OutpatientConst.getDraftDir(clinicScope);
  if (!directory) throw new Error("There is no place for consultation drafts");
  return directory;
}
