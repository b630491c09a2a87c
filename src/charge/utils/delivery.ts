import { Toast } from "@/base-ui/toast/toast";
import { StringUtils } from "@/base-ui/utils/string-utils";
import type { DeliveryInfo } from "@/data/patient/delivery-info";
import { DeliveryPayType } from "@/data/patient/patient-codes";
import { ChargeFormItemStatus, ChargeStatus } from "../data/charge-codes";
import type { ChargeForm, ChargeInvoiceDetailData } from "../data/charge-records";
import { hasParcel, isLeftOut } from "../data/form-preparer";

/** Whether it is an outside pharmacy's order that can't be charged yet. */
export const lacksAddress = (form: ChargeForm): boolean =>
  form.isAirPharmacy && !form.status && !form.getDeliveryInfo()?.displayAddress();

/** What is missing for the deliveries, as a text. Empty if nothing is. */
function missingForDelivery(sheet: ChargeInvoiceDetailData): string {
  const { deliveryInfo, deliveryFee, status, chargeForms = [] } = sheet;
  if (chargeForms.some((form) => lacksAddress(form) && !isLeftOut(form, chargeForms))) return "收货地址不能为空";
  if (!hasParcel(sheet)) return "";
  const { deliveryMobile, deliveryCountryCode, deliveryCompany, deliveryPayType } = deliveryInfo ?? {};
  if (!deliveryInfo?.displayAddress("/", true)) return "收货地址不能为空";
  if (!deliveryMobile) return "收货人电话号码不能为空";
  if (!StringUtils.validateMobile(deliveryMobile, deliveryCountryCode)) return "收货人电话号码格式错误";
  if (!deliveryCompany?.id) return "请选择快递公司";
  // 0 is a valid fee
  if (deliveryPayType !== DeliveryPayType.cashNow || deliveryFee != null) return "";
  // the rest of a bill is only what was charged at first
  return status === ChargeStatus.partCharged ? "已收部分款项，不能加收快递费，请选择到付" : "快递费不能为空";
}

/** Whether the clinic's delivery fee was charged, so that it can only be refunded. */
export const hasPaidParcel = ({ chargeForms = [] }: ChargeInvoiceDetailData): boolean =>
  chargeForms
    .filter((form) => form.isDelivery)
    .flatMap(({ chargeFormItems = [] }) => chargeFormItems)
    .some(({ status }) => status === ChargeFormItemStatus.charged);

export function validateDeliveryInfoForCharge(chargeData: ChargeInvoiceDetailData): boolean {
  return !missingForDelivery(chargeData);
}

/** Whether the details of the delivery are complete. If not, tells the cashier what is missing. */
export function checkDeliveryAndDecoctionForCharge(data: ChargeInvoiceDetailData): boolean {
  const missing = missingForDelivery(data);
  if (missing) Toast.show(missing, { warning: true });
  return !missing;
}

/**
 * Switches the delivery on or off. The address is kept when it is switched off, and the next calculation updates the
 * fee.
 */
export function setDeliveryInfo(
  chargeData: ChargeInvoiceDetailData,
  delivery: boolean,
  deliveryInfo?: DeliveryInfo,
): void {
  chargeData.deliveryType__ = delivery ? 1 : 0;
  chargeData.deliveryInfo = deliveryInfo;
}

/** The same for an outside pharmacy's order, which has its own delivery. */
export function setDeliveryInfoWithChargeForm(
  chargeForm: ChargeForm,
  delivery: boolean,
  deliveryInfo?: DeliveryInfo,
): void {
  chargeForm.deliveryInfo = delivery ? deliveryInfo : undefined;
}

/** Whether the same pharmacy prepares both orders in the same way, and sends them together. */
export const areSentTogether = (one: ChargeForm, other: ChargeForm): boolean =>
  one.isAirPharmacy &&
  other.isAirPharmacy &&
  one.vendorId === other.vendorId &&
  one.usageScopeId === other.usageScopeId;
