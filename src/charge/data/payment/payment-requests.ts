import type { DeliveryInfo } from "@/data/patient/delivery-info";
import type { EmployeeBusAuthorization } from "@/user-center/business-auth";
import type { ChargeFormItem } from "../charge-form-item";
import type { TherapySheet } from "../charge-records";
import type { CombinedPayItem } from "./combined-pay-item";
import type { ChargeTransaction } from "./payment-records";
import type { PushedSheet } from "./push-orders";

// What this device sends to move money on a charge sheet.

/** The rest of a sheet that was paid in part. */
export interface ChargeRepaidRequest {
  /** what there is to pay, as this device knows it */
  receivableFee?: number;
  combinedPayItems?: CombinedPayItem[];
  chargeComment?: string;
  /** 1: the medicines are dispensed at once */
  dispensing?: number;
  deliveryInfo?: DeliveryInfo;
  /** 1: to the patient's home */
  deliveryType?: number;
  dataSignature?: string;
}

/** A sheet with all that was edited on it. */
export interface SheetToStore extends PushedSheet {
  /** of a sheet that the service doesn't know yet, or didn't when it was begun */
  draftId?: string | undefined;
  patientId?: string | undefined;
  contactMobile?: string | undefined;
  sellerId?: string | undefined;
  sellerName?: string | undefined;
  sellerDepartmentName?: string | undefined;
  consultantId?: string | undefined;
  consultantName?: string | undefined;
  therapySheet?: TherapySheet | undefined;
  source?: number | undefined;
}

export interface ChargePayRegistration {
  id?: string | undefined;
  departmentId?: string | undefined;
  departmentName?: string | undefined;
  doctorId?: string | undefined;
  doctorName?: string | undefined;
  fee?: number | undefined;
}

export interface SheetPayment extends SheetToStore {
  registration?: ChargePayRegistration | undefined;
}

/** What a sale's payment says beside the sheet. */
export interface RetailPayReq {
  chargeComment?: string;
  combinedPayItems?: CombinedPayItem[];
  receivableFee?: number;
  sellerDepartmentId?: string;
  sellerId?: string;
  consultantId?: string;
}

export interface ChargeRefundRequest {
  chargeComment?: string;
  /** where the money goes; what they lack of the refund stays owed to the patient */
  combinedPayItems?: CombinedPayItem[];
  /** what the service has worked out */
  needRefundFee?: number;
  chargeForms?: { id?: string; chargeFormItems: ChargeRefundFormItem[] }[];
  /** of what bargaining had added to the sheet */
  adjustmentFee?: number;
  /** the consent of whoever may approve refunds */
  refundCheckReq?: EmployeeBusAuthorization;
  /** as the sheet came. Without it, or with an old one, nothing is refunded. */
  dataSignature?: string;
}

/** What is about to be refunded. */
export type ChargeRefundPreCheckReq = Pick<ChargeRefundRequest, "chargeForms">;

export interface ChargePayModeChange {
  chargeId: string;
  /** those with a `changePayMode` get it */
  chargeTransactions?: ChargeTransaction[];
  chargeComment?: string;
}

/** A line to refund, with the counts that come back. */
export class ChargeRefundFormItem {
  id?: string;
  unit?: string;
  name?: string;
  unitCount?: number;
  doseCount?: number;
  productId?: string;
  productType?: number;
  productSubType?: number;
  deductTotalCount?: number;
  composeChildren?: ChargeRefundFormItem[];

  static from(item: ChargeFormItem): ChargeRefundFormItem {
    const { id, unit, unitCount, doseCount, productId, productType, productSubType } = item;
    const members = { id, unit, unitCount, doseCount, productId, productType, productSubType };
    return Object.assign(new ChargeRefundFormItem(), members);
  }
}
