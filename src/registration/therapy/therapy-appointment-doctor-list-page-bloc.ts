/*
 * Lists therapists' shift days and turns a tap on one of them into a filled appointment. A search
 * stores one therapist in the state and reloads, and loadWeek then asks for that therapist alone.
 * A tap loads the day afresh, lets the time dialog pick cells from it and writes them with book
 * into a copy of the appointment. The page closes with that copy as its answer.
 */
import { addDays } from "date-fns";
import { errorSummary } from "@/base-business/error-text";
import { showConfirmDialog } from "@/base-ui/dialog/confirm-dialog";
import { closePageOf } from "@/base-ui/navigator/close-page-of";
import { OneRequest } from "@/base-ui/toast/one-request";
import { Range } from "@/base-ui/utils/collections";
import { actionEvent, BlocEvent } from "@/bloc/bloc";
import { RegistrationType } from "../data/registration-codes";
import { daysOfLoad, ShiftDaysBloc, ShiftDaysState } from "../doctor-shifts/shift-days-bloc";
import { type DoctorEntry, RegistrationDoctorSearchPage } from "../sheet/registration-doctor-search-page";
import { book } from "./free-cells";
import { TherapyAppointmentAgent } from "./therapy-appointment-agent";
import { TherapyDoctorShiftTimeDialog } from "./therapy-doctor-shift-time-dialog";
import { TherapyAppointmentRegistration, type TherapyDoctorShiftsWithTime } from "./therapy-records";

export class State extends ShiftDaysState<TherapyDoctorShiftsWithTime> {
  /** set if only this therapist's days are shown */
  searched?: DoctorEntry | undefined;

  clone(): this {
    return Object.assign(new State(), this);
  }
}

class _EventSearchTherapyDoctor extends BlocEvent {}
class _EventCheckDoctor extends BlocEvent {
  constructor(readonly doctor: TherapyDoctorShiftsWithTime) {
    super();
  }
}

/** Loads the therapists, day by day. */
export class TherapyAppointmentDoctorListPageBloc extends ShiftDaysBloc<TherapyDoctorShiftsWithTime, State> {
  private readonly slowStep = new OneRequest(this);

  constructor(private readonly _therapyRegistration: TherapyAppointmentRegistration | undefined) {
    super(new State());
    this.requestReload();
  }

  requestSearchTherapyDoctor(): void {
    void this.dispatch(new _EventSearchTherapyDoctor());
  }
  requestCheckDoctor(doctor: TherapyDoctorShiftsWithTime): void {
    void this.dispatch(new _EventCheckDoctor(doctor));
  }

  @actionEvent(_EventSearchTherapyDoctor)
  protected async _mapEventSearchTherapyDoctor(): Promise<void> {
    const registrationType = RegistrationType.therapyAppointment;
    const found = await RegistrationDoctorSearchPage.show({ registrationType });
    // Leaving the search without a choice keeps the former therapist and the loaded list.
    if (!found) return;
    // Has to be set before the reload, because loadWeek reads it to decide which request to send.
    this.innerState.searched = found;
    this.requestReload();
  }

  /** Loads the day again before a place is chosen, because others may have booked meanwhile. */
  @actionEvent(_EventCheckDoctor)
  protected async _mapEventCheckDoctor({ doctor }: _EventCheckDoctor): Promise<void> {
    const { doctorId = "", workingDate } = doctor;
    try {
      const day = await this.slowStep.load("正在查询", () =>
        TherapyAppointmentAgent.getDesignatedTherapyDoctorShiftsList(doctorId, workingDate),
      );
      const cells = day && (await TherapyDoctorShiftTimeDialog.show(day));
      // No day, a dismissed dialog and an empty choice end here alike: the page stays open and
      // another row can be tapped.
      if (!day || !cells?.length) return;
      // The copy keeps what was already entered, such as the remark, and leaves the caller's
      // object as it was if the user backs out. Without an appointment Object.assign skips the
      // undefined source and the copy starts blank.
      const chosen = Object.assign(new TherapyAppointmentRegistration(), this._therapyRegistration);
      book(chosen, day, cells);
      closePageOf(this, chosen);
    } catch (error) {
      // The page may have closed while a request was running; its error is then dropped instead of
      // opening a dialog over another page.
      if (!this.isDisposed) void showConfirmDialog("提示", errorSummary(error));
    }
  }

  /** The reply for a single therapist has no names, so they are added. */
  protected async loadWeek(start: Date): Promise<TherapyDoctorShiftsWithTime[]> {
    const { searched } = this.innerState;
    if (!searched?.doctorId) return TherapyAppointmentAgent.getTherapyDoctorShiftsList("", start);
    // The start is itself one of the days, hence the minus one: if daysOfLoad were 7, a start on 9
    // March would give a range ending on 15 March.
    const range = new Range(start, addDays(start, daysOfLoad - 1));
    const days = await TherapyAppointmentAgent.getTherapyDoctorShiftsListForApp(searched.doctorId, range);
    // Fills only a name that is null or undefined, so one sent by the service wins.
    for (const day of days) if (searched.doctorName) day.doctorName ??= searched.doctorName;
    return days;
  }
}
