import { addDays } from "date-fns";
import { catchError, EMPTY, from, Subject, switchMap } from "rxjs";
import { errorSummary } from "@/base-business/error-text";
import { showConfirmDialog } from "@/base-ui/dialog/confirm-dialog";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { OneRequest } from "@/base-ui/toast/one-request";
import { Range } from "@/base-ui/utils/collections";
import { BaseLoadingState } from "@/bloc/base-loading-state";
import { actionEvent, Bloc, BlocEvent, type EventHandler } from "@/bloc/bloc";
import { TimeUtils } from "@/common-base-module/time-utils";
import { RegistrationType } from "../data/registration-codes";
import { type DoctorEntry, RegistrationDoctorSearchPage } from "../sheet/registration-doctor-search-page";
import { book } from "./free-cells";
import { TherapyAppointmentAgent } from "./therapy-appointment-agent";
import { TherapyDoctorShiftTimeDialog } from "./therapy-doctor-shift-time-dialog";
import { TherapyAppointmentRegistration, type TherapyDoctorShiftsWithTime } from "./therapy-records";

/** as many as the service answers at a time */
const daysOfLoad = 7;
const mostDays = 10 * daysOfLoad;

export class State extends BaseLoadingState {
  override loading = true;
  timeListLoading = false;
  /** how many days from today on are loaded */
  days = 0;
  /** the days on which anybody works, each with its therapists */
  doctorShiftsListByTime = new Map<string, TherapyDoctorShiftsWithTime[]>();
  /** the only one whose days are shown */
  searched?: DoctorEntry | undefined;

  clone(): State {
    return Object.assign(new State(), this);
  }
}

class _EventInit extends BlocEvent {}
class _EventLoadMoreDoctorShift extends BlocEvent {}
class _EventSearchTherapyDoctor extends BlocEvent {}
class _EventCheckDoctor extends BlocEvent {
  constructor(readonly doctor: TherapyDoctorShiftsWithTime) {
    super();
  }
}

/** The therapists, day by day. */
export class TherapyAppointmentDoctorListPageBloc extends Bloc<State> {
  private readonly innerState = new State();
  private readonly _loadDoctorShiftsList = new Subject<void>();
  private readonly slowStep = new OneRequest();

  constructor(private readonly _therapyRegistration: TherapyAppointmentRegistration | undefined) {
    super();
    void this.dispatch(new _EventInit());
  }

  override initialState(): State {
    return this.innerState.clone();
  }
  override createEventHandlers(): Map<any, EventHandler<State>> {
    return new Map();
  }

  requestReload(): void {
    this.restart();
  }
  requestLoadMoreDoctorShift(): void {
    void this.dispatch(new _EventLoadMoreDoctorShift());
  }
  requestSearchTherapyDoctor(): void {
    void this.dispatch(new _EventSearchTherapyDoctor());
  }
  requestCheckDoctor(doctor: TherapyDoctorShiftsWithTime): void {
    void this.dispatch(new _EventCheckDoctor(doctor));
  }

  @actionEvent(_EventInit)
  protected async _mapEventInit(): Promise<void> {
    this._loadDoctorShiftsList
      .pipe(switchMap(() => from(this.load()).pipe(catchError((error) => this.fail(error)))))
      .subscribe((rows) => this.add(rows))
      .addToDisposableBag(this);
    this.restart();
  }

  @actionEvent(_EventLoadMoreDoctorShift)
  protected async _mapEventLoadMoreDoctorShift(): Promise<void> {
    const { innerState } = this;
    if (innerState.loading || innerState.timeListLoading || innerState.days >= mostDays) return;
    innerState.timeListLoading = true;
    this.publish();
    this._loadDoctorShiftsList.next();
  }

  @actionEvent(_EventSearchTherapyDoctor)
  protected async _mapEventSearchTherapyDoctor(): Promise<void> {
    const registrationType = RegistrationType.therapyAppointment;
    const found = await RegistrationDoctorSearchPage.show({ registrationType });
    if (!found) return;
    this.innerState.searched = found;
    this.restart();
  }

  /** What is free may have changed since the list was loaded. */
  @actionEvent(_EventCheckDoctor)
  protected async _mapEventCheckDoctor({ doctor }: _EventCheckDoctor): Promise<void> {
    const { doctorId = "", workingDate } = doctor;
    try {
      const day = await this.slowStep.run("正在查询", () =>
        TherapyAppointmentAgent.getDesignatedTherapyDoctorShiftsList(doctorId, workingDate),
      );
      const cells = day && (await TherapyDoctorShiftTimeDialog.show(day));
      if (!day || !cells?.length) return;
      const chosen = Object.assign(new TherapyAppointmentRegistration(), this._therapyRegistration);
      book(chosen, day, cells);
      KIVNavigator.pop(chosen);
    } catch (error) {
      if (!this.isDisposed) void showConfirmDialog("提示", errorSummary(error));
    }
  }

  private restart(): void {
    this.innerState.startLoading();
    Object.assign(this.innerState, { days: 0, timeListLoading: false, doctorShiftsListByTime: new Map() });
    this.publish();
    this._loadDoctorShiftsList.next();
  }

  private load(): Promise<TherapyDoctorShiftsWithTime[]> {
    const { days, searched } = this.innerState;
    const start = addDays(new Date(), days);
    if (!searched?.doctorId) return TherapyAppointmentAgent.getTherapyDoctorShiftsList("", start);
    const range = new Range(start, addDays(start, daysOfLoad - 1));
    return TherapyAppointmentAgent.getTherapyDoctorShiftsListForApp(searched.doctorId, range);
  }

  private add(rows: readonly TherapyDoctorShiftsWithTime[]): void {
    const { innerState } = this;
    const byDay = new Map(innerState.doctorShiftsListByTime);
    for (const row of rows) {
      const day = TimeUtils.formatDate(row.workingDate) ?? "";
      byDay.set(day, [...(byDay.get(day) ?? []), row]);
    }
    innerState.stopLoading();
    const days = innerState.days + daysOfLoad;
    Object.assign(innerState, { doctorShiftsListByTime: byDay, days, timeListLoading: false });
    this.publish();
  }

  /** Days that are there stay when no more can be loaded. */
  private fail(error: unknown) {
    this.innerState.timeListLoading = false;
    if (this.innerState.days === 0) this.innerState.setLoadingError(error);
    this.publish();
    return EMPTY;
  }

  private publish(): void {
    this.emitState(this.innerState.clone());
  }
}
