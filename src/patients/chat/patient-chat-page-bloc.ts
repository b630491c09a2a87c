/*
 * Runs one patient's chat: it finds or creates the conversation, loads the patient and keeps the
 * appointment request that waits for an answer. User actions go in as events, while incoming
 * messages and registration changes trigger a new lookup of the request. Conversation and patient
 * are also stored on the device, so that the chat can open when the service fails. The page reads
 * the state, and the conversation's own bloc from a field beside it.
 */
import { filter } from "rxjs";
import { errorToStr } from "@/base-business/error-text";
import { DialogIndex, showQueryDialog } from "@/base-ui/dialog/confirm-dialog";
import { Toast } from "@/base-ui/toast/toast";
import { BaseLoadingState } from "@/bloc/base-loading-state";
import { actionEvent, BlocEvent } from "@/bloc/bloc";
import { newsOf, readWithNews } from "@/bloc/page-news";
import { WorkingStateBloc } from "@/bloc/working-state-bloc";
import { KIVError } from "@/common-base-module/errors";
import type { Patient } from "@/data/patient/patient";
import { patientChatUser, selfChatUser } from "@/outpatient/chat/conversation/chat-users";
import { ConversationChatViewBloc } from "@/outpatient/chat/conversation/conversation-chat-view-bloc";
import type { ChatMessage } from "@/outpatient/chat/data/chat-message";
import { ImAgent } from "@/outpatient/chat/data/im-agent";
import { IMSceneType } from "@/outpatient/data/online/im-codes";
import { imService } from "@/outpatient/data/online/im-service";
import type {
  RegistrationNearestCreated,
  RegistrationsPatientApplyAuditItem,
} from "@/registration/data/appointment-requests";
import { AppointmentRequestsAgent } from "@/registration/data/appointment-requests-agent";
import { openRequest } from "@/registration/data/open-request";
import { registrationChanges } from "@/registration/data/registration-changes";
import { PatientRegAuditStatus } from "@/registration/data/registration-codes";
import { CrmAgent } from "../data/crm-agent";
import { PatientInfoCache } from "../data/patient-info-cache";

export class State extends BaseLoadingState {
  patient: Patient | undefined;
  /** the patient's request for an appointment, until the clinic has answered it */
  regNearestCreatedDetail: RegistrationNearestCreated | undefined;

  clone(): State {
    return Object.assign(new State(), this);
  }
}

class _EventInit extends BlocEvent {}
class _EventCancelReg extends BlocEvent {
  constructor(readonly regSheetId: string) {
    super();
  }
}
class _EventQuicklyReg extends BlocEvent {
  constructor(readonly request: RegistrationNearestCreated | undefined) {
    super();
  }
}

/** The clinic's chat with a patient. The patient's requests for appointments are answered here too. */
export class PatientChatPageBloc extends WorkingStateBloc<State> {
  /** set once the conversation is found */
  conversationChatViewBloc: ConversationChatViewBloc | undefined;
  protected readonly innerState = new State();

  constructor(
    private readonly patientId: string,
    private readonly conversationId?: string,
    private readonly requestId?: string,
  ) {
    super();
    // patients send a message with each request for an appointment
    const written = imService.allNewMessageObserver.pipe(filter(({ fromUserId }) => fromUserId === patientId));
    // A message from this patient or a change to registrations repeats the lookup. This is also
    // how an answered request leaves the state.
    readWithNews(() => this.findRequest(), registrationChanges, written)
      .subscribe((regNearestCreatedDetail) => this.update({ regNearestCreatedDetail }))
      .addToDisposableBag(this);
    // Only the patient is loaded again on news, such as a return to the app; the conversation
    // stays as it is.
    newsOf()
      .subscribe(() => void this.loadPatient())
      .addToDisposableBag(this);
    void this.requestLoad();
  }

  requestLoad(): Promise<void> {
    return this.dispatch(new _EventInit());
  }
  requestCancelReg(registrationSheetId: string): Promise<void> {
    return this.dispatch(new _EventCancelReg(registrationSheetId));
  }
  /** Accepts the patient's request, or creates a new registration if there is none. */
  requestQuicklyReg(request = this.innerState.regNearestCreatedDetail): Promise<void> {
    return this.dispatch(new _EventQuicklyReg(request));
  }
  /**
   * Does nothing until the conversation is found.
   */
  requestRevokeMessage(message: ChatMessage): void {
    void this.conversationChatViewBloc?.requestRevokeMessage(message);
  }

