import { BehaviorSubject, debounceTime, map, merge, Subject, startWith, switchMap } from "rxjs";
import { onlineMessageManager } from "@/base-business/online-message/online-message-manager";
import { OnlineMessageSubject } from "@/base-business/online-message/online-message-subject";
import { session } from "@/base-business/session";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { KIVApiNetwork } from "@/net/kiv-api-network";
import { IMCtrlMessage, IMMsg } from "@/outpatient/chat/data/im-msg";
import { IMCtrlMessageType, IMCtrlMsgEvent, IMMsgEvent, IMSceneType } from "./im-codes";

/** The staff's end of the chats with patients. */
export class IMService {
  /** Written on this device, and not yet known to the service. */
  readonly selfSendObserver = new Subject<IMMsg>();
  /** From the service, what this device has sent included. */
  readonly allNewMessageObserver = new Subject<IMMsg>();
  /** What other devices did to messages, and what this one revoked. */
  readonly ctrlMsgObserver = new Subject<IMCtrlMessage>();
  /** The id of a conversation that was read to its end. */
  readonly allReadObserver = new Subject<string>();
  /** One message was read. */
  readonly markAsReadObserver = new Subject<IMCtrlMessage>();
  /** Something of a paid consultation was read. */
  readonly unReadMsgUpdateTrigger = new Subject<number>();
  /** how many messages of paid consultations wait for the employee */
  readonly unReadOnlineOutpatientMsgObserver = new BehaviorSubject(0);
  /** Something of another conversation was read. */
  readonly unReadPatientRevisitMsgObserver = new Subject<number>();

  constructor() {
    new OnlineMessageSubject<object>(IMMsgEvent).pipe(map(IMMsg.fromJson)).subscribe(this.allNewMessageObserver);
    new OnlineMessageSubject<object>(IMCtrlMsgEvent)
      .pipe(map((control) => JsonMapper.deserialize(IMCtrlMessage, control)))
      .subscribe(this.ctrlMsgObserver);
    // one question for several messages, and none that overtakes what was just marked as read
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

  /** False while disconnected: the message is lost. */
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

  /** False while disconnected: the patient still sees the message, and so does this device. */
  revokeMessage(conversationId: string, userId: string, msgId: string, sequenceId?: string): boolean {
    const control = controlOf({ conversationId, type: IMCtrlMessageType.revoke, msgId, fromUserId: userId });
    if (sequenceId !== undefined) control.sequenceId = sequenceId;
    const isSent = onlineMessageManager.emit(IMCtrlMsgEvent, control);
    // the service tells only the others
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

function controlOf(members: Partial<IMCtrlMessage>): IMCtrlMessage {
  const created = new Date();
  return Object.assign(new IMCtrlMessage(), { sequenceId: String(created.getTime()), created }, members);
}

export const imService = new IMService();
