/*
 * Holds the state behind a multiple choice of the clinic's employees: it loads them, filters them
 * by a keyword, keeps the ticks and closes the page with the chosen rows. The request methods turn
 * calls of the page into events, and the handlers answer them by publishing a fresh state. The
 * ticks sit in one set that all these states share. The init event has to run first, because it
 * subscribes the loader that later reloads trigger.
 */
import { catchError, defer, from, map, of, Subject, switchMap } from "rxjs";
import { closePageOf } from "@/base-ui/navigator/close-page-of";
import { BaseLoadingState } from "@/bloc/base-loading-state";
import { actionEvent, Bloc, BlocEvent } from "@/bloc/bloc";
import { ClinicAgent } from "@/user-center/clinic-agent";
import type { EmployeeRow } from "@/user-center/staff-records";

export class State extends BaseLoadingState {
  keyword: string | undefined;
  allEmployees: readonly EmployeeRow[] = [];
  /** the matching rows; employees who were chosen when the list was made come first */
  matchEmployees: readonly EmployeeRow[] = [];
  readonly selected = new Set<string | undefined>();

  clone(): State {
    // The copy is shallow, so the clone refers to the same `selected` set. A tick changed in place
    // is therefore visible in older states too.
    return Object.assign(new State(), this);
  }
}

class _EventInit extends BlocEvent {}
class _EventSearch extends BlocEvent {
  constructor(readonly keyword: string) {
    super();
  }
}
class _EventSelectItem extends BlocEvent {
  constructor(readonly data: EmployeeRow) {
    super();
  }
}
class _EventConfirm extends BlocEvent {}

function matchingEmployees({ allEmployees, keyword = "", selected }: State): EmployeeRow[] {
  // A blank keyword becomes an empty string, which every text includes, so all employees match.
  const wanted = keyword.trim().toLowerCase();
  const matches = allEmployees.filter(({ name, namePy, namePyFirst }) =>
    [name, namePyFirst, namePy].some((text = "") => text.toLowerCase().includes(wanted)),
  );
  const isTicked = ({ id }: EmployeeRow) => selected.has(id);
  // Both halves keep the order of the full list. With A, B, C and C ticked, the result is C, A, B.
  return [...matches.filter(isTicked), ...matches.filter((row) => !isTicked(row))];
}

export class SearchExecutorPageBloc extends Bloc<State> {
  private innerState = new State();
  private readonly loadTrigger = new Subject<void>();

  /** `defaultEmployeeSimpleInfo` are the employees chosen before. */
  constructor(private readonly defaultEmployeeSimpleInfo: readonly Pick<EmployeeRow, "id">[]) {
    super();
    // Set before the first event, so that the initial state already counts as loading and not as
    // an empty result.
    this.innerState.loading = true;
    void this.dispatch(new _EventInit());
  }

  initialState(): State {
    return this.innerState;
  }

  requestReloadData(): void {
    this.loadTrigger.next();
  }
  requestSearch(keyword: string): void {
    void this.dispatch(new _EventSearch(keyword));
  }
  requestSelectItem(data: EmployeeRow): void {
    void this.dispatch(new _EventSelectItem(data));
  }
  requestConfirm(): void {
    void this.dispatch(new _EventConfirm());
  }

  @actionEvent(_EventInit)
  protected connect(): void {
    // `switchMap` drops the answer of an earlier load when a new one starts. Errors are caught
    // inside the inner stream, because an error reaching the outer one would end it and later
    // reloads would do nothing.
    this.loadTrigger
      .pipe(
        switchMap(() => {
          this.publish({ loading: true, loadError: undefined });
          return defer(() => from(ClinicAgent.getClinicEmployeesSimpleInfo())).pipe(
            map((rows) => ({ rows, error: undefined })),
            catchError((error: unknown) => of({ rows: undefined, error })),
          );
        }),
      )
      .subscribe(({ rows, error }) => {
        // After a failure the rows and ticks from before stay as they are.
        if (!rows) return this.publish({ loading: false, loadError: error });
        const { selected } = this.innerState;
        // Each successful load starts again from the employees chosen before the page was opened,
        // so ticks made since then are dropped.
        selected.clear();
        for (const { id } of this.defaultEmployeeSimpleInfo) {
          // leave out employees who aren't in the clinic any more
          if (rows.some((row) => row.id === id)) selected.add(id);
        }
        // Has to be set before the next line, since `matchingEmployees` reads the full list from
        // the inner state.
        this.innerState.allEmployees = rows;
        this.publish({ loading: false, matchEmployees: matchingEmployees(this.innerState) });
      })
      .addToDisposableBag(this);
    // A `Subject` doesn't replay values, so the first load must be triggered after the
    // subscription.
    this.loadTrigger.next();
  }

  @actionEvent(_EventSearch)
  protected search({ keyword }: _EventSearch): void {
    this.innerState.keyword = keyword;
    this.publish({ matchEmployees: matchingEmployees(this.innerState) });
  }

  @actionEvent(_EventSelectItem)
  protected toggle({ data: { id } }: _EventSelectItem): void {
    const { selected } = this.innerState;
    // `delete` answers true if the id was ticked, so one call both checks and removes it.
    if (!selected.delete(id)) selected.add(id);
    // The empty change still emits a new state object. The matching rows aren't sorted again, so a
    // tapped row stays where it is until the next search or load.
    this.publish({});
  }

  /** Returns all chosen employees, even if the search hides them. */
  @actionEvent(_EventConfirm)
  protected confirm(): void {
    // Filtering the full list returns whole rows in the list's order, not in the order of ticking.
    const { allEmployees, selected } = this.innerState;
    closePageOf(
      this,
      allEmployees.filter(({ id }) => selected.has(id)),
    );
  }

  private publish(change: Partial<State>): void {
    // Replaces the inner state by a changed copy, so read `this.innerState` again after publishing
    // instead of keeping an older reference.
    this.innerState = Object.assign(this.innerState.clone(), change);
    this.emitState(this.innerState);
  }
}
