/*
 * Keeps orders to outside pharmacies in step with what the service offers: current prices and
 * couriers, a vendor and usage scope for an order, and a medicine state that is still available.
 * The exported functions write into the forms they are given instead of returning new ones. For
 * prices, all suitable orders go out in one request, and each answer finds its form again by the
 * compare key. What differs is then copied onto the lines and the delivery info, and the two flags
 * in the result tell the caller what has changed.
 */
import { PharmacyType } from "@/data/goods/goods-types";
import { AirPharmacyUtils } from "@/outpatient/air-pharmacy/air-pharmacy-utils";
import type { AirPharmacyCalculateForm, AirPharmacyCalculateRspForm } from "../data/air-pharmacy/air-pharmacy-records";
import { ChargeAgent } from "../data/charge-agent";
import type { ChargeForm, ChargeFormItem } from "../data/charge-records";

// Orders from outside pharmacies, whose prices can change at any time.

const isMedicine = (item: ChargeFormItem): boolean => !item.isDecoction && !item.isDelivery && !item.isIngredient;
/**
 * A form without a status counts as open, just like one with status 0.
 */
const isOpenOrder = (form: ChargeForm): boolean => form.isAirPharmacy && !form.status;

/** Converts an order for the pharmacies' price calculation. */
function toAirPharmacyCalculateForm(form: ChargeForm): AirPharmacyCalculateForm {
  const { sort, vendorId, usageScopeId, medicineStateScopeId, specification, doseCount, chargeFormItems = [] } = form;
  return {
    keyId: form.compareKey(),
    sort,
    vendorId,
    usageScopeId,
    medicineStateScopeId,
    goodsTypeId: AirPharmacyUtils.specificationToType(specification),
    totalProcessCount: form.usageInfo?.totalProcessCount,
    deliveryInfo: destinationOf(form),
    items: chargeFormItems.filter(isMedicine).map((item) => {
      // The dose count is the line's own here, while usageInfo below carries the form's. priceOf
      // later finds the line's new price by productId, so that has to be sent along.
      const { productId, name, unit, unitCount, unitPrice } = item;
      return { productId, name, unit, unitCount, unitPrice, doseCount: item.doseCount };
    }),
    usageInfo: { ...form.usageInfo, doseCount, specification },
  };
}

function destinationOf(form: ChargeForm): AirPharmacyCalculateForm["deliveryInfo"] {
  const info = form.getDeliveryInfo();
  if (!info) return undefined;
  const { deliveryName, deliveryMobile, deliveryPayType, deliveryCompany } = info;
  return {
    ...info.address(),
    deliveryName,
    deliveryMobile,
    deliveryPayType,
    logisticsCompanyId: deliveryCompany?.id,
  };
}

/**
 * A new price on the delivery line sets deliveryUpdate, as a new courier does. Changed medicine,
 * decoction and ingredient prices set priceChanged. Both can be true at once.
 */
export interface AirPharmacyUpdate {
  deliveryUpdate: boolean;
  priceChanged: boolean;
}

/** Updates the prices and couriers of unpaid orders. If something has changed, the sheet has to be calculated again. */
export async function refreshAirPharmacy(chargeForms: readonly ChargeForm[] = []): Promise<AirPharmacyUpdate> {
  const update = { deliveryUpdate: false, priceChanged: false };
  // Without a vendor or a medicine line there is nothing to calculate, so an order that holds only
  // a delivery line is left out.
  const orders = chargeForms.filter((form) => {
    return isOpenOrder(form) && !!form.vendorId && form.chargeFormItems?.some(isMedicine);
  });
  if (orders.length === 0) return update;
  const answers = await ChargeAgent.getAirPharmacyCalculate({ forms: orders.map(toAirPharmacyCalculateForm) });
  for (const form of orders) {
    // Answers are matched by key and not by position. An order without an answer keeps its prices
    // and courier.
    const answer = answers.find(({ keyId }) => keyId === form.compareKey());
    if (!answer) continue;
    for (const item of form.chargeFormItems ?? []) {
      if (takePrice(item, answer)) update[item.isDelivery ? "deliveryUpdate" : "priceChanged"] = true;
    }
    if (takeCourier(form, answer)) update.deliveryUpdate = true;
  }
  return update;
}

