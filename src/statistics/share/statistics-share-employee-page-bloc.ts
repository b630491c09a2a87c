/*
 * Holds the list of employees with whom reports are shared and writes each change back to the
 * service. The public request methods only dispatch events; the handlers below do the work. Adding
 * and deleting both end in `replaceList`, which shows the new list at once and then dispatches the
 * event that saves it. The saves run one after another through `lastSave`, and each merges the
 * user's change with the list that the service has by then.
 */
import { failedChange } from "@/base-business/error-text";
import { Toast } from "@/base-ui/toast/toast";
import { BaseLoadingState } from "@/bloc/base-loading-state";
import { actionEvent, Bloc, BlocEvent } from "@/bloc/bloc";
import { isRefused } from "@/net/refusal";
import type { EmployeeRow } from "@/user-center/staff-records";
import { ReportAgent } from "./data/report-agent";
import { SearchEmployeeDialog } from "./search-employee-dialog";

/**
 * A fresh instance counts as loading and has an empty list, which is why a reload can begin with
 * `new State()`.
 */
export class State extends BaseLoadingState {
  override loading = true;
  employeeList: readonly EmployeeRow[] = [];

  /**
   * Whether the list can be changed. It must be loaded first, because saving replaces the whole list on the service.
   */
  get isEditable(): boolean {
    return !this.loading && !this.loadError;
  }

  /**
   * Copies the fields only. `isEditable` is a getter on the prototype, so the copy works it out
   * anew from its own fields.
   */
  clone(change: Partial<State> = {}): State {
    return Object.assign(new State(), this, change);
  }
}

class _EventInit extends BlocEvent {}
class _EventAddNewEmployee extends BlocEvent {}
class _EventDeleteEmployee extends BlocEvent {
  constructor(readonly employee: EmployeeRow) {
    super();
  }
}
/**
 * Carries the old list because the state already holds the new one when the save is prepared.
 */
class _EventFinishTap extends BlocEvent {
  constructor(
    /** the list that the user has changed */
    readonly before: readonly EmployeeRow[],
  ) {
    super();
  }
}

/**
 * Compares by id, not by object, since the lists compared here can come from separate reads of the
 * service.
 */
const isIn = (list: readonly EmployeeRow[], { id }: EmployeeRow): boolean => list.some((row) => row.id === id);

export class StatisticsShareEmployeePageBloc extends Bloc<State> {
  /** Each save waits for the previous one, so that the latest list is the last to arrive. */
  private lastSave: Promise<unknown> = Promise.resolve();

  constructor() {
    super();
    this.requestReload();
  }

  override initialState(): State {
    return new State();
  }

  requestReload(): void {
    void this.dispatch(new _EventInit());
  }
  requestAddNewEmployee(): void {
    void this.dispatch(new _EventAddNewEmployee());
  }
  requestDeleteEmployee(employee: EmployeeRow): void {
    void this.dispatch(new _EventDeleteEmployee(employee));
  }

  @actionEvent(_EventInit)
  protected async *_mapEventInit(): AsyncIterable<State> {
    // Also clears an earlier `loadError`, which `clone` would carry over.
    yield new State();
    try {
      const employeeList = await ReportAgent.getSharedMemberList();
      yield this.currentState.clone({ loading: false, employeeList });
    } catch (loadError) {
      yield this.currentState.clone({ loading: false, loadError });
    }
  }

  @actionEvent(_EventAddNewEmployee)
  protected async _mapEventAddNewEmployee(): Promise<void> {
    if (!this.currentState.isEditable) return;
    // The dialog's result is taken as the complete new list, not as an addition to the current
    // one. Without a result nothing changes and nothing is saved.
    const chosen = await SearchEmployeeDialog.show({ list: this.currentState.employeeList });
    if (chosen) this.replaceList(chosen);
  }

  @actionEvent(_EventDeleteEmployee)
  protected _mapEventDeleteEmployee({ employee }: _EventDeleteEmployee): void {
    this.replaceList(this.currentState.employeeList.filter(({ id }) => id !== employee.id));
  }

  private replaceList(employeeList: readonly EmployeeRow[]): void {
    const { employeeList: before } = this.currentState;
    // The new list has to be in the state before the event is dispatched, because the handler
    // reads it from there.
    this.emitState(this.currentState.clone({ employeeList }));
    void this.dispatch(new _EventFinishTap(before));
  }

  /** Saving replaces the service's list, so what another manager has changed meanwhile is read before. */
  @actionEvent(_EventFinishTap)
  protected _mapEventFinishTap({ before }: _EventFinishTap): void {
    const { employeeList } = this.currentState;
    // Merges three lists. Say `before` is A, B, the user removes B, and the service now has A, B,
    // C. A stays, as both sides still have it; B is in `before`, so it isn't taken back from
    // `stored`; C is new there and is added. The result is A, C. Had another manager removed A, it
    // would be dropped too.
    const save = async () => {
      const stored = await ReportAgent.getSharedMemberList();
      const merged = [
        ...employeeList.filter((employee) => !isIn(before, employee) || isIn(stored, employee)),
        ...stored.filter((employee) => !isIn(before, employee) && !isIn(employeeList, employee)),
      ];
      // Employees without an id are left out of the request, since `flatMap` drops the empty
      // array.
      await ReportAgent.postAddSharedMember({ employeeIds: merged.flatMap(({ id }) => id ?? []) });
      // unless the user has changed the list again
      if (this.currentState.employeeList === employeeList)
        this.emitState(this.currentState.clone({ employeeList: merged }));
    };
    // The second `then` handles a failure as well, so a failed save doesn't keep the next one from
    // running.
    this.lastSave = this.lastSave.then(save).then(
      () => void Toast.show("成员列表修改成功", { success: true }),
      (error) => {
        const failure = "成员列表修改失败";
        void Toast.show(isRefused(error) ? failure : failedChange(failure, error).join("："), { warning: true });
      },
    );
  }
}
