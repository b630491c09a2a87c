import { fromJsonToDate, JsonProperty } from "@/common-base-module/json-mapper";
import { DisableRefundCode, PayMethod, type PreCheckItemType } from "../charge-codes";
import type { ChargeFormItem } from "../charge-form-item";
import type { ChargeInvoiceDetailData } from "../charge-records";
import type { Promotion } from "../promotion-records";

// Records of payments and refunds, and the data that pages pass on for paying and refunding.

/** A payment or refund of a sheet. */
export class ChargeTransaction {
  id?: string;
  /** id of the payment method in the clinic's settings */
  payModeId?: string;
  payMode?: PayMethod;
  payModeName?: string;
  paySubMode?: number;
  paySubModeName?: string;
  payModeDisplayName?: string;
  amount?: number;
  refundedAmount?: number;
  /** for payments by card: the parts from bonus money and from paid-in money */
  presentAmount?: number;
  principalAmount?: number;
  /** cash received, and change */
  income?: number;
  change?: number;
  /** the amount still to be paid after this */
  needPay?: number;
  changePayMode?: PayMethod;
  changePayModeName?: string;
  paySource?: number;
  chargeType?: number;
  isPaidback?: number;
  isRefunded?: number;
  @JsonProperty({ fromJson: fromJsonToDate })
  created?: Date;
  thirdPartyPayTransactionId?: string;
  thirdPartyPayCardId?: string;
  thirdPartyPayInfo?: Record<string, unknown>;
}

/** What was paid on a sheet by one payment method. */
export class PaymentSummaryInfo {
  payMode?: PayMethod;
  payModeName?: string;
  paySubMode?: number;
  paySubModeName?: string;
  payModeDisplayName?: string;
  amount?: number;
  paidAmount?: number;
  refundedAmount?: number;
  /** for payments by card: the parts from bonus money and from paid-in money */
  presentAmount?: number;
  principalAmount?: number;
  thirdPartyPayCardId?: string;
  transactionIds?: string[];
  chargePayTransactionId?: string;
  /** 0: can't be refunded the same way; `disableRefundCode` tells why */
  isCanRefund?: number;
  disableRefundCode?: DisableRefundCode;

  get memberCardNotRefund(): boolean {
    return this.disableRefundCode === DisableRefundCode.memberCard;
  }
  get thirdPartyNotRefund(): boolean {
    return this.disableRefundCode === DisableRefundCode.patientCard;
  }
}

/** An entry in a sheet's history. */
export class ChargeAction {
  id?: string;
  name?: string;
  amount?: number;
  comment?: string;
  createdByName?: string;
  @JsonProperty({ fromJson: fromJsonToDate })
  created?: Date;
}

/** A correction of a sheet's payment method. */
export class ChangePayModeRecord {
  id?: string;
  chainId?: string;
  clinicId?: string;
  businessId?: string;
  /** a description of the change */
  updatePayModeInfo?: string;
  remark?: string;
  createdBy?: string;
  createdByName?: string;
  @JsonProperty({ fromJson: fromJsonToDate })
  created?: Date;
}

/** The payments of a sheet after a correction of their methods. */
export class ChargePaymentMethodRsp {
  @JsonProperty({ type: Array, clazz: ChangePayModeRecord })
  changePayModeRecords?: ChangePayModeRecord[];
  @JsonProperty({ type: Array, clazz: ChargeTransaction })
  chargeTransactions?: ChargeTransaction[];
  @JsonProperty({ type: Array, clazz: ChargeAction })
  chargeActions?: ChargeAction[];
  payModeViews?: object[];
  payModes?: object[];
}

/** What the page of a sheet passes to the payment page. */
export interface ChargePayData {
  chargeInvoiceDetailData?: ChargeInvoiceDetailData;
  /** the lines to pay */
  selects?: ChargeFormItem[];
  receivableFee?: number;
  totalFee?: number;
  /** the change of the sheet's total price */
  adjustmentFee?: number;
  promotions?: Promotion[];
  memberId?: string;
  /** whether it is charged again after a refund */
  reCharge?: boolean;
  /** a sale without a consultation */
  directCharge?: boolean;
}

