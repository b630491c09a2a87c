import { fromJsonToDate, JsonMapper, JsonProperty, withoutNulls } from "@/common-base-module/json-mapper";
import type { IMCtrlMessageType, IMMsgType } from "@/outpatient/data/online/im-codes";
import { revokedMsgStatus } from "@/outpatient/data/online/im-codes";

/** A chat message as the service stores and pushes it. */
export class IMMsg {
  id?: string;
  /** A revocation may name the message by this one. */
  msgId?: string;
  conversationId?: string;
  /** of staff: the employee's id */
  fromUserId?: string;
  /** the sender's own number for the message */
  sequenceId?: string;
  msgType?: IMMsgType;
  /** The records of `im-msg-bodies.ts` say what each kind holds. */
  @JsonProperty({ fromJson: withoutNulls })
  body?: any;
  @JsonProperty({ fromJson: fromJsonToDate })
  created?: Date;
  status?: number;

  static fromJson(json: object): IMMsg {
    return JsonMapper.deserialize(IMMsg, json);
  }

  get isRevoked(): boolean {
    return this.status === revokedMsgStatus;
  }

  /** Whether both are one message: the copy that the service sends back has another id than the one on this device. */
  equalIgnoreMsgId(other: IMMsg): boolean {
    return (
      this.sequenceId !== undefined &&
      this.sequenceId === other.sequenceId &&
      this.fromUserId === other.fromUserId &&
      this.conversationId === other.conversationId
    );
  }
}

/** What happened to a message, or to all of a conversation. */
export class IMCtrlMessage {
  conversationId?: string;
  type?: IMCtrlMessageType;
  /** the message's `id` */
  msgId?: string;
  fromUserId?: string;
  sequenceId?: string;
  @JsonProperty({ fromJson: fromJsonToDate })
  created?: Date;
}
