import type { PatientOrderLockDetail } from "@/base-business/online-message/patient-order-lock";
import { commonToothWidth } from "@/base-ui/widgets/tooth/tooth-numbers";
import { BaseLoadingState } from "@/bloc/base-loading-state";
import { ChargeFormStatus, ChargeLockStatus } from "@/charge/data/charge-codes";
import { TimeUtils } from "@/common-base-module/time-utils";
import { PharmacyType } from "@/data/goods/goods-types";
import { type InventoryClinicConfig, sellsWithoutStock } from "@/data/goods/inventory-clinic-config";
import type { HospitalRegisterDetail } from "@/data/hospital/hospital-records";
import type { OutpatientConfig } from "@/data/medical-record/field-config";
import type { ChargeConfig } from "@/data/settings/charge-config";
import type { GetClinicBasicSetting } from "@/data/settings/config-records";
import { isNotZero, isOn } from "@/data/settings/switches";
import type { AntimicrobialDrugConfig } from "@/outpatient/data/medicine/antimicrobial-drugs";
import { PrescriptionProductForm } from "@/outpatient/data/prescription/prescription-forms";
import type { OutpatientInvoiceVerifyRsp, VerifyItem } from "@/outpatient/data/prescription/prescription-review";
import { VerifyLevel } from "@/outpatient/data/reference/cdss-codes";
import type { GetDiagnosisRspData } from "@/outpatient/data/reference/cdss-records";
import type { RegistrationDoctorEnableCategories, RegistrationFeeRule } from "@/registration/data/fee-records";
import { RegistrationCategory } from "@/registration/data/registration-codes";
import { ownFeeRules } from "@/registration/data/sheet-fee";
import { type EmployeesMeConfig, seesSums } from "@/user-center/employees-me-config";
import type { ClinicAirPharmacyConfig, ClinicVirtualPharmacyConfig } from "@/user-center/pharmacy-settings";
import { userCenter } from "@/user-center/user-center";
import type { DispensingPlace, OutpatientInvoiceDetail } from "../../data/consultation-sheet";
import type { OutpatientLimitType } from "../../data/outpatient-codes";
import { isEditWindowOver } from "../../data/outpatient-limit";
import { OutpatientUtils } from "../../utils/outpatient-utils";
import { formsOf, type SheetForm } from "../../utils/sheet-forms";

const bloodPressure = /血压(\d+)\/(\d+)mmHg/g;

/** A doctor who can be chosen for the sheet. */
export interface SheetDoctor {
  doctorId?: string | undefined;
  doctorName?: string | undefined;
  departmentId?: string | undefined;
  departmentName?: string | undefined;
  /** address of the picture of the signature */
  handSign?: string | undefined;
}

/** What the consultation page shows, and what may be done with it. Handlers change it in place and publish copies. */
export class State extends BaseLoadingState {
  override loading = true;
  /** shared by all copies, and changed in place */
  detailData?: OutpatientInvoiceDetail;
  /** false: the sheet is only read */
  isEditing = false;
  isMedicalChanged = false;
  /** teeth by row index that wait to be copied into all sections of a dentist's record */
  asyncToothNosMap = new Map<number, number[]>();
  /** whether empty required fields are marked, after the check before finishing has failed */
  showErrorHint = false;
  /** Where the page scrolls with the next `ScrollToFocusItemState`: an `OutpatientContentRefKey`, a field of the record, or the `keyId` of a prescription. */
  focusItemKey?: string | undefined;
  /** The device couldn't store the last changes. */
  draftFailed = false;
  /** the patient's long-term care */
  hospitalDetail?: HospitalRegisterDetail | undefined;
  /** what the prescription review found last */
  aiVerify?: OutpatientInvoiceVerifyRsp | undefined;
  /** what the patient may have, by the complaint */
  suggestedDiagnoses: readonly GetDiagnosisRspData[] = [];
  /** the risks that the doctor has accepted with a signature */
  signedRisks = "";
  /** Set if the last calculation has failed, so that the prices are out of date. */
  calculateFailed?: unknown;

  canUseDoctorList: SheetDoctor[] = [];
  /** the lock on the sheet, if anybody has one */
  lockDetail?: PatientOrderLockDetail | undefined;
  /** the lock on the visit's bill */
  chargeLockDetail?: PatientOrderLockDetail | undefined;

