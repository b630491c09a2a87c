import type { DeliveryInfo } from "@/data/patient/delivery-info";
import { KIVApiNetwork } from "@/net/kiv-api-network";
import { calculateRequest, sheetToCalculate } from "./charge-calculation";
import { KIVScanPayMethod, PayMethod } from "./charge-codes";
import {
  ChargeEventPaid,
  ChargeEventPaidBack,
  ChargeEventRefund,
  ChargeEventRepaid,
  chargeStatusPublisher,
} from "./charge-events";
import type { ChargeInvoiceDetailData } from "./charge-records";
import { CombinedPayItem } from "./combined-pay-item";
import type { ChargePaidBackRsp, ChargePayRsp, ChargeRefundRsp, ChargeRepaidRsp } from "./payment-replies";
import type { ChargeRefundRequest, ChargeRepaidRequest } from "./payment-requests";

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
export class ChargePayAgent {
  /** The first payment of a sheet, of all or a part of it. */
  static async putChargeInvoicePaid({ sheet, ...payment }: ChargePaidOptions): Promise<ChargePayRsp> {
    const body = { ...calculateRequest(sheetToCalculate(sheet)), ...payment };
    const rsp = await KIVApiNetwork.put<ChargePayRsp>(`charge/${sheet.id}/paid`, { body });
    chargeStatusPublisher.next(new ChargeEventPaid(rsp));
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
    const body: ChargeRepaidRequest = { ...others, combinedPayItems: [item] };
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
  ): Promise<ChargePaidBackRsp> {
    const item = new CombinedPayItem(payMethod, paySubMode, amount, thirdPartyPayCardId, transactionIds);
    const body = { combinedPayItems: [item], chargeComment };
    const rsp = await KIVApiNetwork.put<ChargePaidBackRsp>(`charge/${chargeId}/paidback`, { body });
    chargeStatusPublisher.next(new ChargeEventPaidBack(rsp));
    return rsp;
  }
}
