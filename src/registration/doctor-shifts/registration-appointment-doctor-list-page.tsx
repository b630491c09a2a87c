import { View } from "@host";
import type { ReactNode } from "react";
import { Tab, Tabs } from "@/base-ui/list/tabs";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { BaseBlocNetworkPage } from "@/base-ui/pages/base-page";
import { AppBar } from "@/base-ui/views/app-bar";
import { KIVEmptyView } from "@/base-ui/views/empty-view";
import { IconFontView } from "@/base-ui/views/icon-font";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { BlocHelper } from "@/bloc/bloc-helper";
import { TimeUtils } from "@/common-base-module/time-utils";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import type { RegistrationFormItem } from "../data/registration-records";
import type { DoctorShiftsWithTime } from "../data/schedule-records";
import { DoctorShiftsDetails } from "../sheet/doctor-shifts-details";
import type { ChosenShift } from "./doctor-shift-time-dialog";
import { RegistrationAppointmentDoctorListPageBloc } from "./registration-appointment-doctor-list-page-bloc";

interface DoctorListProps {
  /** whose department is shown first */
  registrationFormItem: RegistrationFormItem;
}

const dayTitle = ({ workingDate, dayOfWeek }: DoctorShiftsWithTime): string =>
  `${TimeUtils.formatDate(workingDate, "MM-dd")} ${dayOfWeek}`;

/** Chooses doctor and time from who works when in a department. */
export class RegistrationAppointmentDoctorListPage extends BaseBlocNetworkPage<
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
        rightPart={
          <KivView
            airTestKey="搜索医生"
            style={{ ...KIVStyles.centerChild, width: Sizes.dp44, height: Sizes.dp44 }}
            onClick={() => this.bloc.requestSearchDoctor()}
          >
            <IconFontView name="Search" size={Sizes.dp20} color={Colors.T1} />
          </KivView>
        }
      />
    );
  }

  override renderContent(): ReactNode {
    const days = [...this.bloc.currentState.doctorShiftsListByTime];
    if (days.length === 0) return <KIVEmptyView tips="近期没有排班" />;
    // the next days are there before the last one is reached
    const follow = (index: number) => {
      if (index >= days.length - 2) this.bloc.requestLoadMoreDoctorShift();
    };
    return (
      <Tabs onChange={follow}>
        {days.map(([day, doctors]) => (
          <Tab key={day} title={dayTitle(doctors[0]!)}>
            <KivScrollView style={KIVStyles.flex1}>
              {doctors.map((doctor) => (
                <View key={`${doctor.doctorId} ${doctor.departmentId}`} style={KIVStyles.bottomLine}>
                  <DoctorShiftsDetails doctor={doctor} onClick={(row) => this.bloc.requestCheckDoctor(row)} />
                </View>
              ))}
            </KivScrollView>
          </Tab>
        ))}
      </Tabs>
    );
  }
}
