/*
 * Keeps which lines of a sheet are chosen and in what quantity, for dialogs that hand out or take
 * back medicines. The request methods dispatch events, whose handlers put a new State in place of
 * the old one through change. What confirming does is left to the subclass, which also supplies
 * the first state.
 */
import { actionEvent, Bloc, BlocEvent } from "@/bloc/bloc";
import type { DispensingFormItem } from "../data/dispensing-form-item";
import type { DispensingSheet } from "../data/dispensing-sheet";
import type { Portion } from "./portions";

export class State {
  constructor(
    /** a copy for the dialog */
    readonly invoiceDetail: DispensingSheet,
    readonly portions: readonly Portion[],
    /** Whether only everything together can be handed out or returned. */
    readonly isWholeSheetOperateEnabled = false,
  ) {}

  get chosen(): Portion[] {
    return this.portions.filter(({ isChosen }) => isChosen);
  }

  /**
   * Replaces the portions and keeps the rest, so a State is never changed after it was emitted.
   */
  with(portions: readonly Portion[]): State {
    return new State(this.invoiceDetail, portions, this.isWholeSheetOperateEnabled);
  }
}

class _EventModifySelectAllStatus extends BlocEvent {
  constructor(
    readonly items: readonly DispensingFormItem[],
    readonly status: boolean,
  ) {
    super();
  }
}
class _EventUpdateCount extends BlocEvent {
  constructor(
    readonly items: readonly DispensingFormItem[],
    readonly count: number,
  ) {
    super();
  }
}
class _EventConfirm extends BlocEvent {}

/** Chooses the lines and quantities that are handed out or returned. */
export abstract class PortionsBloc extends Bloc<State> {
  /**
   * The field is assigned only once super() has returned, so initialState has no value to give
   * while the base constructor runs.
   */
  protected constructor(private readonly firstState: State) {
    super();
  }

  override initialState(): State {
    return this.firstState;
  }

  /**
   * On a whole sheet the request is dropped here, before an event is made, so the ticks stay as
   * the first state set them.
   */
  requestSelect(items: readonly DispensingFormItem[], status: boolean): void {
    if (!this.currentState.isWholeSheetOperateEnabled)
      void this.dispatch(new _EventModifySelectAllStatus(items, status));
  }
  /** Changes the quantity of lines, up to the highest possible. Herbs of a prescription are changed together. */
  requestUpdateCount(items: readonly DispensingFormItem[], count: number): void {
    void this.dispatch(new _EventUpdateCount(items, count));
  }
  requestConfirm(): void {
    void this.dispatch(new _EventConfirm());
  }

  @actionEvent(_EventModifySelectAllStatus)
  protected _mapEventModifySelectAllStatus({ items, status }: _EventModifySelectAllStatus): void {
    this.change(items, () => ({ isChosen: status }));
  }

  @actionEvent(_EventUpdateCount)
  protected _mapEventUpdateCount({ items, count }: _EventUpdateCount): void {
    // An input that isn't a number counts as 0, since NaN || 0 is 0. With a highest count of 10,
    // typing 12 gives 10 and typing 4 gives 4.
    this.change(items, ({ most }) => ({ count: Math.min(count || 0, most) }));
  }

  @actionEvent(_EventConfirm)
  protected _mapEventConfirm(): Promise<void> {
    return this.confirm();
  }

  protected abstract confirm(): Promise<void>;

  /**
   * Lines are matched by identity, so callers have to pass the items of the current portions and
   * not copies. The other portions are carried over as the same objects.
   */
  private change(items: readonly DispensingFormItem[], changed: (portion: Portion) => Partial<Portion>): void {
    const state = this.currentState;
    this.emitState(
      state.with(
        state.portions.map((portion) => (items.includes(portion.item) ? { ...portion, ...changed(portion) } : portion)),
      ),
    );
  }
}