/** What the page to choose lines for a refund passes to the refund page. */
export interface ChargeRefundData {
  chargeInvoiceDetailData?: ChargeInvoiceDetailData;
  selects?: ChargeFormItem[];
  /** the quantities to refund, by line */
  refundItemInputCount?: Map<ChargeFormItem, number>;
  /** the calculated amount, and the part of it that is due to a change of the total price */
  needRefundFee?: number;
  refundAdjustmentFee?: number;
  /** the amount that the cashier wants to pay out now */
  realRefundFee?: number;
  /** already refunded before but not paid out yet */
  owedRefundFee?: number;
  promotions?: Promotion[];
  memberId?: string;
  clinicBargain?: number;
  deductTotalCount?: number;
}

const isPayment = 1;
const isRefund = [2, 3];

/** A payment or refund that an outside channel hasn't completed. */
export class ChargeSettlementExceptionItem {
  id?: string;
  payMode?: PayMethod;
  paySubMode?: number;
  payTransactionId?: string;
  /** 1: a payment, 2 and 3: refunds */
  payType?: number;

  get shebaoChargeAbnormal(): boolean {
    return this.payMode === PayMethod.payHealthCard && this.payType === isPayment;
  }
  get shebaoRefundAbnormal(): boolean {
    return this.payMode === PayMethod.payHealthCard && isRefund.includes(this.payType ?? 0);
  }
}

/** A payment that was made but isn't recorded on its sheet. */
export class AbnormalTransactionList {
  id?: string;
  chargeSheetId?: string;
  chargePayTransactionId?: string;
  amount?: number;
  payMode?: PayMethod;
  payModeDisplayName?: string;
  paySubMode?: number;
  @JsonProperty({ fromJson: fromJsonToDate })
  paidTime?: Date;
  status?: number;
  type?: number;
}

/** A line that can't be refunded as chosen. */
export interface PreCheckItem {
  chargeFormItemId?: string;
  name?: string;
  type?: PreCheckItemType;
  unitCount?: number;
  doseCount?: number;
}

export class ChargeRefundPreCheckRsp {
  rows?: PreCheckItem[];
}

/** An employee who can approve refunds. */
export class RefundAuditorItem {
  id?: string;
  name?: string;
  namePy?: string;
  namePyFirst?: string;
  @JsonProperty({ fromJson: maskMobile })
  mobile = "";
}

/** Hides four digits in the middle of a number. */
function maskMobile(text: string): string {
  const digits = text.replace(/\D/g, "");
  // don't mask twice: a copied record already has the masked number
  if (digits.length < 5 || text.includes("*")) return text;
  const front = Math.min(3, Math.floor((digits.length - 4) / 2));
  return `${digits.slice(0, front)}****${digits.slice(front + 4)}`;
}

/** The code that a patient scans to pay for a visit. */
export class PushScanCodeInfo {
  chargeSheetId?: string;
  patientId?: string;
  patientName?: string;
  diagnosis?: string;
  abstractInfo?: string;
  /** `key` is the content of the QR code */
  qrCodeInfo?: { key?: string };
  totalFee?: number;
  needPayFee?: number;
}

/** `productInfo` of a registration fee's line. */
export class ChargeRegistrationInfo {
  id?: string;
  registrationFormId?: string;
  registrationSheetId?: string;
  patientOrderId?: string;
  clinicId?: string;
  patientId?: string;
  doctorId?: string;
  doctorName?: string;
  departmentId?: string;
  departmentName?: string;
  consultingRoomId?: string;
  consultingRoomName?: string;
  fee?: number;
  costUnitPrice?: number;
  type?: number;
  status?: number;
  payStatus?: number;
  expire?: number;
  orderNo?: number;
  /** 1: an appointment */
  isReserved?: number;
  reserveDate?: string;
  reserveShift?: number;
  reserveStart?: string;
  reserveEnd?: string;
}
