import { View } from "@host";
import type { ReactNode } from "react";
import { AppBarIcon } from "@/base-ui/buttons/app-bar-icon";
import { Tab, Tabs } from "@/base-ui/list/tabs";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { BaseBlocNetworkPage } from "@/base-ui/pages/base-page";
import { KIVEmptyView } from "@/base-ui/views/empty-view";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { BlocHelper } from "@/bloc/bloc-helper";
import { TimeUtils } from "@/common-base-module/time-utils";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { TherapyAppointmentDoctorListPageBloc } from "./therapy-appointment-doctor-list-page-bloc";
import type { TherapyAppointmentRegistration, TherapyDoctorShiftsWithTime } from "./therapy-records";

interface DoctorListProps {
  /** to which therapist and time are added */
  therapyRegistration?: TherapyAppointmentRegistration | undefined;
}

const dayTitle = ({ workingDate, dayOfWeek }: TherapyDoctorShiftsWithTime): string =>
  `${TimeUtils.formatDate(workingDate, "MM-dd")} ${dayOfWeek}`;

/** Chooses therapist and time from who works when. */
export class TherapyAppointmentDoctorListPage extends BaseBlocNetworkPage<
  TherapyAppointmentDoctorListPageBloc,
  DoctorListProps
> {
  static showTherapy(
    therapyRegistration?: TherapyAppointmentRegistration,
  ): Promise<TherapyAppointmentRegistration | undefined> {
    return KIVNavigator.navigateToPage<TherapyAppointmentRegistration>(
      <TherapyAppointmentDoctorListPage therapyRegistration={therapyRegistration} />,
    );
  }

  constructor(props: DoctorListProps) {
    super(props);
    this.bloc = new TherapyAppointmentDoctorListPageBloc(props.therapyRegistration);
  }

  override pageName(): string {
    return "理疗师排班";
  }
  override getAppBarTitle(): string {
    return this.bloc.currentState.searched?.doctorName ?? "选择理疗师";
  }
  override getBackgroundColor(): string {
    return Colors.white;
  }
  override reloadData(): void {
    this.bloc.requestReload();
  }
  override getRightAppBarIcons(): ReactNode[] {
    const search = () => this.bloc.requestSearchTherapyDoctor();
    return [<AppBarIcon key="search" name="Search" label="搜索理疗师" onClick={search} />];
  }

  override componentDidMount(): void {
    super.componentDidMount();
    BlocHelper.connectLoadingStatus(this.bloc, this);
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
        {days.map(([day, therapists]) => (
          <Tab key={day} title={dayTitle(therapists[0]!)}>
            <KivScrollView style={KIVStyles.flex1}>
              {therapists.map((one) => (
                <TherapyDoctorShiftsDetails
                  key={one.doctorId}
                  therapyDoctor={one}
                  onClick={(chosen) => this.bloc.requestCheckDoctor(chosen)}
                />
              ))}
            </KivScrollView>
          </Tab>
        ))}
      </Tabs>
    );
  }
}

interface ShiftsDetailsProps {
  therapyDoctor: TherapyDoctorShiftsWithTime;
  onClick: (therapyDoctor: TherapyDoctorShiftsWithTime) => void;
}

/** A therapist's day in the list. One that is full can't be chosen. */
function TherapyDoctorShiftsDetails({ therapyDoctor, onClick }: ShiftsDetailsProps): ReactNode {
  const { doctorName, shiftCells = [], canReserve } = therapyDoctor;
  const free = shiftCells.filter(({ isAvailable }) => isAvailable === 1);
  return (
    <KivView
      style={{
        ...KIVStyles.rowAlignCenter,
        ...KIVStyles.bottomLine,
        gap: Sizes.dp12,
        minHeight: Sizes.dp64,
        marginLeft: Sizes.listHorizontalMargin,
        paddingRight: Sizes.listHorizontalMargin,
      }}
      onClick={canReserve ? () => onClick(therapyDoctor) : undefined}
    >
      <View style={{ flex: 1, gap: Sizes.dp2 }}>
        <KivText style={TextStyles.t16MT1}>{doctorName}</KivText>
        {free[0] && <KivText style={TextStyles.t14NT2}>{`最早可约${free[0].reserveStart}`}</KivText>}
      </View>
      <KivText style={TextStyles.t14NT3.copyWith({ color: canReserve ? Colors.canAppointmentColor : Colors.T3 })}>
        {canReserve ? "可约" : "不可约"}
      </KivText>
    </KivView>
  );
}
