/*
 * Loads the sheet of an online consultation, keeps it current and runs the steps that change it.
 * Data takes one path: findSheet reads the sheet, and show stores it in _innerState, creates the
 * conversation's bloc if needed and emits a clone. Sending a questionnaire, finishing, refunding
 * and adding a picture go through change, which asks for a fresh read afterwards instead of
 * editing the shown sheet. Pushed news about the sheet leads to the same read. These steps use the
 * sheet getter, so they need a successful load first.
 */
import { filter, merge, Subject, switchMap } from "rxjs";
import { errorSummary, errorToStr } from "@/base-business/error-text";
import { onlineMessageManager } from "@/base-business/online-message/online-message-manager";
import { DialogIndex, showQueryDialog } from "@/base-ui/dialog/confirm-dialog";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { latePage } from "@/base-ui/pages/late-page";
import { OneRequest } from "@/base-ui/toast/one-request";
import { Toast } from "@/base-ui/toast/toast";
import { BaseLoadingState } from "@/bloc/base-loading-state";
import { actionEvent, Bloc, BlocEvent } from "@/bloc/bloc";
import { newsOf } from "@/bloc/page-news";
import { KIVError } from "@/common-base-module/errors";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { LogUtils } from "@/common-base-module/log";
import { AttachmentItem } from "@/data/attachment-item";
import type { TreatRule } from "@/data/settings/config-records";
import { OnlinePropertyConfigProvider } from "@/data/settings/online-property-config-provider";
import { reached } from "@/net/refusal";
import type { OutpatientInvoiceDetail } from "@/outpatient/data/consultation-sheet";
import { IMSceneType } from "@/outpatient/data/online/im-codes";
import type { ConsultationSheet } from "@/outpatient/data/online/online-consultation";
import { OutpatientAgent } from "@/outpatient/data/outpatient-agent";
import { OutpatientConsultationStatus } from "@/outpatient/data/outpatient-codes";
import { urlDispatcher } from "@/url-dispatcher/url-dispatcher";
import { URLProtocols } from "@/url-dispatcher/url-protocols";
import { UrlUtils } from "@/url-dispatcher/url-utils";
import { ClinicAgent } from "@/user-center/clinic-agent";
import { ChatBills } from "../cards/chat-bills";
import { type CardSurroundings, cardOf } from "../cards/consultation-cards";
import { patientChatUser, selfChatUser } from "../conversation/chat-users";
import { ConversationChatViewBloc } from "../conversation/conversation-chat-view-bloc";
import type { ChatMessage } from "../data/chat-message";
import { imCacheManager } from "../data/im-cache-manager";
import { conversationStartTime } from "./consultation-times";
import { OutpatientQuestionResultPage } from "./outpatient-question-result-page";

export class State extends BaseLoadingState {
  detailData: OutpatientInvoiceDetail | undefined;
  /** by how many milliseconds the service's clock is ahead of this device's */
  clockLead = 0;
  /** how long the clinic's consultations last, and how long a patient waits for an answer at most */
  treatRule: TreatRule | undefined;

  get currentConversionId(): string | undefined {
    return this.detailData?.consultationSheet?.conversationId;
  }
  /**
   * Without a sheet the consultation counts as running.
   */
  get isFinished(): boolean {
    return this.detailData?.consultationSheet?.isFinish() ?? false;
  }

  clone(): State {
    // Assigning to a new State keeps the getters, which a spread into a plain object would lose.
    // The copy is shallow, so clones share the same sheet object.
    return Object.assign(new State(), this);
  }
}

class _EventInit extends BlocEvent {}
class _EventRequestFinish extends BlocEvent {}
class _EventRequestRefund extends BlocEvent {}
class _EventAddOutpatientInvoice extends BlocEvent {
  constructor(readonly prescribe: boolean) {
    super();
  }
}
class _EventSendQuestionForm extends BlocEvent {
  constructor(readonly formId: string) {
    super();
  }
}
class _EventAddImageToMedicalRecord extends BlocEvent {
  constructor(readonly url: string) {
    super();
  }
}

