import { merge, Subject } from "rxjs";
import { session } from "@/base-business/session";
import { Completer, TaskQueue } from "@/common-base-module/async";
import { DisposableTracker } from "@/common-base-module/disposable";
import { LogUtils } from "@/common-base-module/log";
import { IMCtrlMessageType, revokedMsgStatus } from "@/outpatient/data/online/im-codes";
import { imService } from "@/outpatient/data/online/im-service";
import { ChatMessageStatus } from "./chat-message";
import { ImAgent } from "./im-agent";
import { ConversionMsgCacheList, imCacheManager } from "./im-cache-manager";
import type { IMCtrlMessage, IMMsg } from "./im-msg";

const pageSize = 30;
const everything = 1_000_000;

export interface MessagePage {
  conversionId: string;
  /** how many messages were asked for */
  limit: number;
  /** the list of this device, which may lack the newest messages */
  fromCache: boolean;
  /** newest first */
  messageList: IMMsg[];
  /** The conversation began before the oldest of them. */
  hasOlder: boolean;
}

export interface MessageUpdate {
  conversionId: string;
  /** newest first */
  messageList: IMMsg[];
  /** In place of all that is shown. Otherwise each takes the place of the message with its id. */
  clearAndReplace?: boolean;
}

/**
 * The messages of all conversations that this device has met, in memory and in files. One job runs at a time, so that
 * what is pushed and what is fetched can't mix.
 */
export class ImMessageLoader extends DisposableTracker {
  readonly messageUpdateObserver = new Subject<MessageUpdate>();
  private readonly _workQueue = new TaskQueue().addToDisposableBag(this);
  private readonly _messageCache = new Map<string, ConversionMsgCacheList>();

  constructor() {
    super();
    const subscriptions = [
      imService.allNewMessageObserver.subscribe((message) => this.onNewMessageReceived(message)),
      imService.ctrlMsgObserver.subscribe((control) => this.onCtrlUpdateMessage(control)),
      // the next employee has files of his own
      merge(session.loginObserver, session.clinicChangeObserver).subscribe(() =>
        this._workQueue.schedule(() => this._messageCache.clear()),
      ),
    ];
    for (const subscription of subscriptions) subscription.addToDisposableBag(this);
  }

  /** What has come since the newest known message. */
  loadNewestMessages(conversationId: string): Promise<MessagePage> {
    return this.run(async () => {
      const entry = await this.entryOf(conversationId);
      const newest = entry.syncMessage ?? entry.messages[0];
      try {
        const { limit, messageList } = await ImAgent.getGroupMessageList(conversationId, newest?.created);
        messageList.reverse();
        entry.syncMessage = undefined;
        this.addNewest(conversationId, entry, messageList);
        this._workQueue.schedule(() => this._checkConversionMsgIntegrity(conversationId));
        const hasOlder = !newest && messageList.length >= limit;
        return { conversionId: conversationId, limit, fromCache: false, messageList, hasOlder };
      } catch (error) {
        entry.syncMessage = newest;
        this.save(conversationId, entry);
        throw error;
      }
    });
  }

  /** The next older page. Without a previous one: what this device has, or the newest page. */
  loadHistoryMessages(conversationId: string, previous?: MessagePage): Promise<MessagePage> {
    return this.run(async () => {
      const entry = await this.entryOf(conversationId);
      const page = { conversionId: conversationId, limit: pageSize };
      const isKnown = !previous && entry.messages.length > 0;
      if (isKnown && (entry.historyFinish || entry.messages.length >= pageSize)) return { ...page, ...cached(entry) };
      try {
        const messageList = await this.fetchOlder(conversationId, entry);
        if (!isKnown) return { ...page, fromCache: false, messageList, hasOlder: !entry.historyFinish };
      } catch (error) {
        if (!isKnown) throw error;
        LogUtils.w("ImMessageLoader.loadHistoryMessages error = ", error);
      }
      return { ...page, ...cached(entry) };
    });
  }

  onNewMessageReceived(message: IMMsg): void {
    const { conversationId } = message;
    if (!conversationId) return;
    this._workQueue.schedule(async () => {
      const entry = await this.entryOf(conversationId);
      // Others before it are missing. The next refresh brings them all.
      if (!entry.syncMessage) this.addNewest(conversationId, entry, [message]);
    });
  }

