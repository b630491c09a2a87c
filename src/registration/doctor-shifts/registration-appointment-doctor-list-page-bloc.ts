import { addDays } from "date-fns";
import { catchError, EMPTY, from, Subject, switchMap } from "rxjs";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { showOptionsBottomSheet } from "@/base-ui/sheet/options-sheet";
import { BaseLoadingState } from "@/bloc/base-loading-state";
import { actionEvent, Bloc, BlocEvent, type EventHandler } from "@/bloc/bloc";
import { TimeUtils } from "@/common-base-module/time-utils";
import { type DepartmentDoctors, RegistrationDataProvider } from "../data/doctor-list";
import { RegistrationAgent } from "../data/registration-agent";
import { type DoctorShiftsListItem, DoctorShiftsWithTime } from "../data/schedule-records";
import { RegistrationDoctorSearchPage } from "../sheet/registration-doctor-search-page";
import { DoctorShiftTimeDialog } from "./doctor-shift-time-dialog";
import { RegistrationDoctorShiftPage } from "./registration-doctor-shift-page";

type Department = Pick<DepartmentDoctors, "departmentId" | "departmentName">;

/** as many as the service answers at a time */
const daysOfLoad = 7;
const mostDays = 10 * daysOfLoad;

export class State extends BaseLoadingState {
  override loading = true;
  departments: readonly DepartmentDoctors[] = [];
  /** how many days from today on are loaded */
  days = 0;
  timeListLoading = false;
  /** the days on which anybody works, each with its doctors */
  doctorShiftsListByTime = new Map<string, DoctorShiftsWithTime[]>();

  constructor(public department: Department) {
    super();
  }

  clone(): State {
    return Object.assign(new State(this.department), this);
  }
}

class _EventInit extends BlocEvent {}
class _EventLoadMoreDoctorShift extends BlocEvent {}
class _EventSearchDoctor extends BlocEvent {}
class _EventModifyDepartment extends BlocEvent {}
class _EventCheckDoctor extends BlocEvent {
  constructor(readonly doctor: DoctorShiftsWithTime) {
    super();
  }
}

/** Each doctor's day as a row of its own. */
export const rowsOf = (doctors: readonly DoctorShiftsListItem[], department: Department): DoctorShiftsWithTime[] =>
  doctors.flatMap(({ shifts = [], ...doctor }) =>
    shifts.map((shift) => Object.assign(new DoctorShiftsWithTime(), department, doctor, shift)),
  );

/** The doctors of a department, day by day. */
export class RegistrationAppointmentDoctorListPageBloc extends Bloc<State> {
  private readonly innerState: State;
  private readonly _loadDoctorShiftsList = new Subject<void>();

  constructor({ departmentId, departmentName }: Department) {
    super();
    this.innerState = new State({ departmentId, departmentName });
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
  requestSearchDoctor(): void {
    void this.dispatch(new _EventSearchDoctor());
  }
  requestModifyDepartment(): void {
    void this.dispatch(new _EventModifyDepartment());
  }
  requestCheckDoctor(doctor: DoctorShiftsWithTime): void {
    void this.dispatch(new _EventCheckDoctor(doctor));
  }

  @actionEvent(_EventInit)
  protected async _mapEventInit(): Promise<void> {
    this._loadDoctorShiftsList
      .pipe(switchMap(() => from(this.load()).pipe(catchError((error) => this.fail(error)))))
      .subscribe((apply) => {
        apply();
        this.publish();
      })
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

  @actionEvent(_EventModifyDepartment)
  protected async _mapEventModifyDepartment(): Promise<void> {
    const { departments, department } = this.innerState;
    const chosen = await showOptionsBottomSheet({
      title: "选择科室",
      options: departments.map(({ departmentName }) => departmentName || "其他"),
      initialSelectIndexes: [departments.findIndex(({ departmentId }) => departmentId === department.departmentId)],
    });
    const next = chosen && departments[chosen[0]!];
    if (!next) return;
    this.innerState.department = { departmentId: next.departmentId, departmentName: next.departmentName };
    this.restart();
  }

  @actionEvent(_EventSearchDoctor)
  protected async _mapEventSearchDoctor(): Promise<void> {
    const found = await RegistrationDoctorSearchPage.show();
    if (!found) return;
    const chosen = await RegistrationDoctorShiftPage.show(found);
    if (chosen) KIVNavigator.pop(chosen);
  }

  @actionEvent(_EventCheckDoctor)
  protected async _mapEventCheckDoctor({ doctor }: _EventCheckDoctor): Promise<void> {
    const chosen = await DoctorShiftTimeDialog.show(doctor);
    if (chosen) KIVNavigator.pop(chosen);
  }

  private restart(): void {
    this.innerState.startLoading();
    Object.assign(this.innerState, { days: 0, timeListLoading: false, doctorShiftsListByTime: new Map() });
    this.publish();
    this._loadDoctorShiftsList.next();
  }

  private async load(): Promise<() => void> {
    const { innerState } = this;
    const { departments, days } = innerState;
    const all = departments.length > 0 ? departments : await RegistrationDataProvider.getDoctorList();
    const department = innerState.department.departmentId ? innerState.department : (all[0] ?? {});
    const { departmentId, departmentName } = department;
    const doctors = await RegistrationAgent.getDoctorShiftsList(departmentId, addDays(new Date(), days));
    return () => {
      const byDay = new Map(innerState.doctorShiftsListByTime);
      const rows = rowsOf(doctors, { departmentId, departmentName });
      for (const row of rows.sort((one, other) => Number(one.workingDate) - Number(other.workingDate))) {
        const day = TimeUtils.formatDate(row.workingDate) ?? "";
        byDay.set(day, [...(byDay.get(day) ?? []), row]);
      }
      innerState.stopLoading();
      Object.assign(innerState, { departments: all, department: { departmentId, departmentName } });
      Object.assign(innerState, { doctorShiftsListByTime: byDay, days: days + daysOfLoad, timeListLoading: false });
    };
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
