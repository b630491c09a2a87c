import { BaseLoadingState } from "@/bloc/base-loading-state";
import { ChargeStatus } from "@/charge/data/charge-codes";
import type { ChargeSettlementExceptionItem } from "@/charge/data/payment/payment-records";
import { TimeUtils } from "@/common-base-module/time-utils";
import type { Patient } from "@/data/patient/patient";
import type { ChargeConfig } from "@/data/settings/charge-config";
import type { DataPermission } from "@/data/settings/data-permission";
import type { BookingRules, DentistryConfig } from "@/data/settings/dentistry-config";
import { isOn } from "@/data/settings/switches";
import type { EmployeesMeConfig } from "@/user-center/employees-me-config";
import { isCashier } from "@/user-center/module-access";
import type { RegAndTherapyConfig } from "@/user-center/reg-and-therapy-config";
import { userCenter } from "@/user-center/user-center";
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
import { feeRulesFor, ownFeeRules } from "../data/sheet-fee";
import { timePeriodText } from "../data/time-texts";

export interface RegistrationSheetOptions {
  /** absent for a new registration */
  id?: string | undefined;
  doctorId?: string | undefined;
  /** the time before a move, and the status, as the list has them */
  oldReserveInfo?: RegistrationFormItem["oldReserveInfo"] | undefined;
  statusName?: string | undefined;
  /** `dialog`: only shows the registration */
  type?: RegistrationInvoiceType | undefined;
  /** only for a new registration */
  patient?: Patient | undefined;
  departmentId?: string | undefined;
  source?: RegistrationPageSourceType | undefined;
  /** a free place that was already chosen; then it is an appointment */
  place?: Partial<RegistrationFormItem> | undefined;
  /** ids of the doctors with whom the next visit can be booked */
  assistantList?: string[] | undefined;
}

