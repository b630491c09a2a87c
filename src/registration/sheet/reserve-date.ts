/*
 * Shows a calendar for picking one day and resolves with the day chosen, or undefined. The
 * calendar is handed a loader that turns the doctor's daily booking status for a month into
 * coloured notes.
 */
import type { DayNote } from "@/base-ui/widgets/time/calendar-month";
import { CalendarType, KivCalendar } from "@/base-ui/widgets/time/kiv-calendar";
import { TimeUtils } from "@/common-base-module/time-utils";
import { Colors } from "@/theme/colors";
import { DentistryAgent } from "../data/dentistry-agent";
import { RegistrationReserveStatus, RegistrationType } from "../data/registration-codes";
import type { RegistrationFormItem } from "../data/registration-records";

/**
 * An undefined status, like one not named here, falls through to Colors.T6.
 */
function noteColor(status: RegistrationReserveStatus | undefined): string {
  if (status === RegistrationReserveStatus.canAppointment) return Colors.canAppointmentColor;
  return status === RegistrationReserveStatus.finishedDiagnosis ? Colors.Y2 : Colors.T6;
}

/** Asks for the day of an appointment, in a calendar that shows when the doctor can be booked. */
export function chooseReserveDate(options: {
  line: RegistrationFormItem;
  /**
   * Undefined is sent to the service as 0.
   */
  revisitStatus: number | undefined;
  registrationType?: RegistrationType;
}): Promise<Date | undefined> {
  const { doctorId, departmentId = "", reserveDate } = options.line;
  const { registrationType = RegistrationType.outpatientRegistration } = options;
  const today = new Date();
  // Queries the whole month that contains the given date, from its first to its last day. Nothing
  // is cached or caught here, so a failed query rejects the promise.
  const notesOf = async (month: Date): Promise<DayNote[]> => {
    const days = await DentistryAgent.queryDailyReserveStatusByDoctorDepartment({
      doctorId,
      departmentId,
      registrationType,
      isRevisited: options.revisitStatus ?? 0,
      start: TimeUtils.getThisMonthFirstDay(month),
      end: TimeUtils.getThisMonthEndDay(month),
    });
    // A day without a date is dropped, as its note could not be placed; one without a status name
    // keeps its colour with an empty text.
    return days.flatMap(({ date, status, statusName = "" }) =>
      date ? [{ date, text: statusName, color: noteColor(status) }] : [],
    );
  };
  return KivCalendar.show({
    type: CalendarType.single,
    initialDate: reserveDate,
    minDate: today,
    showAllDate: false,
    notesOf,
  });
}
