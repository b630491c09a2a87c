/*
 * Runs one chat: requests from the page and events from the messaging service change a single
 * working state, and a copy of it is published after each step. `ShownMessages` merges what the
 * service delivers into that state, while `UnsentMessages` stores whatever still lacks an id from
 * the service. History is read page by page, first through this conversation and then, on request,
 * through earlier ones, with `lastPage` and `currentConsultationId` moving together. Incoming
 * messages are reported as read only while the chat is seen. Subscriptions, timers and the
 * messages' own resources are registered with the bloc as disposables.
 */
import { AppState } from "@/base-business/app-state";
import { onlineMessageManager } from "@/base-business/online-message/online-message-manager";
import { session } from "@/base-business/session";
import { Toast } from "@/base-ui/toast/toast";
import { actionEvent, Bloc, BlocEvent } from "@/bloc/bloc";
import { delayed } from "@/common-base-module/async";
import { LogUtils } from "@/common-base-module/log";
import type { IMSceneType } from "@/outpatient/data/online/im-codes";
import { imService } from "@/outpatient/data/online/im-service";
import { OutpatientConst } from "@/outpatient/data/outpatient-constants";
import { type ChatMessage, ChatUser } from "../data/chat-message";
import { ImAgent } from "../data/im-agent";
import { imCacheManager } from "../data/im-cache-manager";
import type { IMConversationDetail } from "../data/im-conversation";
import { imMessageLoader, type MessagePage, type MessageUpdate } from "../data/im-message-loader";
import type { IMMsg } from "../data/im-msg";
import { ConversationState, FetchDataState } from "./conversation-state";
import { chatUserFields, type MsgConverter, toChatMessage, toIMMsg } from "./message-conversion";
import { ShownMessages } from "./shown-messages";
import { UnsentMessages } from "./unsent-messages";

/** A message that the service hasn't sent back by then counts as lost. */
const confirmationTime = 10_000;

export interface ConversationChatOptions {
  /** empty while there is none */
  conversationId: string;
  /**
   * Its `uid` has to equal `session.employeeId`, because `currentChatUser` looks the employee up
   * under that id.
   */
  selfChatUser: ChatUser;
  peerChatUser: ChatUser;
  imSceneType: IMSceneType;
  msgConverter?: MsgConverter | undefined;
  /** earlier conversations with the patient, the latest first */
  historyConversationIds?: string[] | undefined;
}

class _EventInit extends BlocEvent {}
class _EventLoadMore extends BlocEvent {}
class _EventRequestPreConversionMsg extends BlocEvent {}
class _EventSendMessage extends BlocEvent {
  constructor(readonly message: ChatMessage) {
    super();
  }
}
class _EventRevokeMessage extends _EventSendMessage {}

/** One conversation between the employee and a patient. The page that shows it owns it. */
export class ConversationChatViewBloc extends Bloc<ConversationState> {
  /**
   * The working state that the handlers change in place. Listeners get clones, which still share
   * its lists and maps, so a change to a list can be seen in earlier copies too.
   */
  readonly innerState = new ConversationState();
  private readonly shown: ShownMessages;
  private readonly unsent: UnsentMessages;
  /**
   * Conversations whose participants have been asked for. An id stays here even if the request
   * failed, so each conversation is asked for once in the life of the bloc.
   */
  private readonly hasFiredGetConversationDetail = new Set<string>();
  /** the oldest page loaded so far */
  private lastPage: MessagePage | undefined;
  /** What comes while another page covers the chat is reported as read when the employee comes back. */
  private isSeen = true;
  private hasUnseen = false;