  @actionEvent(_EventInit)
  protected async _mapEventInit(): Promise<void> {
    this.update({ loadError: undefined });
    try {
      // Both run side by side, but the view bloc has to wait for both, because it is built with
      // the patient in the state.
      const [conversationId] = await Promise.all([this.findConversation(), this.loadPatient()]);
      // A repeated load keeps the bloc of the first one, so an open chat isn't replaced and
      // nothing is added to the bag twice.
      this.conversationChatViewBloc ??= this.createViewBloc(conversationId).addToDisposableBag(this);
      // The field above isn't part of the state, so an update without changes is needed to have
      // the page drawn with it.
      this.update();
    } catch (loadError) {
      this.update({ loadError });
    }
  }

  /** The request that the user has chosen, until it is answered; then the latest one. */
  private async findRequest(): Promise<RegistrationNearestCreated | undefined> {
    const { patientId, requestId } = this;
    // Without a chosen request the list isn't asked for, and rows stays undefined.
    const { rows } = (requestId && (await AppointmentRequestsAgent.getRegistrationQueryApplyAudit())) || {};
    const isChosen = ({ id, applyAuditStatus }: RegistrationsPatientApplyAuditItem) =>
      id === requestId && applyAuditStatus === PatientRegAuditStatus.pending;
    // A chosen request that is answered or no longer listed gives way to the patient's latest one.
    return rows?.find(isChosen) ?? AppointmentRequestsAgent.getRegistrationQueryNearestCreated(patientId);
  }

  /** Loads the patient's details. The chat also works without them. */
  private async loadPatient(): Promise<void> {
    // The request is started before the cache is read, so the stored details can show while the
    // service is still working.
    const loading = CrmAgent.getPatientById(this.patientId).catchIgnore();
    // Only the first load reads the cache; later ones would otherwise put older details over newer
    // ones.
    if (!this.innerState.patient) this.update({ patient: await PatientInfoCache.loadPatientInfo(this.patientId) });
    const patient = await loading;
    if (!patient) return;
    this.update({ patient });
    await PatientInfoCache.savePatientInfo(patient);
  }

  /**
   * Finds the conversation. The one stored on the device may have ended, so it is only used if the service can't be
   * reached.
   */
  private async findConversation(): Promise<string> {
    const { patientId, conversationId } = this;
    const findOpen = () => ImAgent.getAvailableConversation(patientId, IMSceneType.patientConsultation);
    try {
      // The service's answer wins over the id passed in: if it names "c9" and the page was opened
      // with "c7", "c9" is used. "c7" counts when the service names none, or in the catch below
      // when it fails.
      let id = (await findOpen())?.id ?? conversationId;
      if (!id) {
        // the reply may lack the id of the new conversation
        const created = await CrmAgent.createChatConversation(patientId);
        id = created?.id ?? (await findOpen())?.id;
      }
      if (!id) throw new KIVError("暂时无法与该患者沟通，请稍后重试");
      // Stored on each success, so that the next opening has something to fall back on.
      await PatientInfoCache.saveAvailableConversation(patientId, { id });
      return id;
    } catch (error) {
      // The id given to the page comes before the stored one. With neither, the first error goes
      // on to the caller and becomes the load error.
      const id = conversationId ?? (await PatientInfoCache.loadAvailableConversation(patientId))?.id;
      if (!id) throw error;
      return id;
    }
  }

  private createViewBloc(conversationId: string): ConversationChatViewBloc {
    return new ConversationChatViewBloc({
      conversationId,
      imSceneType: IMSceneType.patientConsultation,
      selfChatUser: selfChatUser(),
      peerChatUser: patientChatUser(this.patientId, this.innerState.patient),
    });
  }

  @actionEvent(_EventCancelReg)
  protected async _mapEventCancelReg({ regSheetId }: _EventCancelReg): Promise<void> {
    // Closing the dialog in any other way than by agreeing leaves the request alone.
    if ((await showQueryDialog("提示", "拒绝后将取消本次预约,是否确定")) !== DialogIndex.positive) return;
    try {
      const refusal = { auditStatus: PatientRegAuditStatus.refuse };
      // The state isn't changed here; the request goes when the subscription in the constructor
      // looks it up again.
      await AppointmentRequestsAgent.putRegistrationPatientManageAudit(regSheetId, refusal);
    } catch (error) {
      // A toast instead of a load error, so that the chat stays usable after a failed refusal.
      void Toast.show(errorToStr(error), { warning: true });
    }
  }

  @actionEvent(_EventQuicklyReg)
  protected async _mapEventQuicklyReg({ request }: _EventQuicklyReg): Promise<void> {
    // An empty object stands for no request and leads to a new registration.
    await openRequest(request ?? {}, this.innerState.patient);
  }
}
