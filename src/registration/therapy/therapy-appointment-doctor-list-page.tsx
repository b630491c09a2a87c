/*
 * Shows the therapists' days as a list and answers with the appointment that the user's choice
 * fills in. The base page draws the frame and asks this class for the title, the search icon and
 * the rows. Taps go to the bloc as requests, and it is the bloc that closes the page with the
 * result, which showTherapy hands to its caller. The row component keeps no state and derives
 * everything from the day it is given.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { AppBarIcon } from "@/base-ui/buttons/app-bar-icon";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { ShiftDaysPage } from "../doctor-shifts/shift-days-page";
import { TherapyAppointmentDoctorListPageBloc } from "./therapy-appointment-doctor-list-page-bloc";
import type { TherapyAppointmentRegistration, TherapyDoctorShiftsWithTime } from "./therapy-records";

interface DoctorListProps {
  /** the appointment to which therapist and time are written */
  therapyRegistration?: TherapyAppointmentRegistration | undefined;
}

/** Lets the user choose a therapist and a time. */
export class TherapyAppointmentDoctorListPage extends ShiftDaysPage<
  TherapyDoctorShiftsWithTime,
  TherapyAppointmentDoctorListPageBloc,
  DoctorListProps
> {
  static showTherapy(
    therapyRegistration?: TherapyAppointmentRegistration,
  ): Promise<TherapyAppointmentRegistration | undefined> {
    // Resolves to undefined if the user leaves without choosing, so callers must check before they
    // replace their appointment.
    return KIVNavigator.navigateToPage<TherapyAppointmentRegistration>(
      <TherapyAppointmentDoctorListPage therapyRegistration={therapyRegistration} />,
    );
  }

  constructor(props: DoctorListProps) {
    super(props);
    // The title reads the bloc's current state, so the bloc has to exist before the first render.
    // Creating it also starts the first load.
    this.bloc = new TherapyAppointmentDoctorListPageBloc(props.therapyRegistration);
  }

  override pageName(): string {
    return "理疗师排班";
  }
  override getAppBarTitle(): string {
    // After a search the title names the therapist to whom the list is narrowed; the general title
    // returns only if no name is known.
    return this.bloc.currentState.searched?.doctorName ?? "选择理疗师";
  }
  override getRightAppBarIcons(): ReactNode[] {
    const search = () => this.bloc.requestSearchTherapyDoctor();
    return [<AppBarIcon key="search" name="Search" label="搜索理疗师" onClick={search} />];
  }

  protected renderRow(therapist: TherapyDoctorShiftsWithTime): ReactNode {
    const choose = (chosen: TherapyDoctorShiftsWithTime) => this.bloc.requestCheckDoctor(chosen);
    return <TherapyDoctorShiftsDetails key={therapist.doctorId} therapyDoctor={therapist} onClick={choose} />;
  }
}

interface ShiftsDetailsProps {
  therapyDoctor: TherapyDoctorShiftsWithTime;
  onClick: (therapyDoctor: TherapyDoctorShiftsWithTime) => void;
}

/** A therapist's day in the list. One that is full can't be chosen. */
function TherapyDoctorShiftsDetails({ therapyDoctor, onClick }: ShiftsDetailsProps): ReactNode {
  const { doctorName, shiftCells = [], canReserve } = therapyDoctor;
  // Only the value 1 counts as free, so a cell without the flag is treated as taken. The row shows
  // the first match, which relies on the cells being in order of time: with 09:00 taken and 09:30
  // and 10:00 free, it names 09:30.
  const free = shiftCells.filter(({ isAvailable }) => isAvailable === 1);
  // Whether the row reacts depends on canReserve and not on the free cells: with 0 or undefined it
  // gets no click handler, and the label changes its text and colour.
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
