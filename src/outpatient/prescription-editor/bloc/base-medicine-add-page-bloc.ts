import type { PrescriptionWesternForm } from "../../data/prescription-forms";
import type { PrescriptionEditorOptions } from "../../invoice/bloc/sheet-pages";
import * as events from "./editor-events";
import { LinesBloc } from "./lines-bloc";

export { ScrollToFocusItemState, State } from "./editor-state";

/** Edits one prescription of a consultation sheet: western medicines, infusions or herbs. */
export class BaseMedicineAddPageBloc extends LinesBloc {
  constructor(options: PrescriptionEditorOptions<PrescriptionWesternForm>) {
    super(options);
    void this.dispatch(new events._EventInit());
  }

  /** Closes the editor with the edited form. */
  requestSubmit(): void {
    void this.dispatch(new events._EventSubmit());
  }
  /** Leaves the editor without a result; asks first when something was changed. */
  requestBackPage(): void {
    void this.dispatch(new events._EventBackPage());
  }
  /** Has a template chosen, and adds its lines. */
  requestCopyTemplate(): void {
    void this.dispatch(new events._EventCopyTemplate());
  }
  requestSaveTemplate(): void {
    void this.dispatch(new events._EventSaveTemplate());
  }
  requestChangeArrangement(): void {
    void this.dispatch(new events._EventChangeArrangement());
  }
}
