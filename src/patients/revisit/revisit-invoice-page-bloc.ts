/*
 * Holds the state of a follow-up's page and carries out its actions. The request methods dispatch
 * events, whose handlers edit the loaded record through `change` or send a step through `send`.
 * `change` writes into `detailData` in memory and sets `_hasChange`; finishing passes that record
 * to the service, while stopping sends only the id, a status and a reason. `show` replaces the
 * record with the given one and clears the flag. While the flag is set, news from the service
 * isn't taken over and leaving the page asks first.
 */
import { filter } from "rxjs";
import { errorSummary } from "@/base-business/error-text";
import { OssUpdateModules } from "@/base-business/oss-folders";
import { DialogIndex, showQueryDialog } from "@/base-ui/dialog/confirm-dialog";
import { mayDropChanges } from "@/base-ui/dialog/drop-changes";
import { closePageOf } from "@/base-ui/navigator/close-page-of";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { latePage } from "@/base-ui/pages/late-page";
import { TimePicker } from "@/base-ui/pickers/time-picker";
import { showOptionsBottomSheet } from "@/base-ui/sheet/options-sheet";
import { SureRequest } from "@/base-ui/toast/sure-request";
import { Toast } from "@/base-ui/toast/toast";
import { BaseLoadingState } from "@/bloc/base-loading-state";
import { actionEvent, BlocEvent } from "@/bloc/bloc";
import { latestOnly } from "@/bloc/latest-only";
import { newsOf } from "@/bloc/page-news";
import { WorkingStateBloc } from "@/bloc/working-state-bloc";
import { RevisitAgent } from "@/data/revisit/revisit-agent";
import {
  ModifyRevisitStatus,
  methodOptions,
  RevisitStatus,
  RevisitTemplateType,
  stopReasonOptions,
} from "@/data/revisit/revisit-codes";
import { RevisitAttachmentItem, type RevisitRecordDetail } from "@/data/revisit/revisit-records";
import { isRefused } from "@/net/refusal";
import { ImagePicker } from "@/shared/image-picking/image-picker";
import type { EmployeeRow } from "@/user-center/staff-records";
import { userCenter } from "@/user-center/user-center";
import { openPatientChat } from "@/views/patient/open-patient-chat";
import { isOnWeChat } from "../data/patient-reach";
import { loadOrigin, type RevisitOrigin } from "./revisit-origin";

export class State extends BaseLoadingState {
  detailData: RevisitRecordDetail | undefined;
  /** Undefined if it couldn't be loaded; the page works without it. */
  origin: RevisitOrigin | undefined;
  /** Whether the patient can be reached on WeChat. If this isn't known, the chat itself shows an error. */
  canWXTalk = false;

  /**
   * False until the record has loaded and again once it is no longer waiting. Handlers that have
   * checked it may therefore use `detailData!`.
   */
  get canEdit(): boolean {
    return this.detailData?.isWaiting ?? false;
  }

  /**
   * The copy is shallow: both states share one `detailData`, so later edits of the record show in
   * earlier copies too.
   */
  clone(): State {
    return Object.assign(new State(), this);
  }
}

class _EventInit extends BlocEvent {}
class _EventTalkWithWX extends BlocEvent {}
class _EventBack extends BlocEvent {}
class _EventModifyRevisitMode extends BlocEvent {}
class _EventModifyRevisitTime extends BlocEvent {}
class _EventModifyRevisitResult extends BlocEvent {}
class _EventUpdateImage extends BlocEvent {}
class _EventDeleteImage extends BlocEvent {
  constructor(readonly index: number) {
    super();
  }
}
class _EventModifyEmployees extends BlocEvent {}
class _EventStopRevisit extends BlocEvent {}
class _EventFinishRevisit extends BlocEvent {}

/** A follow-up. Entries are stored on the device until the follow-up is finished. */
export class RevisitInvoicePageBloc extends WorkingStateBloc<State> {
  protected readonly innerState = new State();
  private _hasChange = false;
  /**
   * Stopping and finishing share this one, and while it is running no news may replace the record.
   */
  private readonly sending = new SureRequest(this);

