import { addDays } from "date-fns";
import { catchError, EMPTY, from, Subject, switchMap } from "rxjs";
import { closePageOf } from "@/base-ui/navigator/close-page-of";
import { Range } from "@/base-ui/utils/collections";
import { BaseLoadingState } from "@/bloc/base-loading-state";
import { actionEvent, BlocEvent } from "@/bloc/bloc";
import { WorkingStateBloc } from "@/bloc/working-state-bloc";
import { RegistrationAgent } from "../data/registration-agent";
import { DoctorShiftsWithTime } from "../data/schedule-records";
import type { DoctorEntry } from "../sheet/registration-doctor-search-page";
import { DoctorShiftTimeDialog } from "./doctor-shift-time-dialog";

const daysOfPage = 14;
const mostPages = 10;

export class State extends BaseLoadingState {
  override loading = true;
  /** the working days loaded so far */
  shiftsList: readonly DoctorShiftsWithTime[] = [];
  shiftsLoading = false;
  /** how many pages have been asked for */
  pageNo = 1;

  get hasMore(): boolean {
    return this.pageNo < mostPages;
  }

  clone(): State {
    return Object.assign(new State(), this);
  }
}

class _EventInit extends BlocEvent {}
class _EventLoadMoreShifts extends BlocEvent {}
class _EventCheckDoctor extends BlocEvent {
  constructor(readonly doctor: DoctorShiftsWithTime) {
    super();
  }
}

/** Loads the working days of one doctor. */
export class RegistrationDoctorShiftPageBloc extends WorkingStateBloc<State> {
  protected readonly innerState = new State();
  private readonly _loadShiftsTrigger = new Subject<void>();

  constructor(private readonly doctor: DoctorEntry) {
    super();
    void this.dispatch(new _EventInit());
  }

  override initialState(): State {
    return this.innerState.clone();
  }

  requestReload(): void {
    this.innerState.startLoading();
    this.update();
    this._loadShiftsTrigger.next();
  }
  requestLoadMoreShifts(): void {
    void this.dispatch(new _EventLoadMoreShifts());
  }
  requestCheckDoctor(day: DoctorShiftsWithTime): void {
    void this.dispatch(new _EventCheckDoctor(day));
  }

  @actionEvent(_EventInit)
  protected async _mapEventInit(): Promise<void> {
    this._loadShiftsTrigger
      .pipe(switchMap(() => from(this.load()).pipe(catchError((error) => this.fail(error)))))
      .subscribe((days) => {
        this.innerState.stopLoading();
        this.innerState.shiftsLoading = false;
        this.innerState.shiftsList = [...this.innerState.shiftsList, ...days];
        this.update();
      })
      .addToDisposableBag(this);
    this._loadShiftsTrigger.next();
  }

  @actionEvent(_EventLoadMoreShifts)
  protected async _mapEventLoadMoreShifts(): Promise<void> {
    const { innerState } = this;
    if (innerState.loading || innerState.shiftsLoading || !innerState.hasMore) return;
    innerState.pageNo++;
    innerState.shiftsLoading = true;
    this.update();
    this._loadShiftsTrigger.next();
  }

  @actionEvent(_EventCheckDoctor)
  protected async _mapEventCheckDoctor({ doctor }: _EventCheckDoctor): Promise<void> {
    const chosen = await DoctorShiftTimeDialog.show(doctor);
    if (chosen) closePageOf(this, chosen);
  }

  private async load(): Promise<DoctorShiftsWithTime[]> {
    const { doctorId = "", doctorName, departmentId = "", departmentName } = this.doctor;
    const start = addDays(new Date(), (this.innerState.pageNo - 1) * daysOfPage);
    const timeRange = new Range(start, addDays(start, daysOfPage - 1));
    const found = await RegistrationAgent.getDoctorShiftsListForApp({ doctorId, departmentId, timeRange });
    const { shifts = [], registrationFee, revisitedRegistrationFee } = found ?? {};
    const doctor = { doctorId, doctorName, departmentId, departmentName, registrationFee, revisitedRegistrationFee };
    return shifts.map((shift) => Object.assign(new DoctorShiftsWithTime(), doctor, shift));
  }

  /** After a failure, scrolling to the end requests the same page again. */
  private fail(error: unknown) {
    const { innerState } = this;
    if (innerState.shiftsLoading) innerState.pageNo--;
    else innerState.setLoadingError(error);
    innerState.shiftsLoading = false;
    this.update();
    return EMPTY;
  }
}
