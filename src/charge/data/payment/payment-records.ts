import { fromJsonToDate, JsonProperty } from "@/common-base-module/json-mapper";
import { DisableRefundCode, PayMethod, type PreCheckItemType } from "../charge-codes";
import type { ChargeFormItem } from "../charge-form-item";
import type { ChargeInvoiceDetailData } from "../charge-records";
import type { Promotion } from "../promotion-records";

// The payments and refunds of a charge sheet, and what its pages hand on to pay or to refund it.

/** One payment or refund of a sheet. */
export class ChargeTransaction {
  id?: string;
  /** of the clinic's settings */
  payModeId?: string;
  payMode?: PayMethod;
  payModeName?: string;
  paySubMode?: number;
  paySubModeName?: string;
  payModeDisplayName?: string;
  amount?: number;
  refundedAmount?: number;
  /** of a card payment, the parts from gifts and from what the patient paid in */
  presentAmount?: number;
  principalAmount?: number;
  /** cash taken and given back */
  income?: number;
  change?: number;
  /** still to pay afterwards */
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

/** What one pay mode paid on a sheet. */
export class PaymentSummaryInfo {
  payMode?: PayMethod;
  payModeName?: string;
  paySubMode?: number;
  paySubModeName?: string;
  payModeDisplayName?: string;
  amount?: number;
  paidAmount?: number;
  refundedAmount?: number;
  /** of a card payment, the parts from gifts and from what the patient paid in */
  presentAmount?: number;
  principalAmount?: number;
  thirdPartyPayCardId?: string;
  transactionIds?: string[];
  chargePayTransactionId?: string;
  /** 0: money can't go back the way it came, for the reason in `disableRefundCode` */
  isCanRefund?: number;
  disableRefundCode?: DisableRefundCode;

  get memberCardNotRefund(): boolean {
    return this.disableRefundCode === DisableRefundCode.memberCard;
  }
  get thirdPartyNotRefund(): boolean {
    return this.disableRefundCode === DisableRefundCode.patientCard;
  }
}

/** An entry of a sheet's history. */
export class ChargeAction {
  id?: string;
  name?: string;
  amount?: number;
  comment?: string;
  createdByName?: string;
  @JsonProperty({ fromJson: fromJsonToDate })
  created?: Date;
}

/** Somebody corrected by which mode a sheet was paid. */
export class ChangePayModeRecord {
  id?: string;
  chainId?: string;
  clinicId?: string;
  businessId?: string;
  /** what was changed, in words */
  updatePayModeInfo?: string;
  remark?: string;
  createdBy?: string;
  createdByName?: string;
  @JsonProperty({ fromJson: fromJsonToDate })
  created?: Date;
}

/** The payments of a sheet after such a correction. */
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

/** What a sheet's page hands to the pay page. */
export interface ChargePayData {
  chargeInvoiceDetailData?: ChargeInvoiceDetailData;
  /** the lines to pay */
  selects?: ChargeFormItem[];
  receivableFee?: number;
  totalFee?: number;
  /** the bargain over the whole sheet */
  adjustmentFee?: number;
  promotions?: Promotion[];
  memberId?: string;
  /** charged anew after a refund */
  reCharge?: boolean;
  /** a sale without a consultation */
  directCharge?: boolean;
}

/** What the choice of lines to refund hands to the refund page. */
export interface ChargeRefundData {
  chargeInvoiceDetailData?: ChargeInvoiceDetailData;
  selects?: ChargeFormItem[];
  /** by line, the counts to refund */
  refundItemInputCount?: Map<ChargeFormItem, number>;
  /** what the service works out for them, and the part of it that was bargained */
  needRefundFee?: number;
  refundAdjustmentFee?: number;
  /** what the cashier wants to pay back now */
  realRefundFee?: number;
  /** for lines refunded before, but not yet paid back */
  owedRefundFee?: number;
  promotions?: Promotion[];
  memberId?: string;
  clinicBargain?: number;
  deductTotalCount?: number;
}

const isPayment = 1;
const isRefund = [2, 3];

/** A payment or refund that an outside channel did not settle. */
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

/** A payment that its payer has made, but that never reached its sheet. */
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

/** An employee who may approve refunds. */
export class RefundAuditorItem {
  id?: string;
  name?: string;
  namePy?: string;
  namePyFirst?: string;
  @JsonProperty({ fromJson: maskMobile })
  mobile = "";
}

/** Hides the four digits before the last ones. */
function maskMobile(text: string): string {
  const digits = text.replace(/\D/g, "");
  // a record that is copied is read again
  if (digits.length < 5 || text.includes("*")) return text;
  const front = Math.min(3, Math.floor((digits.length - 4) / 2));
  return `${digits.slice(0, front)}****${digits.slice(front + 4)}`;
}

/** What the patient scans to pay for a visit. */
export class PushScanCodeInfo {
  chargeSheetId?: string;
  patientId?: string;
  patientName?: string;
  diagnosis?: string;
  abstractInfo?: string;
  /** `key` is what the code holds */
  qrCodeInfo?: { key?: string };
  totalFee?: number;
  needPayFee?: number;
}

/** What the line of a registration fee charges. */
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
