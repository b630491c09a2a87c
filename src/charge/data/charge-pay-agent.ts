import { keptForClinic } from "@/base-business/clinic-cache";
import { JsonMapper } from "@/common-base-module/json-mapper";
import type { DeliveryInfo } from "@/data/patient/delivery-info";
import { isOn } from "@/data/settings/switches";
import { KIVApiNetwork } from "@/net/kiv-api-network";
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
  /** as this device has it, with all choices and bargains */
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
  /** the code that the cashier scanned from the payer's phone */
  authCode?: string;
  memberPassword?: string;
  chargeComment?: string;
}

/**
 * Moves money on charge sheets. Call it as `ChargeAgent.x`. A payment that waits for an outside channel is accepted, too:
 * its reply's `payStatus` tells.
 */
export class ChargePayAgent extends ChargeArrearsAgent {
  /** The first payment of a sheet, of all or a part of it. */
  static async putChargeInvoicePaid(options: ChargePaidOptions): Promise<ChargePayRsp> {
    const body = sheetPayment(options);
    const rsp = await KIVApiNetwork.put<ChargePayRsp>(`charge/${options.sheet.id}/paid`, { body });
    chargeStatusPublisher.next(new ChargeEventPaid(rsp));
    return rsp;
  }

  /** The same for a refunded sheet that is charged anew. */
  static async putChargeInvoiceRenewpaid(options: ChargePaidOptions): Promise<ChargeRenewpaidRsp> {
    const body = sheetPayment(options);
    const rsp = await KIVApiNetwork.put<ChargeRenewpaidRsp>(`charge/${options.sheet.id}/renewpaid`, { body });
    chargeStatusPublisher.next(new ChargeEventRenewpaid(rsp));
    return rsp;
  }

  /** The same for a sale, which the service may not know yet. Sent again, the same draft is the same sale. */
  static async postChargeInvoiceDirectPaid(options: ChargePaidOptions): Promise<KivRetailChargeRsp> {
    const { localDraftId } = options.sheet;
    const body = sheetPayment(options);
    const rsp = await KIVApiNetwork.post<KivRetailChargeRsp>("charge/direct-paid", { body });
    chargeStatusPublisher.next(new ChargeEventDirectCharge(localDraftId, rsp));
    return rsp;
  }

  /** What is left of a sheet that was paid in part. */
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

  /** Pays back what earlier refunds have left owed to the patient. */
  static async putChargeInvoicePaidBack(
    chargeId: string,
    payMethod: PayMethod,
    amount: number,
    paySubMode?: KIVScanPayMethod,
    thirdPartyPayCardId?: string,
    transactionIds?: string[],
    chargeComment = "",
    /** of the sheet: keeps a part of the money from going back twice when a reply is lost */
    dataSignature?: string,
  ): Promise<ChargePaidBackRsp> {
    const item = new CombinedPayItem(payMethod, paySubMode, amount, thirdPartyPayCardId, transactionIds);
    const body = { combinedPayItems: [item], chargeComment, dataSignature };
    const rsp = await KIVApiNetwork.put<ChargePaidBackRsp>(`charge/${chargeId}/paidback`, { body });
    chargeStatusPublisher.next(new ChargeEventPaidBack(rsp));
    return rsp;
  }

  // before and while money moves

  /** The ways to pay that the clinic offers, in its own order. */
  static getPayModes(canUseCache = true): Promise<ChargePayModeConfigs[]> {
    return keptForClinic("chargePayModes", canUseCache, async () => {
      const modes = await rowsOf(ChargePayModeConfigs, "charge/config/pay-modes");
      return modes.filter(({ isEnable }) => isOn(isEnable)).sort((a, b) => (a.sort ?? 0) - (b.sort ?? 0));
    });
  }

  /** Whether the sheet could be paid now, and if not, why. */
  static getChargePaidPreCheck(chargeSheetId: string): Promise<ChargePaidPreCheckRsp | undefined> {
    return KIVApiNetwork.get(`charge/${chargeSheetId}/paid-pre-check`);
  }

  static checkChargePayStatus(chargePayTransactionId: string): Promise<ChargePayStatusRsp | undefined> {
    return KIVApiNetwork.get(`charge/paystatus/${chargePayTransactionId}`);
  }

  /** Gives up payments that a sheet still waits for. */
  static absoluteCancelCharge(chargeSheetId: string, chargePayTransactionIds: readonly string[]): Promise<unknown> {
    return KIVApiNetwork.put(`charge/${chargeSheetId}/absolute-cancel`, { body: { chargePayTransactionIds } });
  }

  /** The sheet with what can be refunded of it. `dispensingQueryCheck` 1: what the patient has in hand can't be. */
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

  /** What stands in the way of a refund, by line. */
  static checkChargeRefundPreCheck(
    id: string,
    params: ChargeRefundPreCheckReq,
  ): Promise<ChargeRefundPreCheckRsp | undefined> {
    const options = { body: params, clazz: ChargeRefundPreCheckRsp };
    return KIVApiNetwork.post<ChargeRefundPreCheckRsp | undefined>(`charge/${id}/refund/pre-check`, options);
  }

  /** Who may approve refunds. Where there is nobody, they need no approval. */
  static async getChargeRefundAuditorList(): Promise<RefundAuditorItem[]> {
    return rowsOf(RefundAuditorItem, "charge/config/refund-check-employees");
  }

  // when it went wrong

  /** Payments that the payer has made, but the sheet hasn't got. */
  static async getListAbnormaltransaction(chargeSheetId: string): Promise<AbnormalTransactionList[]> {
    const path = `charge/${chargeSheetId}/list-abnormal-transactions`;
    const answer = await KIVApiNetwork.get<{ records?: object[] } | undefined>(path);
    return (answer?.records ?? []).map((record) => JsonMapper.deserialize(AbnormalTransactionList, record));
  }

  /** Sends such a payment back to its payer. */
  static dealAbnormalRefund(chargeSheetId: string, abnormalTransactionId: string): Promise<unknown> {
    return KIVApiNetwork.put(`charge/${chargeSheetId}/${abnormalTransactionId}/abnormal-refund`);
  }

  static getChargeSettlementExceptionList(chargeSheetId: string): Promise<ChargeSettlementExceptionItem[]> {
    const path = "charge/charge-pay-transaction/list-error-pay-transactions-by-charge-sheet-id";
    return rowsOf(ChargeSettlementExceptionItem, `${path}/${chargeSheetId}`);
  }

  /** Corrects by which modes a sheet was paid. */
  static putChargePayMode({ chargeId, ...body }: ChargePayModeChange): Promise<ChargePaymentMethodRsp | undefined> {
    const options = { body, clazz: ChargePaymentMethodRsp };
    return KIVApiNetwork.put<ChargePaymentMethodRsp | undefined>(`charge/${chargeId}/changepaymode`, options);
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
