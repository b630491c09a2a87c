import { BaseLoadingState } from "@/bloc/base-loading-state";
import { ChargeStatus } from "@/charge/data/charge-codes";
import type { ChargeConfig } from "@/charge/data/charge-config";
import type { ChargeSettlementExceptionItem } from "@/charge/data/payment/payment-records";
import { TimeUtils } from "@/common-base-module/time-utils";
import type { Patient } from "@/data/patient/patient";
import type { DataPermission } from "@/data/settings/data-permission";
import { isOn } from "@/data/settings/switches";
import type { EmployeesMeConfig } from "@/user-center/employees-me-config";
import type { RegAndTherapyConfig } from "@/user-center/reg-and-therapy-config";
import { userCenter } from "@/user-center/user-center";
import type { BookingRules, DentistryConfig } from "../data/dentistry-config";
import { type DepartmentDoctors, Doctor } from "../data/doctor-list";
import type {
  RegistrationDoctorEnableCategories,
  RegistrationFeeRule,
  RegistrationsDoctorFeeItemsRsp,
} from "../data/fee-records";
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
import type { RegistrationDesignatedTimeScheduleInterval } from "../data/schedule-records";
import { feeRulesFor, ownFeeRules } from "./sheet-fee";
import { timePeriodText } from "./time-texts";

export interface RegistrationSheetOptions {
  /** absent for a new registration */
  id?: string | undefined;
  doctorId?: string | undefined;
  /** for when it was first booked, and its state, as the list has them */
  oldReserveInfo?: RegistrationFormItem["oldReserveInfo"] | undefined;
  statusName?: string | undefined;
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
  /** The service is asked for a place. */
  isPlaceAwaited = false;
  /** what the doctor's day is divided into, once a place was asked for */
  registrationTimeRangeList?: readonly RegistrationDesignatedTimeScheduleInterval[] | undefined;
  /** the fee as last calculated; nothing before */
  pay: RegistrationPay = {};
  diagnoseCount?: number | undefined;
  /** Somebody else works on the visit. */
  lockHint = "";

  /** the line as the service has it */
  savedLine?: RegistrationFormItem | undefined;

  departments: DepartmentDoctors[] = [];
  doctorRegistrationCategories?: RegistrationDoctorEnableCategories | undefined;
  /** in place of a doctor's that aren't known */
  clinicRegistrationCategories?: RegistrationDoctorEnableCategories | undefined;
  /** for a doctor whose record doesn't tell what he costs */
  doctorFee?: RegistrationsDoctorFeeItemsRsp | undefined;
  outpatientRevisitStatusRsp?: GetOutpatientRevisitStatusRsp | undefined;

