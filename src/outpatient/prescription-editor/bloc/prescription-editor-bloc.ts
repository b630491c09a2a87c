import { DeferredUpdateBloc } from "@/bloc/working-state-bloc";
import { Completer } from "@/common-base-module/async";
import type { PrescriptionFormItem, PrescriptionWesternForm } from "@/outpatient/data/prescription/prescription-forms";
import type { PrescriptionEditorOptions } from "../../invoice/bloc/sheet-pages";
import { ScrollToFocusItemState, State } from "./editor-state";

/** What all parts of the editor's BLoC build on. */
export abstract class PrescriptionEditorBloc extends DeferredUpdateBloc<State> {
  /** Whether the doctor has changed the prescription. */
  hasChanged = false;
  protected readonly innerState: State;

  constructor(readonly options: PrescriptionEditorOptions<PrescriptionWesternForm>) {
    super();
    this.innerState = new State(options.type);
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
