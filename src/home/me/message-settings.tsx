/*
 * Lists the kinds of notification that an employee can switch on or off, and warns if the phone
 * itself blocks them. The service holds the truth: a switch sends its new value, then the whole
 * list is fetched again and drawn. The phone's permission is a separate matter, looked up when the
 * application is in the foreground, and it affects only the notice above the list.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { filter } from "rxjs";
import { AppState } from "@/base-business/app-state";
import { errorSummary } from "@/base-business/error-text";
import { Permission, PermissionStatus, PermissionType } from "@/base-business/native/permission";
import { KivSwitch } from "@/base-ui/buttons/kiv-switch";
import { BaseNetworkPage } from "@/base-ui/pages/base-page";
import { Toast } from "@/base-ui/toast/toast";
import { IconFontView } from "@/base-ui/views/icon-font";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { KIVNetworkPageContentStatus } from "@/bloc/content-status";
import { MsgType } from "@/data/notifications/message-codes";
import type { GetEmployeeMessageNotificationConfigItem } from "@/data/notifications/messages";
import { NotificationDataManager } from "@/data/notifications/notification-data-manager";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { userCenter } from "@/user-center/user-center";

type Setting = GetEmployeeMessageNotificationConfigItem;

/**
 * Doesn't change the item but passes a new one with the wanted value to onChange. Only 1 counts as
 * on, so a missing value is shown as off and the first tap sends 1.
 */
const _MessageSettingItem = ({ item, onChange }: { item: Setting; onChange: (params: Setting) => void }): ReactNode => (
  <View
    style={{
      ...KIVStyles.rowAlignCenter,
      minHeight: Sizes.dp68,
      gap: Sizes.dp12,
      paddingHorizontal: Sizes.listHorizontalMargin,
      paddingVertical: Sizes.dp12,
    }}
  >
    <View style={{ flex: 1 }}>
      <KivText style={TextStyles.t16NT1}>{item.name}</KivText>
      <KivText style={TextStyles.t14NT3}>{item.desc}</KivText>
    </View>
    <KivSwitch
      checked={item.xingeSwitch === 1}
      onChange={(checked) => onChange({ msgType: item.msgType!, name: item.name!, xingeSwitch: checked ? 1 : 0 })}
    />
  </View>
);

/** Settings for the notifications on the employee's phone. */
export class MessageSettings extends BaseNetworkPage {
  /**
   * Replaced as a whole by each successful fetch and never edited in place.
   */
  private list: Setting[] = [];
  /** Whether the phone doesn't allow notifications. */
  private _show = false;

  override getAppBarTitle(): string {
    return "消息设置";
  }
  override pageName(): string {
    return "MessageSettings";
  }
  override getBottomSafeAreaColor(): string {
    return Colors.window_bg;
  }

  /**
   * Read anew for each request, so it follows the employee who is signed in at that time. The
   * second id is used only if the first is null or undefined.
   */
  private get employeeId(): string {
    return userCenter.employee?.id ?? userCenter.employee?.employeeId ?? "";
  }

  /**
   * The phone's permission can be changed in the system settings while the application is in the
   * background, so it is checked when the foreground state becomes true. A failed check leaves the
   * notice as it was.
   */
  override componentDidMount(): void {
    super.componentDidMount();
    void this.reloadData();
    AppState.foregroundState
      .pipe(filter(Boolean))
      .subscribe(() => this.checkPermission().catchIgnore())
      .addToDisposableBag(this);
  }

  /**
   * Handles its own errors, which is why the caller needn't wait for it or catch anything. An
   * empty list still counts as loaded.
   */
  override async reloadData(): Promise<void> {
    const { loading, show_data, error: failed } = KIVNetworkPageContentStatus;
    this.setContentStatus(loading);
    try {
      await this.getEmployeeMessageConfig();
      this.setContentStatus(show_data);
    } catch (error) {
      this.setContentStatus(failed, error);
    }
  }

  private async checkPermission(): Promise<void> {
    const status = await Permission.checkPermission(PermissionType.notification, false);
    // Only an explicit denial brings up the notice. Any other status hides it, including one where
    // the user hasn't been asked.
    this._show = status === PermissionStatus.denied;
    this.requestRender();
  }

  /**
   * Lets errors through on purpose: reloadData turns them into the failed state, whereas the
   * update ignores them and keeps the old list. An answer without items empties the list.
   */
  async getEmployeeMessageConfig(): Promise<void> {
    const rsp = await NotificationDataManager.getEmployeeMessageNotificationConfig(this.employeeId);
    this.list = rsp?.items ?? [];
    this.requestRender();
  }

  async updateEmployeeMessageConfig(params: Setting): Promise<void> {
    try {
      // The switch knows only its own item, so the employee is added here, just before sending.
      const change = { ...params, employeeId: this.employeeId };
      await NotificationDataManager.postEmployeeMessageNotificationConfig(change);
    } catch (error) {
      void Toast.show(errorSummary(error), { warning: true });
    }
    // also after a failure: only the answer may have been lost
    await this.getEmployeeMessageConfig().catchIgnore();
  }

  renderNotification(): ReactNode {
    if (!this._show) return null;
    return (
      <View
        style={{
          ...KIVStyles.rowAlignCenter,
          gap: Sizes.dp8,
          paddingHorizontal: Sizes.listHorizontalMargin,
          paddingVertical: Sizes.dp12,
        }}
      >
        <IconFontView name="Attention" size={Sizes.dp16} color={Colors.Y2} />
        <KivText style={[TextStyles.t14NT2, { flex: 1 }]}>
          手机没有允许通知，消息不会提醒您。请在手机的系统设置中开启。
        </KivText>
      </View>
    );
  }

  override renderContent(): ReactNode {
    // Filters only what is drawn. The list itself stays complete, so switching to a clinic of
    // another kind needs no new data for this step.
    const shown = userCenter.clinic?.isDrumelo
      ? this.list.filter(({ msgType }) => msgType === MsgType.dailyReportNotification)
      : this.list;
    return (
      <KivScrollView style={{ flex: 1 }}>
        {this.renderNotification()}
        <View style={{ backgroundColor: Colors.white }}>
          {shown.map((item) => (
            <_MessageSettingItem
              key={item.msgType}
              item={item}
              onChange={(params) => void this.updateEmployeeMessageConfig(params)}
            />
          ))}
        </View>
      </KivScrollView>
    );
  }
}