/** One doctor's online consultation with one patient: its sheet, its conversation and what ends it. */
export class OutpatientChatPageBloc extends Bloc<State> {
  /** exists once the sheet is loaded */
  chatViewBloc: ConversationChatViewBloc | undefined;
  /**
   * The working copy, changed in place; what goes out to listeners is a clone of it.
   */
  private readonly _innerState = new State();
  private readonly _loadDataTrigger = new Subject<void>();
  /**
   * Belongs to the page and not to a conversation, so it outlives a change of chatViewBloc and is
   * closed with the page.
   */
  private readonly bills = new ChatBills();
  private readonly slowStep = new OneRequest(this);

  constructor(
    private readonly outpatientId: string | undefined,
    private readonly conversionId: string | undefined,
  ) {
    super();
    this.addDisposable({ dispose: () => this.bills.closeDisposables() });
    // Compares with the sheet held when the news arrives, because none is loaded yet at this
    // point.
    const isMeant = ({ id }: { id?: string }) => id === this._innerState.detailData?.id;
    // Reload requests and news share one stream. Before the first load they are dropped, as there
    // is nothing to refresh. A newer read makes switchMap ignore the former one, so a late reply
    // can't put an older sheet back. The catch sits on the single read, because an error that got
    // through would end the subscription and with it all later refreshes.
    merge(this._loadDataTrigger, newsOf(onlineMessageManager.outpatientMsgObserver.pipe(filter(isMeant))))
      .pipe(
        filter(() => !!this._innerState.detailData),
        switchMap(() => this.findSheet().catch((error) => LogUtils.e(`_updateSilent.error = ${errorToStr(error)}`))),
      )
      .subscribe((sheet) => sheet && this.show(sheet))
      .addToDisposableBag(this);
    void this.requestLoad();
  }

  override initialState(): State {
    return this._innerState.clone();
  }

  /** Loads the page, also for another try after a failure. */
  requestLoad(): Promise<void> {
    return this.dispatch(new _EventInit());
  }
  /** Reads the sheet again, and keeps what is shown when that fails. */
  requestReload(): void {
    this._loadDataTrigger.next();
  }
  /** Opens the consultation sheet. With `prescribe`, it first asks what to add. */
  requestAddOutpatientInvoice(prescribe = false): Promise<void> {
    return this.dispatch(new _EventAddOutpatientInvoice(prescribe));
  }
  requestFinish(): Promise<void> {
    return this.dispatch(new _EventRequestFinish());
  }
  requestRefund(): Promise<void> {
    return this.dispatch(new _EventRequestRefund());
  }
  requestSendQuestionForm(formId: string): Promise<void> {
    return this.dispatch(new _EventSendQuestionForm(formId));
  }
  /**
   * An arrow function in a field, because it is handed on as a callback and must keep its this.
   */
  readonly requestAddImageToMedicalRecord = (url: string): Promise<void> =>
    this.dispatch(new _EventAddImageToMedicalRecord(url));
  requestViewQuestionForm(hasFillQA: boolean): void {
    OutpatientQuestionResultPage.show({
      formId: this.sheet.consultationSheet?.questionSheet?.id ?? "",
      hasComplete: hasFillQA,
      onCopyImgToMedicalRecord: this.requestAddImageToMedicalRecord,
    });
  }
  requestRevokeMessage(message: ChatMessage): void {
    void this.chatViewBloc?.requestRevokeMessage(message);
  }

  /** Asks the service how many free minutes the patient has been given so far. */
  readonly readGivenTime = async (): Promise<number> =>
    (await this.findSheet()).consultationSheet?.promotionServiceTime ?? 0;

  private get sheet(): OutpatientInvoiceDetail {
    // Holds only after a load has worked; before that the value is undefined in spite of its type.
    return this._innerState.detailData!;
  }

  /** Whether the URL names this conversation: a tap on its banner opens no second page. */
  isNamedBy(url: string): boolean {
    // Undefined until the sheet is loaded, and then no URL matches.
    const shown = this._innerState.currentConversionId;
    const isChat = url.startsWith(URLProtocols.OUTPATIENT_NET_OUTPATIENT);
    return isChat && !!shown && UrlUtils.getUrlParams(url).get("conversationId") === shown;
  }

