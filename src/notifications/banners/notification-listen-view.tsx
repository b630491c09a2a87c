import { interval, merge, type Subscription } from "rxjs";
import { PermissionEvent, type PermissionPurposeType } from "@/base-business/native/permission";
import { onlineMessageManager } from "@/base-business/online-message/online-message-manager";
import type { WSSystemMessage } from "@/base-business/online-message/records";
import { session } from "@/base-business/session";
import { KivOverlay } from "@/base-ui/navigator/kiv-overlay";
import { DisposableTracker } from "@/common-base-module/disposable";
import { isOnScreen } from "@/outpatient/chat/conversation/quiet-banners";
import { ImAgent } from "@/outpatient/chat/data/im-agent";
import type { ConversationGroupItem } from "@/outpatient/chat/data/im-conversation";
import type { IMMsg } from "@/outpatient/chat/data/im-msg";
import { IMSceneType, UserType } from "@/outpatient/data/online/im-codes";
import { imService } from "@/outpatient/data/online/im-service";
import { userCenter } from "@/user-center/user-center";
import { allNotificationUpdateObserver, NotificationListenItemView } from "./notification-listen-item-view";
import { OutpatientChatNotification } from "./outpatient-chat-notification";
import { PermissionPurposeNotification } from "./permission-purpose-notification";

const permissionPurposeNotificationKey = "permissionPurposeNotification";

/** Finds the patient of a follow-up's conversation. Messages only contain the conversation's id. */
async function followUpOf(conversationId: string): Promise<ConversationGroupItem | undefined> {
  const rsp = await ImAgent.getConversationGroupsList(0, undefined, IMSceneType.patientConsultation);
  return rsp.rows?.find((row) => row.conversationId === conversationId);
}

/** Whether a colleague has written it, such as a manager in the doctor's place. */
async function isFromStaff({ conversationId = "", fromUserId }: IMMsg): Promise<boolean> {
  const { groupParticipants = [] } = (await ImAgent.getConversationDetail(conversationId).catchIgnore()) ?? {};
  const sender = groupParticipants.find(({ participantId }) => participantId === fromUserId);
  return !!sender && sender.participantType !== UserType.patient;
}

/** Shows notices and messages above all pages. There is only one instance, which runs as long as the application. */
export class NotificationListenView extends DisposableTracker {
  static readonly allNotificationUpdateObserver = allNotificationUpdateObserver;

  /** the system notices on screen, oldest first */
  globalNotificationList: WSSystemMessage[] = [];
  private tick: Subscription | undefined;

  constructor() {
    super();
    const subscriptions = [
      onlineMessageManager.systemMessageNotifyObserver.subscribe((data) =>
        this.createNotificationListenItemViews(data),
      ),
      PermissionEvent.PermissionObservable.subscribe((type) => this.createPermissionPurposeNotificationViews(type)),
      PermissionEvent.PermissionCloseObservable.subscribe(() => this.closePermissionPurpose()),
      imService.writtenObserver.subscribe((message) => void this.showChatMessage(message)),
      // closed, because they were for the previous employee or clinic
      merge(session.loginObserver, session.clinicChangeObserver).subscribe(() => {
        while (this.globalNotificationList.length > 0) this.onCancel();
      }),
    ];
    for (const subscription of subscriptions) subscription.addToDisposableBag(this);
    this.addDisposable({ unsubscribe: () => this.tick?.unsubscribe() });
  }

  createNotificationListenItemViews(data: WSSystemMessage): void {
    this.init4000Timer();
    this.globalNotificationList.push(data);
    KivOverlay.show(
      <NotificationListenItemView index={this.globalNotificationList.length} msgData={data} onCancel={this.onCancel} />,
      data.id ?? "",
    );
  }

  private readonly onCancel = (key = this.globalNotificationList[0]?.id ?? ""): void => {
    if (this.globalNotificationList.length === 0) return;
    KivOverlay.hide(key);
    this.globalNotificationList = this.globalNotificationList.filter(({ id = "" }) => id !== key);
    if (this.globalNotificationList.length === 0) this.tick?.unsubscribe();
  };

  createPermissionPurposeNotificationViews(type: PermissionPurposeType): void {
    KivOverlay.show(
      <PermissionPurposeNotification type={type} onCancel={this.closePermissionPurpose} />,
      permissionPurposeNotificationKey,
    );
  }

  private readonly closePermissionPurpose = (key = permissionPurposeNotificationKey): void => {
    KivOverlay.hide(key);
  };

  private async showChatMessage(message: IMMsg): Promise<void> {
    const { id, conversationId = "", fromUserId } = message;
    const { clinic, employeeId } = session;
    const canAnswer = !!userCenter.clinic?.isPatientRights;
    let followUp: ConversationGroupItem | undefined;
    try {
      followUp = await followUpOf(conversationId);
    } catch {
      // fails for employees who may not read the clinic's conversations
      if (!canAnswer) return;
    }
    if (!followUp && (await isFromStaff(message))) return;
    if (session.clinic !== clinic || session.employeeId !== employeeId || isOnScreen(conversationId)) return;
    // these messages are sent to the whole clinic: only the patient's are shown, and only to employees who can answer
    if (followUp && !(fromUserId === followUp.patientId && canAnswer)) return;
    // a new key for each message, so that it is shown for the full time
    KivOverlay.show(
      <OutpatientChatNotification key={id} data={message} patientId={followUp?.patientId} />,
      conversationId,
    );
  }

  /** Starts to update the time on the banners. */
  init4000Timer(): void {
    this.tick?.unsubscribe();
    this.tick = interval(4000).subscribe(() => allNotificationUpdateObserver.next());
  }
}
