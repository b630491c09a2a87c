import { BaseLoadingState } from "@/bloc/base-loading-state";
import { ChargeStatus } from "@/charge/data/charge-codes";
import type { ChargeConfig } from "@/charge/data/charge-config";
import { TimeUtils } from "@/common-base-module/time-utils";
import type { Patient } from "@/data/patient/patient";
import type { DataPermission } from "@/data/settings/data-permission";
import { isOn } from "@/data/settings/switches";
import type { EmployeesMeConfig } from "@/user-center/employees-me-config";
import type { RegAndTherapyConfig } from "@/user-center/reg-and-therapy-config";
import { userCenter } from "@/user-center/user-center";
import type { DentistryConfig } from "../data/dentistry-config";
import type { DepartmentDoctors, Doctor } from "../data/doctor-list";
import type { RegistrationDoctorEnableCategories, RegistrationFeeRule } from "../data/fee-records";
import {
  DEFAULT_DOCTOR_ID,
  NO_DOCTOR_NAME,
  PayStatusV2,
  RegistrationDiffForRevisitedType,
  type RegistrationInvoiceType,
  type RegistrationPageSourceType,
  RegistrationStatusV2,
} from "../data/registration-codes";
import { RegistrationDetail, RegistrationFormItem } from "../data/registration-records";
import type { GetOutpatientRevisitStatusRsp } from "../data/registration-replies";
import type { RegistrationPay } from "../data/registration-requests";
import { feeRulesFor } from "./sheet-fee";
import { timePeriodText } from "./time-texts";

export interface RegistrationSheetOptions {
  /** absent for a new registration */
  id?: string | undefined;
  doctorId?: string | undefined;
  /** `dialog`: only shows the registration */
  type?: RegistrationInvoiceType | undefined;
  /** of a new one */
  patient?: Patient | undefined;
  departmentId?: string | undefined;
  source?: RegistrationPageSourceType | undefined;
  /** the free place that was chosen before: an appointment then */
  place?: Partial<RegistrationFormItem> | undefined;
  /** the doctors among whom the next visit can be booked */
  assistantList?: string[] | undefined;
}

/** What must be filled in, by the names of its rows. */
export enum RequiredField {
  patient = "registration_patient",
  department = "registration_department",
  doctor = "registration_doctor",
  time = "registration_time",
}

const { diagnosed, continueDiagnose, refunded } = RegistrationStatusV2;

/** What the sheet of a registration shows. Handlers change it in place and publish copies. */
export class State extends BaseLoadingState {
  override loading = true;
  detail = new RegistrationDetail();
  /** edited here, and not yet known to the service */
  hasChange = false;
  /** What is missing is marked. */
  showErrorHint = false;
  /** The doctor has no free place on that day. */
  showStopDiagnose = false;
  /** the fee as last calculated; nothing before */
  pay: RegistrationPay = {};
  diagnoseCount?: number | undefined;
  /** Somebody else works on the visit. */
  lockHint = "";

  /** the line as the service has it */
  savedLine?: RegistrationFormItem | undefined;

  departments: DepartmentDoctors[] = [];
  doctorRegistrationCategories?: RegistrationDoctorEnableCategories | undefined;
  outpatientRevisitStatusRsp?: GetOutpatientRevisitStatusRsp | undefined;

  registrationConfig?: DentistryConfig | undefined;
  regAndTherapyConfig?: RegAndTherapyConfig | undefined;
  chargeConfig?: ChargeConfig | undefined;
  employeesMeConfig?: EmployeesMeConfig | undefined;
  dataPermission?: DataPermission | undefined;
  isEnableEditRevisitStatus = false;

  clone(): State {
    return Object.assign(new State(), this);
  }

  get line(): RegistrationFormItem {
    this.detail.registrationFormItem ??= new RegistrationFormItem();
    return this.detail.registrationFormItem;
  }

  get isCreate(): boolean {
    return !this.detail.id;
  }

  private get status(): number {
    return this.detail.registrationFormItem?.statusV2 ?? RegistrationStatusV2.unknown;
  }

  private get payStatus(): number {
    return this.detail.registrationFormItem?.payStatusV2 ?? PayStatusV2.notPaid;
  }

  // ------------------------------------------------------------ how the clinic registers

  get isFlexibleMode(): boolean {
    return !!this.registrationConfig?.isFlexibleMode;
  }
  get isAccuratePart(): boolean {
    return !!this.registrationConfig?.isAccuratePart;
  }
  get isSignInGetOrderNo(): boolean {
    return !!this.registrationConfig?.isSignInGetOrderNo;
  }
  get isEnableNoneScheduleRegistration(): boolean {
    return isOn(this.registrationConfig?.isEnableNoneScheduleRegistration);
  }
  /** The fee is charged at the front desk. */
  get chargeFromRegistration(): boolean {
    return isOn(this.regAndTherapyConfig?.regFeeChargeNow);
  }

  /**
   * The doctors of the chosen department, whoever is free before all others. Who has no schedule that day is left out where
   * the clinic wants it so; the day of an appointment is only chosen after the doctor.
   */
  get currentDepartmentDoctors(): Doctor[] {
    const { departmentId, isReserved } = this.line;
    const doctors = this.departments.find((one) => one.departmentId === departmentId)?.doctors ?? [];
    const isAnybody = ({ doctorName }: Doctor) => doctorName === NO_DOCTOR_NAME;
    const isOffered = (one: Doctor) =>
      this.isEnableNoneScheduleRegistration || one.isScheduled || (isReserved && !isAnybody(one));
    return [...doctors.filter(isAnybody).slice(0, 1), ...doctors.filter((one) => !isAnybody(one))].filter(isOffered);
  }

