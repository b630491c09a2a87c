/*
 * Shows a row with the doctor's online status and a switch to change it. The status is read on
 * mounting and again on each piece of news, while `change` sends the user's choice to the service
 * and then takes it over. Both meet in the state, where isBusy keeps a reading from interfering
 * with a change under way.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { errorSummary } from "@/base-business/error-text";
import { BaseComponent } from "@/base-ui/base-component";
import { KivSwitch } from "@/base-ui/buttons/kiv-switch";
import { Toast } from "@/base-ui/toast/toast";
import { KivText } from "@/base-ui/views/kiv-text";
import { newsOf } from "@/bloc/page-news";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { ClinicAgent } from "@/user-center/clinic-agent";

interface SwitchState {
  /** none: the employee doesn't consult online */
  isOnline?: boolean;
  /**
   * True while a change is being sent. It disables the switch and makes `load` drop its result.
   */
  isBusy?: boolean;
}

/** A switch for whether patients can begin online consultations with the doctor now. */
export class OnlineDoctorSwitchView extends BaseComponent<object, SwitchState> {
  override state: SwitchState = {};

  override componentDidMount(): void {
    super.componentDidMount();
    void this.load();
    // it may also change by the hours that the doctor has set
    newsOf()
      .subscribe(() => this.load())
      .addToDisposableBag(this);
  }

  private async load(): Promise<void> {
    const doctor = await ClinicAgent.getOnlineDoctorStatus().catchIgnore();
    // isBusy is checked after the wait, since a change may have begun meanwhile and this status
    // may be older than it. Without a usable reply the last known status stays.
    if (doctor?.isOnlineDoctor === 1 && !this.state.isBusy) this.setState({ isOnline: doctor.status === 1 });
  }

  private readonly change = async (isOnline: boolean): Promise<void> => {
    this.setState({ isBusy: true });
    try {
      await ClinicAgent.updateOnlineDoctorStatus(isOnline);
      // Set after the service has accepted the change, so a failure leaves the switch where it
      // was.
      this.setState({ isOnline });
    } catch (error) {
      void Toast.show(errorSummary(error), { warning: true });
    }
    this.setState({ isBusy: false });
  };

  override render(): ReactNode {
    const { isOnline, isBusy } = this.state;
    // Undefined differs from false here: an offline doctor still gets the switch, but nothing
    // shows until a status is known.
    if (isOnline === undefined) return null;
    return (
      <View
        style={{
          ...KIVStyles.rowAlignCenterSpaceBetween,
          ...KIVStyles.bottomLine,
          height: Sizes.listItemHeight,
          paddingHorizontal: Sizes.listHorizontalMargin,
          backgroundColor: Colors.white,
        }}
      >
        <KivText style={TextStyles.t16NT1}>{isOnline ? "在线，患者可以发起咨询" : "离线，患者不能发起咨询"}</KivText>
        <KivSwitch checked={isOnline} disable={isBusy} onChange={this.change} />
      </View>
    );
  }
}
