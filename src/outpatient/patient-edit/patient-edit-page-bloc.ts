/*
 * Keeps the state behind a patient's page and handles its requests as events. It holds two copies
 * of the given patient: changes go into one, the other stays as it was before editing and is
 * handed to errorsOf and keepPatient along with the first. Details that the user enters or picks
 * pass through change, which marks the state as changed and updates the page. While the file is
 * only being read, news refreshes both copies; from the start of editing they are left to the
 * user. A save checks the details, looks for a file that a new patient may already have, stores,
 * and closes the page with the result.
 */
import { filter } from "rxjs";
import { errorSummary } from "@/base-business/error-text";
import { DialogIndex, showQueryDialog } from "@/base-ui/dialog/confirm-dialog";
import { closePageOf } from "@/base-ui/navigator/close-page-of";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { latePage } from "@/base-ui/pages/late-page";
import { AgePicker } from "@/base-ui/pickers/age-picker";
import { TimePicker } from "@/base-ui/pickers/time-picker";
import { SureRequest } from "@/base-ui/toast/sure-request";
import { Toast } from "@/base-ui/toast/toast";
import { actionEvent, BlocEvent } from "@/bloc/bloc";
import { latestOnly } from "@/bloc/latest-only";
import { newsOf } from "@/bloc/page-news";
import { WorkingStateBloc } from "@/bloc/working-state-bloc";
import { fromJsonToDate, JsonMapper } from "@/common-base-module/json-mapper";
import { mergePresent } from "@/common-base-module/merge";
import { TimeUtils } from "@/common-base-module/time-utils";
import type { Patient } from "@/data/patient/patient";
import { findFile, keepPatient } from "@/outpatient/patient-edit/keep-patient";
import { CrmAgent } from "@/patients/data/crm-agent";
import { initialRights, loadRights, type PatientRights, type PatientView } from "./patient-rights";
import { detailsOfBirthday, errorsOf, type PatientDetails, type PatientErrors } from "./patient-rules";

export interface PatientEditOptions extends PatientView {
  /** One without an id is new. The page works on a copy. */
  patient: Patient;
  /** Whether the user can choose another patient instead. */
  patientSwitchable?: boolean | undefined;
}

/**
 * What the page draws from. patientInfo is changed in place and a clone shares it, so an older
 * state doesn't preserve older details.
 */
export class State {
  isEditing: boolean;
  /**
   * Nothing here sets it back, so typing the old value again still counts as a change.
   */
  hasChanged = false;
  /** the errors found when the user tried to save */
  errors: PatientErrors = {};

  constructor(
    readonly patientInfo: Patient,
    public rights: PatientRights,
  ) {
    this.isEditing = this.isNew;
  }

  /**
   * An empty id counts as none.
   */
  get isNew(): boolean {
    return !this.patientInfo.id;
  }

  /**
   * A new patient can be saved without a change, since the opener may have filled in the details
   * already. A known file needs at least one change.
   */
  get canSave(): boolean {
    return this.isEditing && (this.isNew || this.hasChanged);
  }

  /**
   * The constructor would start again with its defaults for isEditing, hasChanged and errors, so
   * these are copied over afterwards.
   */
  clone(): State {
    return Object.assign(new State(this.patientInfo, this.rights), this);
  }
}

/**
 * One class for each kind of event; actionEvent ties it to the method that handles it.
 */
class _EventInit extends BlocEvent {}
class _EventChangeEditState extends BlocEvent {}
class _EventUpdatePatient extends BlocEvent {
  constructor(readonly details: PatientDetails) {
    super();
  }
}
class _EventChangePatientAge extends BlocEvent {}
class _EventChangePatientBirthday extends BlocEvent {}
class _EventChangePatient extends BlocEvent {}
class _EventBackPage extends BlocEvent {}
class _EventSaveEditInfo extends BlocEvent {}

const monthsOfYears = (years: number) => 12 * years;

