import { View } from "@host";
import type { ReactNode } from "react";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { NetworkView } from "@/base-ui/pages/network-view";
import { PickerSheet } from "@/base-ui/pickers/wheel-sheet";
import { BottomSheetHelper } from "@/base-ui/sheet/sheet-bars";
import { pxToDp } from "@/base-ui/utils/ui-utils";
import { KivText } from "@/base-ui/views/kiv-text";
import { KIVNetworkPageContentStatus } from "@/bloc/content-status";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import type { AvailableOrderNo } from "../data/order-numbers";
import { RegistrationAgent } from "../data/registration-agent";
import type { DoctorShiftsWithTime, RegistrationsAppointmentConfig } from "../data/schedule-records";
import { KeptPlacesLegend, ShiftPlaces, shiftTitle } from "../sheet/register-time-dialog";

/** A place chosen from a doctor's shifts. */
export interface ChosenShift {
  doctor: DoctorShiftsWithTime;
  result: AvailableOrderNo;
}

const { loading, error: failed, show_data } = KIVNetworkPageContentStatus;

/**
 * The places of a doctor's working day. The clinic's settings are loaded each time, because places may be shown in
 * another way now.
 */
export class DoctorShiftTimeDialog extends NetworkView<{ doctor: DoctorShiftsWithTime }> {
  /** Lets the user choose a place. Answers undefined if the day is full or over. */
  static async show(doctor: DoctorShiftsWithTime): Promise<ChosenShift | undefined> {
    if (!doctor.canReserve || doctor.restCountToday === 0) return undefined;
    const result = await KIVNavigator.showBottomSheet<AvailableOrderNo>(<DoctorShiftTimeDialog doctor={doctor} />);
    return result && { doctor, result };
  }

  private config: RegistrationsAppointmentConfig | undefined;

  override componentDidMount(): void {
    super.componentDidMount();
    this.reloadData();
  }

  override reloadData(): void {
    this.setContentStatus(loading);
    RegistrationAgent.getClinicRegistrationAppointmentConfig()
      .toObservable()
      .subscribe({
        next: (config) => {
          this.config = config;
          this.setContentStatus(show_data);
        },
        error: (error) => this.setContentStatus(failed, error),
      })
      .addToDisposableBag(this);
  }

  override render(): ReactNode {
    const { doctorName = "", workingDate } = this.props.doctor;
    const title = (
      <View style={{ ...KIVStyles.rowAlignCenter, gap: Sizes.dp12 }}>
        <KivText style={TextStyles.t16MT1}>{shiftTitle(doctorName, workingDate)}</KivText>
        <KeptPlacesLegend />
      </View>
    );
    return (
      <PickerSheet height={pxToDp(468)}>
        {BottomSheetHelper.createTitleBar(title)}
        {super.render()}
      </PickerSheet>
    );
  }

  override renderContent(): ReactNode {
    const { scheduleIntervals = [] } = this.props.doctor;
    const isAccuratePart = !!this.config?.isAccuratePart;
    return (
      <ShiftPlaces
        intervals={scheduleIntervals}
        orderNo={undefined}
        isAccuratePart={isAccuratePart}
        isSignInGetOrderNo={false}
      />
    );
  }
}