  outpatientConfig?: OutpatientConfig;
  chargeConfig?: ChargeConfig | undefined;
  pharmacyInfoConfig?: InventoryClinicConfig | undefined;
  airPharmacyConfig?: ClinicAirPharmacyConfig | undefined;
  virtualPharmacyConfig?: ClinicVirtualPharmacyConfig | undefined;
  employeesMeConfig?: EmployeesMeConfig | undefined;
  clinicBasicSetting?: GetClinicBasicSetting | undefined;
  antimicrobialDrugConfig?: AntimicrobialDrugConfig | undefined;
  /** the bill can be sent to the patient's phone */
  canSendToPatient = false;

  /** Somebody has written the record before the doctor sees the patient. */
  hasPreDiagnosis = false;
  /** of the registration that brought the patient, when there is one */
  registrationSheetId?: string | undefined;
  /** Whether the patient came without registration, so that the front desk hasn't set the fee. */
  isWalkIn = false;
  clinicRegistrationCategories?: RegistrationDoctorEnableCategories | undefined;
  doctorRegistrationCategories?: RegistrationDoctorEnableCategories | undefined;
  /** the category by which a patient without registration pays */
  registrationCategory = RegistrationCategory.ordinary;

  clone(): State {
    return this.copyTo(new State());
  }

  copyTo<S extends State>(target: S): S {
    return Object.assign(target, this);
  }

  // ------------------------------------------------------------ locks

  /** Another employee works on the sheet. */
  get outpatientLocking(): boolean {
    return isHeldByOther(this.lockDetail);
  }

  /** Another employee works on the bill, or anybody takes its payment: the prescriptions can't be changed meanwhile. */
  get orderIsLocking(): boolean {
    return this.canEditMedical || isHeldByOther(this.chargeLockDetail);
  }

  /** The bill is being paid: only the medical record can be stored. */
  get canEditMedical(): boolean {
    return this.chargeLockDetail?.status === 1 && !!this.chargeLockDetail.value?.chargeInProgress;
  }

  /** Whether the cashier is working on the bill. */
  get tollCollectorCharges(): boolean {
    return this.isChargeLockedBy(ChargeLockStatus.chargeStation);
  }

  /** Whether the patient is paying on a phone or a machine. */
  get quorinOrSelfServiceMachines(): boolean {
    return this.isChargeLockedBy(ChargeLockStatus.patientQuorin | ChargeLockStatus.patientDevice);
  }

  get notLockingIsEditing(): boolean {
    return this.isEditing && !this.outpatientLocking;
  }

  /** Tells who else is working on the sheet or its bill, and what can't be changed meanwhile. Empty if nobody is. */
  get lockHint(): string {
    if (this.outpatientLocking) return `${this.lockDetail?.employeeName ?? "其他成员"}正在编辑门诊单，暂不能修改`;
    if (!this.orderIsLocking) return "";
    const employee = this.chargeLockDetail?.employeeName ?? (this.tollCollectorCharges ? "收费员" : "其他成员");
    const holder = this.quorinOrSelfServiceMachines ? "患者" : employee;
    const doing = this.chargeLockDetail?.value?.chargeRefundOrder ? "退费" : this.canEditMedical ? "收费" : "修改医嘱";
    return `${holder}正在${this.quorinOrSelfServiceMachines ? "支付" : doing}，暂时只能修改病历`;
  }

  private isChargeLockedBy(status: number): boolean {
    return ((this.chargeLockDetail?.value?.businessDetail?.addedLockStatus ?? 0) & status) !== 0;
  }

  // ------------------------------------------------------------ how long after the visit the sheet can be changed

  get allowEditMedicalRecord(): boolean {
    return this.isYoungerThan(this.clinicBasicSetting?.outpatient?.settings?.medicalRecordUpdateLimitTime);
  }

  get allowAddPrescription(): boolean {
    return this.isYoungerThan(this.clinicBasicSetting?.outpatient?.settings?.prescriptionUpdateLimitTime);
  }

  get isOpenEditMedicalRecord(): boolean {
    return isNotZero(this.clinicBasicSetting?.outpatient?.settings?.isOpenEditMedicalRecord, 1);
  }

  get isOpenEditPrescription(): boolean {
    return isNotZero(this.clinicBasicSetting?.outpatient?.settings?.isOpenEditPrescription, 1);
  }

  /** Results of examinations come in later: they can be added for as long as `allowEditMedicalRecord`. */
  get disableUpdateMedicalRecord(): boolean {
    const limit = this.clinicBasicSetting?.outpatient?.settings?.medicalRecordUpdateLimit;
    return this.isDiagnosed && (!this.isOpenEditMedicalRecord || this.disableUpdateMedicalRecordOrPrescription(limit));
  }