  /** Where nobody is registered without a schedule, a new registration can't do without a doctor. */
  get lacksDoctor(): boolean {
    const { doctorId = DEFAULT_DOCTOR_ID } = this.line;
    return this.isCreate && !this.isEnableNoneScheduleRegistration && doctorId === DEFAULT_DOCTOR_ID;
  }

  /** The number that the registration holds on the chosen day: the service counts it as taken. */
  get ownOrderNo(): number | undefined {
    const { savedLine: saved, line } = this;
    const day = (date = new Date()) => TimeUtils.formatDate(date);
    const isSameDay = saved?.doctorId === line.doctorId && day(saved?.reserveDate) === day(line.reserveDate);
    return isSameDay && this.status < refunded ? saved?.orderNo : undefined;
  }

  get isShortRevisitsDifferent(): boolean {
    const { shortRevisitsDifferent } = RegistrationDiffForRevisitedType;
    return this.doctorRegistrationCategoriesList.some((rule) => rule.isDiffForRevisited === shortRevisitsDifferent);
  }

  get doctorRegistrationCategoriesList(): RegistrationFeeRule[] {
    return feeRulesFor(this.doctorRegistrationCategories, !!this.line.isReserved);
  }

  // ------------------------------------------------------------ who may change what

  private get permissions() {
    return this.employeesMeConfig?.employeeDataPermission?.registration;
  }
  get canModifyRegistration(): boolean {
    return isOn(this.permissions?.isCanSeeModifyRegistration);
  }
  get canSeeModifyPayMode(): boolean {
    return isOn(this.permissions?.isCanSeeModifyPayMode);
  }
  get canViewDiagnoseHistory(): boolean {
    return isOn(this.permissions?.medicalHistory);
  }
  get canSeePatientPhone(): boolean {
    return isOn(this.permissions?.isCanSeePatientMobile);
  }

  /** Whether the registration's own data may be edited. */
  get canEdit(): boolean {
    if (this.isCreate) return true;
    return (
      this.canModifyRegistration && !this.lockHint && ![diagnosed, continueDiagnose, refunded].includes(this.status)
    );
  }

  get disabledEditRevisitStatus(): boolean {
    if (!this.isEnableEditRevisitStatus) return true;
    if (!this.isCreate && (!this.canModifyRegistration || this.lockHint)) return true;
    return userCenter.isAllowedRegUpgrade ? this.status > continueDiagnose : this.status >= diagnosed;
  }

  /** Who has sent the patient is settled before the doctor sees him. */
  get canModifyRecommendation(): boolean {
    const { unknown, waitingPay, waitingSignIn, waitingDiagnose } = RegistrationStatusV2;
    return this.canEdit && [unknown, waitingPay, waitingSignIn, waitingDiagnose].includes(this.status);
  }

  /** The doctor has taken the pre-diagnosis over. */
  get disabledMR(): boolean {
    return this.status >= diagnosed;
  }

  /** A patient seen today may go back to the doctor on the same registration. */
  get canBackDirectRegistration(): boolean {
    const { reserveDate } = this.line;
    const isToday = !!reserveDate && TimeUtils.isToday(reserveDate);
    return this.status === diagnosed && isToday && isOn(this.registrationConfig?.isOpenContinueDiagnoseWithoutReg);
  }

  get canSignIn(): boolean {
    const { reserveDate } = this.line;
    const { waitingSignIn, waitingSignInContacted } = RegistrationStatusV2;
    return (
      [waitingSignIn, waitingSignInContacted].includes(this.status) && !!reserveDate && TimeUtils.isToday(reserveDate)
    );
  }

  // ------------------------------------------------------------ the fee

  get shouldRegisteredBargain(): boolean {
    return isOn(this.chargeConfig?.reservationRegisteredBargainSwitch) || !!userCenter.clinic?.isManager;
  }

  /** It has a bill, which waits for money. */
  get isFeeOpen(): boolean {
    const hasBill = !!this.detail.chargeSheet?.id && !!this.pay.receivable;
    return hasBill && this.payStatus <= PayStatusV2.partedPaid && this.status < refunded;
  }
  /** Nothing is left to be paid at the front desk. */
  get hasCharged(): boolean {
    return !(this.isFeeOpen && this.chargeFromRegistration);
  }
  get hasPartedPaid(): boolean {
    return this.payStatus === PayStatusV2.partedPaid && !this.hasCharged;
  }
  get disabledEditCharge(): boolean {
    const chargeStatus = this.detail.chargeSheet?.status ?? ChargeStatus.unCharged;
    return this.payStatus > PayStatusV2.notPaid || this.status >= refunded || chargeStatus > ChargeStatus.unCharged;
  }
  /** The clinic holds money of the fee, if only a part. */
  get isPaid(): boolean {
    return this.payStatus > PayStatusV2.notPaid && this.payStatus < PayStatusV2.refunded;
  }

  /** The chosen time in words; empty when there is none. */
  get timeText(): string {
    const { line, isFlexibleMode } = this;
    return [timePeriodText(line, isFlexibleMode), !isFlexibleMode && line.displayOrderNumber].filter(Boolean).join(" ");
  }

  /** A number beyond the schedule whose text doesn't say so itself. */
  get showsExtraTag(): boolean {
    return !!this.line.isAdditional && !this.line.extraNumPool();
  }
}

/** Published when the page is to scroll to the row named `focusKey`. */
export class ScrollToErrorViewState extends State {
  focusKey = "";

  static fromState(state: State, focusKey: string): ScrollToErrorViewState {
    return Object.assign(new ScrollToErrorViewState(), state, { focusKey });
  }
}
