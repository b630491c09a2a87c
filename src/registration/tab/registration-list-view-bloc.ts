import { addDays } from "date-fns";
import { catchError, EMPTY, from, Subject, switchMap } from "rxjs";
import type { Filters } from "@/base-ui/widgets/filter/filters";
import { actionEvent, BlocEvent } from "@/bloc/bloc";
import { newsOf } from "@/bloc/page-news";
import { type ListPage, PagedList } from "@/bloc/paged-list";
import { WorkingStateBloc } from "@/bloc/working-state-bloc";
import type { GetRegistrationKanbanDetailRsp } from "../data/board-records";
import { RegistrationAgent } from "../data/registration-agent";
import { registrationNews } from "../data/registration-changes";
import { DEFAULT_DOCTOR_ID, RegistrationStatus, type RegistrationTabType } from "../data/registration-codes";
import type { RegistrationDetail } from "../data/registration-records";
import type { RegistrationsDoctorListItem } from "../data/registration-replies";
import { doctorsOfTab, rowsOfTab } from "./list-sources";
import { dayItem, dayOf, filterOf, type RegistrationFilter } from "./tab-filters";

export interface RegistrationListOptions {
  type: RegistrationTabType;
  /** Whether the list is a search, which finds all days and is empty without a keyword. */
  searchMode?: boolean | undefined;
  /** whether the board is shown first */
  viewMode?: boolean | undefined;
  /** the doctor and the day that are shown first */
  doctor?: RegistrationsDoctorListItem | undefined;
  day?: Date | undefined;
}

/** The number of days on the board of a single doctor. */
const daysOfOneDoctor = 3;

export class State {
  keyword = "";
  /** whether the board is shown instead of the list */
  viewMode = false;
  /** who sees patients on the chosen day */
  doctorList: readonly RegistrationsDoctorListItem[] = [];
  kanbanDetail: GetRegistrationKanbanDetailRsp | undefined;
  isKanbanLoading = false;
  kanbanError: unknown;
  /** the registration to which the board scrolls */
  scrollToRegId: string | undefined;

  constructor(
    readonly list: PagedList<RegistrationDetail>,
    public filter: RegistrationFilter,
  ) {}

  get day(): Date {
    return dayOf(this.filter.day);
  }

  /** how many days the board shows side by side */
  get kanbanDays(): number {
    return this.filter.doctorId ? daysOfOneDoctor : 1;
  }

  clone(): State {
    return Object.assign(new State(this.list, this.filter), this);
  }
}

/** Published when the doctors or the day have changed without the search bar, which has to follow. */
export class FilterModifyState extends State {
  static fromState(state: State): FilterModifyState {
    return Object.assign(new FilterModifyState(state.list, state.filter), state);
  }
}

class _EventInit extends BlocEvent {}
class _EventReload extends BlocEvent {}
class _EventSearchPatient extends BlocEvent {
  constructor(readonly keyword: string) {
    super();
  }
}
class _EventChangeFilter extends BlocEvent {
  constructor(readonly filter: Filters) {
    super();
  }
}
class _EventChangeViewMode extends BlocEvent {
  constructor(readonly isKanban: boolean) {
    super();
  }
}
class _EventKanbanDayModify extends BlocEvent {
  constructor(readonly day: Date) {
    super();
  }
}

/** The registrations or therapy appointments of a day, as a list or as a board. */
export class RegistrationListViewBloc extends WorkingStateBloc<State> {
  readonly innerState: State;
  private readonly _loadRegistrationKanbanTrigger = new Subject<void>();
  private readonly _loadRegistrationDoctorTrigger = new Subject<void>();
  /** the chosen doctor, who stays in the list even on days without patients */
  private lastFilterDoctorInfo: RegistrationsDoctorListItem | undefined;
  private _willScrollToRegId: string | undefined;

  constructor(private readonly options: RegistrationListOptions) {
    super();
    const { doctor, day, viewMode = false } = options;
    this.lastFilterDoctorInfo = doctor;
    this.innerState = new State(
      new PagedList(
        (offset, limit) => this.query(offset, limit),
        () => this.update(),
      ),
      { day: dayItem(day), displayStatus: RegistrationStatus.all, doctorId: doctor?.id ?? "" },
    );
    this.innerState.viewMode = viewMode;
    void this.dispatch(new _EventInit());
  }

  override initialState(): State {
    return this.innerState.clone();
  }

  requestReload(): Promise<void> {
    return this.dispatch(new _EventReload());
  }
  requestSearchPatient(keyword: string): Promise<void> {
    return this.dispatch(new _EventSearchPatient(keyword));
  }
  /** `selection`: of filters that `createTabFilters` has made */
  requestChangeFilter(selection: Filters): Promise<void> {
    return this.dispatch(new _EventChangeFilter(selection));
  }
  requestChangeViewMode(isKanban: boolean): Promise<void> {
    return this.dispatch(new _EventChangeViewMode(isKanban));
  }
  requestModifyKanbanDay(day: Date): Promise<void> {
    return this.dispatch(new _EventKanbanDayModify(day));
  }

  // ------------------------------------------------------------ events

  @actionEvent(_EventInit)
  protected async _mapEventInit(): Promise<void> {
    this.connectLoads();
    const { innerState } = this;
    newsOf(registrationNews)
      .subscribe(() => (innerState.viewMode ? this._loadRegistrationKanbanTrigger.next() : innerState.list.refresh()))
      .addToDisposableBag(this);
    if (!this.options.searchMode) {
      RegistrationAgent.changeObserver.subscribe((saved) => this.showSaved(saved)).addToDisposableBag(this);
      this._loadRegistrationDoctorTrigger.next();
    }
    await this.reload();
  }