function takePrice(item: ChargeFormItem, answer: AirPharmacyCalculateRspForm): boolean {
  const price = priceOf(item, answer);
  // Undefined means that the answer has no price for this line, but 0 is a price and is taken
  // over. A line at 12 with an answer of 12.5 changes and gives true; the same answer again gives
  // false.
  if (price === undefined || price === item.unitPrice) return false;
  item.unitPrice = price;
  item.sourceUnitPrice = price;
  return true;
}

function priceOf(item: ChargeFormItem, answer: AirPharmacyCalculateRspForm): number | undefined {
  if (item.isDecoction) return answer.processPrice;
  if (item.isIngredient) return answer.ingredientPrice;
  if (item.isDelivery) return answer.deliveryPrice;
  return answer.orderItems?.find(({ productId }) => productId === item.productId)?.unitPrice;
}

function takeCourier(form: ChargeForm, { orderDeliveryRule }: AirPharmacyCalculateRspForm): boolean {
  const info = form.getDeliveryInfo();
  const company = orderDeliveryRule?.company;
  if (!info || !company?.id || company.id === info.deliveryCompany?.id) return false;
  info.deliveryCompany = company;
  return true;
}

/**
 * Completes an order with what is made from the herbs and with the pharmacy's offer, which sheets don't include. If the
 * service can't be reached, the order stays as it is.
 */
export async function fixAirPharmacyPrescription(chargeForm: ChargeForm): Promise<void> {
  const scopes = (await ChargeAgent.getUsageScopes(true).catchIgnore()) ?? [];
  chargeForm.usageScopeId ??= scopes[0]?.id;
  // Read only after the default above is set, so that the vendors are requested for the filled-in
  // scope.
  const { usageScopeId, vendorId, specification = "", pharmacyNo } = chargeForm;
  const scope = scopes.find(({ id }) => id === usageScopeId) ?? scopes[0];
  chargeForm.usageScopeName__ = scope?.name ?? chargeForm.usageScopeName__;
  const vendors = await ChargeAgent.getVendors({
    goodsTypeId: AirPharmacyUtils.specificationToType(specification),
    vendorId,
    usageScopeId,
    pharmacyNo,
    medicineStateScopeId: chargeForm.medicineStateScopeId ?? scope?.children?.[0]?.id,
    doseCount: 0,
    airPharmacyFormItems: [],
  });
  // a new order gets the suggested pharmacy
  const vendor = vendorId
    ? vendors.find((one) => one.vendorId === vendorId)
    : (vendors.find(({ checked }) => checked) ?? vendors[0]);
  // A vendor chosen earlier that is missing from the answer isn't swapped for another one; the
  // order keeps its vendorId.
  if (!vendor) return;
  Object.assign(chargeForm, { vendor__: vendor, vendorId: vendor.vendorId, pharmacyType: PharmacyType.air });
  chargeForm.medicineStateScopeId ??= vendor.vendorAvailableMedicalStates?.[0];
}

/**
 * If the pharmacy doesn't offer the chosen state of the medicine any more, changes it to the first one that it offers.
 */
export async function fixAirPharmacyMedicalState(chargeForms: readonly ChargeForm[] = []): Promise<void> {
  const orders = chargeForms.filter(isOpenOrder);
  if (orders.length === 0) return;
  const scopes = await ChargeAgent.getUsageScopes(true);
  for (const form of orders) {
    const scope = scopes.find(({ id }) => id === form.usageScopeId);
    const states = scope?.children ?? [];
    form.usageScopeName__ = scope?.name ?? form.usageScopeName__;
    // If the scope is unknown or has no states, the choice stays. With states a and b, an order
    // with c gets a, and one with b is left alone.
    if (states[0] && !states.some(({ id }) => id === form.medicineStateScopeId)) {
      form.medicineStateScopeId = states[0].id;
    }
  }
}
