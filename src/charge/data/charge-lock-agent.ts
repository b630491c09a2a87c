import { LogUtils } from "@/common-base-module/log";
import { ApiMixService } from "@/data/settings/api-mix-service";
import { KIVApiNetwork } from "@/net/kiv-api-network";
import { ChargeDeliveryAgent } from "./charge-delivery-agent";
import { ChargeEventPushOrder, chargeStatusPublisher } from "./charge-events";
import { ChargeInvoiceDetailData } from "./charge-records";
import { DispensingSettingConfig } from "./charge-settings";
import { PushScanCodeInfo } from "./payment/payment-records";
import { type CreatePushOrderReq, type GetPushOrderReq, GetPushOrderRsp } from "./payment/push-orders";
import type { PushScanSceneType, PushScanStatus } from "./payment/push-scan-codes";
import { fillSums } from "./sheet-sums";

const sheet = { clazz: ChargeInvoiceDetailData };
async function withSums(answer: Promise<ChargeInvoiceDetailData | undefined>) {
  const detailData = await answer;
  if (detailData) fillSums(detailData);
  return detailData;
}

const chargeSettings = ["cli_emp", "", "clinicEmployeeChargeSettings"] as const;

/**
 * Requests to lock sheets while they are paid, to charge refunded sheets again, and to let patients pay on their
 * phones. Call them as `ChargeAgent.x`.
 */
export class ChargeLockAgent extends ChargeDeliveryAgent {
  /** Locks a visit, so that nobody else can charge it. */
  static putPatientOrderLock(orderId: string): Promise<unknown> {
    return KIVApiNetwork.put(`charge/patientorders/${orderId}/lock`);
  }

  static putPatientOrderUnLock(orderId: string): Promise<unknown> {
    return KIVApiNetwork.put(`charge/patientorders/${orderId}/un-lock`);
  }

  /** Extends the lock of a sheet whose payment is still waiting for the payer. */
  static putChargeLockRenew(chargePayTransactionId: string): Promise<unknown> {
    return KIVApiNetwork.put(`charge/${chargePayTransactionId}/lock-renew`);
  }

  /** Cancels a payment that is still waiting for the payer. */
  static putChargeUnlock(chargePayTransactionId: string): Promise<unknown> {
    return KIVApiNetwork.put(`charge/${chargePayTransactionId}/cancel-by-charge-pay-transaction-id`);
  }

  /** Releases the goods that are reserved for a sheet. */
  static putChargeUnlockGoods(goodsLockingTaskId: string): Promise<unknown> {
    return KIVApiNetwork.put(`charge/goodslocking/unlock/${goodsLockingTaskId}`);
  }

  static putChargeClosedBillOpen(chargeSheetId: string): Promise<ChargeInvoiceDetailData | undefined> {
    return withSums(KIVApiNetwork.put<ChargeInvoiceDetailData | undefined>(`charge/${chargeSheetId}/open`, sheet));
  }

  /** Reopens a refunded sheet to charge it again. */
  static putChargeRefundBillRenew(chargeSheetId: string): Promise<ChargeInvoiceDetailData | undefined> {
    return withSums(KIVApiNetwork.put<ChargeInvoiceDetailData | undefined>(`charge/${chargeSheetId}/renew`, sheet));
  }

  /** Loads the sheet as it would be when charged again, without reopening it. */
  static getRechargeDetail(chargeSheetId: string): Promise<ChargeInvoiceDetailData | undefined> {
    return withSums(KIVApiNetwork.get<ChargeInvoiceDetailData | undefined>(`charge/${chargeSheetId}/renew`, sheet));
  }

  /** The code that a patient scans to pay for a visit. */
  static getPushScanCodeDetail(patientOrderId: string, type: PushScanSceneType): Promise<PushScanCodeInfo | undefined> {
    const options = { queryParameters: { type }, clazz: PushScanCodeInfo };
    return KIVApiNetwork.get<PushScanCodeInfo | undefined>(
      `charge/patientorder/${patientOrderId}/push-scan-code`,
      options,
    );
  }

  static async getPushScanCodeStatus(key: string): Promise<PushScanStatus | undefined> {
    const path = `charge/push-scan-code/${key}/status`;
    return (await KIVApiNetwork.get<{ status?: PushScanStatus } | undefined>(path, { silent: true }))?.status;
  }

  static pushOrdertoPatient(chargeSheetId: string): Promise<unknown> {
    return KIVApiNetwork.put(`charge/${chargeSheetId}/push-order`);
  }

  /** Shows what the patient would be asked to pay. */
  static getPushOrder(body: GetPushOrderReq): Promise<GetPushOrderRsp | undefined> {
    return KIVApiNetwork.post<GetPushOrderRsp | undefined>("charge/push-order/preview", {
      body,
      clazz: GetPushOrderRsp,
    });
  }

  /**
   * Sends the sheet to the patient's phone for payment, and saves it first if the service doesn't have it. Answers its
   * id.
   */
  static async createPushOrder(body: CreatePushOrderReq): Promise<string | undefined> {
    const id = (await KIVApiNetwork.post<{ id?: string } | undefined>("charge/push-order", { body }))?.id ?? body.id;
    if (id) chargeStatusPublisher.next(new ChargeEventPushOrder(id));
    return id;
  }

  /** Whether patients can pay on their phones: this needs the clinic's online service and its merchant account. */
  static async canShowChargePush(): Promise<boolean> {
    const [online, payment] = await Promise.all([ApiMixService.getQuorinConfig(), ApiMixService.getWeChatPayConfig()]);
    const isOnlineOpen = online?.isQuorinOpen ?? false;
    const canPay = payment?.weChatPayEnable ?? false;
    LogUtils.d(`canShowChargePush: online service ${isOnlineOpen}, payment ${canPay}`);
    return isOnlineOpen && canPay;
  }

  /** The employee's setting whether medicines are dispensed directly after payment. */
  static getChargePaidDispensingSetting(): Promise<DispensingSettingConfig | undefined> {
    return ApiMixService.getPropertyV3(...chargeSettings, DispensingSettingConfig);
  }

  static setChargePaidDispensingSetting(data: DispensingSettingConfig): Promise<DispensingSettingConfig | undefined> {
    return ApiMixService.updateProper(...chargeSettings, data, DispensingSettingConfig);
  }
}
