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

/** The line as it is sent. */
export const dayOf = (line: RegistrationFormItem | undefined) => ({
  ...line,
  reserveDate: TimeUtils.formatDate(line?.reserveDate),
});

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

/** A new registration. Pictures of the pre-diagnosis follow it by their own call. */
export interface RegistrationEntranceReq
  extends RegistrationInfoModifyReq,
    Omit<RegistrationPreDiagnosisReq, "preDiagnosisAttachments"> {
  registrationType?: RegistrationType;
  patient?: Patient;
  /** the patient is here: sign in at once */
  signIn?: boolean;
}

/** A registration by order numbers, whether it is made or changed. */
export interface RegistrationDetailReq extends Omit<RegistrationEntranceReq, "dentistryExaminations"> {
  doctorId?: string;
}

export class RegistrationInfoModifyRsp {
  /** 1: stored */
  isSuccess?: number;
}

/** A change that wasn't stored is a failure like any other. */
export function requireStored(rsp: RegistrationInfoModifyRsp | undefined): void {
  if (rsp?.isSuccess !== 1) throw new KIVError("修改没有保存，请稍后再试");
}

/** What a patient has asked for himself, as the clinic agrees to it. */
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

/** The clinic's answer to a patient's own request; a refusal says nothing else. */
export interface PatientManageAudit extends RegistrationAuditReq {
  auditStatus: PatientRegAuditStatus;
}
