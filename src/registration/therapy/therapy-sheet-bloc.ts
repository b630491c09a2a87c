import { filter } from "rxjs";
import { errorSummary } from "@/base-business/error-text";
import { DialogIndex, showConfirmDialog, showQueryDialog } from "@/base-ui/dialog/confirm-dialog";
import { closePageOf } from "@/base-ui/navigator/close-page-of";
import { SureRequest } from "@/base-ui/toast/sure-request";
import { Toast } from "@/base-ui/toast/toast";
import { BaseLoadingState } from "@/bloc/base-loading-state";
import { actionEvent, BlocEvent } from "@/bloc/bloc";
import { latestOnly } from "@/bloc/latest-only";
import { newsOf } from "@/bloc/page-news";
import { WorkingStateBloc } from "@/bloc/working-state-bloc";
import type { Patient } from "@/data/patient/patient";
import { isOn } from "@/data/settings/switches";
import { OutpatientAgent } from "@/outpatient/data/outpatient-agent";
import { ClinicAgent } from "@/user-center/clinic-agent";
import type { EmployeesMeConfig } from "@/user-center/employees-me-config";
import type { RegAndTherapyConfig } from "@/user-center/reg-and-therapy-config";
import { DentistryAgent } from "../data/dentistry-agent";
import { registrationChanges } from "../data/registration-changes";
import { RegistrationStatusV2, RegistrationTabType } from "../data/registration-codes";
import { signInQuestion } from "../data/time-texts";
import { findBooking, type WantedBooking } from "../sheet/find-booking";

/** The required fields of an appointment. */
export enum RequiredField {
  patient = "patient",
  time = "time",
}

export abstract class TherapySheetState extends BaseLoadingState {
  override loading = true;
  abstract detail: { id?: string; patient?: Patient };
  employeesMeConfig?: EmployeesMeConfig | undefined;
  regAndTherapyConfig?: RegAndTherapyConfig | undefined;
  diagnoseCount?: number | undefined;
  hasChange = false;
  /** Whether the patient has asked for it in a chat. Then saving agrees to it. */
  isRequest = false;
  /** Whether missing fields are marked. */
  showErrorHint = false;
  /** The field to which the page scrolls. It is only set in one published state. */
  focusKey?: RequiredField;

  abstract clone(): this;
  abstract get booking(): WantedBooking;
  abstract get hasTime(): boolean;
  abstract get isWithdrawn(): boolean;
  abstract get isCanSignIn(): boolean;

  get isCreate(): boolean {
    return !this.detail.id;
  }

  private get permissions() {
    return this.employeesMeConfig?.employeeDataPermission?.registration;
  }
  get canViewDiagnoseHistory(): boolean {
    return isOn(this.permissions?.medicalHistory);
  }
  get canSeePatientPhone(): boolean {
    return isOn(this.permissions?.isCanSeePatientMobile);
  }
  get canModifyRegistration(): boolean {
    return isOn(this.permissions?.isCanSeeModifyRegistration);
  }
  get canWithdraw(): boolean {
    return !this.isCreate && !this.isRequest && this.canModifyRegistration && !this.isWithdrawn;
  }

  get missingFields(): RequiredField[] {
    return [
      ...(this.detail.patient?.name ? [] : [RequiredField.patient]),
      ...(this.hasTime ? [] : [RequiredField.time]),
    ];
  }
}

class _EventInit extends BlocEvent {}
class _EventModifyAppointmentPatient extends BlocEvent {
  constructor(readonly patient: Patient) {
    super();
  }
}
class _EventFinishTherapyAppointment extends BlocEvent {}
class _EventCancelPatientAppointment extends BlocEvent {}
class _EventSignInAppointment extends BlocEvent {}
class _EventBack extends BlocEvent {}

/** The base for therapy appointments, for both ways of booking. */
export abstract class TherapySheetBloc<State extends TherapySheetState> extends WorkingStateBloc<State> {
  private readonly slowStep = new SureRequest(this);
  /** the name of the action that cancels an appointment */
  abstract readonly withdrawal: string;

  constructor(protected readonly innerState: State) {
    super();
    newsOf(registrationChanges)
      .pipe(
        filter(() => this.isFollowing),
        latestOnly(() => this.read(innerState.detail.id!)),
        // while a step runs, its own answer counts
        filter(() => this.isFollowing),
      )
      .subscribe((stored) => {
        this.takeNews(stored);
        void this.countVisits();
      })
      .addToDisposableBag(this);
  }

