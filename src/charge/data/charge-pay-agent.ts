import { keptForClinic } from "@/base-business/clinic-cache";
import { JsonMapper } from "@/common-base-module/json-mapper";
import type { DeliveryInfo } from "@/data/patient/delivery-info";
import { isOn } from "@/data/settings/switches";
import { KIVApiNetwork } from "@/net/kiv-api-network";
import { reached } from "@/net/refusal";
import { ChargeArrearsAgent } from "./charge-arrears-agent";
import { KIVScanPayMethod, PayMethod } from "./charge-codes";
import {
  ChargeEventDirectCharge,
  ChargeEventPaid,
  ChargeEventPaidBack,
  ChargeEventRefund,
  ChargeEventRenewpaid,
  ChargeEventRepaid,
  chargeStatusPublisher,
} from "./charge-events";
import { ChargeInvoiceDetailData } from "./charge-records";
import { sheetToPay } from "./charge-requests";
import { ChargePayModeConfigs } from "./charge-settings";
import { CombinedPayItem } from "./payment/combined-pay-item";
import {
  AbnormalTransactionList,
  ChargePaymentMethodRsp,
  ChargeRefundPreCheckRsp,
  ChargeSettlementExceptionItem,
  RefundAuditorItem,
} from "./payment/payment-records";
import type {
  ChargePaidBackRsp,
  ChargePaidPreCheckRsp,
  ChargePayRsp,
  ChargePayStatusRsp,
  ChargeRefundRsp,
  ChargeRenewpaidRsp,
  ChargeRepaidRsp,
  KivRetailChargeRsp,
} from "./payment/payment-replies";
import type {
  ChargePayModeChange,
  ChargeRefundPreCheckReq,
  ChargeRefundRequest,
  ChargeRepaidRequest,
  RetailPayReq,
  SheetPayment,
} from "./payment/payment-requests";

export interface ChargePaidOptions {
  /** the sheet with all choices and price changes made on this device */
  sheet: ChargeInvoiceDetailData;
  combinedPayItems: CombinedPayItem[];
  receivableFee: number;
  chargeComment?: string;
  dispensing?: number;
}

export interface ChargeRepaidOptions {
  chargeId: string;
  receivableFee?: number;
  payMethod: PayMethod;
  amount: number;
  dispensing?: number;
  deliveryInfo?: DeliveryInfo;
  deliveryType?: number;
  dataSignature?: string;
  thirdPartyPayCardId?: string | null;
  /** the payment code scanned from the payer's phone */
  authCode?: string;
  memberPassword?: string;
  chargeComment?: string;
}

/**
 * Requests to pay and refund charge sheets. Call them as `ChargeAgent.x`. A payment that waits for an outside channel
 * also resolves; check `payStatus` of the reply.
 */
export class ChargePayAgent extends ChargeArrearsAgent {
  /** Makes the first payment of a sheet, completely or in part. */
  static async putChargeInvoicePaid(options: ChargePaidOptions): Promise<ChargePayRsp> {
    const body = sheetPayment(options);
    const rsp = await KIVApiNetwork.put<ChargePayRsp>(`charge/${options.sheet.id}/paid`, { body });
    chargeStatusPublisher.next(new ChargeEventPaid(rsp));
    return rsp;
  }

  /** Pays a refunded sheet that is charged again. */
  static async putChargeInvoiceRenewpaid(options: ChargePaidOptions): Promise<ChargeRenewpaidRsp> {
    const body = sheetPayment(options);
    const rsp = await KIVApiNetwork.put<ChargeRenewpaidRsp>(`charge/${options.sheet.id}/renewpaid`, { body });
    chargeStatusPublisher.next(new ChargeEventRenewpaid(rsp));
    return rsp;
  }