/** Shows a patient's file, changes it, or makes a new one. */
export class PatientEditPageBloc extends WorkingStateBloc<State> {
  /** as it was before editing */
  private readonly clonePatient: Patient;
  protected readonly innerState: State;
  /**
   * The search for an existing file and the storing share this one request, so that isRunning can
   * hold back a second save as well as the back button.
   */
  private readonly saving = new SureRequest(this);

  constructor(readonly props: PatientEditOptions) {
    super();
    this.clonePatient = JsonMapper.copy(props.patient);
    this.innerState = new State(JsonMapper.copy(props.patient), initialRights(props.patient, props));
    // The first filter keeps news from loading a file during editing, and also for a new patient,
    // who is in editing from the start; that is why the id can be taken for granted. The second
    // one is needed because editing may begin while the file is loading, and the answer would then
    // write over what the user has typed.
    newsOf()
      .pipe(
        filter(() => !this.innerState.isEditing),
        latestOnly(() => CrmAgent.getPatientById(props.patient.id!)),
        filter(() => !this.innerState.isEditing),
      )
      .subscribe((stored) => {
        // Both copies take the stored details. If only patientInfo did, changes made elsewhere
        // would look like changes of this user.
        for (const patient of [this.clonePatient, this.innerState.patientInfo]) mergePresent(patient, stored);
        this.update();
      })
      .addToDisposableBag(this);
    // Comes last because the handler needs the fields that are set above.
    void this.dispatch(new _EventInit());
  }

  requestChangeEditState(): void {
    void this.dispatch(new _EventChangeEditState());
  }
  requestUpdatePatient(details: PatientDetails): void {
    void this.dispatch(new _EventUpdatePatient(details));
  }
  requestChangePatientAge(): Promise<void> {
    return this.dispatch(new _EventChangePatientAge());
  }
  requestChangePatientBirthday(): Promise<void> {
    return this.dispatch(new _EventChangePatientBirthday());
  }
  requestChangePatient(): Promise<void> {
    return this.dispatch(new _EventChangePatient());
  }
  requestBackPage(): Promise<void> {
    return this.dispatch(new _EventBackPage());
  }
  /** Ends when the patient is stored, or can't be. */
  requestSaveEditInfo(): Promise<void> {
    return this.dispatch(new _EventSaveEditInfo());
  }

  @actionEvent(_EventInit)
  protected async _mapEventInit(): Promise<void> {
    // Until this answers, the rows go by initialRights.
    this.innerState.rights = await loadRights(this.clonePatient, this.props);
    this.update();
  }

  @actionEvent(_EventChangeEditState)
  protected async _mapEventChangeEditState(): Promise<void> {
    // No handler sets this back; editing ends when the page closes.
    this.innerState.isEditing = true;
    this.update();
  }

  @actionEvent(_EventUpdatePatient)
  protected async _mapEventUpdatePatient({ details }: _EventUpdatePatient): Promise<void> {
    this.change(details);
  }

  private change(details: PatientDetails): void {
    const { innerState: state, clonePatient } = this;
    const { patientInfo: patient } = state;
    // Compares by identity: the same text again is dropped and doesn't mark the file as changed,
    // whereas a new object, such as an age, counts even if its content is equal.
    const changes = Object.entries(details).filter(([name, value]) => patient[name as keyof Patient] !== value);
    if (changes.length === 0) return;
    Object.assign(patient, Object.fromEntries(changes));
    state.hasChanged = true;
    // removes errors that were corrected; new ones are only shown with the next try
    const errors = errorsOf(patient, clonePatient);
    // Suppose only the name was wrong at the last try. If the user now shortens the mobile number
    // to 139, errorsOf reports mobile too, but mobile isn't among the old errors and is left out
    // until the next save.
    state.errors = Object.fromEntries(Object.entries(errors).filter(([name]) => name in state.errors));
    this.update();
  }

  @actionEvent(_EventChangePatientAge)
  protected async _mapEventChangePatientAge(): Promise<void> {
    const age = await AgePicker.show(this.innerState.patientInfo.age);
    // Age and birthday go into one change, so that they can't drift apart.
    if (age) this.change({ age, birthday: TimeUtils.formatDate(TimeUtils.age2birthday(age)) });
  }

