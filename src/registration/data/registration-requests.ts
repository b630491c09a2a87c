import type { Range } from "@/base-ui/utils/collections";
import type {
  CouponPromotion,
  GiftPromotion,
  PatientCardPromotion,
  PatientPointsInfo,
  Promotion,
} from "@/charge/data/promotion-records";
import { KIVError } from "@/common-base-module/errors";
import { TimeUtils } from "@/common-base-module/time-utils";
import type { AttachmentItem } from "@/data/attachment-item";
import type { DentistryMedicalRecordItem } from "@/data/medical-record/record-parts";
import type { Patient } from "@/data/patient/patient";
import type { PatientRegAuditStatus, RegistrationRevisitStatus, RegistrationType } from "./registration-codes";
import type { RegistrationFormItem } from "./registration-records";

/** Converts a registration's line for sending, with the date as a day. */
export const dayOf = (line: RegistrationFormItem | undefined) => ({
  ...line,
  reserveDate: TimeUtils.formatDate(line?.reserveDate),
});

/** The agreed fee. It is paid on the charge sheet that the answer contains. */
export interface RegistrationPay {
  fee?: number;
  receivable?: number;
  /** the member whose card is used; "" for none */
  memberId?: string;
}

/** The discounts chosen on the charge sheet of the fee. */
interface ChosenPromotions {
  promotions?: Promotion[];
  couponPromotions?: CouponPromotion[];
  giftRulePromotions?: GiftPromotion[];
  patientCardPromotions?: PatientCardPromotion[];
  patientPointsInfo?: PatientPointsInfo;
}

/** Changes an existing registration. */
export interface RegistrationInfoModifyReq extends ChosenPromotions {
  registrationFormItem?: RegistrationFormItem;
  revisitStatus?: RegistrationRevisitStatus;
  visitSourceId?: string;
  visitSourceFrom?: string;
  visitSourceRemark?: string;
  pay?: RegistrationPay;
}

/** What the nurse records before the patient sees the doctor. */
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

/** Creates a registration. Pictures of the pre-diagnosis are sent afterwards by a request of their own. */
export interface RegistrationEntranceReq
  extends RegistrationInfoModifyReq,
    Omit<RegistrationPreDiagnosisReq, "preDiagnosisAttachments"> {
  registrationType?: RegistrationType;
  patient?: Patient;
  /** the patient is already here: record his arrival too */
  signIn?: boolean;
}

/** Creates or changes a registration in clinics that use order numbers. */
export interface RegistrationDetailReq extends Omit<RegistrationEntranceReq, "dentistryExaminations"> {
  doctorId?: string;
}

export class RegistrationInfoModifyRsp {
  /** 1: saved */
  isSuccess?: number;
}

/** Throws if the change wasn't saved. */
export function requireStored(rsp: RegistrationInfoModifyRsp | undefined): void {
  if (rsp?.isSuccess !== 1) throw new KIVError("修改没有保存，请稍后再试");
}

/** A patient's request as the clinic accepts it, possibly with changes. */
export interface RegistrationAuditReq extends Omit<RegistrationInfoModifyReq, "registrationFormItem"> {
  registrationFormItem?: RegistrationAuditItem;
  pay?: RegistrationPay & { useMemberFlag?: number };
}

export interface RegistrationAuditItem
  extends Pick<
    RegistrationFormItem,
    "departmentId" | "departmentName" | "doctorId" | "doctorName" | "isReserved" | "orderNo"
  > {
  registrationProductIds: string[];
  /** "yyyy-MM-dd" */
  reserveDate: string | undefined;
  reserveTime: Range<string> | undefined;
}

/** The clinic's answer to a patient's request. A refusal only has `auditStatus`. */
export interface PatientManageAudit extends RegistrationAuditReq {
  auditStatus: PatientRegAuditStatus;
}
