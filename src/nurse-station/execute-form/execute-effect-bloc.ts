/*
 * Turns what the nurse does in the effect part of the form into events, and the events into
 * changes of one state object. The request methods only dispatch; the handler tied to the same
 * event class does the work. Handlers that need an answer wait for a dialog or page and leave
 * texts and groups alone if it is closed. Groups are edited in place and recognized by identity,
 * so views must hand back the very objects of the state.
 */
import { errorSummary } from "@/base-business/error-text";
import { OssUpdateModules } from "@/base-business/oss-folders";
import { clinicSharedPreferences } from "@/base-business/preferences";
import { DialogIndex, showConfirmDialog, showQueryDialog } from "@/base-ui/dialog/confirm-dialog";
import { SureRequest } from "@/base-ui/toast/sure-request";
import { Toast } from "@/base-ui/toast/toast";
import { actionEvent } from "@/bloc/bloc";
import { WorkingStateBloc } from "@/bloc/working-state-bloc";
import { FileUtils } from "@/common-base-module/file-utils";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { KivImagePicker } from "@/shared/image-picking/image-picker";
import { userCenter } from "@/user-center/user-center";
import { ExecuteAttachmentItem, type ExecuteEffectGroup, type TreatmentSiteGroup } from "../data/execute-records";
import { ExecuteRecordItemStatus } from "../data/nurse-codes";
import { PatientOrderDataAgent } from "../data/patient-order-data-agent";
import { CopyExecuteEffectGroupDialog } from "../effects/copy-execute-effect-group-dialog";
import { TreatmentInfoInputPage } from "../effects/treatment-info-input-page";
import { TreatmentSiteDialog } from "../effects/treatment-site-dialog";
import * as events from "./form-events";
import { contentOf, type ExecuteFormOptions, newEffectGroup, ScrollToGroup, State } from "./form-state";

/** stored as `{ status }`: whether the employee described the effect last time */
export const EXECUTE_EFFECT_SWITCH_STATUS = "executeEffectSwitchStatus";

/** The part of the execution form for the effect of a treatment. */
export abstract class ExecuteEffectBloc extends WorkingStateBloc<State> {
  /**
   * Handlers change this object and read it again after each wait, so they see what happened
   * meanwhile. Its clones are shallow: they share the groups and lists with it.
   */
  protected readonly innerState = new State();
  protected readonly slowStep = new SureRequest(this);
  /**
   * Only read here, as the labels of the dialog for the treatment site; while undefined, the
   * dialog gets none.
   */
  protected siteOptions: TreatmentSiteGroup[] | undefined;

  constructor(protected readonly options: ExecuteFormOptions) {
    super();
  }

  override initialState(): State {
    return this.innerState.clone();
  }

  /** Call it after every change. */
  protected changed(change: Partial<State> = {}): void {
    // hasChange comes last, so no `change` can switch it off. Without an argument this publishes a
    // group that was edited in place.
    Object.assign(this.innerState, change, { hasChange: true });
    this.update();
  }

  requestChangeEffectStatus(): Promise<void> {
    return this.dispatch(new events._EventChangeEffectStatus());
  }
  requestChangeEffectVisibleForPatientStatus(): Promise<void> {
    return this.dispatch(new events._EventEffectVisibleForPatient());
  }
  requestModifyEffectContent(): Promise<void> {
    return this.dispatch(new events._EventModifyEffectContent());
  }
  requestAddExecuteEffectGroup(): Promise<void> {
    return this.dispatch(new events._EventAddExecuteEffectGroup());
  }
  requestDeleteExecuteEffectGroup(group: ExecuteEffectGroup): Promise<void> {
    return this.dispatch(new events._EventDeleteExecuteEffectGroup(group));
  }
  requestCopyExecuteEffectGroup(group: ExecuteEffectGroup): Promise<void> {
    return this.dispatch(new events._EventCopyExecuteEffectGroup(group));
  }
  requestModifyEffectText(group: ExecuteEffectGroup, field: events.EffectText): Promise<void> {
    return this.dispatch(new events._EventModifyEffectText(group, field));
  }
  requestUploadImage(group: ExecuteEffectGroup): Promise<void> {
    return this.dispatch(new events._EventUploadImage(group));
  }
  requestDeleteImage(group: ExecuteEffectGroup, index: number): Promise<void> {
    return this.dispatch(new events._EventDeleteImage(group, index));
  }

  @actionEvent(events._EventChangeEffectStatus)
  protected _mapEventChangeEffectStatus(): void {
    const status = !this.innerState.effectStatus;
    // Stored at once and not on submitting, so the choice is remembered even if the form is left.
    clinicSharedPreferences.setObject(EXECUTE_EFFECT_SWITCH_STATUS, { status });
    this.changed({ effectStatus: status });
  }

  @actionEvent(events._EventEffectVisibleForPatient)
  protected _mapEventEffectVisibleForPatient(): void {
    this.changed({ effectVisibleForPatientStatus: !this.innerState.effectVisibleForPatientStatus });
  }