  @actionEvent(_EventInit)
  protected async *_mapEventInit(): AsyncGenerator<State> {
    this._innerState.startLoading();
    yield this._innerState.clone();
    try {
      // The three reads run side by side. The rule and the employee's settings may fail without
      // harm to the page: without a rule the header shows no countdown. A failure of the sheet is
      // the one that becomes the loading error.
      const [sheet, treatRule] = await Promise.all([
        this.findSheet(),
        OnlinePropertyConfigProvider.instance.getTreatRule().catchIgnore(),
        // says whether the header shows the whole mobile number
        ClinicAgent.getEmployeesMeConfig().catchIgnore(),
      ]);
      // Has to come before show, which may create the conversation's bloc, and that takes the
      // refund time from the rule just once.
      this._innerState.treatRule = treatRule;
      this.show(sheet);
    } catch (error) {
      this._innerState.setLoadingError(error);
      yield this._innerState.clone();
    }
  }

  private async findSheet(): Promise<OutpatientInvoiceDetail> {
    const { outpatientId, conversionId } = this;
    if (!outpatientId && !conversionId) throw new KIVError("未指定outpatientId 或 conversionId");
    // With both ids given, the sheet's own id decides.
    const sheet = outpatientId
      ? await OutpatientAgent.getOutpatientInvoiceDetail(outpatientId)
      : await OutpatientAgent.getOutpatientDetailByConversionId(conversionId!);
    // A sheet without a consultation is treated like a missing one. The code that reads
    // consultationSheet with an exclamation mark builds on this check.
    if (!sheet?.consultationSheet) throw new KIVError("网诊单不存在");
    return sheet;
  }

  private show(sheet: OutpatientInvoiceDetail): void {
    // A read may return after the page has closed; going on would create a conversation bloc for a
    // page that is gone.
    if (this.isDisposed) return;
    const state = this._innerState;
    state.detailData = sheet;
    // If the service says 10:02 while the device shows 10:00, the lead is 120000 milliseconds.
    // Without a time from the service, the device's clock is taken as it is.
    state.clockLead = sheet.currentTime ? sheet.currentTime.getTime() - Date.now() : 0;
    state.stopLoading();
    // the patient may have paid for another consultation on the same sheet
    if (!this.chatViewBloc || this.chatViewBloc.conversationId !== state.currentConversionId) {
      // The former conversation's bloc ends before its successor takes over the field; a reload
      // within the same conversation keeps it, and with it the messages already shown.
      this.chatViewBloc?.dispose();
      this.chatViewBloc = this.createViewBloc().addToDisposableBag(this);
    }
    void imCacheManager.saveOutpatientDetailData(sheet);
    this.emitState(state.clone());
  }

  private createViewBloc(): ConversationChatViewBloc {
    const { patient, consultationSheet } = this.sheet;
    const { conversationId = "", historyConsultationSheets = [] } = consultationSheet!;
    const surroundings: CardSurroundings = {
      bills: this.bills,
      // Looks into the sheet at the time of the call, so it also knows conversations that a later
      // reload brought in.
      startOf: (id) => conversationStartTime(this.sheet, id),
      refundTime: this._innerState.treatRule?.refundTime,
      openSheet: () => void this.requestAddOutpatientInvoice(),
      onCopyImgToMedicalRecord: this.requestAddImageToMedicalRecord,
    };
    // The earlier conversations go in with the newest first, the order in which the chat goes back
    // through them. toSorted leaves the sheet's own list untouched, and flatMap drops an entry
    // without a conversationId, because an empty array adds nothing.
    return new ConversationChatViewBloc({
      conversationId,
      imSceneType: IMSceneType.onlineOutpatient,
      selfChatUser: selfChatUser(),
      peerChatUser: patientChatUser(patient?.id, patient),
      historyConversationIds: historyConsultationSheets
        .toSorted((one, other) => Number(other.startTime) - Number(one.startTime))
        .flatMap((one) => one.conversationId ?? []),
      msgConverter: (message, user) => cardOf(message, user, surroundings),
    });
  }

