import { View } from "@host";
import type { ReactNode } from "react";
import { KivListView } from "@/base-ui/list/kiv-list-view";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { BaseBlocNetworkPage } from "@/base-ui/pages/base-page";
import { KIVEmptyView } from "@/base-ui/views/empty-view";
import { BlocHelper } from "@/bloc/bloc-helper";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { DoctorShiftsDetails } from "../sheet/doctor-shifts-details";
import type { DoctorEntry } from "../sheet/registration-doctor-search-page";
import type { ChosenShift } from "./doctor-shift-time-dialog";
import { RegistrationDoctorShiftPageBloc } from "./registration-doctor-shift-page-bloc";
import { dayTitle } from "./shift-days-page";

/** Chooses a time from one doctor's working days. */
export class RegistrationDoctorShiftPage extends BaseBlocNetworkPage<
  RegistrationDoctorShiftPageBloc,
  { doctor: DoctorEntry }
> {
  static show(doctor: DoctorEntry): Promise<ChosenShift | undefined> {
    return KIVNavigator.navigateToPage<ChosenShift>(<RegistrationDoctorShiftPage doctor={doctor} />);
  }

  constructor(props: { doctor: DoctorEntry }) {
    super(props);
    this.bloc = new RegistrationDoctorShiftPageBloc(props.doctor);
  }

  override getAppBarTitle(): string {
    return this.props.doctor.doctorName ?? "";
  }
  override pageName(): string {
    return "医生排班";
  }
  override getBackgroundColor(): string {
    return Colors.white;
  }
  override reloadData(): void {
    this.bloc.requestReload();
  }

  override componentDidMount(): void {
    super.componentDidMount();
    BlocHelper.connectLoadingStatus(this.bloc, this);
  }

  override renderContent(): ReactNode {
    const { shiftsList, shiftsLoading, hasMore } = this.bloc.currentState;
    if (shiftsList.length === 0) return <KIVEmptyView tips="近期没有排班" />;
    return (
      <KivListView
        dataSource={shiftsList}
        loading={shiftsLoading}
        finished={!hasMore}
        onEndReached={() => this.bloc.requestLoadMoreShifts()}
        getRowKey={(index) => shiftsList[index]!.workingDate?.getTime() ?? index}
        renderRow={(day) => (
          <View style={KIVStyles.bottomLine}>
            <DoctorShiftsDetails
              doctor={day}
              title={dayTitle(day)}
              onClick={(row) => this.bloc.requestCheckDoctor(row)}
            />
          </View>
        )}
        style={KIVStyles.flex1}
      />
    );
  }
}