  /** of the upgraded registration, or of order numbers: each way has its own settings */
  bookingRules?: BookingRules | undefined;
  registrationConfig?: DentistryConfig | undefined;
  /** payments and refunds by the social insurance that went wrong */
  settlementExceptionList?: readonly ChargeSettlementExceptionItem[] | undefined;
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
    return !!this.bookingRules?.isFlexibleMode;
  }
  get isAccuratePart(): boolean {
    return !!this.bookingRules?.isAccuratePart;
  }
  get isSignInGetOrderNo(): boolean {
    return !!this.bookingRules?.isSignInGetOrderNo;
  }
  /** By order numbers everybody can be registered; else unless the clinic has switched it off. */
  get isEnableNoneScheduleRegistration(): boolean {
    return !userCenter.isAllowedRegUpgrade || isOn(this.registrationConfig?.isEnableNoneScheduleRegistration ?? 1);
  }
  /** Appointments may name what will be done. */
  get hasReserveProducts(): boolean {
    return userCenter.isAllowedRegUpgrade && isOn(this.registrationConfig?.isOpenReserveProduct);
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
    const canDoWithout = this.isEnableNoneScheduleRegistration;
    const isOffered = (one: Doctor) => canDoWithout || one.isScheduled || (isReserved && !isAnybody(one));
    const anybody = doctors.filter(isAnybody).slice(0, 1);
    return [
      ...anybody.map((one) =>
        Object.assign(new Doctor(), { isScheduled: canDoWithout ? 1 : 0 }, one, { fee: this.pay.fee ?? 0 }),
      ),
      ...doctors.filter((one) => !isAnybody(one)),
    ].filter(isOffered);
  }

  /** The doctor's entry in the department, as the service has it. */
  get currentSelectedDoctor(): Doctor | undefined {
    const { departmentId, doctorId = DEFAULT_DOCTOR_ID } = this.line;
    const doctors = this.departments.find((one) => one.departmentId === departmentId)?.doctors;
    return doctors?.find((one) => (one.doctorId || DEFAULT_DOCTOR_ID) === doctorId);
  }

  /** Whether a patient who is here now can be registered with the doctor. */
  get checkDoctorCurrentTimeHasSchedule(): boolean {
    if (this.isEnableNoneScheduleRegistration) return true;
    const { timeOfDay, registrationCategory = 0 } = this.line;
    const { isScheduled, scheduledRegistrationCategories = [] } = this.currentSelectedDoctor ?? {};
    if (this.isFlexibleMode) return !!isScheduled && scheduledRegistrationCategories.includes(registrationCategory);
    return !!isScheduled && !!this.registrationTimeRangeList?.some((part) => part.timeOfDay === timeOfDay);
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
    const categories = this.doctorRegistrationCategories ?? this.clinicRegistrationCategories;
    return feeRulesFor(categories, !!this.line.isReserved);
  }

  /** Whether the patient's last visit to the doctor lies so far back that this one counts as a first. */
  get isFirstRevisitWithinDays(): boolean {
    const { reserveDate = new Date() } = this.line;
    const rules = ownFeeRules(this.doctorRegistrationCategories, this.line);
    const isUpgraded = userCenter.isAllowedRegUpgrade;
    const effectiveDays = rules.at(isUpgraded ? 0 : -1)?.revisitedFeeCustomUseRule?.effectiveDays ?? 0;
    // by order numbers, who isn't known to have come for the first time pays for coming back
    return this.outpatientRevisitStatusRsp?.isFirstRevisitWithinDays({ reserveDate, effectiveDays }) ?? isUpgraded;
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
    const { waitingSignIn, waitingSignInContacted } = RegistrationStatusV2;
    return this.status === waitingSignIn || this.status === waitingSignInContacted;
  }

  // ------------------------------------------------------------ the fee

  get shouldRegisteredBargain(): boolean {
    return isOn(this.chargeConfig?.reservationRegisteredBargainSwitch) || !!userCenter.clinic?.isManager;
  }

  /** It has a bill, which waits for money: or, when offers have brought it down to nothing, to be closed. */
  get isFeeOpen(): boolean {
    const { payStatusV2 } = this.detail.registrationFormItem ?? {};
    const isOpen = payStatusV2 === PayStatusV2.notPaid || payStatusV2 === PayStatusV2.partedPaid;
    return isOpen && !!this.detail.chargeSheet?.id && this.status < refunded;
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
  /** A payment is under way that can be called off: somebody has been asked for the money. */
  get isPaymentPending(): boolean {
    const { chargeLockOrder, quorinOrSelfServiceMachines } = this.detail.chargeSheet ?? {};
    return !!this.detail.chargeSheet?.id && (!!chargeLockOrder || !!quorinOrSelfServiceMachines);
  }
  /** A refund by the social insurance went wrong. */
  get shebaoRefundException(): boolean {
    return !!this.settlementExceptionList?.some(({ shebaoRefundAbnormal }) => shebaoRefundAbnormal);
  }

  /** The patient gets the number only when he signs in. */
  get isNumberToCome(): boolean {
    const { isReserved } = this.line;
    return this.isSignInGetOrderNo && !!isReserved && this.status <= RegistrationStatusV2.waitingSignIn;
  }

  /** The chosen time in words; empty when there is none. */
  get timeText(): string {
    const { line, isFlexibleMode, isNumberToCome } = this;
    const number = !isFlexibleMode && !isNumberToCome && line.displayOrderNumber;
    return [timePeriodText(line, isFlexibleMode), number].filter(Boolean).join(" ");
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
