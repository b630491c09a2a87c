import type { MemberInfo, Patient } from "@/data/patient/patient";
import type { ChargeCalculateRequest } from "../charge-calculation";
import type { ChargeInvoiceDetailData } from "../charge-records";
import type { CombinedPayItem } from "./combined-pay-item";

// A sheet that the patient pays on his own phone.

/** What a sheet is about, with the offers that were chosen. */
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

/** A sheet in requests, with what its patient is to pay for. */
export interface PushedSheet extends SheetDetails, Omit<ChargeCalculateRequest, "payType" | "payMode" | "withLock"> {
  /** absent while the service doesn't know the sheet */
  id?: string | undefined;
  patient?: Patient | undefined;
  /** 1: the medicines are sent to the patient */
  deliveryType?: number;
  isDecoction?: number;
  decoctionInfo?: object;
  /** 1: charged anew after a refund */
  isRenew?: number;
  cash?: number;
  combinedPayItems?: CombinedPayItem[];
  sellerDepartmentId?: string | undefined;
}

export interface GetPushOrderReq extends PushedSheet {
  adjustmentFee?: number;
}

export interface CreatePushOrderReq extends PushedSheet {
  sourceClientType?: number;
  sellerId?: string | undefined;
  receivableFee?: number;
  /** of the local draft that the sheet was */
  draftId?: string | undefined;
  memberInfo?: MemberInfo;
  contactMobile?: string | undefined;
}

/** What the patient will be shown. */
export class GetPushOrderRsp {
  /** an amount, written as a text */
  needPay?: string;
  time?: string;
  title?: string;
  remark?: string;
  nowTime?: string;
  /** 0: the patient doesn't follow the clinic, so the message won't arrive */
  isAttention?: number;
  detail?: string;
  clinicName?: string;
  orderId?: string;
  medicalItems?: string;
}
