/*
 * Handles what is attached to a visit: pictures, question sheets, reports and the notice about
 * infectious diseases. Events of the page reach the methods through `actionEvent`, and `add` only
 * asks for the kind and passes on to the method for it. Pictures are written into the medical
 * record of the shared `OpenVisit`. Both ways to a question sheet run through `fillIn`, which lets
 * the draft hold unfinished answers while the page is open and takes over the new list afterwards.
 */
import { errorSummary } from "@/base-business/error-text";
import { OssUpdateModules } from "@/base-business/oss-folders";
import { showConfirmDialog } from "@/base-ui/dialog/confirm-dialog";
import { showOptionsBottomSheet } from "@/base-ui/sheet/options-sheet";
import { actionEvent } from "@/bloc/bloc";
import { AttachmentItem } from "@/data/attachment-item";
import { ImagePicker } from "@/shared/image-picking/image-picker";
import { userCenter } from "@/user-center/user-center";
import type { OutpatientInvoiceDetail } from "../../data/consultation-sheet";
import { OutpatientContentRefKey } from "../../data/outpatient-constants";
import type { BegunAnswers } from "../../data/question-sheet/question-sheet-records";
import { untouchedVisits } from "../../data/untouched-visits";
import { InfectiousDiseasesDetailDialog } from "./infectious-diseases-detail-dialog";
import * as events from "./invoice-events";
import type { OpenVisit } from "./open-visit";
import { sheetPages as pages } from "./sheet-pages";
import type { VisitDraft } from "./visit-draft";

/** Pictures, question sheets and reports. */
export class Attachments {
  constructor(
    private readonly visit: OpenVisit,
    private readonly draft: VisitDraft,
  ) {}

  @actionEvent(events._EventAddImage)
  async addPicture(): Promise<void> {
    const { visit } = this;
    const folder = `${userCenter.clinic?.clinicId}/${OssUpdateModules.MEDICAL_RECORD}`;
    try {
      const picture = await ImagePicker.pickImageAndUpload(undefined, folder);
      // No picture means that nothing was chosen; the record stays unchanged and no error is
      // shown.
      if (!picture) return;
      const { url, size } = picture;
      const attachments = visit.medicalRecord.attachments ?? [];
      // `sort` continues the list: with two pictures there already, the new one gets 2.
      const members = { url, imageWidth: size.width, imageHeight: size.height, sort: attachments.length };
      // The list is replaced, not extended, so whoever still holds the former array doesn't see it
      // grow.
      visit.medicalRecord.attachments = [...attachments, Object.assign(new AttachmentItem(), members)];
      visit.recordChanged();
    } catch (error) {
      await showConfirmDialog("图片上传失败", errorSummary(error));
    }
  }

  @actionEvent(events._EventRemoveImage)
  async removePicture({ index }: events._EventRemoveImage): Promise<void> {
    const record = this.visit.sheet.medicalRecord;
    if (!record?.attachments) return;
    // `toSpliced` gives a new array, too. An index past the end removes nothing.
    record.attachments = record.attachments.toSpliced(index, 1);
    this.visit.changed();
  }

  @actionEvent(events._EventAddAttachment)
  async add(): Promise<void> {
    const chosen = await showOptionsBottomSheet({ title: "添加附件", options: ["图片", "问诊单"] });
    if (!chosen) return;
    // `chosen` holds the indexes of the options: 0 is the picture, the other one the question
    // sheet. Reordering the options needs a change here.
    await (chosen[0] === 0 ? this.addPicture() : this.addQuestionSheet());
  }

  @actionEvent(events._EventAddQuestionSheet)
  async addQuestionSheet(): Promise<void> {
    const { sheet, begunAnswers } = this.visit;
    await this.fillIn(() => pages.newQuestionSheet(sheet, begunAnswers));
  }

  @actionEvent(events._EventModifyQuestionSheet)
  async openQuestionSheet({ id }: events._EventModifyQuestionSheet): Promise<void> {
    const { notLockingIsEditing, allowEditMedicalRecord } = this.visit.state;
    // The sheet opens for reading unless the visit is being edited without a lock and the record
    // may be changed; one of the two missing is enough.
    const viewOnly = !notLockingIsEditing || !allowEditMedicalRecord;
    const { sheet: outpatientSheetDetail, begunAnswers } = this.visit;
    await this.fillIn(() => pages.questionSheet({ sheetId: id, outpatientSheetDetail, begunAnswers, viewOnly }));
  }

  private async fillIn(open: () => Promise<OutpatientInvoiceDetail | undefined>): Promise<void> {
    let edited: OutpatientInvoiceDetail | undefined;
    // The page's result leaves through `edited`, because the value returned to `whileWriting` is
    // what would stay for the draft. The second callback puts unfinished answers into the sheet
    // that it is handed.
    await this.draft.whileWriting<BegunAnswers>(
      async () => {
        edited = await open();
        // the service has the answers, so the draft doesn't need them any more
        return undefined;
      },
      (sheet, answers) => {
        // Answers of other question sheets stay; for the same key the newer ones win.
        sheet.begunAnswers = { ...sheet.begunAnswers, ...answers };
      },
    );
    // The page was left without a result, so neither the list nor the scroll position changes.
    if (!edited) return;
    // only the list: the sheet may have been loaded anew meanwhile
    this.visit.sheet.questionSheets = edited.questionSheets;
    // the service has already stored the list if it knows the sheet
    if (edited.id) untouchedVisits.delete(edited.id);
    else this.visit.changed();
    this.visit.scrollTo(OutpatientContentRefKey.attachment);
  }

  @actionEvent(events._EventViewReportDetail)
  async viewReport({ examinationSheetId, type }: events._EventViewReportDetail): Promise<void> {
    if (!examinationSheetId) return;
    await pages.report({ examinationSheetId, type });
    this.visit.update();
  }

  @actionEvent(events._EventShowInfectiousDiseasesDetail)
  async viewInfectiousDiseases(): Promise<void> {
    const diseases = this.visit.sheet.medicalRecord?.includeInfectiousDiseasesList;
    if (diseases?.hasInfectiousDiseases) await InfectiousDiseasesDetailDialog.show(diseases);
  }
}
