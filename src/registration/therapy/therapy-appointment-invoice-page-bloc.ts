import { errorSummary } from "@/base-business/error-text";
import { DialogIndex, showConfirmDialog, showQueryDialog } from "@/base-ui/dialog/confirm-dialog";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { OneRequest } from "@/base-ui/toast/one-request";
import { Toast } from "@/base-ui/toast/toast";
import { BaseLoadingState } from "@/bloc/base-loading-state";
import { actionEvent, Bloc, BlocEvent, type EventHandler } from "@/bloc/bloc";
import { TimeUtils } from "@/common-base-module/time-utils";
import type { Patient } from "@/data/patient/patient";
import { isOn } from "@/data/settings/switches";
import { OutpatientAgent } from "@/outpatient/data/outpatient-agent";
import { ClinicAgent } from "@/user-center/clinic-agent";
import type { EmployeesMeConfig } from "@/user-center/employees-me-config";
import type { ChosenPlace } from "../board/board-columns";
import { DentistryAgent } from "../data/dentistry-agent";
import { RegistrationStatusV2, RegistrationType } from "../data/registration-codes";
import { DentistryRemarkInputPage } from "../sheet/dentistry-remark-input-page";
import { book, FreeCells } from "./free-cells";
import { TherapyAppointmentAgent } from "./therapy-appointment-agent";
import { TherapyAppointmentDoctorListPage } from "./therapy-appointment-doctor-list-page";
import { TherapyStatus } from "./therapy-codes";
import { TherapyAppointmentRegistration, TherapyAppointmentSheet } from "./therapy-records";

export interface AppointmentSheetOptions {
  /** Without one a new appointment is made. */
  id?: string | undefined;
  /** what was chosen on the board for a new one */
  place?: ChosenPlace | undefined;
}

/** What an appointment can't do without. */
export enum RequiredField {
  patient = "patient",
  time = "time",
}

export class State extends BaseLoadingState {
  override loading = true;
  detail = new TherapyAppointmentSheet();
  employeesMeConfig?: EmployeesMeConfig | undefined;
  diagnoseCount?: number | undefined;
  hasChange = false;
  /** What is missing is marked. */
  showErrorHint = false;

  clone(): State {
    return Object.assign(new State(), this);
  }

  get therapyRegistration(): TherapyAppointmentRegistration {
    this.detail.therapyRegistration ??= new TherapyAppointmentRegistration();
    return this.detail.therapyRegistration;
  }

  get isCreate(): boolean {
    return !this.detail.id;
  }

  get canSeePatientPhone(): boolean {
    return isOn(this.employeesMeConfig?.employeeDataPermission?.registration?.isCanSeePatientMobile);
  }

  get isCanCanceled(): boolean {
    const canModify = isOn(this.employeesMeConfig?.employeeDataPermission?.registration?.isCanSeeModifyRegistration);
    return canModify && this.therapyRegistration.status !== TherapyStatus.canceled;
  }

  /** On the day itself. */
  get isCanSignIn(): boolean {
    const { status, reserveDate } = this.therapyRegistration;
    return status === TherapyStatus.waitingSignIn && !!reserveDate && TimeUtils.isToday(reserveDate);
  }

  get missingFields(): RequiredField[] {
    return [
      ...(this.detail.patient?.name ? [] : [RequiredField.patient]),
      ...(this.therapyRegistration.orderNos?.length ? [] : [RequiredField.time]),
    ];
  }
}

/** Published when the page is to scroll to the view named `focusKey`. */
export class ScrollToErrorViewState extends State {
  focusKey = "";

  static fromState(state: State, focusKey: string): ScrollToErrorViewState {
    return Object.assign(new ScrollToErrorViewState(), state, { focusKey });
  }
}

class _EventInit extends BlocEvent {}
class _EventModifyAppointmentPatient extends BlocEvent {
  constructor(readonly patient: Patient) {
    super();
  }
}
class _EventModifyAppointmentTime extends BlocEvent {}
class _EventModifyRemark extends BlocEvent {}
class _EventFinishTherapyAppointment extends BlocEvent {}
class _EventCancelPatientAppointment extends BlocEvent {}
class _EventSignInAppointment extends BlocEvent {}
class _EventBack extends BlocEvent {}

/** Books a patient with a therapist, or shows an appointment and what becomes of it. */
export class TherapyAppointmentInvoicePageBloc extends Bloc<State> {
  private readonly innerState = new State();
  private readonly slowStep = new OneRequest();

  constructor(private readonly options: AppointmentSheetOptions) {
    super();
    this.requestLoad();
  }

  override initialState(): State {
    return this.innerState.clone();
  }
  override createEventHandlers(): Map<any, EventHandler<State>> {
    return new Map();
  }

  requestLoad(): void {
    void this.dispatch(new _EventInit());
  }
  requestModifyAppointmentPatient(patient: Patient): void {
    void this.dispatch(new _EventModifyAppointmentPatient(patient));
  }
  /** With whom, and when. */
  requestModifyAppointmentTime(): void {
    void this.dispatch(new _EventModifyAppointmentTime());
  }
  requestModifyRemark(): void {
    void this.dispatch(new _EventModifyRemark());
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
    const { id, place } = this.options;
    innerState.startLoading();
    this.publish();
    try {
      const [detail, employeesMeConfig] = await Promise.all([
        id ? TherapyAppointmentAgent.getTherapyDetail(id) : new TherapyAppointmentSheet(),
        ClinicAgent.getEmployeesMeConfig(true).catchIgnore(),
      ]);
      Object.assign(innerState, { detail, employeesMeConfig });
      if (place?.doctorId && !id) await this.take(place);
      innerState.stopLoading();
      void this.countVisits();
    } catch (error) {
      innerState.setLoadingError(error);
    }
    this.publish();
  }