  /** Pays a sale that the service may not have yet. If the same draft is sent again, it counts as the same sale. */
  static async postChargeInvoiceDirectPaid(options: ChargePaidOptions): Promise<KivRetailChargeRsp> {
    const { localDraftId } = options.sheet;
    const body = sheetPayment(options);
    const rsp = await KIVApiNetwork.post<KivRetailChargeRsp>("charge/direct-paid", { body });
    chargeStatusPublisher.next(new ChargeEventDirectCharge(localDraftId, rsp));
    return rsp;
  }

  /** Pays the rest of a partly paid sheet. */
  static async putChargeInvoiceRepaid(options: ChargeRepaidOptions): Promise<ChargeRepaidRsp> {
    const { chargeId, payMethod, amount, thirdPartyPayCardId, authCode, memberPassword, ...others } = options;
    const isScanned = payMethod === PayMethod.payKIVPay;
    const item = new CombinedPayItem(
      payMethod,
      isScanned ? KIVScanPayMethod.scanQrCode : undefined,
      amount,
      thirdPartyPayCardId ?? undefined,
      undefined,
      isScanned ? authCode : undefined,
      payMethod === PayMethod.payMemberCard ? memberPassword : undefined,
    );
    const body: ChargeRepaidRequest = { chargeComment: "", ...others, combinedPayItems: [item] };
    const rsp = await KIVApiNetwork.put<ChargeRepaidRsp>(`charge/${chargeId}/repaid`, { body });
    chargeStatusPublisher.next(new ChargeEventRepaid(rsp));
    return rsp;
  }

  static async putChargeInvoiceRefund(chargeId: string, body: ChargeRefundRequest): Promise<ChargeRefundRsp> {
    const rsp = await KIVApiNetwork.put<ChargeRefundRsp>(`charge/${chargeId}/refund`, { body });
    chargeStatusPublisher.next(new ChargeEventRefund(rsp));
    return rsp;
  }

  /** Pays out what earlier refunds still owe the patient. */
  static async putChargeInvoicePaidBack(
    chargeId: string,
    payMethod: PayMethod,
    amount: number,
    paySubMode?: KIVScanPayMethod,
    thirdPartyPayCardId?: string,
    transactionIds?: string[],
    chargeComment = "",
    /** the sheet's signature; it prevents a double payment if a reply was lost */
    dataSignature?: string,
  ): Promise<ChargePaidBackRsp> {
    const item = new CombinedPayItem(payMethod, paySubMode, amount, thirdPartyPayCardId, transactionIds);
    const body = { combinedPayItems: [item], chargeComment, dataSignature };
    const rsp = await KIVApiNetwork.put<ChargePaidBackRsp>(`charge/${chargeId}/paidback`, { body });
    chargeStatusPublisher.next(new ChargeEventPaidBack(rsp));
    return rsp;
  }

  // before and during a payment

  /** The clinic's payment methods, in its own order. */
  static getPayModes(canUseCache = true): Promise<ChargePayModeConfigs[]> {
    return keptForClinic("chargePayModes", canUseCache, async () => {
      const modes = await rowsOf(ChargePayModeConfigs, "charge/config/pay-modes");
      return modes.filter(({ isEnable }) => isOn(isEnable)).sort((a, b) => (a.sort ?? 0) - (b.sort ?? 0));
    });
  }

  /** Whether the sheet can be paid now, or the reason why not. */
  static getChargePaidPreCheck(chargeSheetId: string): Promise<ChargePaidPreCheckRsp | undefined> {
    return KIVApiNetwork.get(`charge/${chargeSheetId}/paid-pre-check`);
  }

  static checkChargePayStatus(chargePayTransactionId: string): Promise<ChargePayStatusRsp | undefined> {
    return KIVApiNetwork.get(`charge/paystatus/${chargePayTransactionId}`);
  }

  /** Cancels payments for which a sheet is still waiting. */
  static absoluteCancelCharge(chargeSheetId: string, chargePayTransactionIds: readonly string[]): Promise<unknown> {
    return KIVApiNetwork.put(`charge/${chargeSheetId}/absolute-cancel`, { body: { chargePayTransactionIds } });
  }

