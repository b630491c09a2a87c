import { Subject } from "rxjs";
import { UUIDGen } from "@/common-base-module/uuid";
import { DraftStore } from "@/data/drafts/draft-store";
import { OutpatientInvoiceDetail } from "./consultation-sheet";
import { OutpatientConst } from "./outpatient-constants";
import type { BegunAnswers } from "./question-sheet/question-sheet-records";

/** The drafts on this device have changed. */
export class DraftEvent {}

export interface DraftSheet extends OutpatientInvoiceDetail {
  /** the sheet as the doctor found it, to find out what he has changed */
  found?: Partial<OutpatientInvoiceDetail> | undefined;
  begunAnswers?: BegunAnswers | undefined;
}

/**
 * Drafts of consultations that the service doesn't have yet, or only in an older version. Each employee has his own in
 * each clinic. A draft is kept until it is removed: when the service has confirmed the sheet, or when the doctor
 * discards it.
 */
export class OutpatientDraftManager {
  static readonly clinicInstance = new OutpatientDraftManager();

  readonly observer = new Subject<DraftEvent>();
  private readonly store: DraftStore<OutpatientInvoiceDetail>;

  /** with `clinicScope` false it has the drafts of the whole chain, which are stored separately */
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

  /** The draft saved last comes first. The list is shared, so copy it before changing it. */
  getAllDrafts(): Promise<readonly DraftSheet[]> {
    return this.store.all();
  }

  loadOutpatientDraft(id: string): Promise<DraftSheet> {
    return this.store.load(id);
  }

  /** Saves the sheet as it is now; later changes don't affect the draft. `refreshList` notifies the lists of drafts. */
  async saveDraft(sheet: DraftSheet, refreshList = false): Promise<void> {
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