  @actionEvent(_EventReload)
  protected async _mapEventReload(): Promise<void> {
    if (!this.options.searchMode) this._loadRegistrationDoctorTrigger.next();
    await this.reload();
  }

  @actionEvent(_EventSearchPatient)
  protected async _mapEventSearchPatient({ keyword }: _EventSearchPatient): Promise<void> {
    this.innerState.keyword = keyword.trim();
    await this.innerState.list.restart();
  }

  @actionEvent(_EventChangeFilter)
  protected async _mapEventChangeFilter({ filter: selection }: _EventChangeFilter): Promise<void> {
    const { innerState } = this;
    const before = innerState.day;
    innerState.filter = filterOf(selection);
    innerState.scrollToRegId = undefined;
    const { doctorId } = innerState.filter;
    this.lastFilterDoctorInfo = innerState.doctorList.find(({ id }) => id === doctorId);
    if (innerState.day.toDateString() !== before.toDateString()) this._loadRegistrationDoctorTrigger.next();
    await this.restart();
  }

  @actionEvent(_EventChangeViewMode)
  protected async _mapEventChangeViewMode({ isKanban }: _EventChangeViewMode): Promise<void> {
    this.innerState.viewMode = isKanban;
    await this.reload();
  }

  @actionEvent(_EventKanbanDayModify)
  protected async _mapEventKanbanDayModify({ day }: _EventKanbanDayModify): Promise<void> {
    this.showDay(day);
    await this.reload();
  }

  /** Shows a registration that was just saved, whatever day and filter the list had. */
  private showSaved(saved: RegistrationDetail | undefined): void {
    const { registrationFormItem: line, registrationType = 0 } = saved ?? {};
    // tabs are numbered like the kinds of registrations
    if (!line || registrationType !== (this.options.type as number)) {
      // the registration may be a doctor's first one, so load the doctors again
      this._loadRegistrationDoctorTrigger.next();
      return;
    }
    const { doctorName, reserveDate } = line;
    const doctorId = line.doctorId || DEFAULT_DOCTOR_ID;
    this._willScrollToRegId = saved!.id;
    if (this.innerState.filter.doctorId) {
      this.innerState.filter = { ...this.innerState.filter, doctorId };
      this.lastFilterDoctorInfo = { id: doctorId, ...(doctorName && { name: doctorName }) };
    }
    this.showDay(reserveDate ?? this.innerState.day);
    void this.restart();
  }

  private showDay(day: Date): void {
    this.innerState.filter = { ...this.innerState.filter, day: dayItem(day) };
    this.innerState.scrollToRegId = undefined;
    this.emitState(FilterModifyState.fromState(this.innerState));
    this._loadRegistrationDoctorTrigger.next();
  }

  // ------------------------------------------------------------ loads

  /** Connects the requests. Answers to former ones are dropped. */
  private connectLoads(): void {
    const { innerState } = this;
    this._loadRegistrationKanbanTrigger
      .pipe(switchMap(() => from(this.loadKanban())))
      .subscribe((apply) => {
        apply();
        this.update();
      })
      .addToDisposableBag(this);
    this._loadRegistrationDoctorTrigger
      .pipe(
        switchMap(() =>
          from(doctorsOfTab(this.options.type, innerState.day)).pipe(
            // after a failure, keep the former list of doctors
            catchError(() => EMPTY),
          ),
        ),
      )
      .subscribe((rows) => {
        const chosen = this.lastFilterDoctorInfo;
        innerState.doctorList = !chosen || rows.some(({ id }) => id === chosen.id) ? rows : [chosen, ...rows];
        this.emitState(FilterModifyState.fromState(innerState));
      })
      .addToDisposableBag(this);
  }

  private async reload(): Promise<void> {
    const { innerState } = this;
    if (!innerState.viewMode) return innerState.list.reload();
    innerState.isKanbanLoading = true;
    innerState.kanbanError = undefined;
    this.update();
    this._loadRegistrationKanbanTrigger.next();
  }

  /** Loads everything again after a change of the filter. */
  private async restart(): Promise<void> {
    if (this.innerState.viewMode) return this.reload();
    await this.innerState.list.restart();
  }

  private async loadKanban(): Promise<() => void> {
    const { innerState } = this;
    const { day, kanbanDays, filter: wanted } = innerState;
    const query = {
      date: day,
      end: addDays(day, kanbanDays - 1),
      registrationType: this.options.type as number,
      displayStatus: wanted.displayStatus || undefined,
      doctorId: wanted.doctorId || undefined,
    };
    try {
      const kanbanDetail = await RegistrationAgent.getRegistrationKanban(query);
      return () => {
        // later updates in the background don't scroll the board again
        const scrollToRegId = this._willScrollToRegId ?? innerState.scrollToRegId;
        this._willScrollToRegId = undefined;
        Object.assign(innerState, { kanbanDetail, scrollToRegId, isKanbanLoading: false, kanbanError: undefined });
      };
    } catch (kanbanError) {
      // don't show errors of updates in the background
      return () => Object.assign(innerState, innerState.isKanbanLoading && { kanbanError, isKanbanLoading: false });
    }
  }

  private async query(offset: number, limit: number): Promise<ListPage<RegistrationDetail>> {
    const { keyword, day, filter: wanted } = this.innerState;
    const { searchMode, type } = this.options;
    if (searchMode && !keyword) return { rows: [], totalCount: 0 };
    const { displayStatus, doctorId } = wanted;
    const narrowed = searchMode ? { keyword } : { date: day, displayStatus, doctorId: doctorId || undefined };
    const { rows = [], totalCount } = await rowsOfTab(type, { ...narrowed, offset, limit });
    return { rows, totalCount };
  }
}