  constructor(private readonly id: string) {
    super();
    // Set here already, so that a page drawn before the event is handled shows that it is loading.
    this.innerState.startLoading();
    void this.dispatch(new _EventInit());
    // a colleague may have finished it meanwhile
    newsOf()
      .pipe(
        filter(() => this.isUntouched),
        latestOnly(() => RevisitAgent.getRevisitRecordDetail(id)),
        filter((record) => !!record && this.isUntouched),
      )
      .subscribe((record) => {
        // `isUntouched` is checked twice on the way here: before the request, to save it, and
        // after it, because an entry or a step may have begun while it ran.
        this.innerState.detailData = record;
        this.update();
      })
      .addToDisposableBag(this);
  }

  /** Whether the page shows just what the service has told. */
  private get isUntouched(): boolean {
    return !!this.innerState.detailData && !this._hasChange && !this.sending.isRunning;
  }

  requestLoad(): void {
    void this.dispatch(new _EventInit());
  }
  requestTalkWithWX(): Promise<void> {
    return this.dispatch(new _EventTalkWithWX());
  }
  requestBack(): Promise<void> {
    return this.dispatch(new _EventBack());
  }
  requestModifyRevisitMode(): Promise<void> {
    return this.dispatch(new _EventModifyRevisitMode());
  }
  requestModifyRevisitTime(): Promise<void> {
    return this.dispatch(new _EventModifyRevisitTime());
  }
  requestModifyRevisitResult(): Promise<void> {
    return this.dispatch(new _EventModifyRevisitResult());
  }
  requestUpdateImage(): Promise<void> {
    return this.dispatch(new _EventUpdateImage());
  }
  requestDeleteImage(index: number): Promise<void> {
    return this.dispatch(new _EventDeleteImage(index));
  }
  requestModifyEmployees(): Promise<void> {
    return this.dispatch(new _EventModifyEmployees());
  }
  requestStopRevisit(): Promise<void> {
    return this.dispatch(new _EventStopRevisit());
  }
  requestFinishRevisit(): Promise<void> {
    return this.dispatch(new _EventFinishRevisit());
  }

  @actionEvent(_EventInit)
  protected async _mapEventInit(): Promise<void> {
    const { innerState } = this;
    innerState.startLoading();
    this.update();
    try {
      innerState.detailData = await RevisitAgent.getRevisitRecordDetail(this.id);
      innerState.stopLoading();
    } catch (error) {
      // A record from an earlier load stays in place when a reload fails, and the lookups below
      // then run for that one.
      innerState.setLoadingError(error);
    }
    // Shows the record before the two lookups below, so that a slow one doesn't hold up the page.
    this.update();
    const { detailData } = innerState;
    if (!detailData) return;
    // A failing origin is caught on its own, so it can't take the answer about WeChat down with
    // it. An undefined answer about WeChat counts as reachable through the default.
    const [origin, isReachable = true] = await Promise.all([
      loadOrigin(detailData).catchIgnore(),
      isOnWeChat(detailData.patient?.id),
    ]);
    Object.assign(innerState, { origin, canWXTalk: isReachable });
    this.update();
  }

  @actionEvent(_EventTalkWithWX)
  protected async _mapEventTalkWithWX(): Promise<void> {
    const { detailData, canWXTalk } = this.innerState;
    // `canWXTalk` only becomes true after a record has loaded, so `detailData` is there.
    if (canWXTalk) await openPatientChat(detailData!.patient!.id!);
  }

  /**
   * Picking the same value again counts as unsaved work too, because `change` doesn't compare the
   * old value with the new one.
   */
  override get hasUnsavedWork(): boolean {
    return this._hasChange;
  }

  @actionEvent(_EventBack)
  protected async _mapEventBack(): Promise<void> {
    if (this.hasUnsavedWork) {
      const answer = await showQueryDialog("确认退出编辑吗？", "你填写的内容尚未保存，确定要离开吗 ？");
      if (answer !== DialogIndex.positive) return;
    }
    closePageOf(this);
  }

