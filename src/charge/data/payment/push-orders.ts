import type { MemberInfo, Patient } from "@/data/patient/patient";
import type { ChargeCalculateRequest } from "../charge-calculation";
import type { ChargeInvoiceDetailData } from "../charge-records";
import type { CombinedPayItem } from "./combined-pay-item";

// A sheet that the patient pays on his own phone.

/** The sheet as this device has it. */
interface PushedSheet
  extends Pick<
    ChargeCalculateRequest,
    | "chargeForms"
    | "promotions"
    | "giftRulePromotions"
    | "couponPromotions"
    | "memberId"
    | "useMemberFlag"
    | "dataSignature"
    | "deliveryInfo"
    | "expectedAdjustmentFee"
  > {
  /** absent while the service doesn't know the sheet */
  id?: string;
  patient?: Patient;
  /** 1: the medicines are sent to the patient */
  deliveryType?: number;
  isDecoction?: number;
  decoctionInfo?: object;
  isRenew?: number;
  cash?: number;
  combinedPayItems?: CombinedPayItem[];
  sellerDepartmentId?: string;
}

type SheetHead =
  | "retailType"
  | "diagnosisInfos"
  | "departmentId"
  | "departmentName"
  | "doctorId"
  | "doctorName"
  | "diagnosis"
  | "chiefComplaint"
  | "patientPointsInfo";

export interface GetPushOrderReq extends PushedSheet, Pick<ChargeInvoiceDetailData, SheetHead> {
  adjustmentFee?: number;
}

export interface CreatePushOrderReq extends PushedSheet {
  sourceClientType?: number;
  sellerId?: string;
  receivableFee?: number;
  /** of the local draft that the sheet was */
  draftId?: string;
  memberInfo?: MemberInfo;
  contactMobile?: string;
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
