import { IMCtrlMessageType } from "@/outpatient/data/online/im-codes";
import { type ChatMessage, ChatMessageStatus } from "../data/chat-message";
import type { IMCtrlMessage, IMMsg } from "../data/im-msg";
import type { ConversationState } from "./conversation-state";

/** Keeps a chat's list: each message once, whether it was written here, pushed or fetched. All lists are newest first. */
export class ShownMessages {
  constructor(
    private readonly state: ConversationState,
    private readonly conversationId: string,
    private readonly convert: (message: IMMsg) => ChatMessage,
  ) {}

  addOldest(messages: readonly IMMsg[]): void {
    this.state.messages.push(...this.convertNew(messages));
  }

  /** Adds messages of the current conversation, sorted by time, because missed ones may arrive late. */
  addNewest(messages: readonly IMMsg[]): void {
    const all = [...this.convertNew(messages), ...this.state.messages];
    const own = all.filter((message) => this.isOwn(message)).sort((one, other) => timeOf(other) - timeOf(one));
    this.state.messages = [...own, ...all.filter((message) => !this.isOwn(message))];
  }

  /** Replaces the list by a fetched one. Messages that aren't sent yet, or arrived in the meantime, are kept. */
  replace(messages: readonly IMMsg[]): void {
    const ids = new Set(messages.map(({ id }) => id));
    const newest = messages[0]?.created?.getTime() ?? Number.POSITIVE_INFINITY;
    for (const [id, message] of this.state.messagesMap) {
      if (ids.has(id) || !this.isOwn(message) || timeOf(message) > newest) continue;
      this.state.messagesMap.delete(id);
      this.state.messages.splice(this.state.messages.indexOf(message), 1);
      message.closeDisposables();
    }
    this.addNewest(messages);
  }

  refresh(messages: readonly IMMsg[]): void {
    for (const message of messages) this.state.messagesMap.get(message.id ?? "")?.updateObj(message);
  }

  /** Marks what was withdrawn, and what the patient has read of the staff's messages. */
  control({ conversationId, type, msgId, fromUserId = "" }: IMCtrlMessage): void {
    const byPatient = this.state.chatUserMap.get(fromUserId)?.otherSide;
    for (const { obj } of this.state.messagesMap.values()) {
      if (!obj || obj.conversationId !== conversationId || obj.isRevoked) continue;
      const isNamed = msgId !== undefined && (obj.id === msgId || obj.msgId === msgId);
      const isRead = type === IMCtrlMessageType.allRead || (type === IMCtrlMessageType.read && isNamed);
      if (type === IMCtrlMessageType.revoke && isNamed) obj.status = ChatMessageStatus.revoked;
      else if (isRead && byPatient && obj.fromUserId !== fromUserId) obj.status = ChatMessageStatus.read;
    }
  }

  /** Returns entries for messages that aren't shown yet, and updates the entries of the others. */
  private convertNew(messages: readonly IMMsg[]): ChatMessage[] {
    const { messagesMap } = this.state;
    const unconfirmed = this.state.messages.filter(({ obj }) => !obj?.id);
    return messages.flatMap((message) => {
      const id = message.id ?? "";
      const shown = messagesMap.get(id) ?? unconfirmed.find(({ obj }) => obj?.equalIgnoreMsgId(message));
      const entry = shown ?? this.convert(message);
      shown?.updateObj(message);
      messagesMap.set(id, entry);
      return shown ? [] : [entry];
    });
  }

  private isOwn({ obj }: ChatMessage): boolean {
    return obj?.conversationId === this.conversationId;
  }
}

/** Only uses the service's clock. Messages that the service doesn't have yet count as the newest. */
const timeOf = ({ obj }: ChatMessage) => (obj?.id ? (obj.created?.getTime() ?? 0) : Number.MAX_SAFE_INTEGER);
