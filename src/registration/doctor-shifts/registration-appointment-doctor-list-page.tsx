import { View } from "@host";
import type { ReactNode } from "react";
import { AppBarIcon } from "@/base-ui/buttons/app-bar-icon";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { AppBar } from "@/base-ui/views/app-bar";
import { IconFontView } from "@/base-ui/views/icon-font";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import type { RegistrationFormItem } from "../data/registration-records";
import type { DoctorShiftsWithTime } from "../data/schedule-records";
import { DoctorShiftsDetails } from "../sheet/doctor-shifts-details";
import type { ChosenShift } from "./doctor-shift-time-dialog";
import { RegistrationAppointmentDoctorListPageBloc } from "./registration-appointment-doctor-list-page-bloc";
import { ShiftDaysPage } from "./shift-days-page";

interface DoctorListProps {
  /** The page begins with its department, and changes it in place. */
  registrationFormItem: RegistrationFormItem;
}

/** Lets the user choose a doctor and a time from the shifts of a department. */
export class RegistrationAppointmentDoctorListPage extends ShiftDaysPage<
  DoctorShiftsWithTime,
  RegistrationAppointmentDoctorListPageBloc,
  DoctorListProps
> {
  static show(registrationFormItem: RegistrationFormItem): Promise<ChosenShift | undefined> {
    return KIVNavigator.navigateToPage<ChosenShift>(
      <RegistrationAppointmentDoctorListPage registrationFormItem={registrationFormItem} />,
    );
  }

  constructor(props: DoctorListProps) {
    super(props);
    this.bloc = new RegistrationAppointmentDoctorListPageBloc(props.registrationFormItem);
  }

  override pageName(): string {
    return "医生排班";
  }

  override getAppBar(): ReactNode {
    const { department } = this.bloc.currentState;
    return (
      <AppBar
        onBackClick={() => this.onBackClick()}
        customTitle={
          <KivView
            airTestKey="切换科室"
            style={{ ...KIVStyles.rowAlignCenter, gap: Sizes.dp4, maxWidth: Sizes.dp160, height: "100%" }}
            onClick={() => this.bloc.requestModifyDepartment()}
          >
            <KivText style={[TextStyles.t18MT1, { flexShrink: 1 }]} numberOfLines={1}>
              {department.departmentName || "其他"}
            </KivText>
            <IconFontView name="arrow_down" size={Sizes.dp14} color={Colors.T1} />
          </KivView>
        }
        rightPart={<AppBarIcon name="Search" label="搜索医生" onClick={() => this.bloc.requestSearchDoctor()} />}
      />
    );
  }

  protected renderRow(doctor: DoctorShiftsWithTime): ReactNode {
    return (
      <View key={`${doctor.doctorId} ${doctor.departmentId}`} style={KIVStyles.bottomLine}>
        <DoctorShiftsDetails doctor={doctor} onClick={(row) => this.bloc.requestCheckDoctor(row)} />
      </View>
    );
  }
}
