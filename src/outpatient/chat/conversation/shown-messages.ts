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

  /** Of the chat's own conversation. What was missed takes its place among what has come since. */
  addNewest(messages: readonly IMMsg[]): void {
    const all = [...this.convertNew(messages), ...this.state.messages];
    const own = all.filter((message) => this.isOwn(message)).sort((one, other) => timeOf(other) - timeOf(one));
    this.state.messages = [...own, ...all.filter((message) => !this.isOwn(message))];
  }

  /** What is not sent yet stays, and so does what has come while the list was on its way. */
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

  /** Entries for those that aren't shown yet. The others bring their entry up to date. */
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

/** By the service's clock alone: what it doesn't have yet is the newest. */
const timeOf = ({ obj }: ChatMessage) => (obj?.id ? (obj.created?.getTime() ?? 0) : Number.MAX_SAFE_INTEGER);