  private get isFollowing(): boolean {
    const { isCreate, loading } = this.innerState;
    return !isCreate && !loading && !this.slowStep.isRunning && !this.isClosed;
  }

  /** Loads everything that the sheet shows into the state. */
  protected abstract load(): Promise<void>;
  protected abstract fetchDetail(id: string): Promise<State["detail"]>;
  /** Only reads the appointment, to see what colleagues have changed. */
  protected read(id: string): Promise<State["detail"]> {
    return this.fetchDetail(id);
  }
  /** Shows what they have changed. Answers false if the user's edits can't stand any more. */
  protected takeNews(stored: State["detail"]): boolean {
    this.innerState.detail = stored;
    this.update();
    return true;
  }
  /** Saves the sheet. Only called if it is complete. */
  protected abstract save(): Promise<State["detail"]>;

  override initialState(): State {
    return this.innerState.clone();
  }

  requestLoad(): void {
    void this.dispatch(new _EventInit());
  }
  /** Changes the patient. An existing appointment keeps the patient, and only the details change. */
  requestUpdatePatientInfo(patient: Patient): void {
    void this.dispatch(new _EventModifyAppointmentPatient(patient));
  }
  requestFinishTherapyAppointment(): void {
    void this.dispatch(new _EventFinishTherapyAppointment());
  }
  requestCancelPatientAppointment(): void {
    void this.dispatch(new _EventCancelPatientAppointment());
  }
  requestSignInAppointment(): void {
    void this.dispatch(new _EventSignInAppointment());
  }
  requestBack(): void {
    void this.dispatch(new _EventBack());
  }

  @actionEvent(_EventInit)
  protected async _mapEventInit(): Promise<void> {
    const { innerState } = this;
    innerState.startLoading();
    this.update();
    try {
      const [employeesMeConfig, regAndTherapyConfig] = await Promise.all([
        ClinicAgent.getEmployeesMeConfig(true).catchIgnore(),
        ClinicAgent.getRegAndTherapyConfig().catchIgnore(),
        this.load(),
      ]);
      Object.assign(innerState, { employeesMeConfig, regAndTherapyConfig });
      innerState.stopLoading();
      void this.countVisits();
    } catch (error) {
      innerState.setLoadingError(error);
    }
    this.update();
  }

  private async countVisits(): Promise<void> {
    const { innerState } = this;
    const patientId = innerState.detail.patient?.id;
    innerState.diagnoseCount = undefined;
    if (!patientId || !innerState.canViewDiagnoseHistory) return;
    const visits = await OutpatientAgent.getOutpatientHistoryList(patientId, 0, 1).catchIgnore();
    if (innerState.detail.patient?.id !== patientId) return;
    innerState.diagnoseCount = visits?.totalCount;
    this.update();
  }

  @actionEvent(_EventModifyAppointmentPatient)
  protected async _mapEventModifyAppointmentPatient({ patient }: _EventModifyAppointmentPatient): Promise<void> {
    this.innerState.detail.patient = patient;
    // an existing appointment isn't changed, because the patient's file is already saved
    if (this.innerState.isCreate) this.innerState.hasChange = true;
    void this.countVisits();
    this.update();
  }

  @actionEvent(_EventFinishTherapyAppointment)
  protected async _mapEventFinishTherapyAppointment(): Promise<void> {
    const { isCreate, hasChange, isRequest, detail } = this.innerState;
    if (this.slowStep.isRunning || this.isClosed) return;
    if (!isCreate && !isRequest && !hasChange) return this.close(detail);
    this.isStoring = true;
    const isStored = await this.store().finally(() => {
      this.isStoring = false;
    });
    if (!isStored) return;
    this.close(this.innerState.detail);
    void Toast.show(isCreate || this.innerState.isRequest ? "预约成功" : "保存成功", { success: true });
  }

  private isStoring = false;

  private async store(): Promise<boolean> {
    const { innerState } = this;
    const [focusKey] = innerState.missingFields;
    if (focusKey) {
      innerState.showErrorHint = true;
      this.emitState(Object.assign(innerState.clone(), { focusKey }));
      return false;
    }
    if (!innerState.isCreate && !(await this.mayStore())) return false;
    const detail = await (innerState.isCreate ? this.create() : this.step("正在保存", () => this.save()));
    if (detail) Object.assign(innerState, { detail, hasChange: false });
    else if (!innerState.isCreate) {
      // the change may have been saved, so compare the next try with what the service has
      const stored = await this.read(innerState.detail.id!).catchIgnore();
      if (stored) this.takeNews(stored);
    }
    return !!detail;
  }