  @actionEvent(_EventAddOutpatientInvoice)
  protected async _mapEventAddOutpatientInvoice({ prescribe }: _EventAddOutpatientInvoice): Promise<void> {
    // the doctor may have come to this chat by a banner while he was writing the sheet
    if (await urlDispatcher.isShown(`${URLProtocols.OUTPATIENT_SHEET}?id=${this.sheet.id}`)) return;
    // a copy, because the page changes its sheet in place, even if the doctor then doesn't save it
    const props = { detailData: JsonMapper.copy(this.sheet), prescribe };
    // The sheet's page is imported when it is opened, so its module needn't be loaded with the
    // chat.
    const load = () => import("@/outpatient/invoice/page/outpatient-invoice-page");
    await KIVNavigator.navigateToPage(latePage(load, "OutpatientInvoicePage", props));
  }

  @actionEvent(_EventSendQuestionForm)
  protected _mapEventSendQuestionForm({ formId }: _EventSendQuestionForm): Promise<void> {
    // The former questionnaire is noted before the new one is sent. If the reply gets lost, a
    // different id on the sheet shows that the sending worked, also when there was none before.
    const { id, questionSheet: former } = this.sheet.consultationSheet!;
    return this.change(
      "正在发送",
      () => OutpatientAgent.sendConsultationQuestion(id!, formId),
      ({ questionSheet }) => questionSheet?.id !== former?.id,
    );
  }

  @actionEvent(_EventRequestFinish)
  protected async _mapEventRequestFinish(): Promise<void> {
    // Anything but the positive answer ends here, before the service is asked.
    if ((await showQueryDialog("结束本次咨询？", "结束后不能再发送消息", "结束咨询")) !== DialogIndex.positive) return;
    const finish = () => OutpatientAgent.finishConsultation(this.sheet.id!);
    await this.change("正在结束", finish, (consultation) => consultation.isFinish());
  }

  @actionEvent(_EventRequestRefund)
  protected async _mapEventRequestRefund(): Promise<void> {
    const answer = await showQueryDialog("退还咨询费？", "咨询费将退还患者，本次咨询随即结束", "退费");
    if (answer !== DialogIndex.positive) return;
    const refund = () => OutpatientAgent.refundConsultation(this.sheet.id!);
    const { refunded } = OutpatientConsultationStatus;
    // Compares the status itself, because a consultation can also be finished without a refund,
    // and isFinish wouldn't tell the two apart.
    await this.change("正在退费", refund, ({ status }) => status === refunded, "已退费");
  }

  @actionEvent(_EventAddImageToMedicalRecord)
  protected _mapEventAddImageToMedicalRecord({ url }: _EventAddImageToMedicalRecord): Promise<void> {
    const add = async () => {
      // the record is stored whole: one read earlier would undo what was written since
      const medicalRecord = (await this.findSheet()).medicalRecord!;
      const { id, attachments = [] } = medicalRecord;
      // A picture that is already in the record counts as added: nothing is saved, and the success
      // toast still appears.
      if (attachments.some((one) => one.url === url)) return;
      // The new picture goes to the end. With two attachments present it gets 2 as its sort, since
      // they count from 0.
      medicalRecord.attachments = [
        ...attachments,
        Object.assign(new AttachmentItem(), { url, sort: attachments.length }),
      ];
      await OutpatientAgent.saveMedicalRecord({ medicalRecordId: id!, medicalRecord });
    };
    // No check for a lost reply is given here, so such a case is reported as an error. Trying
    // again does no harm, because the url is looked up first.
    return this.change("正在添加", add, undefined, "已添加到病历");
  }

  /** Runs a step that changes the consultation. `isReached` tells whether it has worked although its reply was lost. */
  private async change(
    busyText: string,
    step: () => Promise<unknown>,
    isReached: (consultation: ConsultationSheet) => boolean = () => false,
    doneText?: string,
  ): Promise<void> {
    // The replies of the steps differ and aren't used, so success is turned into a plain true.
    const write = () => step().then(() => true);
    // Reads the sheet afresh, as the shown one can't tell what the step has done. A false becomes
    // undefined, so there is a result only if the change is found.
    const lookUp = async () => isReached((await this.findSheet()).consultationSheet!) || undefined;
    try {
      const isDone = await this.slowStep.run(busyText, () => reached(write, lookUp));
      // A step without a doneText succeeds silently.
      if (isDone && doneText) void Toast.show(doneText, { success: true });
    } catch (error) {
      void Toast.show(errorSummary(error), { warning: true });
    }
    // Also runs after a failure, because a refusal can mean that the sheet on the screen is out of
    // date.
    this.requestReload();
  }
}
