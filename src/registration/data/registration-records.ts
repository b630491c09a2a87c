import type { Range } from "@/base-ui/utils/collections";
import { StringUtils } from "@/base-ui/utils/string-utils";
import { QueryExceptionType } from "@/charge/data/charge-codes";
import { ChargeInvoiceDetailData } from "@/charge/data/charge-records";
import { fromJsonToDate, JsonMapper, JsonProperty } from "@/common-base-module/json-mapper";
import { AttachmentItem } from "@/data/attachment-item";
import { MedicalRecord } from "@/data/medical-record/medical-record";
import { MedicalRecordUtils } from "@/data/medical-record/medical-record-utils";
import { DentistryMedicalRecordItem, type EpidemiologicalHistoryObj } from "@/data/medical-record/record-parts";
import { Patient } from "@/data/patient/patient";
import { userCenter } from "@/user-center/user-center";
import {
  NO_DOCTOR_NAME,
  type PayStatusV2,
  type RegistrationCategory,
  type RegistrationMoveReason,
  RegistrationRevisitStatus,
  type RegistrationStatusV2,
  type RegistrationType,
  registrationCategoryName,
} from "./registration-codes";

/** "doctor-department", or only one of them. */
const doctorAndDepartment = (doctorName = "", departmentName = "") =>
  doctorName + (departmentName && `-${departmentName}`);

/** A service that is booked with an appointment. */
export interface RegistrationProduct {
  id?: string;
  displayName?: string;
  serviceDuration?: number;
}

/** The main line of a registration: the patient's doctor, time and status. */
export class RegistrationFormItem {
  doctorId?: string;
  doctorName?: string;
  departmentId?: string;
  departmentName?: string;
  /** 1: an appointment for later; 0: the patient is already waiting */
  isReserved?: number;
  /** sent as "yyyy-MM-dd" */
  @JsonProperty({ fromJson: fromJsonToDate })
  reserveDate?: Date;
  /** "HH:mm", as stored by the service */
  reserveStart?: string;
  reserveEnd?: string;
  /** "HH:mm", as chosen on the sheet; only used on this device */
  reserveTime?: Range<string>;
  /** the time that the service suggests with an order number, if the sheet keeps its own */
  _registrationReserveTime?: Range<string>;
  /** "上午", "下午", "晚上" or a part of the day defined by the clinic */
  timeOfDay?: string;
  orderNo?: number;
  orderNoStr?: string;
  /** above 0: the number is beyond those of the schedule */
  isAdditional?: number;
  registrationCategory?: RegistrationCategory;
  statusV2?: RegistrationStatusV2;
  statusName?: string;
  payStatusV2?: PayStatusV2;
  /** the name of the registration's type */
  typeDisplayName?: string;
  registrationProducts?: RegistrationProduct[];
  consultingRoomName?: string;
  visitSourceRemark?: string;
  /** the original time, if the appointment was moved */
  oldReserveInfo?: { reserveDate?: string; reserveStart?: string; reason?: RegistrationMoveReason };
  @JsonProperty({ fromJson: fromJsonToDate })
  created?: Date;
  @JsonProperty({ fromJson: fromJsonToDate })
  signInTime?: Date;
  @JsonProperty({ fromJson: fromJsonToDate })
  diagnosingTime?: Date;
  @JsonProperty({ fromJson: fromJsonToDate })
  estimatedDiagnoseTime?: Date;
  /** the service's time when it sent this record */
  @JsonProperty({ fromJson: fromJsonToDate })
  currentTime?: Date;

  /** How long the patient has been waiting, or has been with the doctor, in whole minutes. */
  get statusDuration(): number {
    const now = new Date();
    const arrived = this.isReserved ? (this.signInTime ?? this.estimatedDiagnoseTime) : this.created;
    const start = this.diagnosingTime ?? arrived ?? now;
    return Math.round(((this.currentTime ?? now).getTime() - start.getTime()) / 60_000);
  }

  get registrationCategoryDisplay(): string {
    return registrationCategoryName(this.registrationCategory);
  }

  /** Whether the number is beyond those of the schedule, and so shown with a "+". */
  extraNumPool(): boolean {
    return !this.isReserved && !userCenter.isAllowedRegUpgrade && (this.isAdditional ?? 0) > 0;
  }

  get displayOrderNumber(): string {
    return this.getDisplayOrderNumber(this.orderNo);
  }

  getDisplayOrderNumber(orderNo: number | undefined): string {
    if (!orderNo) return "";
    return this.extraNumPool() ? `+${orderNo}号` : `${StringUtils.zeroFill(orderNo, 2)}号`;
  }

  get displayDoctorName(): string {
    return (this.departmentName ? `${this.departmentName}-` : "") + (this.doctorName || NO_DOCTOR_NAME);
  }

