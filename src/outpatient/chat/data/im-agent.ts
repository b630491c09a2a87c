/*
 * Wraps the service's requests for conversations, messages and ready-made replies. The methods are
 * static and keep no state; those for replies and for a conversation's message list read the
 * employee's id from the session at each call, so they follow a change of sign-in. Rows become
 * class instances before they are returned, and for lists an absent answer becomes an empty one,
 * or the replies just sent. Editing a category builds on two other methods: it loads the replies,
 * lets the caller change them and stores the whole list.
 */
import { format } from "date-fns";
import { session } from "@/base-business/session";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { KIVApiNetwork } from "@/net/kiv-api-network";
import {
  type CommonReplyCategoryType,
  type CommonReplyMsgType,
  type IMSceneType,
  UserType,
} from "@/outpatient/data/online/im-codes";
import { CommonReplyCategory, CommonReplyMsg } from "./common-reply";
import { GetConversationGroupsListRsp, IMConversationDetail } from "./im-conversation";
import { IMMsg } from "./im-msg";

export interface GroupMessageList {
  /** how many messages were asked for */
  limit: number;
  /** oldest first */
  messageList: IMMsg[];
}

/** Conversations with patients, and the ready-made replies for them. */
export class ImAgent {
  /**
   * An answer without a list yields an empty array, so callers needn't check for undefined.
   */
  static async getMessagesByIds(conversationId: string, ids: string[]): Promise<IMMsg[]> {
    const rsp = await KIVApiNetwork.post<{ messageList?: object[] } | undefined>(
      `im/${conversationId}/message/by-msg-ids`,
      {
        body: { msgIds: ids },
      },
    );
    return (rsp?.messageList ?? []).map(IMMsg.fromJson);
  }

  /** The messages after `beginDate` and before `endDate`; of more than `limit` the newest. */
  static async getGroupMessageList(
    conversationId: string,
    beginDate?: Date,
    endDate?: Date,
    limit = 30,
  ): Promise<GroupMessageList> {
    // A bound that isn't given is left out of the request altogether. Dates are sent in the
    // device's local time, without a zone.
    const queryParameters = {
      conversationId,
      userId: session.employeeId,
      accessType: 0,
      limit,
      ...(beginDate && { beginDate: localTime(beginDate) }),
      ...(endDate && { endDate: localTime(endDate) }),
    };
    const rsp = await KIVApiNetwork.get<{ limit?: number; messageList?: object[] } | undefined>(
      "im/group/message/list",
      {
        queryParameters,
      },
    );
    // The answer is spread first, so that the converted messages replace its raw ones. If it names
    // no limit, the one asked for is returned.
    return { ...rsp, limit: rsp?.limit ?? limit, messageList: (rsp?.messageList ?? []).map(IMMsg.fromJson) };
  }

  static getConversationDetail(conversationId: string): Promise<IMConversationDetail> {
    return KIVApiNetwork.get(`im/conversation/${conversationId}`, { clazz: IMConversationDetail });
  }

  /**
   * Gives the signed-in employee's replies grouped by category; `type` picks the kind of message
   * they are for, not the category.
   */
  static async getCommonReplayList(type: CommonReplyMsgType): Promise<CommonReplyCategory[]> {
    const rsp = await KIVApiNetwork.get<{ result?: object[] } | undefined>("im/common/reply/message/list", {
      queryParameters: { type, userId: session.employeeId },
    });
    // The rows lie under `result`, so they are converted one by one here.
    return (rsp?.result ?? []).map((category) => JsonMapper.deserialize(CommonReplyCategory, category));
  }

  /**
   * Changes the text of one stored reply, which needs its id. A reply that has none yet goes
   * through `updateCommonReplyBatch`.
   */
  static updateCommonReply(
    msgId: string,
    subType: CommonReplyCategoryType,
    content: string,
  ): Promise<CommonReplyMsg | undefined> {
    const body = { type: 1, userType: UserType.doctor, userId: session.employeeId, content, subType };
    return KIVApiNetwork.put(`im/common/reply/message/${msgId}`, { body, clazz: CommonReplyMsg });
  }

  /** Replaces a category's replies. Answers them as the service has them now. */
  static async updateCommonReplyBatch(
    type: CommonReplyMsgType,
    subType: CommonReplyCategoryType,
    messages: CommonReplyMsg[],
  ): Promise<CommonReplyMsg[]> {
    // The full list has to be sent, since it takes the place of the stored one. Replies without an
    // id are new ones.
    const body = { type, subType, userType: UserType.doctor, userId: session.employeeId, replyMsgList: messages };
    const rsp = await KIVApiNetwork.put<{ result?: object[] } | undefined>("im/common/reply/message/list/batch", {
      body,
    });
    // Without a list in the answer the sent replies are returned, and new ones among them then
    // still lack an id.
    return (rsp?.result ?? messages).map((reply) => JsonMapper.deserialize(CommonReplyMsg, reply));
  }

  /** The same for what the service has by now: the employee may have written others on another phone. */
  static async editCommonReplies(
    type: CommonReplyMsgType,
    subType: CommonReplyCategoryType,
    edit: (stored: CommonReplyMsg[]) => CommonReplyMsg[],
  ): Promise<CommonReplyMsg[]> {
    // Loads afresh rather than taking the caller's copy. `edit` gets an empty list when the
    // category doesn't exist yet, and must return all replies that are to stay: given A and B,
    // returning only B drops A.
    const stored = (await ImAgent.getCommonReplayList(type)).find((category) => category.type === subType);
    return ImAgent.updateCommonReplyBatch(type, subType, edit(stored?.commonReplyMsgs ?? []));
  }

  /**
   * Pages through the conversations of one scene from `offset`; an undefined limit asks for 100.
   */
  static async getConversationGroupsList(
    offset: number,
    limit: number | undefined,
    sceneType: IMSceneType,
  ): Promise<GetConversationGroupsListRsp> {
    const rsp = await KIVApiNetwork.get<GetConversationGroupsListRsp | undefined>("im/conversation/groups/list", {
      queryParameters: { offset, limit: limit ?? 100, sceneType },
      clazz: GetConversationGroupsListRsp,
    });
    // An empty response object spares callers a check for undefined, though its `rows` may still
    // be absent.
    return rsp ?? new GetConversationGroupsListRsp();
  }

  /** The patient's open conversation. */
  static getAvailableConversation(participantId: string, sceneType: IMSceneType): Promise<{ id?: string } | undefined> {
    // Answers undefined if the patient has none in this scene.
    return KIVApiNetwork.get("im/conversation/available/by-participantId", {
      queryParameters: { participantId, sceneType },
    });
  }
}

/** The service wants milliseconds as a plain number: 7, not 007. */
const localTime = (date: Date) => `${format(date, "yyyy-MM-dd HH:mm:ss")}.${date.getMilliseconds()}`;
