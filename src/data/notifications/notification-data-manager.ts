/*
 * Sends the signed-in employee's message requests and keeps one shared summary of new messages in
 * `sObserver`. A fetched summary replaces the published one, while opening a category edits the
 * published object and publishes it again. Marking messages as read only informs the service, so
 * the numbers follow with the next fetched summary. Lists and notification settings go straight to
 * the caller and aren't kept. A subscription made when the module loads empties the summary on
 * each login and change of clinic.
 */
import { BehaviorSubject, merge } from "rxjs";
import { clinicMark } from "@/base-business/clinic-cache";
import { sharedPreferences } from "@/base-business/preferences";
import { deviceRegister, deviceUnRegister } from "@/base-business/push/notification-registration";
import { session } from "@/base-business/session";
import { LogUtils } from "@/common-base-module/log";
import { type ApiRsp, KIVApiNetwork } from "@/net/kiv-api-network";
import type { MsgCategory } from "./message-codes";
import {
  GetEmployeeMessageNotificationConfigRsp,
  GetLatestMsgSummaryRsp,
  GetNewMsgListRsp,
  GetNotificationsResult,
} from "./messages";

/** The signed-in employee's messages. */
export class NotificationDataManager {
  /** when the messages tab was last opened, in milliseconds */
  static readonly PREF_LAST_FETCH_MSG_TIME = "pref_last_fetch_msg_time";
  /**
   * Starts with an empty summary, so `value` can be read before the first request, and a late
   * subscriber gets the present numbers at once.
   */
  static readonly sObserver = new BehaviorSubject(new GetLatestMsgSummaryRsp());

  static readonly deviceRegister = deviceRegister;
  static readonly deviceUnRegister = deviceUnRegister;

  static getLastFetchMsgCategoryTimeKey(category: MsgCategory): string {
    return `pref_last_fetch_msg_category_time_${category}`;
  }

  /** Publishes its answer on `sObserver`. */
  static async getLatestMsgSummary(): Promise<void> {
    // Has to be taken before the request. Taken after the wait, it would compare the new clinic
    // with itself, and an answer for the old one would pass.
    const isSameClinic = clinicMark();
    const summary = await KIVApiNetwork.get<GetLatestMsgSummaryRsp | undefined>("msg/summary", {
      clazz: GetLatestMsgSummaryRsp,
    });
    // Without an answer, or after a change of clinic, the summary published last stays as it is.
    if (summary && isSameClinic()) this.sObserver.next(summary);
  }

  /**
   * Called when the employee has opened a category. Its number of new messages is 0 until the next summary, which
   * counts all messages that the service doesn't know as read.
   */
  static updateCategoryReadTime(category: MsgCategory): void {
    // Stored before the item is looked up, so the time is kept even for a category that the
    // present summary doesn't contain.
    sharedPreferences.setInt(this.getLastFetchMsgCategoryTimeKey(category), Date.now());
    const summary = this.sObserver.value;
    const item = summary.getItemByCategoryType(category);
    if (!item) return;
    // Changes the item inside the published summary, so whoever holds that object sees the 0 too.
    // Subscribers then receive the same reference, and a comparison by identity would find no
    // change.
    item.newMessageCount = 0;
    LogUtils.d(` 更新上次查看时间 static updateCategoryReadTime ${JSON.stringify(summary)}`);
    this.sObserver.next(summary);
  }

  /**
   * `offset` counts messages, not pages: with the default limit, the third page begins at 60.
   */
  static getNewMsgList(options: {
    category: MsgCategory;
    offset?: number;
    limit?: number;
  }): Promise<GetNewMsgListRsp | undefined> {
    const { category, offset = 0, limit = 30 } = options;
    return KIVApiNetwork.get("msg/list", { queryParameters: { category, offset, limit }, clazz: GetNewMsgListRsp });
  }

  /**
   * Uses the same path as `getNewMsgList`, but with `skip` instead of `offset`, without a category
   * and with another result type. The page size is fixed, so callers have to advance `offset` by
   * 10.
   */
  static getNotificationDataList(offset: number): Promise<GetNotificationsResult | undefined> {
    LogUtils.d("getNotificationDataList");
    const queryParameters = { skip: String(offset), limit: "10" };
    return KIVApiNetwork.get("msg/list", { queryParameters, clazz: GetNotificationsResult });
  }

  static async markNotificationDataAsRead(id: string): Promise<boolean> {
    const rsp = await KIVApiNetwork.put<{ code?: number } | undefined>(`msg/${id}/read`);
    // `code` is part of the answer's body. A missing answer gives false, whereas a refused request
    // rejects, so callers have to handle both.
    return rsp?.code === 200;
  }

  static async markAllNotificationDataAsRead(category: MsgCategory): Promise<boolean> {
    LogUtils.d(`全部消息标记为已读 markAllNotificationDataAsRead = ${category}`);
    // `useRsp` makes the call return the response with its `status`, not only the body as in
    // `markNotificationDataAsRead`.
    const rsp = await KIVApiNetwork.put<ApiRsp>("msg/markAllRead", { queryParameters: { category }, useRsp: true });
    return rsp.status === 200;
  }

  static getEmployeeMessageNotificationConfig(
    employeeId: string,
  ): Promise<GetEmployeeMessageNotificationConfigRsp | undefined> {
    return KIVApiNetwork.get("msg/employee/config", {
      queryParameters: { employeeId },
      clazz: GetEmployeeMessageNotificationConfigRsp,
    });
  }

  static postEmployeeMessageNotificationConfig(options: {
    employeeId?: string | undefined;
    msgType?: number | undefined;
    name?: string | undefined;
    xingeSwitch?: number | undefined;
  }): Promise<GetEmployeeMessageNotificationConfigRsp | undefined> {
    // Picks the four fields one by one, so a caller can pass a whole entry of the configuration
    // with one value changed, and nothing else in it is sent.
    const { employeeId, msgType, name, xingeSwitch } = options;
    return KIVApiNetwork.post("msg/employee/config", {
      body: { employeeId, msgType, name, xingeSwitch },
      clazz: GetEmployeeMessageNotificationConfigRsp,
    });
  }
}

// reset the numbers, because they belong to another employee or clinic
merge(session.loginObserver, session.clinicChangeObserver).subscribe(() =>
  NotificationDataManager.sObserver.next(new GetLatestMsgSummaryRsp()),
);