  @actionEvent(_EventModifyRevisitMode)
  protected async _mapEventModifyRevisitMode(): Promise<void> {
    const { detailData, canEdit } = this.innerState;
    if (!canEdit) return;
    // This is -1 if no mode is set or the stored one isn't among the options; the sheet then opens
    // without a preselection.
    const current = methodOptions.findIndex(({ value }) => value === detailData!.revisitMode);
    // A dismissed sheet gives undefined, which the empty list turns into an undefined `chosen`,
    // just like an empty choice. Since 0 is a valid index, the check below compares with undefined
    // instead of testing for truth.
    const [chosen] =
      (await showOptionsBottomSheet({
        title: "随访方式",
        options: methodOptions.map(({ label }) => label),
        initialSelectIndexes: current < 0 ? [] : [current],
      })) ?? [];
    if (chosen !== undefined) this.change({ revisitMode: methodOptions[chosen]!.value });
  }

  @actionEvent(_EventModifyRevisitTime)
  protected async _mapEventModifyRevisitTime(): Promise<void> {
    const { detailData, canEdit } = this.innerState;
    if (!canEdit) return;
    // The present moment is the upper limit, since this is the time at which the follow-up was
    // carried out.
    const executeTime = await TimePicker.show(detailData!.executeTime, { maxDate: new Date() });
    if (executeTime) this.change({ executeTime });
  }

  @actionEvent(_EventModifyRevisitResult)
  protected async _mapEventModifyRevisitResult(): Promise<void> {
    const { detailData, canEdit } = this.innerState;
    if (!canEdit) return;
    const props = { content: detailData!.result, type: RevisitTemplateType.result };
    const result = await KIVNavigator.navigateToPage<string>(
      latePage(() => import("./revisit-result-input-page"), "RevisitResultInputPage", props),
    );
    // Leaving the page without an answer and returning an empty text both keep the earlier result.
    if (result) this.change({ result });
  }

  @actionEvent(_EventUpdateImage)
  protected async _mapEventUpdateImage(): Promise<void> {
    if (!this.innerState.canEdit) return;
    const folder = `${userCenter.clinic?.clinicId}/${OssUpdateModules.CRM}`;
    try {
      const picture = await ImagePicker.pickImageAndUpload(undefined, folder);
      if (!picture) return;
      const { url, size } = picture;
      const item = Object.assign(new RevisitAttachmentItem(), {
        url,
        imageWidth: size.width,
        imageHeight: size.height,
      });
      // The list is read again after the upload and not taken from before it, so a picture deleted
      // in the meantime doesn't come back.
      this.change({ attachments: [...(this.innerState.detailData!.attachments ?? []), item] });
    } catch (error) {
      void Toast.show(`上传失败：${errorSummary(error)}`, { warning: true });
    }
  }

  @actionEvent(_EventDeleteImage)
  protected async _mapEventDeleteImage({ index }: _EventDeleteImage): Promise<void> {
    const { detailData, canEdit } = this.innerState;
    if (!canEdit) return;
    // Makes a new list without the given place: index 1 of [a, b, c] leaves [a, c]. An undefined
    // list becomes an empty one.
    this.change({ attachments: detailData!.attachments?.filter((_, other) => other !== index) ?? [] });
  }

  @actionEvent(_EventModifyEmployees)
  protected async _mapEventModifyEmployees(): Promise<void> {
    const { detailData, canEdit } = this.innerState;
    if (!canEdit) return;
    const props = { placeholder: "输入成员姓名", employees: detailData!.notifyEmployeeList ?? [] };
    const chosen = await KIVNavigator.navigateToPage<EmployeeRow[]>(
      latePage(() => import("@/nurse-station/effects/search-executor-page"), "SearchExecutorPage", props),
    );
    // An empty list is a valid answer and clears the members; only undefined, a page left without
    // a choice, changes nothing.
    if (chosen) this.change({ notifyEmployeeList: chosen.map(({ id, name }) => ({ id: id!, name: name! })) });
  }