  constructor(private readonly options: ConversationChatOptions) {
    super();
    const { conversationId, selfChatUser, peerChatUser, historyConversationIds = [] } = options;
    const state = this.innerState;
    state.currentConsultationId = conversationId;
    // The ids must be unique and without the current one, because `preConsultationId` takes the
    // entry after the first match. With b, b, c the step after b would be b again, and c would
    // never be reached. The current id isn't found, so -1 + 1 = 0 gives the latest earlier
    // conversation.
    state.historyConversationIds = [...new Set(historyConversationIds)].filter((id) => id !== conversationId);
    // Without a conversation there is nothing to load, and `_mapEventLoadMore` returns at once.
    state.hasMoreMessage = conversationId !== "";
    // Has to come before the unsent messages are converted, because `userOf` would otherwise make
    // new records for these two senders and take the patient for an employee.
    for (const user of [selfChatUser, peerChatUser]) state.chatUserMap.set(user.uid ?? "", user);
    selfChatUser.avatarPlaceHolder ??= "avatar_doctor";
    peerChatUser.avatarPlaceHolder ??= "user_avatar_male";
    this.shown = new ShownMessages(state, conversationId, (message) => this.toChatMessage(message));
    this.unsent = new UnsentMessages(conversationId);
    // What an earlier visit left unsent is shown from the start as failed, so that it can be sent
    // again, even before any history has come.
    state.messages = this.unsent.read().map((message) => this.toUnsent(message));
    void this.dispatch(new _EventInit());
  }

  get conversationId(): string {
    return this.options.conversationId;
  }

  initialState(): ConversationState {
    return this.innerState.clone();
  }

  /**
   * An arrow function, because the view hands it on as a bare callback.
   */
  readonly setSeen = (isSeen: boolean): void => {
    this.isSeen = isSeen;
    if (isSeen && this.hasUnseen) this.markAllAsRead();
  };
  update(): void {
    // Each publication also stores the messages without a service id. One that has been confirmed
    // or removed drops out of the store with the next call, so changes to `messages` must be
    // followed by `update`.
    this.unsent.keep(this.innerState.messages.flatMap(({ obj }) => (obj && !obj.id ? obj : [])));
    this.emitState(this.innerState.clone());
  }
  /** Loads the next older page, or tries a failed one again. */
  requestLoadMore(): Promise<void> {
    return this.dispatch(new _EventLoadMore());
  }
  requestPreConversionMgs(): Promise<void> {
    return this.dispatch(new _EventRequestPreConversionMsg());
  }
  /** Sends a new message, or a failed one again. */
  async requestSendMessage(message: ChatMessage): Promise<void> {
    const event = new _EventSendMessage(message);
    // the employee may have left while a picture or what he has said was uploaded
    if (this.isDisposed) this._mapEventSendMessage(event);
    else await this.dispatch(event);
  }
  requestRevokeMessage(message: ChatMessage): Promise<void> {
    return this.dispatch(new _EventRevokeMessage(message));
  }

  @actionEvent(_EventInit)
  protected async _mapEventInit(): Promise<void> {
    const { conversationId } = this.options;
    if (!conversationId) return;
    // The subscriptions precede the first load, so that what arrives while it runs isn't missed.
    this.addDisposable(imService.allNewMessageObserver.subscribe((message) => this.onNewMessage(message)));
    // names the days of the messages anew
    this.addDisposable(AppState.returnObserver.subscribe(() => this.update()));
    this.addDisposable(imMessageLoader.messageUpdateObserver.subscribe((notice) => this.onNotice(notice)));
    this.addDisposable(
      imService.ctrlMsgObserver.subscribe((control) => {
        this.shown.control(control);
        this.update();
      }),
    );
    // A new connection fetches what came during the gap. If no page has been loaded yet, for
    // example because the first attempt failed offline, it starts with the first page instead.
    this.addDisposable(
      onlineMessageManager.connectedObserver.subscribe(() =>
        this.lastPage ? this._refreshLatestMessage() : this.requestLoadMore(),
      ),
    );
    await this._mapEventLoadMore();
    this.innerState.chatMessageCacheDir = await OutpatientConst.getChatAudioResCacheDir(conversationId).catchIgnore();
    this.update();
  }

  @actionEvent(_EventLoadMore)
  protected async _mapEventLoadMore(): Promise<void> {
    const { loading, hasMoreMessage, currentConsultationId } = this.innerState;
    if (loading || !hasMoreMessage) return;
    // Has to be read before `loadPage`, which sets `lastPage`.
    const isFirst = !this.lastPage;
    const page = await this.loadPage(currentConsultationId, this.lastPage);
    this.update();
    if (!page || !isFirst) return;
    // A first page from the cache may be out of date, so the newest messages are fetched as well,
    // and only then is the chat reported as read. A first page that isn't from the cache needs no
    // second request.
    if (page.fromCache) await this._refreshLatestMessage();
    else this.markAllAsRead();
  }

