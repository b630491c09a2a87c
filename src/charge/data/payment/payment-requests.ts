import type { DeliveryInfo } from "@/data/patient/delivery-info";
import type { EmployeeBusAuthorization } from "@/user-center/business-auth";
import type { ChargeFormItem } from "../charge-form-item";
import type { TherapySheet } from "../charge-records";
import type { CombinedPayItem } from "./combined-pay-item";
import type { ChargeTransaction } from "./payment-records";
import type { PushedSheet } from "./push-orders";

// The requests to pay and refund charge sheets.

/** Pays the rest of a partly paid sheet. */
export interface ChargeRepaidRequest {
  /** the amount to pay, as this device knows it */
  receivableFee?: number;
  combinedPayItems?: CombinedPayItem[];
  chargeComment?: string;
  /** 1: medicines are dispensed directly */
  dispensing?: number;
  deliveryInfo?: DeliveryInfo;
  /** 1: delivery to the patient's address */
  deliveryType?: number;
  dataSignature?: string;
}

/** A sheet with everything that can be edited on it. */
export interface SheetToStore extends PushedSheet {
  /** the local draft's id, for a sheet that the service didn't have when it was created */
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

/** The data for paying a sale, in addition to the sheet. */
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
  /** the payment methods that are refunded. If they are less than the refund, the rest stays owed to the patient. */
  combinedPayItems?: CombinedPayItem[];
  /** as the service has calculated it */
  needRefundFee?: number;
  chargeForms?: { id?: string; chargeFormItems: ChargeRefundFormItem[] }[];
  /** the part that is due to a change of the total price */
  adjustmentFee?: number;
  /** the approval, if refunds need one */
  refundCheckReq?: EmployeeBusAuthorization;
  /** the signature that came with the sheet. If it is missing or outdated, the refund is refused. */
  dataSignature?: string;
}

/** The lines to be refunded. */
export type ChargeRefundPreCheckReq = Pick<ChargeRefundRequest, "chargeForms">;

export interface ChargePayModeChange {
  chargeId: string;
  /** payments with a `changePayMode` are changed to that method */
  chargeTransactions?: ChargeTransaction[];
  chargeComment?: string;
}

/** A line to refund, with its quantity. */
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
