/*
 * Shapes for what the service tells about conversations: the detail of one with its participants,
 * and the rows of the list. The `JsonProperty` marks name the conversions for the JSON mapper, so
 * that `created` becomes a `Date` and the last message an `IMMsg` with working getters such as
 * `isRevoked`.
 */
import { fromJsonToDate, JsonProperty } from "@/common-base-module/json-mapper";
import type { UserType } from "@/outpatient/data/online/im-codes";
import { IMMsg } from "./im-msg";

export interface IMGroupParticipant {
  /** what messages carry in `fromUserId` */
  participantId?: string;
  participantType?: UserType;
  name?: string;
  wxNickName?: string;
  headImgUrl?: string;
}

export class IMConversationDetail {
  id?: string;
  @JsonProperty({ fromJson: fromJsonToDate })
  created?: Date;
  fromUserId?: string;
  toUserId?: string;
  fromUserTypes?: UserType;
  toUserType?: UserType;
  conversationType?: number;
  status?: number;
  chainId?: string;
  groupParticipants?: IMGroupParticipant[];
}

/** A row of the list of conversations. */
export class ConversationGroupItem {
  conversationId?: string;
  clinicId?: string;
  patientId?: string;
  patientWxNickName?: string;
  patientHeadImgUrl?: string;
  patientName?: string;
  /** what nobody of the staff has read yet */
  unReadCount?: number;
  @JsonProperty({ type: IMMsg })
  lastImMessage?: IMMsg;
}

export class GetConversationGroupsListRsp {
  /**
   * An array's element type is gone at run time, so the class is named here; it carries the
   * mapping of `lastImMessage` in turn.
   */
  @JsonProperty({ type: Array, clazz: ConversationGroupItem })
  rows?: ConversationGroupItem[];
}
