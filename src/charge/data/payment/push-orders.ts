import type { MemberInfo, Patient } from "@/data/patient/patient";
import type { ChargeCalculateRequest } from "../charge-calculation";
import type { ChargeInvoiceDetailData } from "../charge-records";
import type { CombinedPayItem } from "./combined-pay-item";

// Requests to let a patient pay a sheet on his own phone.

/** A sheet's general data and the chosen discounts. */
export interface SheetDetails
  extends Pick<
    ChargeInvoiceDetailData,
    | "retailType"
    | "chiefComplaint"
    | "diagnosis"
    | "diagnosisInfos"
    | "departmentId"
    | "departmentName"
    | "doctorId"
    | "doctorName"
    | "patientPointsInfo"
    | "promotions"
    | "giftRulePromotions"
    | "couponPromotions"
    | "deliveryInfo"
  > {}

/** A sheet in a request, with the lines to pay. */
export interface PushedSheet extends SheetDetails, Omit<ChargeCalculateRequest, "payType" | "payMode" | "withLock"> {
  /** absent if the service doesn't have the sheet yet */
  id?: string | undefined;
  patient?: Patient | undefined;
  /** 1: the medicines are sent to the patient */
  deliveryType?: number;
  isDecoction?: number;
  decoctionInfo?: object;
  /** 1: charged again after a refund */
  isRenew?: number;
  cash?: number;
  combinedPayItems?: CombinedPayItem[];
  sellerDepartmentId?: string | undefined;
}

export interface GetPushOrderReq extends PushedSheet {
  adjustmentFee?: number;
}

/** the doctor and what he has found: only the preview has them */
type Consultation =
  | ("retailType" | "chiefComplaint" | "diagnosis" | "diagnosisInfos")
  | ("departmentId" | "departmentName" | "doctorId" | "doctorName");

export interface CreatePushOrderReq extends Omit<PushedSheet, Consultation> {
  sourceClientType?: number;
  sellerId?: string | undefined;
  receivableFee?: number;
  /** id of the local draft from which the sheet was made */
  draftId?: string | undefined;
  memberInfo?: MemberInfo;
  contactMobile?: string | undefined;
}

/** What the patient will see. */
export class GetPushOrderRsp {
  /** the amount as a text */
  needPay?: string;
  time?: string;
  title?: string;
  remark?: string;
  nowTime?: string;
  /** 0: the patient doesn't follow the clinic's account, so he won't get the message */
  isAttention?: number;
  detail?: string;
  clinicName?: string;
  orderId?: string;
  medicalItems?: string;
}
