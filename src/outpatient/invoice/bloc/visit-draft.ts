import { debounceTime, distinctUntilChanged, interval, map, skip, startWith } from "rxjs";
import { clinicMark } from "@/base-business/clinic-cache";
import { openWork } from "@/base-business/open-work";
import type { PrescriptionWesternForm } from "@/outpatient/data/prescription/prescription-forms";
import { type DraftSheet, OutpatientDraftManager } from "../../data/consultation-drafts";
import { type PrescriptionList, putPrescription } from "../../orders/sheet-orders";
import { linesOfForm } from "../../utils/sheet-forms";
import type { OpenVisit } from "./open-visit";

const drafts = OutpatientDraftManager.clinicInstance;

/** Milliseconds between two looks into an open editor, which doesn't tell of its changes. */
const editorPause = 1000;

/** The draft of an open visit on this device. */
export class VisitDraft {
  private readonly isSameClinic = clinicMark();
  /** the prescription in the open editor, which changes it in place */
  private inEditor: { list: PrescriptionList; form: PrescriptionWesternForm; kept?: string } | undefined;

  constructor(private readonly visit: OpenVisit) {
    visit.edits
      .pipe(debounceTime(500))
      .subscribe(() => void this.keep())
      .addToDisposableBag(visit);
    visit.addDisposable(openWork.followDraft(() => this.keep()));
  }

  /** Opens an editor whose prescription is in the draft meanwhile, since the application may end at any moment. */
  async whileKept<Form extends PrescriptionWesternForm>(
    list: PrescriptionList,
    form: Form,
    open: () => Promise<Form | undefined>,
  ): Promise<Form | undefined> {
    const { visit } = this;
    const inEditor: typeof this.inEditor = { list, form };
    this.inEditor = inEditor;
    const isDraft = !!visit.sheet.draftId;
    const content = () => JSON.stringify(form);
    const writing = interval(editorPause)
      .pipe(map(content), startWith(content()), distinctUntilChanged(), skip(1))
      .subscribe(() => void this.keep())
      .addToDisposableBag(visit);
    const edited = await open().finally(() => {
      this.inEditor = undefined;
    });
    // whatever closed the whole page leaves the draft as it is
    const isPageClosed = writing.closed;
    writing.unsubscribe();
    if (edited || !inEditor.kept || isPageClosed) return edited;
    // the draft has what the doctor doesn't want
    if (isDraft || visit.hasChanged) {
      visit.changed();
      await this.keep();
    } else await this.remove();
    return undefined;
  }

  /** Whether the draft has the prescription as it is in the editor now. */
  readonly hasEditorWork = (): boolean =>
    !this.visit.state.draftFailed && !!this.inEditor && this.inEditor.kept === JSON.stringify(this.inEditor.form);

  /** Whether something would be lost if the page closed now. */
  get lacksChanges(): boolean {
    return this.visit.hasChanged && (!this.isPossible || !!this.visit.state.draftFailed);
  }

  async save(refreshList: boolean): Promise<void> {
    const { visit, inEditor } = this;
    const hasOpenPrescription = !!inEditor && linesOfForm(inEditor.form).length > 0;
    if (!(visit.hasChanged || hasOpenPrescription) || !this.isPossible) return;
    // the sheet closes only after a change of clinic, before which its draft was written
    if (!this.isSameClinic()) return;
    visit.sheet.draftId ||= OutpatientDraftManager.generateDraftId();
    const found: DraftSheet["found"] = visit.stored.found;
    const draft = { ...visit.sheet, found } as DraftSheet;
    if (hasOpenPrescription) {
      putPrescription(draft, inEditor.list, inEditor.form);
      inEditor.kept = JSON.stringify(inEditor.form);
    }
    await drafts.saveDraft(draft, refreshList);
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