  @actionEvent(events._EventModifyEffectContent)
  protected async _mapEventModifyEffectContent(): Promise<void> {
    const text = await TreatmentInfoInputPage.show({ title: "备注", text: this.innerState.effectComment });
    // undefined means the page was closed; an empty text is an answer and clears the comment.
    if (text !== undefined) this.changed({ effectComment: text.trim() });
  }

  // ------------------------------------------------------------ groups

  @actionEvent(events._EventAddExecuteEffectGroup)
  protected _mapEventAddExecuteEffectGroup(): void {
    const { innerState: state } = this;
    // A new array instead of push(), since earlier clones share the old one.
    state.executeEffectGroups = [...state.executeEffectGroups, newEffectGroup()];
    state.hasChange = true;
    // Publishes a ScrollToGroup instead of calling changed(), so that the view can tell this
    // change from others. That's why hasChange is set by hand above.
    this.emitState(ScrollToGroup.fromState(state));
  }

  @actionEvent(events._EventDeleteExecuteEffectGroup)
  protected async _mapEventDeleteExecuteEffectGroup({ group }: events._EventDeleteExecuteEffectGroup): Promise<void> {
    if ((await showQueryDialog("确认删除？", "")) !== DialogIndex.positive) return;
    // Filters the list as it is after the question, so groups added meanwhile stay. A photo still
    // on its way to the deleted group doesn't block sending, as missingOf only looks at groups in
    // the list.
    this.changed({ executeEffectGroups: this.innerState.executeEffectGroups.filter((other) => other !== group) });
  }

  @actionEvent(events._EventCopyExecuteEffectGroup)
  protected async _mapEventCopyExecuteEffectGroup({ group }: events._EventCopyExecuteEffectGroup): Promise<void> {
    // A failed load is told by a toast and becomes undefined, which ends the handler below.
    const history = await this.slowStep
      .load("正在加载", () => PatientOrderDataAgent.getExecuteRecordList(this.options.detailDataId))
      .catch((error) => void Toast.show(errorSummary(error), { warning: true }));
    if (!history) return;
    const executeDetailInfos = history.executeRecords?.filter(
      ({ status }) => status !== ExecuteRecordItemStatus.canceled,
    );
    const source = await CopyExecuteEffectGroupDialog.show({ executeDetailInfos });
    if (!source) return;
    // Overwrites all texts and photos, also with the source's missing ones, but not the id:
    // contentOf leaves it out, so the group stays a record of its own.
    Object.assign(group, contentOf(source));
    this.changed();
  }

  @actionEvent(events._EventModifyEffectText)
  protected async _mapEventModifyEffectText({ group, field }: events._EventModifyEffectText): Promise<void> {
    // One list of labels for each entry of the template, empty if the entry has none. The
    // treatment site uses siteOptions instead.
    const labels = group.templateDetail?.[field]?.map(({ list = [] }) => list);
    const text = await (field === "treatmentSite"
      ? TreatmentSiteDialog.show({ text: group[field], labels: this.siteOptions })
      : TreatmentInfoInputPage.show({ title: events.effectTitles[field], text: group[field], labels }));
    if (text === undefined) return;
    group[field] = text.trim();
    this.changed();
  }

  // ------------------------------------------------------------ photos

  /** Uploads a photo. The form can be used meanwhile. */
  @actionEvent(events._EventUploadImage)
  protected async _mapEventUploadImage({ group }: events._EventUploadImage): Promise<void> {
    const folder = `${userCenter.clinic?.clinicId ?? ""}/${OssUpdateModules.EXECUTE_RECORD}`;
    const { innerState: state } = this;
    // Tells the finally block whether this upload has added an entry to uploadingGroups; a picker
    // closed without a photo adds none.
    let isPicked = false;
    const onPicked = () => {
      isPicked = true;
      this.changed({ uploadingGroups: [...state.uploadingGroups, group] });
    };
    try {
      const picture = await KivImagePicker.pickImageAndUpload(undefined, folder, onPicked);
      if (!picture) return;
      const photo = { fileName: FileUtils.getFileNameAndExt(picture.filePath), url: picture.url };
      // Reads the attachments only after the upload, so photos that arrived or were deleted
      // meanwhile are respected.
      group.attachments = [...(group.attachments ?? []), JsonMapper.deserialize(ExecuteAttachmentItem, photo)];
    } catch (error) {
      // Once the form is closed, the message would appear over some other page.
      if (!this.isDisposed) void showConfirmDialog("图片上传失败", errorSummary(error));
    } finally {
      // Removes a single entry, as the group is listed once per photo: with two uploads, [A, A]
      // becomes [A] and the other one still counts. Comparing groups would drop both. -1 matches
      // no index, so nothing is removed.
      const done = isPicked ? state.uploadingGroups.indexOf(group) : -1;
      state.uploadingGroups = state.uploadingGroups.filter((_, index) => index !== done);
      // Not changed(): picking has already set hasChange, and a closed picker must not set it.
      this.update();
    }
  }

  @actionEvent(events._EventDeleteImage)
  protected _mapEventDeleteImage({ group, index }: events._EventDeleteImage): void {
    group.attachments = group.attachments?.filter((_, position) => position !== index);
    this.changed();
  }
}
