/*
 * Collects the details that identify a patient and the person who fetches the medicine, and closes
 * the page with both. Requests become events, whose handlers change innerState in place and then
 * call update. The state keeps the patient twice, as stored and as an edited copy; the difference
 * decides whether confirming has to store anything. Access rights begin with a first value and are
 * replaced once the loaded ones arrive. Confirming runs in a fixed order: check both people, store
 * the patient, then close.
 */
import { errorSummary } from "@/base-business/error-text";
import { DialogIndex, showQueryDialog } from "@/base-ui/dialog/confirm-dialog";
import { closePageOf } from "@/base-ui/navigator/close-page-of";
import { AgePicker } from "@/base-ui/pickers/age-picker";
import { SureRequest } from "@/base-ui/toast/sure-request";
import { Toast } from "@/base-ui/toast/toast";
import { actionEvent, BlocEvent } from "@/bloc/bloc";
import { DeferredUpdateBloc } from "@/bloc/working-state-bloc";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { TimeUtils } from "@/common-base-module/time-utils";
import { HistoryPermissionModuleType } from "@/data/clinical-codes";
import { Patient } from "@/data/patient/patient";
import { UpdatePatientByIdReq } from "@/data/patient/patient-agent";
import { keepPatient } from "@/outpatient/patient-edit/keep-patient";
import { CrmAgent } from "@/patients/data/crm-agent";
import { initialRights, loadRights } from "../patient-edit/patient-rights";
import { errorsOf, type PatientDetails, type PatientErrors } from "../patient-edit/patient-rules";
import { PatientSearchPage } from "../patient-edit/patient-search-page";

export interface NarcoticInfoOptions {
  patientInfo: Patient | undefined;
  /** the person who was named before */
  agentInfo?: Patient | undefined;
  /** true by default */
  canChangePatient?: boolean;
}

/** Who takes a controlled medicine, and who fetches it. */
export interface NarcoticInfo {
  patientInfo: Patient;
  agentInfo: Patient;
}

export type Person = keyof NarcoticInfo;

export interface RequiredErrors extends PatientErrors {
  sex?: string;
  age?: string;
}

const view = { type: HistoryPermissionModuleType.outpatient };

/** A prescription must identify both people. For the patient it also needs sex and age. */
function missingOrWrong(person: Person, patient: Patient, before: Patient): RequiredErrors {
  // Errors for wrong values come from the shared rules, which also get the earlier record. The
  // lines below add what those rules needn't demand: that the details are there at all.
  const errors: RequiredErrors = errorsOf(patient, before);
  if (!patient.idCard) errors.idCard = "请输入身份证号码";
  // Sex and age are asked of the patient alone, so the agent is done here.
  if (person === "agentInfo") return errors;
  if (!patient.sex) errors.sex = "请选择性别";
  if (!patient.age) errors.age = "请选择年龄";
  return errors;
}

export class State implements NarcoticInfo {
  patientInfo: Patient;
  agentInfo = new Patient();
  /** the patient's file as it is stored */
  oldPatientInfo: Patient;
  rights;
  /** Whether missing details are marked. This begins when the doctor first tries to confirm. */
  showErrorHint = false;
  /**
   * Set by edited details and by choosing another patient; it decides whether leaving asks first.
   */
  hasChanged = false;

  constructor(patient: Patient) {
    this.oldPatientInfo = patient;
    // Edits go into a copy. The given record stays as it was, both for the caller and for the
    // comparison when saving.
    this.patientInfo = JsonMapper.copy(patient);
    this.patientInfo.name = patient.name?.trim();
    this.rights = initialRights(patient, view);
  }

  errorsOf(person: Person): RequiredErrors {
    // No stored file is kept for the agent, so an empty patient stands in for the earlier record.
    const before = person === "patientInfo" ? this.oldPatientInfo : new Patient();
    return missingOrWrong(person, this[person], before);
  }

  clone(): State {
    // The constructor's fresh copy is overwritten again by assign, so the clone shares its patient
    // objects with this state. Details that are changed in place show in both.
    return Object.assign(new State(this.oldPatientInfo), this);
  }
}

class _EventInit extends BlocEvent {}
class _EventModifyPatient extends BlocEvent {}
class _EventConfirm extends BlocEvent {}
class _EventBackPage extends BlocEvent {}
class _EventChangeDetails extends BlocEvent {
  constructor(
    readonly person: Person,
    readonly details: PatientDetails,
  ) {
    super();
  }
}
class _EventChangePatientAge extends BlocEvent {
  constructor(readonly person: Person) {
    super();
  }
}

/** Completes what a prescription of controlled medicines must say of the patient, and of whoever fetches them. */
export class JingMaPrescriptionRequiredPageBloc extends DeferredUpdateBloc<State> {
  protected readonly innerState: State;
  private readonly slowStep = new SureRequest(this);

  constructor({ patientInfo = new Patient(), agentInfo }: NarcoticInfoOptions) {
    super();
    this.innerState = new State(patientInfo);
    // Copied, so that the person named before stays unchanged if the page is left.
    if (agentInfo) this.innerState.agentInfo = JsonMapper.copy(agentInfo);
    // Comes last, because the handler reads innerState.
    void this.dispatch(new _EventInit());
  }