/** The required fields, by the names of their rows. */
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
  /** whether there are unsaved changes */
  hasChange = false;
  /** Whether missing fields are marked. */
  showErrorHint = false;
  /** Whether the doctor has no free place on that day. */
  showStopDiagnose = false;
  /** Whether a request for a place is running. */
  isPlaceAwaited = false;
  /** the periods of the doctor's day; loaded together with a place */
  registrationTimeRangeList?: readonly RegistrationDesignatedTimeScheduleInterval[] | undefined;
  /** the fee from the last calculation */
  pay: RegistrationPay = {};
  diagnoseCount?: number | undefined;
  /** Tells who else is working on the visit; empty if nobody is. */
  lockHint = "";

  /** the service's version of the line */
  savedLine?: RegistrationFormItem | undefined;

  departments: DepartmentDoctors[] = [];
  doctorRegistrationCategories?: RegistrationDoctorEnableCategories | undefined;
  /** used if the doctor's categories aren't known */
  clinicRegistrationCategories?: RegistrationDoctorEnableCategories | undefined;
  /** used if the doctor's record has no fees */
  doctorFee?: RegistrationsDoctorFeeItemsRsp | undefined;
  outpatientRevisitStatusRsp?: GetOutpatientRevisitStatusRsp | undefined;

  /** The two ways of registration have their own settings. */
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
  /**
   * Whether doctors without a schedule can be chosen. With order numbers they always can; otherwise it is a setting.
   */
  get isEnableNoneScheduleRegistration(): boolean {
    return !userCenter.isAllowedRegUpgrade || isOn(this.registrationConfig?.isEnableNoneScheduleRegistration ?? 1);
  }
  /** Whether appointments name the planned treatments. */
  get hasReserveProducts(): boolean {
    return userCenter.isAllowedRegUpgrade && isOn(this.registrationConfig?.isOpenReserveProduct);
  }
  /** Whether the front desk takes fees: on registration, for appointments or when patients arrive. */
  get chargeFromRegistration(): boolean {
    const { regFeeChargeNow, reservedFeeChargeNow, signInChargeNow } = this.regAndTherapyConfig ?? {};
    return [regFeeChargeNow, reservedFeeChargeNow, signInChargeNow].some(isOn);
  }

  /**
   * The doctors of the chosen department, after the entry for "any doctor". Depending on a setting, doctors without a
   * schedule today are left out, except for appointments, whose day is chosen after the doctor.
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

  /** The record of the chosen doctor in the department. */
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

  /**
   * Whether a new registration still needs a doctor. That is so if the clinic only registers patients with doctors who
   * have a schedule.
   */
  get lacksDoctor(): boolean {
    const { doctorId = DEFAULT_DOCTOR_ID } = this.line;
    return this.isCreate && !this.isEnableNoneScheduleRegistration && doctorId === DEFAULT_DOCTOR_ID;
  }

  /** The registration's own number on the chosen day, which the service counts as taken. */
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
    // with order numbers, patients count as returning unless it is known that they are not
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

  /** Whether the registration can be changed. */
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

  /**
   * Whether the person who has recommended the clinic can be changed, which is only possible before the consultation.
   */
  get canModifyRecommendation(): boolean {
    const { unknown, waitingPay, waitingSignIn, waitingDiagnose } = RegistrationStatusV2;
    return this.canEdit && [unknown, waitingPay, waitingSignIn, waitingDiagnose].includes(this.status);
  }

  /** Whether the pre-diagnosis can't be changed any more, because the doctor has it. */
  get disabledMR(): boolean {
    return this.status >= diagnosed;
  }

  /** Whether a patient can return to the doctor with the same registration, which is only possible on the same day. */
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

  /** Whether the fee still has to be charged. That includes a fee of 0 after discounts. */
  get isFeeOpen(): boolean {
    const { payStatusV2 } = this.detail.registrationFormItem ?? {};
    const isOpen = payStatusV2 === PayStatusV2.notPaid || payStatusV2 === PayStatusV2.partedPaid;
    return isOpen && !!this.detail.chargeSheet?.id && this.status < refunded;
  }
  /** Whether the front desk has nothing to charge any more. */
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
  /** Whether the patient still has to get money of a refund. */
  get owesRefund(): boolean {
    return !!this.detail.chargeSheet?.chargeSheetSummary?.owedRefundFee;
  }
  /** Whether the patient still owes the fee, which counts as paid. A part of a whole visit may be owed for something else. */
  get isFeeOwed(): boolean {
    const { chargeForms = [], chargeSheetSummary = {} } = this.detail.chargeSheet ?? {};
    const { oweFee, receivedFee } = chargeSheetSummary;
    return !!oweFee && (chargeForms.length <= 1 || oweFee === receivedFee);
  }
  /** Whether the fee is paid, at least partly, or not yet given back. */
  get isPaid(): boolean {
    return (this.payStatus > PayStatusV2.notPaid && this.payStatus < PayStatusV2.refunded) || this.owesRefund;
  }
  /**
   * Whether the person may take and return the fee. After the visit it is on the visit's bill, which only cashiers settle.
   */
  get canSettleFee(): boolean {
    const { chargeForms = [] } = this.detail.chargeSheet ?? {};
    return chargeForms.length <= 1 || isCashier(userCenter.clinic);
  }
  /** Whether a payment is waiting for the payer, so that it can be cancelled. */
  get isPaymentPending(): boolean {
    const { chargeLockOrder, quorinOrSelfServiceMachines } = this.detail.chargeSheet ?? {};
    return !!this.detail.chargeSheet?.id && (!!chargeLockOrder || !!quorinOrSelfServiceMachines);
  }
  /** Whether a refund by the social insurance has failed. */
  get shebaoRefundException(): boolean {
    return !!this.settlementExceptionList?.some(({ shebaoRefundAbnormal }) => shebaoRefundAbnormal);
  }

  /** Whether the patient only gets a number when signing in. */
  get isNumberToCome(): boolean {
    const { isReserved } = this.line;
    return this.isSignInGetOrderNo && !!isReserved && this.status <= RegistrationStatusV2.waitingSignIn;
  }

  /** The chosen time as text; empty without one. */
  get timeText(): string {
    const { line, isFlexibleMode, isNumberToCome } = this;
    const number = !isFlexibleMode && !isNumberToCome && line.displayOrderNumber;
    return [timePeriodText(line, isFlexibleMode), number].filter(Boolean).join(" ");
  }

  /** Whether to mark the number as an extra one beyond the schedule, because its text doesn't tell. */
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
