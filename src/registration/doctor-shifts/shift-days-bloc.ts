import { addDays } from "date-fns";
import { catchError, EMPTY, from, Subject, switchMap } from "rxjs";
import { BaseLoadingState } from "@/bloc/base-loading-state";
import { WorkingStateBloc } from "@/bloc/working-state-bloc";
import { TimeUtils } from "@/common-base-module/time-utils";

/** Somebody's working day. */
export interface ShiftDay {
  workingDate?: Date;
  dayOfWeek?: string;
}

/** as many as the service answers at a time */
export const daysOfLoad = 7;
const mostDays = 10 * daysOfLoad;

export abstract class ShiftDaysState<Row extends ShiftDay> extends BaseLoadingState {
  override loading = true;
  timeListLoading = false;
  /** how many days from today on are loaded */
  days = 0;
  /** the days on which anybody works, each with who does */
  doctorShiftsListByTime = new Map<string, Row[]>();

  abstract clone(): this;
}

/** Who works when, week after week from today on. */
export abstract class ShiftDaysBloc<
  Row extends ShiftDay,
  State extends ShiftDaysState<Row>,
> extends WorkingStateBloc<State> {
  private readonly _loadDoctorShiftsList = new Subject<void>();

  constructor(protected readonly innerState: State) {
    super();
    const next = () => from(this.loadWeek(addDays(new Date(), innerState.days)));
    this._loadDoctorShiftsList
      .pipe(switchMap(() => next().pipe(catchError((error) => this.fail(error)))))
      .subscribe((rows) => this.add(rows))
      .addToDisposableBag(this);
  }

  protected abstract loadWeek(start: Date): Promise<Row[]>;

  override initialState(): State {
    return this.innerState.clone();
  }

  requestReload(): void {
    this.innerState.startLoading();
    Object.assign(this.innerState, { days: 0, timeListLoading: false, doctorShiftsListByTime: new Map() });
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
    // later days are asked for by turning to one of the last: there must be one to turn to
    if (byDay.size < 2 && innerState.days < mostDays) {
      this._loadDoctorShiftsList.next();
      return;
    }
    innerState.stopLoading();
    innerState.timeListLoading = false;
    this.update();
  }

  /** Days that are there stay when no more can be loaded. */
  private fail(error: unknown) {
    const { innerState } = this;
    innerState.stopLoading();
    innerState.timeListLoading = false;
    if (innerState.doctorShiftsListByTime.size === 0) innerState.setLoadingError(error);
    this.update();
    return EMPTY;
  }
}