  /** Whether to save. Asks first if that would overwrite somebody else's change. */
  protected async mayStore(): Promise<boolean> {
    return true;
  }

  private create(): Promise<State["detail"] | undefined> {
    const { innerState } = this;
    this.sentAt ??= new Date();
    const since = this.sentAt;
    const lookUp = async () => {
      const wanted = { ...innerState.booking, patient: innerState.detail.patient };
      const found = await findBooking(RegistrationTabType.appointment, wanted, since);
      if (found) registrationChanges.next(undefined);
      return found && this.fetchDetail(found.id!);
    };
    // the reply may be empty although the appointment was saved
    const write = async () => (await this.save()) ?? innerState.detail;
    return this.telling(() => this.slowStep.once("正在保存", write, lookUp));
  }

  /** when this appointment was first sent */
  private sentAt: Date | undefined;

  @actionEvent(_EventCancelPatientAppointment)
  protected async _mapEventCancelPatientAppointment(): Promise<void> {
    const { withdrawal } = this;
    const name = this.innerState.detail.patient?.name ?? "患者";
    const answer = await showQueryDialog(
      `确认${withdrawal}？`,
      `${withdrawal}后${name}需要重新预约`,
      withdrawal,
      "返回",
    );
    if (answer !== DialogIndex.positive) return;
    const { canceled } = RegistrationStatusV2;
    await this.change(`已${withdrawal}`, (id) => DentistryAgent.putManageRegistrationStatus(id, canceled));
  }

  /** Signs the patient in. Unsaved changes are saved first. */
  @actionEvent(_EventSignInAppointment)
  protected async _mapEventAppointmentSignIn(): Promise<void> {
    const question = signInQuestion(this.innerState.booking.reserveDate);
    if (question && (await showQueryDialog(...question)) !== DialogIndex.positive) return;
    if (this.innerState.hasChange && !(await this.store())) return;
    await this.change("已签到", (id) => DentistryAgent.completeSignInRegistration(id));
  }

  private async change(done: string, call: (id: string) => Promise<unknown>): Promise<void> {
    const id = this.innerState.detail.id!;
    const isDone = !!(await this.step("正在提交", () => call(id).then(() => true)));
    // also after a failure, because the step may have worked although its reply was lost
    const isCurrent = isDone || !this.innerState.hasChange;
    const detail = isCurrent ? await this.fetchDetail(id).catchIgnore() : undefined;
    if (detail) Object.assign(this.innerState, { detail, hasChange: false });
    this.update();
    if (isDone) void Toast.show(done, { success: true });
  }

  override get hasUnsavedWork(): boolean {
    return this.innerState.hasChange;
  }

  @actionEvent(_EventBack)
  protected async _mapEventBack(): Promise<void> {
    if (this.isStoring) return;
    if (this.hasUnsavedWork) {
      const answer = await showQueryDialog("确认退出编辑吗？", "你的修改内容还未保存，确定要离开 ？", "离开");
      if (answer !== DialogIndex.positive) return;
    }
    this.close();
  }

  /** Whether the page is closing; taps during that time are ignored. */
  private isClosed = false;

  private close(result?: State["detail"]): void {
    this.isClosed = true;
    closePageOf(this, result);
  }

  /** Runs a request. If it fails, tells the user why and answers undefined. */
  protected step<T>(message: string, call: () => Promise<T>): Promise<T | undefined> {
    return this.telling(() => this.slowStep.run(message, call));
  }

  /** The same for what a dialog needs before it opens. */
  protected lookUp<T>(message: string, call: () => Promise<T>): Promise<T | undefined> {
    return this.telling(() => this.slowStep.load(message, call));
  }

  private async telling<T>(step: () => Promise<T | undefined>): Promise<T | undefined> {
    try {
      return await step();
    } catch (error) {
      if (!this.isDisposed) await showConfirmDialog("操作失败", errorSummary(error));
      return undefined;
    }
  }

  protected changed(): void {
    this.innerState.hasChange = true;
    this.update();
  }
}