  @actionEvent(_EventRequestPreConversionMsg)
  protected async _mapEventRequestPreConversionMsg(): Promise<void> {
    const { loading, preConsultationId, messages } = this.innerState;
    if (loading || !preConsultationId) return;
    // Counted before loading, because it serves as an index afterwards: the list is newest first,
    // so with 20 messages shown, index 20 is the newest one of the earlier conversation.
    const previousMessageCount = messages.length;
    const page = await this.loadPage(preConsultationId);
    // The special state tells the view to end the pull and scroll. After a failure an ordinary
    // copy goes out, and the view ends the pull because of `loadMsgError`.
    this.emitState(page ? FetchDataState.cloneFrom(this.innerState, previousMessageCount) : this.innerState.clone());
  }

  /** Answers undefined if loading fails. */
  private async loadPage(conversationId: string, previous?: MessagePage): Promise<MessagePage | undefined> {
    const state = this.innerState;
    // Set before the first `await`, so that both load handlers turn away a second request until
    // this one is over.
    state.loading = true;
    state.loadMsgError = undefined;
    this.update();
    try {
      // Without `previous` the conversation is read from its newest end, which is how an earlier
      // conversation begins.
      const page = await imMessageLoader.loadHistoryMessages(conversationId, previous);
      // the conversation may have continued after this device stored it
      if (page.fromCache && conversationId !== this.conversationId)
        this.shown.addOldest((await imMessageLoader.loadNewestMessages(conversationId)).messageList);
      // Changed only once everything has been fetched. After a failure these fields and `lastPage`
      // still describe the previous page, so the next request asks for the same one again.
      state.currentConsultationId = conversationId;
      state.hasMoreMessage = page.hasOlder;
      // the service may have got what this device counts as unsent
      if (this.lastPage) this.shown.addOldest(page.messageList);
      else this.shown.addNewest(page.messageList);
      this.lastPage = page;
      return page;
    } catch (error) {
      // Kept for the view, which shows a row for trying again. The callers publish it after
      // `loading` has been reset.
      state.loadMsgError = error;
      return undefined;
    } finally {
      state.loading = false;
    }
  }

  private async _refreshLatestMessage(): Promise<void> {
    try {
      // Goes through `addNewest`, although many of these messages may be in the list already.
      this.shown.addNewest((await imMessageLoader.loadNewestMessages(this.conversationId)).messageList);
      this.update();
      this.markAllAsRead();
    } catch (error) {
      // Only logged, because the chat still shows what it had. The next connection tries again.
      LogUtils.e("_refreshLatestMessage error = ", error);
    }
  }

  private markAllAsRead(): void {
    const { conversationId, imSceneType } = this.options;
    // While the chat is covered, the report is put off: the flag stays set and `setSeen` calls
    // this method again. Otherwise the flag is cleared and the report goes out.
    this.hasUnseen = !this.isSeen;
    if (this.isSeen && !this.isDisposed) imService.markAllAsRead(conversationId, session.employeeId ?? "", imSceneType);
  }

  private onNewMessage(message: IMMsg): void {
    const { conversationId, imSceneType } = this.options;
    // The observer delivers the messages of all conversations, not just of this one.
    if (message.conversationId !== conversationId) return;
    const employeeId = session.employeeId ?? "";
    // The employee's own messages, perhaps written on another device, needn't be reported as read.
    if (!this.isSeen) this.hasUnseen = true;
    else if (message.fromUserId !== employeeId)
      imService.markAsRead(conversationId, employeeId, message.id!, imSceneType);
    this.shown.addNewest([message]);
    this.update();
  }

  private onNotice({ conversionId, messageList, clearAndReplace }: MessageUpdate): void {
    // Plain updates are handed on whatever their conversation, since messages of earlier ones may
    // be shown too. Replacing the list is only right for this conversation.
    if (!clearAndReplace) this.shown.refresh(messageList);
    else if (conversionId === this.conversationId) this.shown.replace(messageList);
    this.update();
  }

