import { session } from "@/base-business/session";
import { fromJsonToDate, JsonProperty } from "@/common-base-module/json-mapper";
import { MessageBodyDetailType, MsgCategory, type MsgType } from "./message-codes";

export class MsgSummaryItem {
  category?: MsgCategory;
  newMessageCount?: number;
}

/** How many new messages each category has. */
export class GetLatestMsgSummaryRsp {
  @JsonProperty({ type: Array, clazz: MsgSummaryItem })
  messages: MsgSummaryItem[] = [];

  getItemByCategoryType(category: MsgCategory): MsgSummaryItem | undefined {
    return this.messages.find((item) => item.category === category);
  }

  /** A drugstore's staff has no page for to-dos and work reports. */
  get getNewMsgCount(): number {
    const hidden = session.clinic?.isDrumelo ? [MsgCategory.categoryTodo, MsgCategory.categoryWorkReport] : [];
    return this.messages
      .filter(({ category }) => category === undefined || !hidden.includes(category))
      .reduce((sum, { newMessageCount = 0 }) => sum + newMessageCount, 0);
  }
}

/** Appointments: today's by part of the day, or next week's by weekday. */
export class MessageBodyDateCountStat {
  clinicId?: string;
  /** whose appointments */
  employeeId?: string;
  registrationType?: number;
  count?: number;
  morningCount?: number;
  afternoonCount?: number;
  nightCount?: number;
  mondayCount?: number;
  tuesdayCount?: number;
  wednesdayCount?: number;
  thursdayCount?: number;
  fridayCount?: number;
  saturdayCount?: number;
  sundayCount?: number;
}

/** One figure of a report, as it is shown. */
export interface ReportIndicator {
  name: string;
  value: string;
  /** false hides it */
  show?: boolean;
}

export class MessageBodyData {
  msgType?: MsgType;
  /** the day that a report covers, "yyyy-MM-dd" */
  date?: string;
  clinicName?: string;
  @JsonProperty({ type: MessageBodyDateCountStat })
  countStat?: MessageBodyDateCountStat;
  keyIndicators?: ReportIndicator[];
  secondaryIndicators?: ReportIndicator[];
}

export class MessageBodyDetail {
  title?: string;
  content?: string;
  link?: string;
  type?: MessageBodyDetailType;
  @JsonProperty({ type: MessageBodyData })
  data?: MessageBodyData;

  get canJumpDetails(): boolean {
    const { WEAPP_ICP, WEAPP_VERIFY, WEAPP_PUBLISH } = MessageBodyDetailType;
    return ![WEAPP_ICP, WEAPP_VERIFY, WEAPP_PUBLISH].includes(this.type!);
  }
}

export class MessageListItem {
  id?: string;
  chainId?: string;
  clinicId?: string;
  clinicName?: string;
  category?: MsgCategory;
  @JsonProperty({ fromJson: fromJsonToDate })
  created?: Date;
  @JsonProperty({ type: MessageBodyDetail })
  messageBody?: MessageBodyDetail;
}

/** A page of one category. */
export class GetNewMsgListRsp {
  offset?: number;
  limit?: number;
  category?: MsgCategory;
  total?: number;
  newMessageCount?: number;
  @JsonProperty({ type: Array, clazz: MessageListItem })
  messageList?: MessageListItem[];
}

/** A message in the older list, which knows no categories. */
export class NotificationData {
  id?: string;
  type?: number;
  /** 0 unread, 9 read */
  status?: number;
  title?: string;
  abstract?: string;
  content?: string;
  @JsonProperty({ fromJson: fromJsonToDate })
  created?: Date;

  get hasRead(): boolean {
    return !!this.status;
  }
}

export class GetNotificationsResult {
  @JsonProperty({ type: Array, clazz: NotificationData })
  list?: NotificationData[];
  count?: number;
  unreadCount?: number;
  skip?: number;
  limit?: number;
}

/** Whether an employee's device shows one type of message. */
export class GetEmployeeMessageNotificationConfigItem {
  employeeId?: string;
  msgType?: MsgType;
  name?: string;
  desc?: string;
  /** 1 or 0 */
  xingeSwitch?: number;
}

export class GetEmployeeMessageNotificationConfigRsp {
  @JsonProperty({ type: Array, clazz: GetEmployeeMessageNotificationConfigItem })
  items?: GetEmployeeMessageNotificationConfigItem[];
}