  /** The shortest therapy at the chosen time, if it fits there; else the time has yet to be chosen. */
  private async take({ doctorId, reserveDate, reserveTime }: ChosenPlace): Promise<void> {
    const day = await TherapyAppointmentAgent.getDesignatedTherapyDoctorShiftsList(doctorId!, reserveDate);
    const cells = new FreeCells(day);
    const { start = "" } = reserveTime ?? {};
    const first = day.shiftCells?.find(
      ({ reserveStart = "", reserveEnd = "" }) => reserveStart <= start && start < reserveEnd,
    );
    const isFree = first && cells.canStartAt(first, cells.shortest);
    book(this.innerState.therapyRegistration, day, isFree ? cells.takenFrom(first, cells.shortest) : []);
  }

  private async countVisits(): Promise<void> {
    const { innerState } = this;
    const patientId = innerState.detail.patient?.id;
    innerState.diagnoseCount = undefined;
    if (!patientId) return;
    const visits = await OutpatientAgent.getOutpatientHistoryList(patientId, 0, 1).catchIgnore();
    if (innerState.detail.patient?.id !== patientId) return;
    innerState.diagnoseCount = visits?.totalCount;
    this.publish();
  }

  @actionEvent(_EventModifyAppointmentPatient)
  protected async _mapEventModifyAppointmentPatient({ patient }: _EventModifyAppointmentPatient): Promise<void> {
    this.innerState.detail.patient = patient;
    // the file of a patient who is booked already is stored by itself
    if (this.innerState.isCreate) this.innerState.hasChange = true;
    void this.countVisits();
    this.publish();
  }

  @actionEvent(_EventModifyAppointmentTime)
  protected async _mapEventModifyAppointmentTime(): Promise<void> {
    const { innerState } = this;
    const chosen = await TherapyAppointmentDoctorListPage.showTherapy(innerState.therapyRegistration);
    if (!chosen) return;
    innerState.detail.therapyRegistration = chosen;
    innerState.hasChange = true;
    this.publish();
  }

  @actionEvent(_EventModifyRemark)
  protected async _mapEventModifyRemark(): Promise<void> {
    const { therapyRegistration } = this.innerState;
    const registrationType = RegistrationType.therapyAppointment;
    const remark = await DentistryRemarkInputPage.show({ remark: therapyRegistration.remark, registrationType });
    if (remark === undefined) return;
    therapyRegistration.remark = remark;
    this.innerState.hasChange = true;
    this.publish();
  }

  @actionEvent(_EventFinishTherapyAppointment)
  protected async _mapEventFinishTherapyAppointment(): Promise<void> {
    const { innerState } = this;
    if (this.slowStep.isRunning || !innerState.isCreate) return;
    const [missing] = innerState.missingFields;
    if (missing) {
      innerState.showErrorHint = true;
      this.emitState(ScrollToErrorViewState.fromState(innerState, missing));
      return;
    }
    const { doctorId, reserveDate, orderNos, remark } = innerState.therapyRegistration;
    const saved = await this.step("正在保存", () =>
      TherapyAppointmentAgent.createTherapySheet({
        ...{ patient: innerState.detail.patient!, doctorId: doctorId!, reserveDate: reserveDate! },
        ...{ orderNos: orderNos!, remark },
      }),
    );
    if (!saved) return;
    Object.assign(innerState, { detail: saved, hasChange: false });
    KIVNavigator.pop(saved);
    void Toast.show("预约成功", { success: true });
  }

  @actionEvent(_EventCancelPatientAppointment)
  protected async _mapEventCancelPatientAppointment(): Promise<void> {
    const name = this.innerState.detail.patient?.name ?? "患者";
    const answer = await showQueryDialog("确认退号？", `退号后${name}需要重新预约`, "退号");
    if (answer !== DialogIndex.positive) return;
    await this.change("已退号", (id) => DentistryAgent.putManageRegistrationStatus(id, RegistrationStatusV2.canceled));
  }

  @actionEvent(_EventSignInAppointment)
  protected async _mapEventAppointmentSignIn(): Promise<void> {
    await this.change("已签到", (id) => DentistryAgent.completeSignInRegistration(id));
  }

  private async change(done: string, call: (id: string) => Promise<unknown>): Promise<void> {
    const id = this.innerState.detail.id!;
    const detail = await this.step("正在提交", async () => {
      await call(id);
      return TherapyAppointmentAgent.getTherapyDetail(id);
    });
    if (!detail) return;
    this.innerState.detail = detail;
    this.publish();
    void Toast.show(done, { success: true });
  }

  @actionEvent(_EventBack)
  protected async _mapEventBack(): Promise<void> {
    if (this.innerState.hasChange) {
      const answer = await showQueryDialog("确认退出编辑吗？", "你的修改内容还未保存，确定要离开 ？", "离开");
      if (answer !== DialogIndex.positive) return;
    }
    KIVNavigator.pop();
  }

  /** Answers nothing when the service refuses: the user knows why. */
  private async step<T>(message: string, call: () => Promise<T>): Promise<T | undefined> {
    try {
      return await this.slowStep.run(message, call);
    } catch (error) {
      if (!this.isDisposed) await showConfirmDialog("操作失败", errorSummary(error));
      return undefined;
    }
  }

  private publish(): void {
    this.emitState(this.innerState.clone());
  }
}
