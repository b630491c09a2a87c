import { session } from "@/base-business/session";
import { fromJsonToDate, JsonProperty, withoutNulls } from "@/common-base-module/json-mapper";
import { MessageBodyDetailType, MsgCategory, type MsgType } from "./message-codes";

class MsgSummaryItem {
  category?: MsgCategory;
  newMessageCount?: number;
}

/** The number of new messages in each category. */
export class GetLatestMsgSummaryRsp {
  @JsonProperty({ type: Array, clazz: MsgSummaryItem })
  messages: MsgSummaryItem[] = [];

  getItemByCategoryType(category: MsgCategory): MsgSummaryItem | undefined {
    return this.messages.find((item) => item.category === category);
  }

  /**
   * The number of all new messages. For drugstores it leaves out to-dos and work reports, for which they have no page.
   */
  get getNewMsgCount(): number {
    const hidden = session.clinic?.isDrumelo ? [MsgCategory.categoryTodo, MsgCategory.categoryWorkReport] : [];
    return this.messages
      .filter(({ category }) => category === undefined || !hidden.includes(category))
      .reduce((sum, { newMessageCount = 0 }) => sum + newMessageCount, 0);
  }
}

/** Numbers of appointments: today's by part of the day, or next week's by weekday. */
export class MessageBodyDateCountStat {
  clinicId?: string;
  /** the employee with these appointments */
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

/** A figure of a report, as shown. */
export interface ReportIndicator {
  name: string;
  value: string;
  /** false: hidden */
  show?: boolean;
}

class MessageBodyData {
  msgType?: MsgType;
  /** the day that a report covers, "yyyy-MM-dd" */
  date?: string;
  clinicName?: string;
  @JsonProperty({ type: MessageBodyDateCountStat })
  countStat?: MessageBodyDateCountStat;
  @JsonProperty({ fromJson: withoutNulls })
  keyIndicators?: ReportIndicator[];
  @JsonProperty({ fromJson: withoutNulls })
  secondaryIndicators?: ReportIndicator[];
}

export class MessageBodyDetail {
  title?: string;
  content?: string;
  link?: string;
  /** the URL that opens when the message is tapped */
  action?: string;
  canPush?: boolean;
  /** the period in which it is valid */
  @JsonProperty({ fromJson: fromJsonToDate })
  startTime?: Date;
  @JsonProperty({ fromJson: fromJsonToDate })
  endTime?: Date;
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
  msgId?: string;
  chainId?: string;
  clinicId?: string;
  clinicName?: string;
  category?: MsgCategory;
  @JsonProperty({ fromJson: fromJsonToDate })
  created?: Date;
  @JsonProperty({ type: MessageBodyDetail })
  messageBody?: MessageBodyDetail;
  messageContent?: unknown;
  createdBy?: string;
  createdByName?: string;
  lastModified?: string;

  // how and to whom it was delivered
  targetType?: number;
  targetId?: string;
  targetName?: string;
  messageChannel?: number;
  serviceProvider?: unknown;
  sendStatus?: number;
  sendTime?: string;
  receiptId?: string;
  apiRsp?: unknown;
  errCode?: unknown;
  errMsg?: string;
  taskTotal?: number;
  taskSuccess?: number;
  taskFailed?: number;
  messageCount?: number;
  readCount?: number;
  detailReadCount?: number;
}

/** One page of a category's messages. */
export class GetNewMsgListRsp {
  offset?: number;
  limit?: number;
  category?: MsgCategory;
  total?: number;
  newMessageCount?: number;
  @JsonProperty({ type: Array, clazz: MessageListItem })
  messageList?: MessageListItem[];
}

/** A message with the description of its card. */
export class MessageItem {
  id?: string;
  msgId?: string;
  chainId?: string;
  clinicId?: string;
  @JsonProperty({ fromJson: fromJsonToDate })
  created?: Date;
  title?: string;
  content?: string;
  jsonView?: unknown;
  /** never sent by the service */
  widget?: unknown;
}

/** A shift, in messages about the duty roster. */
export class ShiftsItemDetail {
  name?: string;
  /** "HH:mm" */
  startTime?: string;
  endTime?: string;
  isDefault?: number;
  departmentName?: string;

  get displayDetail(): string {
    const { name = "", startTime = "", endTime = "", departmentName = "" } = this;
    return `${name}(${startTime} - ${endTime})  ${departmentName}`;
  }
}

/** What has changed about a medicine. */
export class NotificationContentJson {
  name?: string;
  /** the approval number */
  nmpn?: string;
  detail?: string;
  effect?: string;
  specBefore?: string;
  specAfter?: string;
  effectClinics?: { id?: string; name?: string }[];
}

/** A message in the older list, which has no categories. */
export class NotificationData {
  id?: string;
  type?: number;
  /** 0 unread, 9 read */
  status?: number;
  title?: string;
  abstract?: string;
  content?: string;
  @JsonProperty({ type: NotificationContentJson })
  contentJson?: NotificationContentJson;
  /** the sender's id */
  from?: string;
  fromName?: string;
  action?: string;
  actionParams?: unknown;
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

/** Whether an employee gets notifications for a type of message. */
export class GetEmployeeMessageNotificationConfigItem {
  employeeId?: string;
  msgType?: MsgType;
  name?: string;
  desc?: string;
  /** 1 on, 0 off */
  xingeSwitch?: number;
}

export class GetEmployeeMessageNotificationConfigRsp {
  @JsonProperty({ type: Array, clazz: GetEmployeeMessageNotificationConfigItem })
  items?: GetEmployeeMessageNotificationConfigItem[];
}
