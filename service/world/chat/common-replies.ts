/*
 * Keeps sets of chat replies in memory, one for each employee and message type. A set is filled
 * from the examples when it is first asked for, and `find` goes through `of`, so looking up a
 * reply can create sets too.
 */
import { CommonReplyCategoryType, CommonReplyMsgType } from "../../../src/outpatient/data/online/im-codes";
import { newId } from "../../ids";

export interface CommonReply {
  id: string;
  content: string;
}

export interface ReplyCategory {
  type: CommonReplyCategoryType;
  replies: CommonReply[];
}

const { common, condition, prescription, recovery, auto } = CommonReplyCategoryType;

const examples: Record<CommonReplyMsgType, [CommonReplyCategoryType, string[]][]> = {
  [CommonReplyMsgType.patientConsultation]: [
    [common, ["您好，请问有什么可以帮您？", "好的，已为您登记，请按时到院"]],
    [recovery, ["请注意休息，多喝温水，清淡饮食", "用药后如有不适，请及时联系我们"]],
  ],
  [CommonReplyMsgType.onlineConsultation]: [
    [common, ["您好，我是您的医生，请描述一下您的症状", "不客气，祝您早日康复"]],
    [condition, ["症状持续多久了？", "有没有发烧？体温多少？", "对什么药物过敏吗？"]],
    [prescription, ["处方已开好，请按医嘱服药", "药吃完后请来院复诊"]],
    [recovery, ["请注意休息，多喝温水，清淡饮食"]],
    [auto, ["您好，我正在接诊，稍后回复您"]],
  ],
};

/** The ready-made replies that each employee keeps for the chats. */
export class CommonReplies {
  private readonly sets = new Map<string, ReplyCategory[]>();

  /** The replies of a type; undefined if there is no such type. */
  of(employeeId: string, type: CommonReplyMsgType): ReplyCategory[] | undefined {
    // The type can be a value outside the enum at run time; without this check, the `map` below
    // would throw.
    if (!examples[type]) return undefined;
    const key = `${employeeId}/${type}`;
    let set = this.sets.get(key);
    if (!set) {
      // Builds new objects with new ids, so employees share no replies and the examples stay
      // unchanged.
      set = examples[type].map(([category, texts]) => ({
        type: category,
        replies: texts.map((content) => ({ id: newId(), content })),
      }));
      this.sets.set(key, set);
    }
    // This is the stored array itself, not a copy: what a caller changes in it is there on the
    // next call.
    return set;
  }

  /**
   * Searches only the employee's own sets, so the id of a colleague's reply gives undefined, as
   * does a missing id.
   */
  find(employeeId: string, id: string | undefined): CommonReply | undefined {
    return [CommonReplyMsgType.patientConsultation, CommonReplyMsgType.onlineConsultation]
      .flatMap((type) => this.of(employeeId, type) ?? [])
      .flatMap(({ replies }) => replies)
      .find((reply) => reply.id === id);
  }
}
