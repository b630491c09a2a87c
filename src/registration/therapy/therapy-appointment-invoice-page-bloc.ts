/*
 * Fills the appointment sheet, either from an existing appointment, from a place on the board or
 * blank, and supplies the base bloc with the requests for loading and saving. The base runs the
 * order of steps: load, check for missing fields, save, close. Edits go into the one registration
 * inside the detail, which is also what save sends. Changing the time replaces that registration
 * with the doctor list's answer, while a remark is written into it.
 */
import { Toast } from "@/base-ui/toast/toast";
import { actionEvent, BlocEvent } from "@/bloc/bloc";
import type { ChosenPlace } from "../board/board-columns";
import { TherapyStatus } from "../data/therapy-codes";
import { book, FreeCells } from "./free-cells";
import { TherapyAppointmentAgent } from "./therapy-appointment-agent";
import { TherapyAppointmentDoctorListPage } from "./therapy-appointment-doctor-list-page";
import { TherapyAppointmentRegistration, TherapyAppointmentSheet } from "./therapy-records";
import { TherapyRemarkInputPage } from "./therapy-remark-input-page";
import { TherapySheetBloc, TherapySheetState } from "./therapy-sheet-bloc";

export interface AppointmentSheetOptions {
  /** missing for a new appointment */
  id?: string | undefined;
  /** for a new appointment: the place chosen on the board */
  place?: ChosenPlace | undefined;
}

export class State extends TherapySheetState {
  detail = new TherapyAppointmentSheet();

  clone(): this {
    // The copy is shallow: it shares the detail with the state it was made from, so an edit inside
    // the detail shows in both.
    return Object.assign(new State(), this);
  }

  get therapyRegistration(): TherapyAppointmentRegistration {
    // Stores the new object instead of just returning it, otherwise a remark or a booking written
    // to the result would be lost.
    this.detail.therapyRegistration ??= new TherapyAppointmentRegistration();
    return this.detail.therapyRegistration;
  }

  get booking(): TherapyAppointmentRegistration {
    return this.therapyRegistration;
  }

  get hasTime(): boolean {
    // The booked numbers decide, not reserveStart, because save sends the numbers. An empty list
    // counts as no time.
    return !!this.therapyRegistration.orderNos?.length;
  }

  get isWithdrawn(): boolean {
    return this.therapyRegistration.status === TherapyStatus.canceled;
  }

  get isCanSignIn(): boolean {
    return this.therapyRegistration.status === TherapyStatus.waitingSignIn;
  }
}

class _EventModifyAppointmentTime extends BlocEvent {}
class _EventModifyRemark extends BlocEvent {}

/** Creates or shows a therapy appointment, in clinics that use order numbers. */
export class TherapyAppointmentInvoicePageBloc extends TherapySheetBloc<State> {
  readonly withdrawal = "退号";

  constructor(private readonly options: AppointmentSheetOptions) {
    super(new State());
    // load reads the options, which are assigned only after super returns, so loading is requested
    // here and not in the base constructor.
    this.requestLoad();
  }

  /** Asks for the therapist and the time. */
  requestModifyAppointmentTime(): void {
    void this.dispatch(new _EventModifyAppointmentTime());
  }
  requestModifyRemark(): void {
    void this.dispatch(new _EventModifyRemark());
  }

  protected async load(): Promise<void> {
    const { id, place } = this.options;
    // An id takes precedence over a place. With neither, or with a place that names no therapist,
    // the sheet stays blank.
    if (id) this.innerState.detail = await this.fetchDetail(id);
    else if (place?.doctorId) await this.take(place);
  }

  /** The reply may lack the id, which distinguishes an existing appointment from a new one. */
  protected async fetchDetail(id: string): Promise<TherapyAppointmentSheet> {
    // The id comes last so that it wins over the reply. Without it isCreate would be true, and
    // finishing would book a second appointment.
    return Object.assign(new TherapyAppointmentSheet(), await TherapyAppointmentAgent.getTherapyDetail(id), { id });
  }

  /** Books the shortest therapy at the chosen time, if it fits. Otherwise the user has to choose the time. */
  private async take({ doctorId, reserveDate, reserveTime }: ChosenPlace): Promise<void> {
    const day = await TherapyAppointmentAgent.getDesignatedTherapyDoctorShiftsList(doctorId!, reserveDate);
    const cells = new FreeCells(day);
    // Gives the cells needed for the shortest therapy, starting with the one that contains the
    // time, or none if it doesn't fit. A place at 10:15 can thus lead to a booking from 10:00.
    const chosen = cells.takenAt(reserveTime?.start, cells.shortest);
    // Also called without cells, so that the therapist is filled in and only the time is left for
    // the user to choose.
    book(this.innerState.therapyRegistration, day, chosen);
    if (chosen.length === 0) void Toast.show("该时间已不可约，请重新选择", { warning: true });
  }

  protected save(): Promise<TherapyAppointmentSheet> {
    const { detail, therapyRegistration } = this.innerState;
    // The assertions below rely on the base bloc, which calls save only when no required field is
    // missing, that is with a named patient and at least one order number.
    const { doctorId, doctorName, reserveDate, orderNos, remark } = therapyRegistration;
    return TherapyAppointmentAgent.createTherapySheet({
      patient: detail.patient!,
      doctorId: doctorId!,
      doctorName,
      reserveDate: reserveDate!,
      orderNos: orderNos!,
      remark,
    });
  }

  @actionEvent(_EventModifyAppointmentTime)
  protected async _mapEventModifyAppointmentTime(): Promise<void> {
    const { innerState } = this;
    const chosen = await TherapyAppointmentDoctorListPage.showTherapy(innerState.therapyRegistration);
    if (!chosen) return;
    // The answer is a copy that already carries the earlier fields, so it can replace the
    // registration as a whole.
    innerState.detail.therapyRegistration = chosen;
    this.changed();
  }

  @actionEvent(_EventModifyRemark)
  protected async _mapEventModifyRemark(): Promise<void> {
    const { therapyRegistration } = this.innerState;
    const remark = await TherapyRemarkInputPage.show({ remark: therapyRegistration.remark });
    // Only undefined means that the user left the page. An empty text is a valid answer and clears
    // the remark.
    if (remark === undefined) return;
    therapyRegistration.remark = remark;
    this.changed();
  }
}
