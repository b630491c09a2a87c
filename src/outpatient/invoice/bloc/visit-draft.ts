import { debounceTime, skip } from "rxjs";
import { clinicMark } from "@/base-business/clinic-cache";
import { openWork } from "@/base-business/open-work";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { OpenEditor } from "@/data/drafts/open-editor";
import { type DraftSheet, OutpatientDraftManager } from "../../data/consultation-drafts";
import { OutpatientInvoiceDetail } from "../../data/consultation-sheet";
import type { OpenVisit } from "./open-visit";

const drafts = OutpatientDraftManager.clinicInstance;

/** The draft of an open visit on this device. */
export class VisitDraft {
  private readonly isSameClinic = clinicMark();
  private editor: OpenEditor<DraftSheet> | undefined;

  constructor(private readonly visit: OpenVisit) {
    visit.edits
      .pipe(debounceTime(500))
      .subscribe(() => void this.keep())
      .addToDisposableBag(visit);
    visit.addDisposable(openWork.followDraft(() => this.keep()));
  }

  /**
   * Opens a page on which the doctor edits a part of the sheet. `put` writes its answer into a sheet: meanwhile into the
   * draft, since the application may end at any moment.
   */
  readonly whileWriting = async <Answer>(
    open: () => Promise<Answer | undefined>,
    put: (sheet: DraftSheet, answer: Answer) => void,
  ): Promise<Answer | undefined> => {
    const { visit } = this;
    const outer = this.editor;
    const editor = new OpenEditor(put);
    this.editor = editor;
    const isDraft = !!visit.sheet.draftId;
    const writing = editor.changes
      .pipe(skip(1))
      .subscribe(() => void this.keep())
      .addToDisposableBag(visit);
    let isSheetClosed = false;
    const edited = await open().finally(() => {
      isSheetClosed = writing.closed || editor.isSheetClosed;
      if (!isSheetClosed) this.editor = outer;
      writing.unsubscribe();
    });
    if (edited !== undefined || !editor.isKept || isSheetClosed) return edited;
    // the draft has what the doctor doesn't want
    if (isDraft || visit.hasChanged) {
      visit.changed();
      await this.keep();
    } else await this.remove();
    return undefined;
  };

  /** Whether something would be lost if the page closed now. */
  get lacksChanges(): boolean {
    return this.visit.hasChanged && (!this.isPossible || !!this.visit.state.draftFailed);
  }

  async save(refreshList: boolean): Promise<void> {
    const { visit, editor } = this;
    const isWriting = !!editor?.hasContent;
    if (!(visit.hasChanged || isWriting) || !this.isPossible) return;
    // all pages are closing, the upper ones first: the draft has what was written there
    if (editor?.isKept && !isWriting) return;
    // the sheet closes only after a change of clinic, before which its draft was written
    if (!this.isSameClinic()) return;
    visit.sheet.draftId ||= OutpatientDraftManager.generateDraftId();
    // what is written in the editor isn't the sheet's yet
    const sheet = isWriting ? JsonMapper.copy(visit.sheet) : visit.sheet;
    const others = { found: visit.stored.found, begunAnswers: visit.begunAnswers };
    const draft: DraftSheet = Object.assign(new OutpatientInvoiceDetail(), sheet, others);
    const tellStored = editor?.putInto(draft);
    await drafts.saveDraft(draft, refreshList);
    tellStored?.();
  }

  async remove(): Promise<void> {
    const { sheet } = this.visit;
    if (!sheet.draftId) return;
    await drafts.removeDraft(sheet.draftId).catchIgnore();
    sheet.draftId = undefined;
  }

  /** Only waiting visits have drafts. Finished and online visits are kept by the service alone. */
  private get isPossible(): boolean {
    return this.visit.sheet.isWaitVisit && this.visit.sheet.isOnline !== 1;
  }

  private async keep(): Promise<void> {
    if (!this.visit.state.detailData) return;
    const [{ status }] = await Promise.allSettled([this.save(false)]);
    this.visit.state.draftFailed = status === "rejected";
    this.visit.update();
  }
}
