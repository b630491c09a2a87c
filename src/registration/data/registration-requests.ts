import type {
  CouponPromotion,
  GiftPromotion,
  PatientCardPromotion,
  PatientPointsInfo,
  Promotion,
} from "@/charge/data/promotion-records";
import type { AttachmentItem } from "@/data/attachment-item";
import type { DentistryMedicalRecordItem } from "@/data/medical-record/record-parts";
import type { Patient } from "@/data/patient/patient";
import type { PatientRegAuditStatus, RegistrationRevisitStatus, RegistrationType } from "./registration-codes";
import type { RegistrationFormItem } from "./registration-records";

/** The fee as agreed. It is paid on the charge sheet that the registration comes back with. */
export interface RegistrationPay {
  fee?: number;
  receivable?: number;
  /** whose member card counts; "" for none */
  memberId?: string;
}

/** What lowers the fee, as chosen on its charge sheet. */
interface ChosenPromotions {
  promotions?: Promotion[];
  couponPromotions?: CouponPromotion[];
  giftRulePromotions?: GiftPromotion[];
  patientCardPromotions?: PatientCardPromotion[];
  patientPointsInfo?: PatientPointsInfo;
}

/** Changes of a registration that stands. */
export interface RegistrationInfoModifyReq extends ChosenPromotions {
  registrationFormItem?: RegistrationFormItem;
  revisitStatus?: RegistrationRevisitStatus;
  visitSourceId?: string;
  visitSourceFrom?: string;
  visitSourceRemark?: string;
  pay?: RegistrationPay;
}

/** What the nurse asks before the doctor does. */
export interface RegistrationPreDiagnosisReq {
  chiefComplaint?: string;
  presentHistory?: string;
  pastHistory?: string;
  physicalExamination?: string;
  epidemiologicalHistory?: string;
  allergicHistory?: string;
  familyHistory?: string;
  personalHistory?: string;
  dentistryExaminations?: DentistryMedicalRecordItem[];
  preDiagnosisAttachments?: AttachmentItem[];
}

/** A new registration. */
export interface RegistrationEntranceReq extends RegistrationInfoModifyReq, RegistrationPreDiagnosisReq {
  registrationType?: RegistrationType;
  patient?: Patient;
  /** the patient is here: sign in at once */
  signIn?: boolean;
}

export class RegistrationInfoModifyRsp {
  /** 1: stored */
  isSuccess?: number;
}

/** The clinic's answer to a patient's own request; one that is accepted may be changed on the way. */
export interface RegistrationAuditReq extends RegistrationInfoModifyReq {
  auditStatus: PatientRegAuditStatus;
}
