import { BehaviorSubject, debounceTime, filter, map, merge, Subject, startWith, switchMap } from "rxjs";
import { onlineMessageManager } from "@/base-business/online-message/online-message-manager";
import { OnlineMessageSubject } from "@/base-business/online-message/online-message-subject";
import { session } from "@/base-business/session";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { KIVApiNetwork } from "@/net/kiv-api-network";
import { IMCtrlMessage, IMMsg } from "@/outpatient/chat/data/im-msg";
import { PatientRegAuditStatus } from "@/registration/data/registration-codes";
import { IMCtrlMessageType, IMCtrlMsgEvent, IMMsgEvent, IMMsgType, IMSceneType } from "./im-codes";

/** Sends and receives the staff's messages in chats with patients. */
export class IMService {
  /** Emits messages written on this device, before the service has them. */
  readonly selfSendObserver = new Subject<IMMsg>();
  /** Emits messages from the service, including those sent by this device, and again when they have changed. */
  readonly allNewMessageObserver = new Subject<IMMsg>();
  /** Emits what others have written to the employee, once. */
  readonly writtenObserver = new Subject<IMMsg>();
  /** the latest message of each conversation */
  private readonly latest = new Map<string | undefined, { id: string | undefined; time: number }>();
  /** Older messages came before the client was started. The clocks of phone and service differ a little. */
  private readonly started = Date.now() - 10 * 60_000;
  /** Emits changes to messages by other devices, and messages withdrawn by this one. */
  readonly ctrlMsgObserver = new Subject<IMCtrlMessage>();
  /** Emits the id of a conversation of which the employee has read all messages. */
  readonly allReadObserver = new Subject<string>();
  /** Emits when he has read a single message. */
  readonly markAsReadObserver = new Subject<IMCtrlMessage>();
  /** Emits when messages of a paid consultation were read. */
  readonly unReadMsgUpdateTrigger = new Subject<number>();
  /** the number of the employee's unread messages in paid consultations */
  readonly unReadOnlineOutpatientMsgObserver = new BehaviorSubject(0);
  /** Emits when messages of another type of conversation were read. */
  readonly unReadPatientRevisitMsgObserver = new Subject<number>();

  constructor() {
    this.allNewMessageObserver
      .pipe(
        filter((message) => this.isNew(message) && message.fromUserId !== session.employeeId && !isAnswered(message)),
      )
      .subscribe(this.writtenObserver);
    new OnlineMessageSubject<object>(IMMsgEvent).pipe(map(IMMsg.fromJson)).subscribe(this.allNewMessageObserver);
    new OnlineMessageSubject<object>(IMCtrlMsgEvent)
      .pipe(map((control) => JsonMapper.deserialize(IMCtrlMessage, control)))
      .subscribe(this.ctrlMsgObserver);
    // the employee reads on another device
    this.ctrlMsgObserver.pipe(filter(({ fromUserId }) => fromUserId === session.employeeId)).subscribe((control) => {
      if (control.type === IMCtrlMessageType.allRead) this.allReadObserver.next(control.conversationId!);
      else if (control.type === IMCtrlMessageType.read) this.markAsReadObserver.next(control);
    });
    // wait a moment: one request is enough for several messages, and it must not overtake one that marks messages as
    // read
    const news = merge(
      this.unReadMsgUpdateTrigger,
      this.allNewMessageObserver,
      this.ctrlMsgObserver,
      onlineMessageManager.reconnectedObserver,
    ).pipe(debounceTime(200));
    merge(news, session.loginObserver, session.clinicChangeObserver)
      .pipe(
        startWith(undefined),
        switchMap(() => this.getUnReadMsg(IMSceneType.onlineOutpatient).catchIgnore()),
      )
      .subscribe((count) => {
        if (count !== undefined) this.unReadOnlineOutpatientMsgObserver.next(count);
      });
  }

  /** Answers false while disconnected; the message is lost then. */
  sendMessage(message: IMMsg): boolean {
    this.selfSendObserver.next(message);
    return onlineMessageManager.emit(IMMsgEvent, message);
  }

  markAllAsRead(conversationId: string, userId: string, sceneType: IMSceneType): void {
    this.control({ conversationId, type: IMCtrlMessageType.allRead, fromUserId: userId });
    this.countAgain(sceneType);
    this.allReadObserver.next(conversationId);
  }

  markAsRead(conversationId: string, userId: string, msgId: string, sceneType: IMSceneType): void {
    const control = this.control({ conversationId, type: IMCtrlMessageType.read, msgId, fromUserId: userId });
    this.countAgain(sceneType);
    this.markAsReadObserver.next(control);
  }

  /** Withdraws a message. Answers false while disconnected; the message then stays for everybody. */
  revokeMessage(conversationId: string, userId: string, msgId: string, sequenceId?: string): boolean {
    const control = controlOf({ conversationId, type: IMCtrlMessageType.revoke, msgId, fromUserId: userId });
    if (sequenceId !== undefined) control.sequenceId = sequenceId;
    const isSent = onlineMessageManager.emit(IMCtrlMsgEvent, control);
    // the service notifies only other devices
    if (isSent) this.ctrlMsgObserver.next(control);
    return isSent;
  }

  async getUnReadMsg(sceneType: IMSceneType): Promise<number> {
    const { employeeId: userId, clinic } = session;
    if (!userId) return 0;
    const queryParameters = { userId, chainId: clinic?.chainId, clinicId: clinic?.clinicId, sceneType };
    const rsp = await KIVApiNetwork.get<{ unReadMessageCount?: number } | undefined>("im/message/unRead/view", {
      queryParameters,
    });
    return rsp?.unReadMessageCount ?? 0;
  }

  /** The service sends a changed message again, with the time at which it was written. */
  private isNew({ id, conversationId, created }: IMMsg): boolean {
    const latest = this.latest.get(conversationId);
    const time = created?.getTime() ?? Date.now();
    if (time < (latest?.time ?? this.started) || (latest && id === latest.id)) return false;
    this.latest.set(conversationId, { id, time });
    return true;
  }

  private control(members: Partial<IMCtrlMessage>): IMCtrlMessage {
    const control = controlOf(members);
    onlineMessageManager.emit(IMCtrlMsgEvent, control);
    return control;
  }

  private countAgain(sceneType: IMSceneType): void {
    if (sceneType === IMSceneType.onlineOutpatient) this.unReadMsgUpdateTrigger.next(0);
    else if (sceneType === IMSceneType.patientConsultation) this.unReadPatientRevisitMsgObserver.next(0);
  }
}

/** The clinic's answer to a patient's request for an appointment comes as a new version of his message. */
const isAnswered = ({ msgType, body }: IMMsg): boolean =>
  msgType === IMMsgType.regCardRequestMessage && body?.applyAuditStatus > PatientRegAuditStatus.pending;

function controlOf(members: Partial<IMCtrlMessage>): IMCtrlMessage {
  const created = new Date();
  return Object.assign(new IMCtrlMessage(), { sequenceId: String(created.getTime()), created }, members);
}

export const imService = new IMService();
