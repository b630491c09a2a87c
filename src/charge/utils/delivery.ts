import { Toast } from "@/base-ui/toast/toast";
import { StringUtils } from "@/base-ui/utils/string-utils";
import type { DeliveryInfo } from "@/data/patient/delivery-info";
import { DeliveryPayType } from "@/data/patient/patient-codes";
import type { ChargeForm, ChargeInvoiceDetailData } from "../data/charge-records";

/** What keeps a sheet with a delivery from being charged, in words. */
function missingForDelivery({ deliveryType__, deliveryInfo, deliveryFee }: ChargeInvoiceDetailData): string {
  if (deliveryType__ !== 1) return "";
  const { deliveryMobile, deliveryCountryCode, deliveryCompany, deliveryPayType } = deliveryInfo ?? {};
  if (!deliveryInfo?.displayAddress("/", true)) return "收货地址不能为空";
  if (!deliveryMobile) return "收货人电话号码不能为空";
  if (!StringUtils.validateMobile(deliveryMobile, deliveryCountryCode)) return "收货人电话号码格式错误";
  if (!deliveryCompany?.id) return "请选择快递公司";
  // free delivery costs 0
  return deliveryPayType === DeliveryPayType.cashNow && deliveryFee == null ? "快递费不能为空" : "";
}

export function validateDeliveryInfoForCharge(chargeData: ChargeInvoiceDetailData): boolean {
  return !missingForDelivery(chargeData);
}

/** The same, and tells the cashier what is missing. */
export function checkDeliveryAndDecoctionForCharge(data: ChargeInvoiceDetailData): boolean {
  const missing = missingForDelivery(data);
  if (missing) Toast.show(missing, { warning: true });
  return !missing;
}

/** The address stays for the next time when delivery is switched off. The fee follows with the next calculation. */
export function setDeliveryInfo(
  chargeData: ChargeInvoiceDetailData,
  delivery: boolean,
  deliveryInfo?: DeliveryInfo,
): void {
  chargeData.deliveryType__ = delivery ? 1 : 0;
  chargeData.deliveryInfo = deliveryInfo;
}

/** For an order from an outside pharmacy, which is sent by itself. */
export function setDeliveryInfoWithChargeForm(
  chargeForm: ChargeForm,
  delivery: boolean,
  deliveryInfo?: DeliveryInfo,
): void {
  chargeForm.deliveryInfo = delivery ? deliveryInfo : undefined;
}