  @actionEvent(_EventChangePatientBirthday)
  protected async _mapEventChangePatientBirthday(): Promise<void> {
    const { birthday } = this.innerState.patientInfo;
    // Without a readable birthday the picker starts from 480 months back, 40 years; the earliest
    // date is taken from 1440 months, 120 years.
    const initialDate = fromJsonToDate(birthday) || TimeUtils.getRecentMonthsFirstDay(monthsOfYears(40));
    const minDate = TimeUtils.getRecentMonthsFirstDay(monthsOfYears(120));
    const date = await TimePicker.show(initialDate, { minDate, maxDate: new Date() });
    if (date) this.change(detailsOfBirthday(date));
  }

  @actionEvent(_EventChangePatient)
  protected async _mapEventChangePatient(): Promise<void> {
    // The search gets the same options, but not the patient who is to be replaced.
    const { patient, ...view } = this.props;
    const search = latePage(() => import("./patient-search-page"), "PatientSearchPage", view);
    const chosen = await KIVNavigator.navigateToPage<Patient>(search);
    if (chosen) closePageOf(this, chosen, false);
  }

  override get hasUnsavedWork(): boolean {
    return this.innerState.hasChanged;
  }

  /** Only a new patient, since changes of a file belong to the file, and without details that nobody may save. */
  override get written(): Patient | undefined {
    const { isNew, hasChanged, patientInfo } = this.innerState;
    if (!isNew || !hasChanged) return undefined;
    // With a name and the mobile number 139, errorsOf has the key mobile, so the result keeps the
    // name and has undefined as mobile. The page's own patientInfo still holds 139, because the
    // changes go into a copy.
    const wrong = Object.keys(errorsOf(patientInfo, this.clonePatient)).map((name) => [name, undefined]);
    return Object.assign(JsonMapper.copy(patientInfo), Object.fromEntries(wrong));
  }

  @actionEvent(_EventBackPage)
  protected async _mapEventBackPage(): Promise<void> {
    // A running save closes the page itself with the stored patient, so the back button does
    // nothing meanwhile.
    if (this.saving.isRunning) return;
    if (this.hasUnsavedWork) {
      const answer = await showQueryDialog("放弃修改？", "患者资料的修改还没有保存", "放弃");
      // Whatever isn't a clear yes keeps the page and the changes.
      if (answer !== DialogIndex.positive) return;
    }
    closePageOf(this);
  }

  @actionEvent(_EventSaveEditInfo)
  protected async _mapEventSaveEditInfo(): Promise<void> {
    const { innerState: state, clonePatient } = this;
    if (!state.canSave || this.saving.isRunning) return;
    // Set before the check, so that a try without errors also clears those of the last one.
    state.errors = errorsOf(state.patientInfo, clonePatient);
    this.update();
    if (Object.keys(state.errors).length > 0) return;
    try {
      // after a lost reply, the file may be the one that was just made
      const mayBeKnown = state.isNew && !this.saving.isUnsure;
      const known = mayBeKnown && (await this.saving.run("正在保存", () => findFile(state.patientInfo)));
      if (known) {
        if (!this.saving.isAwaited) return;
        const text = `${known.name}已建档，档案号${known.sn ?? ""}`;
        // Accepting closes the page with the existing file, and what was entered here isn't
        // stored. Otherwise the page stays with the entries, and the next save asks again if the
        // file is still found.
        if ((await showQueryDialog("已有患者档案", text, "使用档案", "返回")) === DialogIndex.positive)
          closePageOf(this, known);
        return;
      }
      const stored = await keepPatient(this.saving, state.patientInfo, clonePatient);
      // Without a stored patient the page stays open with its entries.
      if (stored) closePageOf(this, stored);
    } catch (error) {
      // A refusal, such as a file number that is taken, ends up here. The page stays open so that
      // the user can correct the details.
      void Toast.show(errorSummary(error), { warning: true });
    }
  }
}
