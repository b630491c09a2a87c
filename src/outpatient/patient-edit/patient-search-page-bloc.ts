/*
 * Runs the search for a patient and decides what follows a choice. Keywords from typing and from
 * reloading go through one subject into `searchPatients`, whose results are merged into the state.
 * A patient with an id closes the page as its answer, while one without an id goes on to the
 * editor, which takes the place of the search.
 */
import { Subject } from "rxjs";
import { closePageOf } from "@/base-ui/navigator/close-page-of";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { TransitionType } from "@/base-ui/navigator/route";
import { latePage } from "@/base-ui/pages/late-page";
import { actionEvent, Bloc, BlocEvent } from "@/bloc/bloc";
import type { Patient } from "@/data/patient/patient";
import type { PatientEditOptions } from "./patient-edit-page-bloc";
import type { PatientView } from "./patient-rights";
import { nobody, type PatientsFound, searchPatients } from "./patient-search";

export interface State extends PatientsFound {
  keyword: string;
}

class _EventQueryPatient extends BlocEvent {
  constructor(readonly keyword: string) {
    super();
  }
}
class _EventReloadData extends BlocEvent {}
class _EventTemporaryPatient extends BlocEvent {
  constructor(readonly patient: Patient) {
    super();
  }
}

export class PatientSearchPageBloc extends Bloc<State> {
  private readonly _loadDataTrigger = new Subject<string>();

  constructor(private readonly view: PatientView) {
    super();
    // A result may be partial: `{ loading: true }` alone leaves the keyword and the former
    // patients in the state. A failed query arrives as `loadError` in an ordinary result, so later
    // keywords are still searched.
    this._loadDataTrigger
      .pipe(searchPatients())
      .subscribe((found) => this.emitState({ ...this.currentState, ...found }))
      .addToDisposableBag(this);
  }

  override initialState(): State {
    return { ...nobody, keyword: "" };
  }

  requestQueryPatient(keyword: string): void {
    void this.dispatch(new _EventQueryPatient(keyword));
  }
  requestReloadData(): void {
    void this.dispatch(new _EventReloadData());
  }
  /** Ends the search with the patient; a new one is filled in first. */
  requestTemporaryPatient(patient: Patient): void {
    void this.dispatch(new _EventTemporaryPatient(patient));
  }

  @actionEvent(_EventQueryPatient)
  protected async _mapEventQueryPatient({ keyword }: _EventQueryPatient): Promise<void> {
    // The keyword is stored before the typing pause is over, because reloading and creating a
    // patient read it from the state. It is stored as typed; only the search trims it.
    this.emitState({ ...this.currentState, keyword });
    this._loadDataTrigger.next(keyword);
  }

  @actionEvent(_EventReloadData)
  protected async _mapEventReloadData(): Promise<void> {
    // The same keyword is searched again, after the same pause of 300 ms as for typing.
    this._loadDataTrigger.next(this.currentState.keyword);
  }

  @actionEvent(_EventTemporaryPatient)
  protected async _mapEventTemporaryPatient({ patient }: _EventTemporaryPatient): Promise<void> {
    if (patient.id) {
      closePageOf(this, patient);
      return;
    }
    // `patientSwitchable` comes after the spread, so that nothing in the view can override it.
    const options: PatientEditOptions = { ...this.view, patient, patientSwitchable: false };
    const editor = latePage(() => import("./patient-detail-edit-page"), "PatientDetailEditPage", options);
    void KIVNavigator.navigateToPage(editor, { replace: true, transitionType: TransitionType.none });
  }
}
