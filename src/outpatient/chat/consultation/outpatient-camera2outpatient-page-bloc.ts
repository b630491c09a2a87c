/*
 * Keeps an edited copy of a sheet's prescription photos and writes it to the service on submit.
 * Adding uploads a photo and appends it to the state, deleting takes it out of the state, and the
 * sheet itself stays as it was until the submit. The submit reads the stored list again, merges
 * the edits into it and replaces it. The flag hasChanged links these steps: an edit sets it, a
 * successful submit clears it, and both the submit and the question before leaving depend on it.
 */
import { errorSummary } from "@/base-business/error-text";
import { DialogIndex, showQueryDialog } from "@/base-ui/dialog/confirm-dialog";
import { closePageOf } from "@/base-ui/navigator/close-page-of";
import { OneRequest } from "@/base-ui/toast/one-request";
import { Toast } from "@/base-ui/toast/toast";
import { actionEvent, Bloc, BlocEvent } from "@/bloc/bloc";
import { FileUtils } from "@/common-base-module/file-utils";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { picturesOnTopOf } from "@/common-base-module/merge";
import type { OutpatientInvoiceDetail } from "@/outpatient/data/consultation-sheet";
import { OutpatientAgent } from "@/outpatient/data/outpatient-agent";
import { OutpatientConst } from "@/outpatient/data/outpatient-constants";
import { Attachment } from "@/outpatient/data/sheet-records";
import { ImagePicker, type ImagePickerSource } from "@/shared/image-picking/image-picker";
import { chatFolder } from "../conversation/chat-folder";

export interface State {
  prescriptionAttachments: readonly Attachment[];
  /**
   * Stays true even if the edits cancel each other out, for example when a photo is added and then
   * deleted again.
   */
  hasChanged: boolean;
}

class _EventTakePic extends BlocEvent {
  constructor(readonly source: ImagePickerSource) {
    super();
  }
}
class _EventDeletePrescriptionAttachment extends BlocEvent {
  constructor(readonly attachment: Attachment) {
    super();
  }
}
class _EventSubmit extends BlocEvent {}
class _EventBack extends BlocEvent {}

/** The photos of a prescription that was written on paper. The sheet gets them with the submit. */
export class OutpatientCamera2outpatientPageBloc extends Bloc<State> {
  /** so that a photo on its way counts for the limit, and is submitted with the others */
  protected override oneAtATime = true;
  private readonly submitting = new OneRequest(this);

  constructor(private readonly detailData: OutpatientInvoiceDetail) {
    super();
  }

  /**
   * Besides filling the first state, this gives the submit the list the page was opened with,
   * because detailData isn't changed here. The entries are copies, so the state shares none of
   * them with the sheet.
   */
  override initialState(): State {
    const stored = this.detailData.prescriptionAttachments ?? [];
    return { prescriptionAttachments: stored.map((one) => JsonMapper.copy(one)), hasChanged: false };
  }

  requestTakePic(source: ImagePickerSource): Promise<void> {
    return this.dispatch(new _EventTakePic(source));
  }
  requestDeletePrescriptionAttachment(attachment: Attachment): Promise<void> {
    return this.dispatch(new _EventDeletePrescriptionAttachment(attachment));
  }
  /** Closes the page with true once the service has the photos. */
  requestSubmit(): Promise<void> {
    return this.dispatch(new _EventSubmit());
  }
  requestBack(): Promise<void> {
    return this.dispatch(new _EventBack());
  }

  private get photos(): readonly Attachment[] {
    return this.currentState.prescriptionAttachments;
  }

  @actionEvent(_EventTakePic)
  protected async *_mapEventTakePic({ source }: _EventTakePic): AsyncGenerator<State> {
    const limit = OutpatientConst.kMaxPrescriptionPictures;
    // Relies on the events running one after another. With a limit of 9 and ten quick taps, the
    // tenth is checked when nine photos are already in the state, and stops before the picker
    // opens.
    if (this.photos.length >= limit) return void Toast.show(`最多上传${limit}张`);
    try {
      const picture = await ImagePicker.pickImageAndUpload(source, chatFolder());
      // Without a picture the state stays as it is, so leaving still needs no question.
      if (!picture) return;
      const { url, filePath, size } = picture;
      const filename = FileUtils.getFileNameAndExt(filePath);
      const photo = Object.assign(new Attachment(), {
        url,
        filename,
        imageWidth: size.width,
        imageHeight: size.height,
      });
      yield { prescriptionAttachments: [...this.photos, photo], hasChanged: true };
    } catch (error) {
      void Toast.show(errorSummary(error), { warning: true });
    }
  }

  @actionEvent(_EventDeletePrescriptionAttachment)
  protected async *_mapEventDelete({ attachment }: _EventDeletePrescriptionAttachment): AsyncGenerator<State> {
    // The url identifies a photo, so entries that share it go together.
    yield { prescriptionAttachments: this.photos.filter(({ url }) => url !== attachment.url), hasChanged: true };
  }

  @actionEvent(_EventSubmit)
  protected async _mapEventSubmit(): Promise<void> {
    // a second tap has waited for the first
    if (!this.currentState.hasChanged) return;
    const { id, departmentId } = this.detailData;
    // Tells two cases apart when the lists are merged: a stored photo that is in this list but no
    // longer in the state was deleted here, while one that is in neither was added elsewhere and
    // has to stay.
    const opened = this.initialState().prescriptionAttachments;
    try {
      await this.submitting.run("正在提交", async () => {
        // the request replaces the whole list, and another phone may have added photos meanwhile
        const { prescriptionAttachments = [] } = await OutpatientAgent.getOutpatientInvoiceDetail(id!);
        const photos = picturesOnTopOf(prescriptionAttachments, this.photos, opened);
        await OutpatientAgent.updateAttachments(id!, photos, true, departmentId);
      });
    } catch (error) {
      return void Toast.show(errorSummary(error), { warning: true });
    }
    // Cleared before the page closes, so a submit that waited behind this one returns at its first
    // check and closes nothing. After a failure this line isn't reached, and the photos stay ready
    // for another try.
    this.emitState({ ...this.currentState, hasChanged: false });
    closePageOf(this, true);
    void Toast.show("已提交", { success: true });
  }

  override get hasUnsavedWork(): boolean {
    return this.currentState.hasChanged;
  }

  @actionEvent(_EventBack)
  protected async _mapEventBack(): Promise<void> {
    // The dialog appears just for unsaved photos, and an answer other than the positive one keeps
    // the page open.
    const mayLeave =
      !this.hasUnsavedWork ||
      (await showQueryDialog("提示", "处方照片还未提交，确认离开？", "离开")) === DialogIndex.positive;
    if (mayLeave) closePageOf(this);
  }
}