  @actionEvent(_EventStopRevisit)
  protected async _mapEventStopRevisit(): Promise<void> {
    const chosen = await showOptionsBottomSheet({
      title: "选择终止原因",
      options: stopReasonOptions.map(({ label }) => label),
      showConfirmBtn: true,
    });
    if (!chosen) return;
    // Confirming without a reason gives an empty list, so `chosen[0]` and with it `cancelType` are
    // undefined, and the stop is still sent.
    const cancelType = stopReasonOptions[chosen[0]!]?.value;
    // The entries made on the page aren't part of a stop. Once it succeeds, `show` replaces them
    // with the service's record.
    await this.send("正在终止", RevisitStatus.stop, () =>
      RevisitAgent.modifyRevisitRecordDetail({ id: this.id, status: ModifyRevisitStatus.cancel, cancelType }),
    );
  }

  @actionEvent(_EventFinishRevisit)
  protected async _mapEventFinishRevisit(): Promise<void> {
    const { detailData, canEdit } = this.innerState;
    if (!canEdit) return;
    // A result made only of spaces counts as none and leads to the question as well.
    if (!detailData!.result?.trim()) {
      const answer = await showQueryDialog("不填随访结果就完成？", "完成后不能再修改", "完成随访");
      if (answer !== DialogIndex.positive) return;
    }
    // `isOwn` below treats an undefined result as "" on both sides, so a finish without a result
    // is recognised as the page's own too.
    const finish = () => RevisitAgent.finishRevisitRecord(detailData!);
    // a colleague may have finished it with another result
    const isOwn = ({ result = "" }: RevisitRecordDetail) => result === (detailData!.result ?? "");
    // False covers both an error, which `send` has already reported, and a step that can't be
    // confirmed, so success is announced only for a true.
    if (await this.send("正在保存", RevisitStatus.visited, finish, isOwn))
      void Toast.show("随访已完成", { success: true });
  }

  /** Sends a step and then shows the service's record. `status`: the status after the step. */
  private async send(
    message: string,
    status: RevisitStatus,
    step: () => Promise<RevisitRecordDetail | undefined>,
    isOwn = (_: RevisitRecordDetail) => true,
  ): Promise<boolean> {
    // Asks the service whether the step has taken effect. Only a record with the expected status
    // that also passes `isOwn` counts: after a stop whose answer was lost, a stopped record
    // confirms it, while one that is still waiting gives undefined.
    const lookUp = async () => {
      const record = await RevisitAgent.getRevisitRecordDetail(this.id);
      if (record?.status !== status || !isOwn(record)) return undefined;
      // Reached only when the lookup confirms the step, so subscribers aren't told of a change
      // that didn't happen.
      RevisitAgent.revisitStatusPublisher.next();
      return record;
    };
    try {
      // A step may succeed without returning a record. Then it is looked up, and if that finds
      // nothing suitable, the page's own record stands in, so that the success isn't mistaken for
      // an undefined outcome. `lookUp` is also passed by itself, for a step whose answer never
      // arrives.
      const changed = await this.sending.once(
        message,
        async () => (await step()) ?? (await lookUp()) ?? this.innerState.detailData!,
        lookUp,
      );
      // Without a confirmed outcome the record and its unsent entries stay as they are.
      if (changed) this.show(changed);
      return !!changed;
    } catch (error) {
      void Toast.show(errorSummary(error), { warning: true });
      // A refusal suggests that the follow-up has changed on the service. After other errors the
      // entries are simply kept for another try.
      if (isRefused(error)) await this.showEnded();
      return false;
    }
  }

  /** A colleague may have finished or stopped it. Then nothing of what was entered here can be stored any more. */
  private async showEnded(): Promise<void> {
    const record = await RevisitAgent.getRevisitRecordDetail(this.id).catchIgnore();
    // The order matters: the question comes only if the follow-up has really ended and there are
    // entries to lose. Declining it keeps them on the page.
    if (record && !record.isWaiting && (!this._hasChange || (await mayDropChanges()))) this.show(record);
  }

  private show(record: RevisitRecordDetail): void {
    this.innerState.detailData = record;
    this._hasChange = false;
    this.update();
  }

  /**
   * Callers must have made sure that a record is loaded. It is changed in place, because a spread
   * copy would lose getters of its class, such as the display text that follows `revisitMode`.
   */
  private change(fields: Partial<RevisitRecordDetail>): void {
    Object.assign(this.innerState.detailData!, fields);
    this._hasChange = true;
    this.update();
  }
}
