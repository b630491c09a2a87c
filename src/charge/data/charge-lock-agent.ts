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
 * Keeps sheets safe while they are paid, brings closed and refunded ones back, and has patients pay on their own phones.
 * Call it as `ChargeAgent.x`.
 */
export class ChargeLockAgent extends ChargeDeliveryAgent {
  /** Keeps others from charging the visit. */
  static putPatientOrderLock(orderId: string): Promise<unknown> {
    return KIVApiNetwork.put(`charge/patientorders/${orderId}/lock`);
  }

  static putPatientOrderUnLock(orderId: string): Promise<unknown> {
    return KIVApiNetwork.put(`charge/patientorders/${orderId}/un-lock`);
  }

  /** Keeps the sheet locked for a payment that still waits for its payer. */
  static putChargeLockRenew(chargePayTransactionId: string): Promise<unknown> {
    return KIVApiNetwork.put(`charge/${chargePayTransactionId}/lock-renew`);
  }

  /** Gives such a payment up. */
  static putChargeUnlock(chargePayTransactionId: string): Promise<unknown> {
    return KIVApiNetwork.put(`charge/${chargePayTransactionId}/cancel-by-charge-pay-transaction-id`);
  }

  /** Lets others have the goods that a sheet holds back. */
  static putChargeUnlockGoods(goodsLockingTaskId: string): Promise<unknown> {
    return KIVApiNetwork.put(`charge/goodslocking/unlock/${goodsLockingTaskId}`);
  }

  static putChargeClosedBillOpen(chargeSheetId: string): Promise<ChargeInvoiceDetailData | undefined> {
    return withSums(KIVApiNetwork.put<ChargeInvoiceDetailData | undefined>(`charge/${chargeSheetId}/open`, sheet));
  }

  /** Charges a refunded sheet anew. */
  static putChargeRefundBillRenew(chargeSheetId: string): Promise<ChargeInvoiceDetailData | undefined> {
    return withSums(KIVApiNetwork.put<ChargeInvoiceDetailData | undefined>(`charge/${chargeSheetId}/renew`, sheet));
  }

  /** Shows what that would be, and leaves the sheet refunded. */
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

  /** What the patient would be asked to pay. */
  static getPushOrder(body: GetPushOrderReq): Promise<GetPushOrderRsp | undefined> {
    return KIVApiNetwork.post<GetPushOrderRsp | undefined>("charge/push-order/preview", {
      body,
      clazz: GetPushOrderRsp,
    });
  }

  /** Puts the sheet on the service, if it isn't there yet, and sends it to the patient. Answers its id. */
  static async createPushOrder(body: CreatePushOrderReq): Promise<string | undefined> {
    const id = (await KIVApiNetwork.post<{ id?: string } | undefined>("charge/push-order", { body }))?.id ?? body.id;
    if (id) chargeStatusPublisher.next(new ChargeEventPushOrder(id));
    return id;
  }

  /** Patients can pay on their phones only with the clinic's online service and its merchant account. */
  static async canShowChargePush(): Promise<boolean> {
    const [online, payment] = await Promise.all([ApiMixService.getQuorinConfig(), ApiMixService.getWeChatPayConfig()]);
    const isOnlineOpen = online?.isQuorinOpen ?? false;
    const canPay = payment?.weChatPayEnable ?? false;
    LogUtils.d(`canShowChargePush: online service ${isOnlineOpen}, payment ${canPay}`);
    return isOnlineOpen && canPay;
  }

  /** Whether the employee wants medicines dispensed as soon as they are paid. */
  static getChargePaidDispensingSetting(): Promise<DispensingSettingConfig | undefined> {
    return ApiMixService.getPropertyV3(...chargeSettings, DispensingSettingConfig);
  }

  static setChargePaidDispensingSetting(data: DispensingSettingConfig): Promise<DispensingSettingConfig | undefined> {
    return ApiMixService.updateProper(...chargeSettings, data, DispensingSettingConfig);
  }
}