  get displayDoctorDepartName(): string {
    return doctorAndDepartment(this.doctorName || NO_DOCTOR_NAME, this.departmentName);
  }

  get registrationProductName(): string {
    const names = this.registrationProducts?.map(({ displayName }) => displayName) ?? [];
    return names.filter(Boolean).join("、");
  }
}

/** The visit from which another doctor has referred the patient. */
export class RegistrationReferralSource {
  patientOrderId?: string;
  doctorId?: string;
  doctorName?: string;
  departmentId?: string;
  departmentName?: string;
  @JsonProperty({ fromJson: fromJsonToDate })
  referralTime?: Date;
  isReserved?: number;

  get displayDoctorDepartName(): string {
    return doctorAndDepartment(this.doctorName || NO_DOCTOR_NAME, this.departmentName);
  }
}

/** The charge sheet of a registration. The fee is the first line of its first form. */
export class RegistrationChargeInvoiceDetailData extends ChargeInvoiceDetailData {
  @JsonProperty({ type: RegistrationFormItem })
  registrationDetail__?: RegistrationFormItem;
}

const revisitStatusNames: Partial<Record<RegistrationRevisitStatus, string>> = {
  [RegistrationRevisitStatus.first]: "初诊",
  [RegistrationRevisitStatus.again]: "复诊",
};

/** A registration. In lists and on boards, some members are missing. */
export class RegistrationDetail {
  id?: string;
  /** only set for registrations created here */
  registrationType?: RegistrationType;
  @JsonProperty({ type: Patient })
  patient?: Patient;
  @JsonProperty({ type: RegistrationFormItem })
  registrationFormItem?: RegistrationFormItem;
  @JsonProperty({ type: RegistrationChargeInvoiceDetailData })
  chargeSheet?: RegistrationChargeInvoiceDetailData;
  revisitStatus?: RegistrationRevisitStatus;
  /** how the patient found the clinic, and who sent him */
  visitSourceId?: string;
  visitSourceName?: string;
  visitSourceFrom?: string;
  visitSourceFromName?: string;
  visitSourceRemark?: string;
  @JsonProperty({ type: RegistrationReferralSource })
  referralSource?: RegistrationReferralSource;

  // recorded by the nurse before the patient sees the doctor
  chiefComplaint?: string;
  presentHistory?: string;
  pastHistory?: string;
  physicalExamination?: string;
  /** JSON text */
  epidemiologicalHistory?: string;
  @JsonProperty({ type: Array, clazz: DentistryMedicalRecordItem })
  dentistryExaminations?: DentistryMedicalRecordItem[];
  @JsonProperty({ type: Array, clazz: AttachmentItem })
  preDiagnosisAttachments?: AttachmentItem[];

  /** a `QueryExceptionType` */
  chargeSheetQueryExceptionType?: number;

  get isSheBaoAbnormal(): boolean {
    return this.chargeSheetQueryExceptionType === QueryExceptionType.shebaoPay;
  }

  get displayReferralSourceDoctorDepartName(): string {
    return doctorAndDepartment(this.referralSource?.doctorName, this.referralSource?.departmentName);
  }

  get __visitSourceDisplayName(): string {
    return (this.visitSourceName ?? "") + (this.visitSourceFromName ? `-${this.visitSourceFromName}` : "");
  }

  get __revisitStatusName(): string {
    return revisitStatusNames[this.revisitStatus!] ?? "";
  }

  get __EpidemiologicalHistoryObj(): EpidemiologicalHistoryObj | undefined {
    return this.preDiagnosis.__EpidemiologicalHistoryObj;
  }

  get dentistryExaminationsStr(): string | undefined {
    return this.preDiagnosis.dentistryExaminationsStr;
  }

  /** The pre-diagnosis in one line. */
  get dentistryPreDiagnosisInfo(): string {
    const record = this.preDiagnosis;
    const texts = [
      record.chiefComplaint,
      record.presentHistory,
      record.pastHistory,
      MedicalRecordUtils.getEpidemiologicalHistoryStr(record.__EpidemiologicalHistoryObj),
      record.dentistryExaminationsStr,
    ];
    return texts
      .filter((text) => text && text !== " ")
      .map((text) => StringUtils.readable(text))
      .join(" ");
  }

  /** The pre-diagnosis as a medical record. */
  get preDiagnosis(): MedicalRecord {
    const { chiefComplaint, presentHistory, pastHistory, physicalExamination, epidemiologicalHistory } = this;
    const { dentistryExaminations, preDiagnosisAttachments } = this;
    return JsonMapper.deserialize(MedicalRecord, {
      chiefComplaint,
      presentHistory,
      pastHistory,
      physicalExamination,
      epidemiologicalHistory,
      dentistryExaminations,
      preDiagnosisAttachments,
    });
  }
}
