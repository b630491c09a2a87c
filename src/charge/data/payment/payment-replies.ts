import type { ChargeLockStatus, ChargePayStatus, ChargeStatus } from "../charge-codes";
import type { PaymentSummaryInfo } from "./payment-records";

// What the service answers once money has moved on a charge sheet.

interface SheetState {
  id?: string;
  status?: ChargeStatus;
  statusName?: string;
  /** what the operation is called in the sheet's history */
  chargeActionId?: string;
  payStatus?: ChargePayStatus;
}

export interface ChargeRepaidRsp extends SheetState {
  error?: unknown;
  patientOrderId?: string;
  /** still to pay */
  needPay?: number;
  receivedFee?: number;
  /** without what was refunded */
  netIncomeFee?: number;
  chargePayTransactionId?: string;
  /** orders at outside pharmacies, which the clinic has to pay in turn */
  isContainAirPharmacy?: number;
  airPharmacyOrderIds?: string[];
}

export interface ChargePayRsp extends ChargeRepaidRsp {
  isAirPharmacyCanPay?: number;
}

/** The task at an outside channel that the payment waits for. */
interface ThirdPartyTask {
  thirdPartyPayTaskId?: string;
  thirdPartyPayTaskType?: number;
}

export interface ChargeRenewpaidRsp extends ChargeRepaidRsp, ThirdPartyTask {
  isAirPharmacyCanPay?: number;
}

export interface KivRetailChargeRsp extends Omit<ChargePayRsp, "error">, ThirdPartyTask {
  /** bits */
  lockStatus?: ChargeLockStatus;
  autoUnlockTime?: string;
  canUnLockChargeSheet?: number;
  dataSignature?: string;
  weChatPayInfo?: WechatPayInfo;
}

/** The parameters of a payment in the chat app, as the service issues them. */
export interface WechatPayInfo {
  appId?: string;
  /** what the payer scans */
  codeUrl?: string;
  nonceStr?: string;
  paySign?: string;
  prepayId?: string;
  signType?: string;
  timeStamp?: string;
}

export interface ChargeRefundRsp extends SheetState {
  error?: unknown;
  /** paid back now, and in all */
  refundFee?: number;
  refundedFee?: number;
  /** not yet paid back, of this refund and in all */
  owedRefundFee?: number;
  totalOwedRefundFee?: number;
  paymentSummaryInfos?: PaymentSummaryInfo[];
}

export type ChargePaidBackRsp = ChargeRefundRsp;

/** How a payment stands that waited for an outside channel. */
export interface ChargePayStatusRsp {
  payStatus?: ChargePayStatus;
  /** why it failed */
  message?: string;
  /** the sheet, which has changed once it is paid */
  chargeSheetId?: string;
}

export interface ChargePaidPreCheckRsp {
  isCanPaid?: number;
  /** why it can't be paid */
  message?: string;
  needPay?: number;
}