  @actionEvent(_EventSendMessage)
  protected _mapEventSendMessage({ message }: _EventSendMessage): void {
    // A message without `obj` is new. One that is sent again keeps its record and `sequenceId` and
    // is already in the list, so it mustn't be added twice.
    if (!message.obj) {
      message.obj = toIMMsg(message, this.conversationId);
      message.id = message.obj.sequenceId;
      this.innerState.messages.unshift(message);
    }
    // False from the service means that the message didn't go out, so it is marked as failed at
    // once and no timer is needed.
    message.sendFailed = !imService.sendMessage(message.obj);
    this.update();
    if (message.sendFailed) return;
    this.addDisposable(
      delayed(confirmationTime).subscribe(() => {
        // An id shows that the service has the message. Without one after the waiting time, the
        // message is marked as failed and the connection is renewed, since it may be dead without
        // having been closed.
        if (message.obj?.id) return;
        message.sendFailed = true;
        onlineMessageManager.renew();
        this.update();
      }),
    );
  }

  @actionEvent(_EventRevokeMessage)
  protected _mapEventRevokeMessage({ message }: _EventRevokeMessage): void {
    const { obj } = message;
    // With no id there is nothing that the service could withdraw. Removing the message and
    // calling `update` also deletes it from the stored unsent ones.
    if (!obj?.id) {
      // it is only on this device
      this.innerState.messages = this.innerState.messages.filter((one) => one !== message);
      this.update();
      return;
    }
    // The message may belong to an earlier conversation that is shown above, so its own id comes
    // first. The list isn't changed here; withdrawals are left to what `ctrlMsgObserver` delivers.
    const { conversationId = this.conversationId, fromUserId = "", id, sequenceId } = obj;
    if (!imService.revokeMessage(conversationId, fromUserId, id, sequenceId))
      void Toast.show("网络未连接，撤回失败", { warning: true });
  }

  private toUnsent(obj: IMMsg): ChatMessage {
    // The `sequenceId` stands in for the missing service id, just as it does for a message that
    // has only just been written.
    return Object.assign(this.toChatMessage(obj), { id: obj.sequenceId, sendFailed: true });
  }

  private toChatMessage(obj: IMMsg): ChatMessage {
    const message = toChatMessage(obj, this.userOf(obj), this.options.msgConverter);
    // Ties whatever the message holds open to the life of the bloc.
    this.addDisposable({ dispose: () => message.closeDisposables() });
    return message;
  }

  /** An unknown sender is an employee, since the patient is known. The name appears once the service has sent it. */
  private userOf({ fromUserId: uid = "", conversationId = "" }: IMMsg): ChatUser {
    const { chatUserMap } = this.innerState;
    const user = chatUserMap.get(uid) ?? new ChatUser({ uid, otherSide: false, avatarPlaceHolder: "avatar_doctor" });
    chatUserMap.set(uid, user);
    // Only undefined means that the name hasn't been fetched. `chatUserFields` gives a nameless
    // participant an empty string, which doesn't ask again.
    if (user.name === undefined) void this._refreshChatUserInfo(conversationId);
    return user;
  }

  private async _refreshChatUserInfo(conversationId: string): Promise<void> {
    if (this.hasFiredGetConversationDetail.has(conversationId)) return;
    // Noted before the `await`, because a page converts many messages in a row and each of them
    // would start a request of its own.
    this.hasFiredGetConversationDetail.add(conversationId);
    const detail = await ImAgent.getConversationDetail(conversationId).catchIgnore();
    if (this.isDisposed) return;
    // If the service doesn't answer, the participants stored on this device are used. Only a fresh
    // answer is stored.
    this._setupChatUserInfo(detail ?? (await imCacheManager.readConversionDetail(conversationId)));
    if (detail) await imCacheManager.saveConversionDetail(detail);
  }

  /** Changes the users in place, because all messages of a sender share one record. */
  private _setupChatUserInfo(detail: IMConversationDetail | undefined): void {
    const { chatUserMap } = this.innerState;
    for (const participant of detail?.groupParticipants ?? []) {
      const uid = participant.participantId ?? "";
      const known = chatUserMap.get(uid);
      const fields = chatUserFields(participant);
      // the reply doesn't tell whether the patient is a woman, but his file has
      if (known && known.otherSide === fields.otherSide) delete fields.avatarPlaceHolder;
      chatUserMap.set(uid, Object.assign(known ?? new ChatUser(), fields));
    }
    this.update();
  }
}
