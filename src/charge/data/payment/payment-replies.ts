import type { ChargeLockStatus, ChargePayStatus, ChargeStatus } from "../charge-codes";
import type { PaymentSummaryInfo } from "./payment-records";

// The service's answers to payments and refunds of a charge sheet.

interface SheetState {
  id?: string;
  status?: ChargeStatus;
  statusName?: string;
  /** id of the entry in the sheet's history */
  chargeActionId?: string;
  payStatus?: ChargePayStatus;
}

export interface ChargeRepaidRsp extends SheetState {
  error?: unknown;
  patientOrderId?: string;
  /** the amount still to be paid */
  needPay?: number;
  receivedFee?: number;
  /** received money without refunds */
  netIncomeFee?: number;
  chargePayTransactionId?: string;
  /** the orders at outside pharmacies that the clinic must pay now */
  isContainAirPharmacy?: number;
  airPharmacyOrderIds?: string[];
}

export interface ChargePayRsp extends ChargeRepaidRsp {
  isAirPharmacyCanPay?: number;
}

/** The task of an outside channel for which the payment is waiting. */
interface ThirdPartyTask {
  thirdPartyPayTaskId?: string;
  thirdPartyPayTaskType?: number;
}

export interface ChargeRenewpaidRsp extends ChargeRepaidRsp, ThirdPartyTask {
  isAirPharmacyCanPay?: number;
}

export interface KivRetailChargeRsp extends Omit<ChargePayRsp, "error">, ThirdPartyTask {
  /** a sum of bits */
  lockStatus?: ChargeLockStatus;
  autoUnlockTime?: string;
  canUnLockChargeSheet?: number;
  dataSignature?: string;
  weChatPayInfo?: WechatPayInfo;
}

/** The parameters for a payment in the chat app, as provided by the service. */
export interface WechatPayInfo {
  appId?: string;
  /** the text of the code that the payer scans */
  codeUrl?: string;
  nonceStr?: string;
  paySign?: string;
  prepayId?: string;
  signType?: string;
  timeStamp?: string;
}

export interface ChargeRefundRsp extends SheetState {
  error?: unknown;
  /** paid out now, and in total */
  refundFee?: number;
  refundedFee?: number;
  /** not paid out yet: of this refund, and in total */
  owedRefundFee?: number;
  totalOwedRefundFee?: number;
  paymentSummaryInfos?: PaymentSummaryInfo[];
}

export type ChargePaidBackRsp = ChargeRefundRsp;

/** The state of a payment that was waiting for an outside channel. */
export interface ChargePayStatusRsp {
  payStatus?: ChargePayStatus;
  /** the reason if it has failed */
  message?: string;
  /** the sheet that has changed through the payment */
  chargeSheetId?: string;
}

export interface ChargePaidPreCheckRsp {
  isCanPaid?: number;
  /** why it can't be paid */
  message?: string;
  needPay?: number;
}
