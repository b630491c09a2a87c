import { session } from "@/base-business/session";
import type { ChatMessage, ChatUser } from "../data/chat-message";

/** What a chat shows. Copies share their lists and maps. */
export class ConversationState {
  /** the patient's earlier conversations, in the order in which pulling brings them */
  historyConversationIds: string[] = [];
  /** newest first */
  messages: ChatMessage[] = [];
  /** the messages that the service knows, by id */
  messagesMap = new Map<string, ChatMessage>();
  /** the senders by id, which is `fromUserId` in messages */
  chatUserMap = new Map<string, ChatUser>();
  /** the conversation that the oldest messages are of */
  currentConsultationId = "";
  /** where voice messages are kept */
  chatMessageCacheDir: string | undefined;
  /** Older messages of `currentConsultationId` remain. */
  hasMoreMessage = true;
  loading = false;
  loadMsgError: unknown;

  get currentChatUser(): ChatUser | undefined {
    return this.chatUserMap.get(session.employeeId ?? "");
  }

  get preConsultationId(): string | undefined {
    return this.historyConversationIds[this.historyConversationIds.indexOf(this.currentConsultationId) + 1];
  }

  hasPreConsultation(): boolean {
    return this.preConsultationId !== undefined;
  }

  copyTo<T extends ConversationState>(target: T): T {
    return Object.assign(target, this);
  }

  clone(): ConversationState {
    return this.copyTo(new ConversationState());
  }
}

/** Published when an earlier conversation has been loaded. */
export class FetchDataState extends ConversationState {
  /** how many messages were shown before */
  previousMessageCount = 0;

  static cloneFrom(state: ConversationState, previousMessageCount: number): FetchDataState {
    return Object.assign(state.copyTo(new FetchDataState()), { previousMessageCount });
  }
}
