import { Bloc, type EventHandler } from "@/bloc/bloc";
import { Completer } from "@/common-base-module/async";
import type { PrescriptionFormItem, PrescriptionWesternForm } from "../../data/prescription-forms";
import type { PrescriptionEditorOptions } from "../../invoice/bloc/sheet-pages";
import { _EventUpdate } from "./editor-events";
import { ScrollToFocusItemState, State } from "./editor-state";

/** What all parts of the editor's BLoC build on. */
export abstract class EditorBloc extends Bloc<State> {
  /** The doctor has changed the prescription. */
  hasChanged = false;
  protected readonly innerState: State;

  constructor(readonly options: PrescriptionEditorOptions<PrescriptionWesternForm>) {
    super();
    this.innerState = new State(options.type);
  }

  initialState(): State {
    return this.innerState.clone();
  }

  /** Handlers are bound by `actionEvent`, each where its subject stands. */
  createEventHandlers(): Map<any, EventHandler<State>> {
    return new Map<any, EventHandler<State>>([[_EventUpdate, this._mapEventUpdate]]);
  }

  /** Publishes what handlers have changed in place. */
  update(): void {
    void this.dispatch(new _EventUpdate());
  }

  private async *_mapEventUpdate(): AsyncIterable<State> {
    yield this.innerState.clone();
  }

  protected changed(): void {
    this.hasChanged = true;
    this.update();
  }

  /** Brings a line into view, and has it take the input focus. */
  protected focus(item: PrescriptionFormItem): void {
    Object.assign(this.innerState, { currentFocusItem: item, pendingActiveFocusItem: new Completer() });
    this.emitState(ScrollToFocusItemState.fromState(this.innerState));
  }
}
