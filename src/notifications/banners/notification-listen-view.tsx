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
import { IMSceneType } from "@/outpatient/data/online/im-codes";
import { imService } from "@/outpatient/data/online/im-service";
import { userCenter } from "@/user-center/user-center";
import { allNotificationUpdateObserver, NotificationListenItemView } from "./notification-listen-item-view";
import { OutpatientChatNotification } from "./outpatient-chat-notification";
import { PermissionPurposeNotification } from "./permission-purpose-notification";

const permissionPurposeNotificationKey = "permissionPurposeNotification";

/** A message names its conversation alone. Of a follow-up this tells whom it is with. */
async function followUpOf(conversationId: string): Promise<ConversationGroupItem | undefined> {
  const rsp = await ImAgent.getConversationGroupsList(0, undefined, IMSceneType.patientConsultation);
  return rsp.rows?.find((row) => row.conversationId === conversationId);
}

/** Shows what must reach the employee on whatever page is open. The application holds one for its whole run. */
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
      imService.allNewMessageObserver.subscribe((message) => void this.showChatMessage(message)),
      // they were for who has left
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
    // written by the employee on another device
    if (fromUserId === employeeId) return;
    const canAnswer = !!userCenter.clinic?.isPatientRights;
    let followUp: ConversationGroupItem | undefined;
    try {
      followUp = await followUpOf(conversationId);
    } catch {
      // who may not read the clinic's conversations is refused here
      if (!canAnswer) return;
    }
    if (session.clinic !== clinic || session.employeeId !== employeeId || isOnScreen(conversationId)) return;
    // the whole clinic hears these: a colleague's answer is no news, nor is a question for who can't answer it
    if (followUp && !(fromUserId === followUp.patientId && canAnswer)) return;
    // a fresh key: the next message of a conversation has its own time on screen
    KivOverlay.show(
      <OutpatientChatNotification key={id} data={message} patientId={followUp?.patientId} />,
      conversationId,
    );
  }

  /** Lets the banners follow the time, from now on. */
  init4000Timer(): void {
    this.tick?.unsubscribe();
    this.tick = interval(4000).subscribe(() => allNotificationUpdateObserver.next());
  }
}
