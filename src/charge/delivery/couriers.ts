import { KIVUtils } from "@/base-ui/utils/kiv-utils";
import { DeliveryCompany, type DeliveryInfo } from "@/data/patient/delivery-info";
import { ChargeAgent } from "../data/charge-agent";
import type { ChargeForm, ChargeInvoiceDetailData } from "../data/charge-records";
import { areSentTogether } from "../utils/delivery";
import { expectDeliveryFee } from "../utils/delivery-fee";
import { calculatingPrice } from "../utils/sheet-calculation";

// Who delivers to an address, and for how much.

export interface Couriers {
  companies: DeliveryCompany[];
  /** explains the fee of each courier, by the courier's id */
  ruleInfos: Map<string | undefined, string | undefined>;
}

/** The couriers for an address. An outside pharmacy has its own. */
export async function couriersTo(info: DeliveryInfo, chargeForm?: ChargeForm): Promise<Couriers> {
  const { addressProvinceId, addressCityId, addressDistrictId } = info;
  if (chargeForm?.isAirPharmacy) {
    const { vendorId, usageScopeId } = chargeForm;
    const region = { addressProvinceId, addressCityId, addressDistrictId };
    const rules = await ChargeAgent.getAirPharmacyAvailableCompany({ vendorId, usageScopeId, ...region });
    const companies = rules.map(({ id, name, payerTypes: availablePayTypes }) =>
      Object.assign(new DeliveryCompany(), { id, name, availablePayTypes }),
    );
    return { companies, ruleInfos: new Map(rules.map(({ id, ruleInfo }) => [id, ruleInfo])) };
  }
  const address = [addressProvinceId, addressCityId, addressDistrictId] as const;
  const isVirtual = chargeForm?.isVirtualPharmacy;
  const [companies, rule] = await Promise.all([
    ChargeAgent.getAvailableCompaniesByExpress(...address, isVirtual ? 1 : 0),
    // not essential, because it only explains the fee
    ChargeAgent.getDeliveryRule(...address).catchIgnore(),
  ]);
  return { companies, ruleInfos: new Map(companies.map(({ id }) => [id, rule?.ruleInfo])) };
}

/** The numbers of all orders that are sent together with this one. */
export const getPrescriptionChineseIndex = (forms: readonly ChargeForm[], order: ChargeForm) =>
  forms
    .filter((form) => form.isAirPharmacy)
    .flatMap((form, index) => (areSentTogether(form, order) ? KIVUtils.toChineseNum(index + 1) : []))
    .join("、");

/** Asks the service for the delivery fee. `sheet` must be a copy, because it is changed. */
export async function deliveryFeeOf(
  sheet: ChargeInvoiceDetailData,
  info: DeliveryInfo,
  formKey?: string,
): Promise<number | undefined> {
  const form = formKey ? sheet.chargeForms?.find((one) => one.compareKey() === formKey) : undefined;
  if (form) form.deliveryInfo = info;
  else Object.assign(sheet, { deliveryType__: 1, deliveryInfo: info });
  expectDeliveryFee(sheet, info.expectDeliverFee__, form);
  const { chargeForms = [], deliveryFee } = await calculatingPrice(sheet);
  // if the answer has no fee, the delivery's own form tells it
  if (!form) return deliveryFee ?? chargeForms.find((one) => one.isDelivery)?.totalPrice;
  const priced = chargeForms.find(({ keyId }) => keyId === form.keyId);
  return priced?.chargeFormItems?.find((item) => item.isDelivery)?.totalPrice ?? 0;
}
