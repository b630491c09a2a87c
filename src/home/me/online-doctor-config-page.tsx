/*
 * Lets a doctor go online and offline automatically at set hours. The page loads the current
 * status first and shows its empty content if there is none, so the controls appear only with a
 * status to start from. A change to the switch or to one of the times is merged into a complete
 * configuration, saved one request at a time, and answered with the status that the page then
 * shows.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { errorSummary } from "@/base-business/error-text";
import { KivSwitch } from "@/base-ui/buttons/kiv-switch";
import { BaseNetworkPage } from "@/base-ui/pages/base-page";
import { SingleTimePickerDialog } from "@/base-ui/pickers/single-time-picker-dialog";
import { ListSettingItem, ListSettingItemStyle } from "@/base-ui/settings/list-setting-item";
import { OneRequest } from "@/base-ui/toast/one-request";
import { Toast } from "@/base-ui/toast/toast";
import { KIVEmptyView } from "@/base-ui/views/empty-view";
import { KivText } from "@/base-ui/views/kiv-text";
import { KIVNetworkPageContentStatus } from "@/bloc/content-status";
import { Colors } from "@/theme/colors";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { ClinicAgent } from "@/user-center/clinic-agent";
import type { GetOnlineDoctorStatusRsp } from "@/user-center/online-doctor";

/**
 * Taken from the agent's own parameter, so a change to the request's type is noticed here by the
 * compiler.
 */
type AutoConfig = Parameters<typeof ClinicAgent.updateOnlineDoctorAutoConfig>[0];

/** the default if the doctor has never set it */
const officeHours = { autoOnlineStartTime: "08:00:00", autoOnlineEndTime: "18:00:00" };

/** The hours in which the doctor is automatically online every day. */
export class OnlineDoctorConfigPage extends BaseNetworkPage {
  /**
   * The last status known from the service. It is undefined until the first load, and stays so for
   * someone who has no online status.
   */
  private config: GetOnlineDoctorStatusRsp | undefined;
  private readonly saving = new OneRequest();

  override getAppBarTitle(): string {
    return "网络咨询设置";
  }
  override getBottomSafeAreaColor(): string {
    return Colors.window_bg;
  }

  override componentDidMount(): void {
    super.componentDidMount();
    this.reloadData();
  }

  override async reloadData(): Promise<void> {
    const { loading, show_data, empty, error: failed } = KIVNetworkPageContentStatus;
    this.setContentStatus(loading);
    try {
      this.config = await ClinicAgent.getOnlineDoctorStatus();
      this.setContentStatus(this.config ? show_data : empty);
    } catch (error) {
      this.setContentStatus(failed, error);
    }
  }

  override emptyContent(): ReactNode {
    return <KIVEmptyView tips="您还不是网诊医生" />;
  }

  /**
   * If the answer to the update carries no status, it is fetched separately. A failure of either
   * request shows a warning and leads to one more fetch, and if that gives nothing too, the
   * previous status stays.
   */
  async updateOnlineConfig(config: AutoConfig): Promise<void> {
    try {
      this.config =
        (await ClinicAgent.updateOnlineDoctorAutoConfig(config)) ?? (await ClinicAgent.getOnlineDoctorStatus());
    } catch (error) {
      void Toast.show(errorSummary(error), { warning: true });
      // only the answer may have been lost
      this.config = (await ClinicAgent.getOnlineDoctorStatus().catchIgnore()) ?? this.config;
    }
    // Needed after a failure as well, so that the switch and the times show the status held here
    // and not the attempted change.
    this.requestRender();
  }

  /** Changes a setting. All others are sent too, so the last change must have been answered. */
  private change(changes: Partial<AutoConfig>): void {
    const { autoOnlineEnable, autoOnlineStartTime, autoOnlineEndTime } = this.config!;
    // The changes come last and so win over the stored values. With a start of "09:00:00", no end,
    // and the switch turned off, this sends false, "09:00:00" and "18:00:00". The stored switch is
    // a number, the one sent is a boolean.
    const config = {
      autoOnlineEnable: autoOnlineEnable === 1,
      autoOnlineStartTime: autoOnlineStartTime ?? officeHours.autoOnlineStartTime,
      autoOnlineEndTime: autoOnlineEndTime ?? officeHours.autoOnlineEndTime,
      ...changes,
    };
    void this.saving.run("正在保存", () => this.updateOnlineConfig(config));
  }

  private async chooseTime(member: "autoOnlineStartTime" | "autoOnlineEndTime"): Promise<void> {
    // "08:30:00" gives "08" and "30", and the seconds are dropped. A time that was never set
    // starts the picker at the office hours.
    const [hourTime, minutesTime] = (this.config![member] ?? officeHours[member]).split(":");
    const chosen = await SingleTimePickerDialog.show({ hourTime: hourTime!, minutesTime: minutesTime! });
    // Closing the picker without a choice saves nothing. Otherwise the seconds are added again, as
    // the stored times have them: "09" and "15" become "09:15:00".
    if (chosen) this.change({ [member]: `${chosen.hourTime}:${chosen.minutesTime}:00` });
  }

  override renderContent(): ReactNode {
    if (!this.config) return null;
    const isAutomatic = this.config.autoOnlineEnable === 1;
    const end = { contentStyle: { alignItems: "flex-end" } } as const;
    // Cuts the seconds off for display, so "18:00:00" reads "18:00". Title and member must match,
    // because the member decides which time a tap changes.
    const time = (title: string, member: "autoOnlineStartTime" | "autoOnlineEndTime", bottomLine: boolean) => (
      <ListSettingItem
        {...end}
        title={title}
        content={this.config![member]?.slice(0, 5)}
        itemStyle={ListSettingItemStyle.expandIcon}
        bottomLine={bottomLine}
        onClick={() => void this.chooseTime(member)}
      />
    );
    // The time rows exist only while the switch is on, and the first row draws its line only if
    // they follow.
    return (
      <View style={{ flex: 1 }}>
        <ListSettingItem
          {...end}
          title="自动上线"
          contentBuilder={() => (
            <KivSwitch checked={isAutomatic} onChange={(checked) => this.change({ autoOnlineEnable: checked })} />
          )}
          bottomLine={isAutomatic}
        />
        {isAutomatic && time("上线时间", "autoOnlineStartTime", true)}
        {isAutomatic && time("下线时间", "autoOnlineEndTime", false)}
        <KivText style={[TextStyles.t14NT3, { paddingHorizontal: Sizes.listHorizontalMargin, paddingTop: Sizes.dp8 }]}>
          开启后，每天到点自动上线和下线，患者只能在您上线时发起咨询。
        </KivText>
      </View>
    );
  }
}
