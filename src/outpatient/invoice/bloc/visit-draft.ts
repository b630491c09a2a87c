import { debounceTime, distinctUntilChanged, interval, map, skip, startWith } from "rxjs";
import { clinicMark } from "@/base-business/clinic-cache";
import { openWork } from "@/base-business/open-work";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { MedicalRecord } from "@/data/medical-record/medical-record";
import type { PrescriptionWesternForm } from "@/outpatient/data/prescription/prescription-forms";
import { type DraftSheet, OutpatientDraftManager } from "../../data/consultation-drafts";
import { recordInput } from "../../medical-record-page/record-input";
import { type PrescriptionList, putPrescription } from "../../orders/sheet-orders";
import { linesOfForm } from "../../utils/sheet-forms";
import type { OpenVisit } from "./open-visit";

const drafts = OutpatientDraftManager.clinicInstance;

/** Milliseconds between two looks into an open editor, which doesn't tell of its changes. */
const editorPause = 1000;

/** Where the doctor is writing: an editor or an input page above the sheet. */
interface OpenEditor {
  /** what is written there; undefined while there is nothing to keep */
  content(): string | undefined;
  putInto(draft: DraftSheet): void;
  /** the content that the draft has */
  kept?: string | undefined;
}

/** The draft of an open visit on this device. */
export class VisitDraft {
  private readonly isSameClinic = clinicMark();
  private editor: OpenEditor | undefined;

  constructor(private readonly visit: OpenVisit) {
    visit.edits
      .pipe(debounceTime(500))
      .subscribe(() => void this.keep())
      .addToDisposableBag(visit);
    visit.addDisposable(openWork.followDraft(() => this.keep()));
  }

  /** Opens the editor of a prescription, which changes it in place. */
  whileKept<Form extends PrescriptionWesternForm>(
    list: PrescriptionList,
    form: Form,
    open: () => Promise<Form | undefined>,
  ): Promise<Form | undefined> {
    const content = () => (linesOfForm(form).length > 0 ? JSON.stringify(form) : undefined);
    return this.whileWriting({ content, putInto: (draft) => putPrescription(draft, list, form) }, open);
  }

  /** Opens an input page of the record. `write` puts its answer into a record. */
  whileRecorded<Value>(
    write: (record: MedicalRecord, value: Value) => void,
    open: () => Promise<Value | undefined>,
  ): Promise<Value | undefined> {
    const written = () => recordInput.written?.() as Value | undefined;
    const putInto = (draft: DraftSheet) => {
      draft.medicalRecord = JsonMapper.copy(draft.medicalRecord ?? new MedicalRecord());
      write(draft.medicalRecord, written()!);
    };
    return this.whileWriting({ content: () => JSON.stringify(written()), putInto }, open);
  }

  /** The draft has what is written in the editor meanwhile, since the application may end at any moment. */
  private async whileWriting<Value>(
    editor: OpenEditor,
    open: () => Promise<Value | undefined>,
  ): Promise<Value | undefined> {
    const { visit } = this;
    const outer = this.editor;
    this.editor = editor;
    const isDraft = !!visit.sheet.draftId;
    const writing = interval(editorPause)
      .pipe(map(editor.content), startWith(editor.content()), distinctUntilChanged(), skip(1))
      .subscribe(() => void this.keep())
      .addToDisposableBag(visit);
    const edited = await open().finally(() => {
      this.editor = outer;
    });
    // whatever closed the whole page leaves the draft as it is
    const isPageClosed = writing.closed;
    writing.unsubscribe();
    if (edited !== undefined || !editor.kept || isPageClosed) return edited;
    // the draft has what the doctor doesn't want
    if (isDraft || visit.hasChanged) {
      visit.changed();
      await this.keep();
    } else await this.remove();
    return undefined;
  }

  /** Whether the draft has what is written in the editor now. */
  readonly hasEditorWork = (): boolean =>
    !this.visit.state.draftFailed && !!this.editor?.kept && this.editor.kept === this.editor.content();

  /** Whether something would be lost if the page closed now. */
  get lacksChanges(): boolean {
    return this.visit.hasChanged && (!this.isPossible || !!this.visit.state.draftFailed);
  }

  async save(refreshList: boolean): Promise<void> {
    const { visit, editor } = this;
    const content = editor?.content();
    if (!(visit.hasChanged || content) || !this.isPossible) return;
    // the sheet closes only after a change of clinic, before which its draft was written
    if (!this.isSameClinic()) return;
    visit.sheet.draftId ||= OutpatientDraftManager.generateDraftId();
    const found: DraftSheet["found"] = visit.stored.found;
    const draft = { ...visit.sheet, found } as DraftSheet;
    if (editor && content) {
      editor.putInto(draft);
      editor.kept = content;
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