  get disableAddPrescription(): boolean {
    const limit = this.clinicBasicSetting?.outpatient?.settings?.prescriptionUpdateLimit;
    const isOver = !this.isOpenEditPrescription || this.disableUpdateMedicalRecordOrPrescription(limit);
    return !this.allowAddPrescription || (this.isDiagnosed && isOver);
  }

  /** Whether any part of a finished visit can still be changed. */
  get canBeModified(): boolean {
    const { allowEditMedicalRecord, disableAddPrescription, detailData = {} } = this;
    return (
      allowEditMedicalRecord || !disableAddPrescription || formsOf(detailData).some((form) => this.isFormOpen(form))
    );
  }

  /**
   * Whether a form can still be corrected or shortened, also when nothing can be added any more. Of a partly paid
   * prescription nothing can, of partly paid products the rest.
   */
  isFormOpen(form: SheetForm): boolean {
    if (form instanceof PrescriptionProductForm)
      return !this.disableAddPrescription || !hasChargedForm(this.detailData?.productForms);
    return this.isItemCanEdit(form.chargeStatus);
  }

  private get isDiagnosed(): boolean {
    return !!this.detailData?.diagnosedDate && !!this.detailData.currentTime;
  }

  /** Tells what can't be done with the sheet any more because too much time has passed. */
  get windowHint(): string {
    const isRecordClosed = !this.allowEditMedicalRecord || this.disableUpdateMedicalRecord;
    const closed = [isRecordClosed && "病历已超过可修改的时间", this.disableAddPrescription && "已不能添加处方"];
    return this.isEditing ? closed.filter(Boolean).join("，") : "";
  }

  disableUpdateMedicalRecordOrPrescription(limitType?: OutpatientLimitType): boolean {
    return isEditWindowOver(limitType, this.detailData?.diagnosedDate, this.detailData?.currentTime);
  }

  /** Whether the sheet is younger than this number of days, each of 24 hours. */
  checkOutpatientCreateDate(days: number): boolean {
    const { created } = this.detailData ?? {};
    return (created ? TimeUtils.difference(created, new Date()).inDays : 0) < days;
  }

  private isYoungerThan(days: number | undefined): boolean {
    return !this.detailData?.isVisited || !days || this.checkOutpatientCreateDate(days);
  }

  // ------------------------------------------------------------ what the employee and the clinic may do

  /** Whether a form in this state can be changed: what is paid stays as it is. */
  isItemCanEdit(chargeStatus?: number): boolean {
    return OutpatientUtils.canEditWithChargeStatus(chargeStatus);
  }

  get shouldRegisteredBargainSwitch(): boolean {
    return !!this.chargeConfig?.doctorRegisteredBargainSwitch || !!userCenter.clinic?.isManager;
  }

  /** Whether the employee may set the registration fee. */
  get ownsFee(): boolean {
    return this.isWalkIn || this.shouldRegisteredBargainSwitch;
  }

  get registrationFeeName(): string {
    return this.clinicBasicSetting?.registrationFeeStr || "挂号费";
  }

  get ableUseAirPharmacy(): boolean {
    return isOn(this.virtualPharmacyConfig?.isVirtualPharmacyOpen) || this.isAirPharmacyOpen;
  }

  private get isAirPharmacyOpen(): boolean {
    return this.airPharmacyConfig?.isOffered ?? true;
  }

  /** Whether the clinic still works with the pharmacy of an older prescription. */
  isPharmacyOpen({ pharmacyType, pharmacyNo }: DispensingPlace): boolean {
    const { virtualPharmacyConfig, pharmacyInfoConfig, detailData } = this;
    if (!pharmacyType) {
      const { pharmacyList = [] } = pharmacyInfoConfig ?? {};
      const isListed = pharmacyList.some(({ no, status }) => no === pharmacyNo && isNotZero(status, 1));
      return pharmacyNo == null || pharmacyList.length === 0 || isListed;
    }
    if (pharmacyType === PharmacyType.air) return this.isAirPharmacyOpen;
    if (pharmacyType === PharmacyType.virtual)
      return !virtualPharmacyConfig || isOn(virtualPharmacyConfig.isVirtualPharmacyOpen);
    if (pharmacyType !== PharmacyType.coClinic || !pharmacyInfoConfig) return true;
    // the clinic itself sends medicines from online consultations
    const partners = detailData?.isOnline === 1 ? [] : pharmacyInfoConfig.filterCoClinicNormalPharmacyList;
    return partners.some(({ no }) => no === pharmacyNo);
  }