  requestChangeDetails(person: Person, details: PatientDetails): void {
    void this.dispatch(new _EventChangeDetails(person, details));
  }
  requestChangePatientAge(person: Person): void {
    void this.dispatch(new _EventChangePatientAge(person));
  }
  /** Chooses another patient. */
  requestModifyPatient(): void {
    void this.dispatch(new _EventModifyPatient());
  }
  /**
   * Unlike the other requests it hands out the promise, so a caller can wait until the
   * confirmation is through.
   */
  requestConfirm(): Promise<void> {
    return this.dispatch(new _EventConfirm());
  }
  requestBackPage(): void {
    void this.dispatch(new _EventBackPage());
  }

  @actionEvent(_EventInit)
  protected async _mapEventInit(): Promise<void> {
    await this.loadRights();
    this.update();
  }

  private async loadRights(): Promise<void> {
    const { oldPatientInfo } = this.innerState;
    const rights = await loadRights(oldPatientInfo, view).catchIgnore();
    // A failed request leaves the first rights in place. If another patient was chosen meanwhile,
    // the stored file is a different object, and the late answer for the former patient is
    // dropped.
    if (rights && oldPatientInfo === this.innerState.oldPatientInfo) this.innerState.rights = rights;
  }

  @actionEvent(_EventChangeDetails)
  protected _mapEventChangeDetails({ person, details }: _EventChangeDetails): void {
    // Merges the given fields into the person; those that aren't named keep their values.
    Object.assign(this.innerState[person], details);
    this.innerState.hasChanged = true;
    this.update();
  }

  @actionEvent(_EventChangePatientAge)
  protected async _mapChangePatientAge({ person }: _EventChangePatientAge): Promise<void> {
    const age = await AgePicker.show(this.innerState[person].age);
    if (!age) return;
    // Sent as a change of details, so that it counts as unsaved work. The birthday is reckoned
    // from the age to keep the two in step.
    this.requestChangeDetails(person, { age, birthday: TimeUtils.formatDate(TimeUtils.age2birthday(age)) });
  }

  @actionEvent(_EventModifyPatient)
  protected async _mapEventModifyPatient(): Promise<void> {
    const chosen = await PatientSearchPage.show(view);
    if (!chosen) return;
    const { id } = chosen;
    try {
      // A patient with an id is loaded from the service; one without is taken as the search gave
      // it.
      const patient = id ? await this.slowStep.run("正在加载", () => CrmAgent.getPatientById(id)) : chosen;
      if (!patient) return;
      // A new State serves to prepare the copy, the trimmed name and the first rights. Just these
      // are taken over, so the agent and the marking of errors stay.
      const { patientInfo, oldPatientInfo, rights } = new State(patient);
      Object.assign(this.innerState, { patientInfo, oldPatientInfo, rights, hasChanged: true });
      // Must follow the assignment, since it loads the rights for the oldPatientInfo that is in
      // the state.
      await this.loadRights();
      this.update();
    } catch (error) {
      void Toast.show(errorSummary(error), { warning: true });
    }
  }

  override get hasUnsavedWork(): boolean {
    return this.innerState.hasChanged;
  }

  @actionEvent(_EventBackPage)
  protected async _mapEventBackPage(): Promise<void> {
    // Going back is ignored while a file is being loaded or another slow step runs.
    if (this.slowStep.isRunning) return;
    if (this.hasUnsavedWork) {
      const answer = await showQueryDialog("放弃填写？", "填写的资料还没有保存", "放弃");
      if (answer !== DialogIndex.positive) return;
    }
    // Closes without an answer, which tells leaving from confirming.
    closePageOf(this);
  }

  @actionEvent(_EventConfirm)
  protected async _mapEventConfirm(): Promise<void> {
    const { innerState } = this;
    const people: Person[] = ["patientInfo", "agentInfo"];
    // Reckoned anew at each attempt, so the marks also go away once both people are complete.
    innerState.showErrorHint = people.some((person) => Object.keys(innerState.errorsOf(person)).length > 0);
    // Must come before the return, or the marks wouldn't be shown.
    this.update();
    if (innerState.showErrorHint) return;
    try {
      const patientInfo = await this.savePatient();
      // Without a stored patient the page stays open with all that was typed.
      if (patientInfo) closePageOf(this, { patientInfo, agentInfo: innerState.agentInfo } satisfies NarcoticInfo);
    } catch (error) {
      void Toast.show(errorSummary(error), { warning: true });
    }
  }

  /** Stores changed details of the patient. Answers with the stored file. */
  private async savePatient(): Promise<Patient | undefined> {
    const { patientInfo: patient, oldPatientInfo } = this.innerState;
    const details = (of: Patient) => JSON.stringify(UpdatePatientByIdReq.of(of, oldPatientInfo));
    // Both sides are put in the form of an update request against the same stored file, so equal
    // texts mean that there is nothing to store. A patient without an id skips this shortcut and
    // goes on to keepPatient even when unchanged.
    if (patient.id && details(patient) === details(oldPatientInfo)) return patient;
    return keepPatient(this.slowStep, patient, oldPatientInfo);
  }
}
