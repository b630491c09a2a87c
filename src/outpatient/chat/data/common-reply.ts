import { JsonProperty } from "@/common-base-module/json-mapper";
import { CommonReplyCategoryType } from "@/outpatient/data/online/im-codes";

export class CommonReplyMsg {
  /** nothing until the service has it */
  id?: string;
  /** the text that is sent */
  content?: string;
}

const names: Record<CommonReplyCategoryType, string> = {
  [CommonReplyCategoryType.common]: "常用语",
  [CommonReplyCategoryType.condition]: "询问病情",
  [CommonReplyCategoryType.prescription]: "处方医嘱",
  [CommonReplyCategoryType.recovery]: "护理康复",
  [CommonReplyCategoryType.auto]: "自动回复",
};

/** Ready-made replies of one kind. */
export class CommonReplyCategory {
  type?: CommonReplyCategoryType;
  @JsonProperty({ type: Array, clazz: CommonReplyMsg })
  commonReplyMsgs?: CommonReplyMsg[];

  get name(): string {
    return (this.type && names[this.type]) ?? "其他";
  }
}
