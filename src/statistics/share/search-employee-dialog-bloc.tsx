/*
 * Keeps the state of the employee picker while the user loads, searches, ticks, confirms or
 * invites somebody. Request methods dispatch events, and the handlers emit a changed clone of the
 * current state. Ticks are held twice, as ids in chosenIds and as a flag on the rows: a tap
 * changes both, and a load rebuilds the flags from the ids, so the two must stay in step.
 */
import { Subject, switchMap } from "rxjs";
import { closePageOf } from "@/base-ui/navigator/close-page-of";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { BaseLoadingState } from "@/bloc/base-loading-state";
import { actionEvent, Bloc, BlocEvent } from "@/bloc/bloc";
import { KIVError } from "@/common-base-module/errors";
import { ClinicAgent } from "@/user-center/clinic-agent";
import type { EmployeeRow } from "@/user-center/staff-records";
import { AddClinicEmployee } from "./add-clinic-employee";

export type EmployeeChoice = EmployeeRow & { selected: boolean };

export class State extends BaseLoadingState {
  override loading = true;
  keyword?: string;
  allEmployees: readonly EmployeeChoice[] = [];
  /** Only sorted when loading or searching, so that rows don't move while the user selects. */
  matchEmployees: readonly EmployeeChoice[] = [];

  /**
   * A key that is present with the value undefined overwrites as well, which is how load clears an
   * earlier loadError.
   */
  clone(change: Partial<State> = {}): State {
    return Object.assign(new State(), this, change);
  }
}

/** The matching employees, the selected ones first. */
function matching(employees: readonly EmployeeChoice[], keyword = ""): EmployeeChoice[] {
  // An empty keyword is contained in every text, and a missing name counts as "", so without a
  // search all rows stay. The sort works on the new array made by filter, not on the state's list,
  // and is stable, so each group keeps its loaded order.
  const wanted = keyword.trim().toLowerCase();
  return employees
    .filter(({ name = "", namePy, namePyFirst, mobile }) =>
      [name, namePy, namePyFirst, mobile].some((text) => text?.toLowerCase().includes(wanted)),
    )
    .sort((one, other) => Number(other.selected) - Number(one.selected));
}

class _EventInit extends BlocEvent {}
class _EventSearch extends BlocEvent {
  constructor(readonly keyword: string) {
    super();
  }
}
class _EventSelectItem extends BlocEvent {
  constructor(readonly data: EmployeeChoice) {
    super();
  }
}
class _EventConfirm extends BlocEvent {}
class _EventAddNewEmployee extends BlocEvent {}

export class SearchEmployeeDialogBloc extends Bloc<State> {
  private readonly _loadTrigger = new Subject<void>();
  /** kept apart from the rows, which are loaded again for each newcomer */
  private readonly chosenIds: Set<string | undefined>;

  constructor(employees: readonly Pick<EmployeeRow, "id">[]) {
    super();
    this.chosenIds = new Set(employees.map(({ id }) => id));
    // switchMap drops the answer of an earlier load once a newer one starts. The error is caught
    // on the inner promise and passed on as a value, because an error in the outer stream would
    // end it and later reloads would do nothing.
    this._loadTrigger
      .pipe(switchMap(() => ClinicAgent.getClinicEmployeesSimpleInfo().catch((error: unknown) => new KIVError(error))))
      .subscribe((result) => this.showLoaded(result))
      .addToDisposableBag(this);
    // Must come after subscribing, since a Subject doesn't repeat a trigger for late subscribers.
    this.requestReload();
  }

  override initialState(): State {
    return new State();
  }

  requestReload(): void {
    void this.dispatch(new _EventInit());
  }
  requestSearch(keyword: string): void {
    void this.dispatch(new _EventSearch(keyword));
  }
  requestSelectItem(data: EmployeeChoice): void {
    void this.dispatch(new _EventSelectItem(data));
  }
  requestConfirm(): void {
    void this.dispatch(new _EventConfirm());
  }
  requestAddNewEmployee(): void {
    void this.dispatch(new _EventAddNewEmployee());
  }

  private change(change: Partial<State>): void {
    this.emitState(this.currentState.clone(change));
  }

  @actionEvent(_EventInit)
  protected load(): void {
    this.change({ loading: true, loadError: undefined });
    this._loadTrigger.next();
  }

  private showLoaded(result: EmployeeRow[] | KIVError): void {
    if (result instanceof KIVError) {
      this.change({ loading: false, loadError: result.detailError });
      return;
    }
    // The check of row.id keeps a row without an id unselected even if the set contains undefined.
    const allEmployees = result.map((row) => ({ ...row, selected: !!row.id && this.chosenIds.has(row.id) }));
    this.change({ loading: false, allEmployees, matchEmployees: matching(allEmployees, this.currentState.keyword) });
  }

  @actionEvent(_EventSearch)
  protected _mapEventSearch({ keyword }: _EventSearch): void {
    this.change({ keyword, matchEmployees: matching(this.currentState.allEmployees, keyword) });
  }

  @actionEvent(_EventSelectItem)
  protected _mapEventSelectItem({ data }: _EventSelectItem): void {
    const { allEmployees, matchEmployees } = this.currentState;
    // delete tells whether the id was there, so this toggles: a chosen id is removed, any other is
    // added.
    if (!this.chosenIds.delete(data.id)) this.chosenIds.add(data.id);
    const flipped = (row: EmployeeChoice) => (row.id === data.id ? { ...row, selected: !row.selected } : row);
    this.change({ allEmployees: allEmployees.map(flipped), matchEmployees: matchEmployees.map(flipped) });
  }

  @actionEvent(_EventConfirm)
  protected _mapEventConfirm(): void {
    closePageOf(
      this,
      this.currentState.allEmployees.filter(({ selected }) => selected),
    );
  }

  @actionEvent(_EventAddNewEmployee)
  protected async _mapEventAddNewEmployee(): Promise<void> {
    const employeeId = await KIVNavigator.navigateToPage<string>(<AddClinicEmployee />);
    if (!employeeId) return;
    // Added before the rows are loaded again, so that the newcomer's row arrives already selected.
    this.chosenIds.add(employeeId);
    this.load();
  }
}