  /** Whether goods that are out of stock can be prescribed. */
  get canCheckWithoutStock(): boolean {
    return sellsWithoutStock(this.pharmacyInfoConfig);
  }

  get canSeePatientPhone(): boolean {
    return !!this.employeesMeConfig?.employeeDataPermission?.outpatient?.isCanSeePatientMobile;
  }

  get showTotalPrice(): boolean {
    return seesSums(this.employeesMeConfig);
  }

  /** Whether notifiable diseases are marked among the diagnoses. */
  get infectiousDiseasesStatus(): boolean {
    return isOn(this.clinicBasicSetting?.outpatient?.settings?.infectiousDiseases);
  }

  get canChangeRevisitStatus(): boolean {
    return isNotZero(this.clinicBasicSetting?.outpatient?.settings?.canChangeRevisited, 1);
  }

  /** The possible fees of a visit: the doctor's, or the clinic's if those aren't known. */
  get doctorRegistrationCategoriesList(): RegistrationFeeRule[] {
    return (this.doctorRegistrationCategories ?? this.clinicRegistrationCategories)?.registrationFees ?? [];
  }

  private get sheetDoctor(): SheetDoctor | undefined {
    const { doctorId, departmentId } = this.detailData ?? {};
    const own = this.canUseDoctorList.filter((doctor) => !!doctorId && doctor.doctorId === doctorId);
    return own.find((doctor) => doctor.departmentId === departmentId) ?? own[0];
  }

  get doctorName(): string | undefined {
    return this.sheetDoctor?.doctorName;
  }

  get departmentName(): string | undefined {
    return this.sheetDoctor?.departmentName;
  }

  get offeredCategories(): RegistrationCategory[] {
    const { ordinary } = RegistrationCategory;
    const { doctorRegistrationCategories: own, doctorRegistrationCategoriesList: all, detailData } = this;
    const known = (own ? ownFeeRules(own, detailData ?? {}) : all).map((fee) => fee.registrationCategory ?? ordinary);
    return [...new Set(known)];
  }

  // ------------------------------------------------------------ the prescription review

  /** Findings that forbid a prescription, unless the doctor signs for it. */
  get forbidden(): VerifyItem[] {
    return (this.aiVerify?.data ?? []).filter(({ mapToVerifyLevel }) => mapToVerifyLevel === VerifyLevel.forbid);
  }

  get risks(): string {
    return this.forbidden.map((finding) => JSON.stringify(finding.detail)).join();
  }

  get needDoubleSign(): boolean {
    return this.risks !== "" && this.risks !== this.signedRisks;
  }

  // ------------------------------------------------------------ the medical record

  isSystolicLowerThanDiastolic(): boolean {
    const text = this.detailData?.medicalRecord?.physicalExamination ?? "";
    return [...text.matchAll(bloodPressure)].some(([, systolic, diastolic]) => Number(systolic) < Number(diastolic));
  }

  /** The room that the tooth positions of all rows need, so that they line up. */
  get toothNosMaxWidth(): number {
    const record = this.detailData?.medicalRecord;
    return widestTeeth(OutpatientUtils.DentistryMedicalRecordKey.flatMap((key): Row[] => record?.[key] ?? []));
  }

  get toothNosMaxWidthWithProduct(): number {
    return widestTeeth((this.detailData?.productForms ?? []).flatMap((form) => form.productFormItems ?? []));
  }
}

/** Published when the page is to scroll to `focusItemKey`. */
export class ScrollToFocusItemState extends State {
  static fromState(state: State): ScrollToFocusItemState {
    return state.copyTo(new ScrollToFocusItemState());
  }
}

/** Whether any products are paid completely. */
export const hasChargedForm = (forms: readonly PrescriptionProductForm[] | undefined): boolean =>
  !!forms?.some((form) => form.chargeStatus === ChargeFormStatus.charged && !form.isPartChargeFee);

interface Row {
  toothNos?: number[];
}

function widestTeeth(rows: readonly Row[]): number {
  return commonToothWidth(rows.map(({ toothNos }) => toothNos));
}

function isHeldByOther(lock: PatientOrderLockDetail | undefined): boolean {
  return lock?.status === 1 && lock.employeeId !== userCenter.employee?.id;
}