  private onCtrlUpdateMessage({ conversationId, type, msgId }: IMCtrlMessage): void {
    if (type !== IMCtrlMessageType.revoke || !conversationId || !msgId) return;
    this._workQueue.schedule(async () => {
      const entry = await this.entryOf(conversationId);
      const message = entry.messages.find((one) => one.msgId === msgId || one.id === msgId);
      if (!message) return;
      message.status = revokedMsgStatus;
      this.save(conversationId, entry);
      this.messageUpdateObserver.next({ conversionId: conversationId, messageList: [message] });
    });
  }

  private async fetchOlder(conversationId: string, entry: ConversionMsgCacheList): Promise<IMMsg[]> {
    const oldest = entry.messages.at(-1);
    const { limit, messageList } = await ImAgent.getGroupMessageList(
      conversationId,
      undefined,
      oldest?.created,
      pageSize,
    );
    entry.historyFinish = messageList.length < limit;
    // whether the oldest known one comes along again is up to the service
    const known = new Set(entry.messages.map(({ id }) => id));
    const older = messageList.filter(({ id }) => !known.has(id)).reverse();
    entry.messages.push(...older);
    this.save(conversationId, entry);
    return older;
  }

  /**
   * Compares with all that the service has since the oldest known message. A gap replaces the list; a message that has
   * changed meanwhile (read, withdrawn, or a questionnaire that was filled in) replaces its old copy.
   */
  private async _checkConversionMsgIntegrity(conversationId: string): Promise<void> {
    const entry = await this.entryOf(conversationId);
    const oldest = entry.messages.at(-1);
    if (!oldest?.created) return;
    const begin = new Date(oldest.created.getTime() - 1000);
    const { messageList } = await ImAgent.getGroupMessageList(conversationId, begin, undefined, everything);
    messageList.reverse();
    const clearAndReplace = messageList.length !== entry.messages.length;
    const known = new Map(entry.messages.map((message) => [message.id, contentOf(message)]));
    const changed = messageList.filter((message) => known.get(message.id) !== contentOf(message));
    if (!clearAndReplace && changed.length === 0) return;
    entry.messages = messageList;
    // the service may send fewer than there are
    if (clearAndReplace) entry.historyFinish = false;
    this.save(conversationId, entry);
    this.messageUpdateObserver.next({
      conversionId: conversationId,
      messageList: clearAndReplace ? [...messageList] : changed,
      clearAndReplace,
    });
  }

  /** A message that was known already, pushed before it was fetched or changed since, keeps its place. */
  private addNewest(conversationId: string, entry: ConversionMsgCacheList, messages: readonly IMMsg[]): void {
    const fresh = new Map(messages.map((message) => [message.id, message]));
    const known = entry.messages.map((message) => {
      const copy = fresh.get(message.id);
      fresh.delete(message.id);
      return copy ?? message;
    });
    entry.messages = [...fresh.values(), ...known];
    this.save(conversationId, entry);
  }

  private async entryOf(conversationId: string): Promise<ConversionMsgCacheList> {
    let entry = this._messageCache.get(conversationId);
    if (!entry) {
      entry = (await imCacheManager.readConversionMsgList(conversationId)) ?? new ConversionMsgCacheList();
      this._messageCache.set(conversationId, entry);
    }
    return entry;
  }

  private save(conversationId: string, { messages, historyFinish, syncMessage }: ConversionMsgCacheList): void {
    imCacheManager.saveConversionMsgList(conversationId, messages, historyFinish, syncMessage);
  }

  private run<T>(job: () => Promise<T>): Promise<T> {
    const result = new Completer<T>();
    this._workQueue.schedule(() =>
      job().then(
        (value) => result.resolve(value),
        (error) => result.reject(error),
      ),
    );
    return result.promise;
  }
}

const cached = ({ messages, historyFinish }: ConversionMsgCacheList) => ({
  fromCache: true,
  messageList: [...messages],
  hasOlder: !historyFinish,
});

const contentOf = ({ status, body }: IMMsg) => JSON.stringify([status ?? ChatMessageStatus.unread, body]);

export const imMessageLoader = new ImMessageLoader();
