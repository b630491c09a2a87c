import { addDays } from "date-fns";
import { catchError, EMPTY, filter, from, Subject, switchMap } from "rxjs";
import { AppState } from "@/base-business/app-state";
import { BaseLoadingState } from "@/bloc/base-loading-state";
import { WorkingStateBloc } from "@/bloc/working-state-bloc";
import { TimeUtils } from "@/common-base-module/time-utils";

/** A working day of one employee. */
export interface ShiftDay {
  workingDate?: Date;
  dayOfWeek?: string;
}

/** the number of days that the service returns at once */
export const daysOfLoad = 7;
const mostDays = 10 * daysOfLoad;

export abstract class ShiftDaysState<Row extends ShiftDay> extends BaseLoadingState {
  override loading = true;
  timeListLoading = false;
  /** the day on which the list was loaded, its first one */
  today = new Date();
  /** the number of days loaded so far */
  days = 0;
  /** the working days, each with the employees who work */
  doctorShiftsListByTime = new Map<string, Row[]>();

  abstract clone(): this;
}

/** Loads who works when, week by week from today on. */
export abstract class ShiftDaysBloc<
  Row extends ShiftDay,
  State extends ShiftDaysState<Row>,
> extends WorkingStateBloc<State> {
  private readonly _loadDoctorShiftsList = new Subject<void>();

  constructor(protected readonly innerState: State) {
    super();
    const next = () => from(this.loadWeek(addDays(innerState.today, innerState.days)));
    this._loadDoctorShiftsList
      .pipe(switchMap(() => next().pipe(catchError((error) => this.fail(error)))))
      .subscribe((rows) => this.add(rows))
      .addToDisposableBag(this);
    AppState.returnObserver
      .pipe(filter(() => !TimeUtils.isToday(innerState.today)))
      .subscribe(() => this.requestReload())
      .addToDisposableBag(this);
  }

  protected abstract loadWeek(start: Date): Promise<Row[]>;

  override initialState(): State {
    return this.innerState.clone();
  }

  requestReload(): void {
    this.innerState.startLoading();
    Object.assign(this.innerState, {
      today: new Date(),
      days: 0,
      timeListLoading: false,
      doctorShiftsListByTime: new Map(),
    });
    this.update();
    this._loadDoctorShiftsList.next();
  }

  requestLoadMoreDoctorShift(): void {
    const { innerState } = this;
    if (innerState.loading || innerState.timeListLoading || innerState.days >= mostDays) return;
    innerState.timeListLoading = true;
    this.update();
    this._loadDoctorShiftsList.next();
  }

  private add(rows: readonly Row[]): void {
    const { innerState } = this;
    const byDay = new Map(innerState.doctorShiftsListByTime);
    for (const row of [...rows].sort((one, other) => Number(one.workingDate) - Number(other.workingDate))) {
      const day = TimeUtils.formatDate(row.workingDate) ?? "";
      byDay.set(day, [...(byDay.get(day) ?? []), row]);
    }
    innerState.doctorShiftsListByTime = byDay;
    innerState.days += daysOfLoad;
    // more days are loaded when the user opens one of the last tabs, so there must be at least two
    if (byDay.size < 2 && innerState.days < mostDays) {
      this._loadDoctorShiftsList.next();
      return;
    }
    innerState.stopLoading();
    innerState.timeListLoading = false;
    this.update();
  }

  /** If no more days can be loaded, the others stay. */
  private fail(error: unknown) {
    const { innerState } = this;
    innerState.stopLoading();
    innerState.timeListLoading = false;
    if (innerState.doctorShiftsListByTime.size === 0) innerState.setLoadingError(error);
    this.update();
    return EMPTY;
  }
}
