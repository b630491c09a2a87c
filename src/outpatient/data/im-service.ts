import { BehaviorSubject, merge, Subject, startWith, switchMap } from "rxjs";
import { OnlineMessageSubject } from "@/base-business/online-message/online-message-subject";
import { session } from "@/base-business/session";
import { KIVApiNetwork } from "@/net/kiv-api-network";
import { IMMsgEvent, IMSceneType } from "./im-codes";

/** The staff's end of the chats with patients. */
export class IMService {
  readonly allNewMessageObserver = new OnlineMessageSubject(IMMsgEvent);
  /** The id of a conversation that was read to its end. */
  readonly allReadObserver = new Subject<string>();
  /** One message was read. */
  readonly markAsReadObserver = new Subject<{ conversationId?: string }>();
  /** Something of a paid consultation was read. */
  readonly unReadMsgUpdateTrigger = new Subject<number>();
  /** how many messages of paid consultations wait for the employee */
  readonly unReadOnlineOutpatientMsgObserver = new BehaviorSubject(0);
  /** Something of another conversation was read. */
  readonly unReadPatientRevisitMsgObserver = new Subject<number>();

  constructor() {
    merge(this.unReadMsgUpdateTrigger, this.allNewMessageObserver, session.loginObserver, session.clinicChangeObserver)
      .pipe(
        startWith(undefined),
        switchMap(() => this.getUnReadMsg(IMSceneType.onlineOutpatient).catchIgnore()),
      )
      .subscribe((count) => {
        if (count !== undefined) this.unReadOnlineOutpatientMsgObserver.next(count);
      });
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
}

export const imService = new IMService();