  /**
   * Loads a sheet with the quantities that can be refunded. With `dispensingQueryCheck` 1 these exclude what the
   * patient has already received.
   */
  static queryChargeRefundDetail({
    chargeSheetId,
    dispensingQueryCheck = 0,
  }: {
    chargeSheetId: string;
    dispensingQueryCheck?: number;
  }): Promise<ChargeInvoiceDetailData | undefined> {
    return KIVApiNetwork.get<ChargeInvoiceDetailData | undefined>(`charge/${chargeSheetId}/refund-detail`, {
      queryParameters: { dispensingQueryCheck },
      clazz: ChargeInvoiceDetailData,
    });
  }

  /** The reasons against a refund, by line. */
  static checkChargeRefundPreCheck(
    id: string,
    params: ChargeRefundPreCheckReq,
  ): Promise<ChargeRefundPreCheckRsp | undefined> {
    const options = { body: params, clazz: ChargeRefundPreCheckRsp };
    return KIVApiNetwork.post<ChargeRefundPreCheckRsp | undefined>(`charge/${id}/refund/pre-check`, options);
  }

  /** The employees who can approve refunds. If there are none, no approval is needed. */
  static async getChargeRefundAuditorList(): Promise<RefundAuditorItem[]> {
    return rowsOf(RefundAuditorItem, "charge/config/refund-check-employees");
  }

  // when a payment has gone wrong

  /** Payments that were made but aren't recorded on the sheet. */
  static async getListAbnormaltransaction(chargeSheetId: string): Promise<AbnormalTransactionList[]> {
    const path = `charge/${chargeSheetId}/list-abnormal-transactions`;
    const answer = await KIVApiNetwork.get<{ records?: object[] } | undefined>(path);
    return (answer?.records ?? []).map((record) => JsonMapper.deserialize(AbnormalTransactionList, record));
  }

  /** Sends a payment that isn't recorded on its sheet back to the payer. */
  static dealAbnormalRefund(chargeSheetId: string, abnormalTransactionId: string): Promise<unknown> {
    return KIVApiNetwork.put(`charge/${chargeSheetId}/${abnormalTransactionId}/abnormal-refund`);
  }

  static getChargeSettlementExceptionList(chargeSheetId: string): Promise<ChargeSettlementExceptionItem[]> {
    const path = "charge/charge-pay-transaction/list-error-pay-transactions-by-charge-sheet-id";
    return rowsOf(ChargeSettlementExceptionItem, `${path}/${chargeSheetId}`);
  }

  /** Corrects the payment methods of a sheet. */
  static putChargePayMode({ chargeId, ...body }: ChargePayModeChange): Promise<ChargePaymentMethodRsp | undefined> {
    const clazz = ChargePaymentMethodRsp;
    const isCorrected = ({ chargeTransactions: payments = [] }: ChargePaymentMethodRsp) =>
      (body.chargeTransactions ?? []).every(
        ({ id, changePayMode }) => !changePayMode || payments.find((one) => one.id === id)?.payMode === changePayMode,
      );
    return reached<ChargePaymentMethodRsp | undefined>(
      () => KIVApiNetwork.put(`charge/${chargeId}/changepaymode`, { body, clazz }),
      async () => {
        const sheet = await KIVApiNetwork.get(`charge/${chargeId}`, { clazz });
        return isCorrected(sheet) ? sheet : undefined;
      },
    );
  }
}

const sheetPayment = ({ sheet, chargeComment = "", ...payment }: ChargePaidOptions): SheetPayment & RetailPayReq => ({
  ...sheetToPay(sheet),
  ...payment,
  chargeComment,
});

async function rowsOf<T extends object>(clazz: new () => T, path: string): Promise<T[]> {
  const answer = await KIVApiNetwork.get<{ rows?: object[] } | undefined>(path);
  return (answer?.rows ?? []).map((row) => JsonMapper.deserialize(clazz, row));
}
