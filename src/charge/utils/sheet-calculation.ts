import { assignPresent } from "@/common-base-module/merge";
import { subtract } from "@/data/goods/quantities";
import { ChargeAgent } from "../data/charge-agent";
import type { ChargeCalculateRspData } from "../data/charge-calculation";
import {
  type ChargeForm,
  type ChargeFormItem,
  type ChargeInvoiceDetailData,
  ChargeSheetSummary,
} from "../data/charge-records";
import { sheetToCalculate } from "../data/charge-requests";
import { isLeftOut } from "../data/form-preparer";
import { fillSums } from "../data/sheet-sums";

// Has the service calculate the prices of a sheet.

/** Calculates what the sheet costs. The sheet's prices aren't changed. */
export async function calculatingPrice(detailData: ChargeInvoiceDetailData): Promise<ChargeCalculateRspData> {
  // the answer refers to forms and lines by these keys
  detailData.fillKeyIds();
  const request = sheetToCalculate(detailData);
  const target = detailData.chargeSheetSummary?.expectedTotalPrice__;
  if (target === undefined) return ChargeAgent.postChargeInvoiceCalculate(request);
  // the service refuses the reduction from a former total if the lines cost less than that by now
  const rsp = await ChargeAgent.postChargeInvoiceCalculate({ ...request, expectedAdjustmentFee: 0 });
  const expectedAdjustmentFee = subtract(target, rsp.chargeSheetSummary?.afterRoundingDiscountedTotalFee);
  return expectedAdjustmentFee ? ChargeAgent.postChargeInvoiceCalculate({ ...request, expectedAdjustmentFee }) : rsp;
}

/** Copies the calculated prices to the sheet. Don't call it with answers to a former version of the sheet. */
export function syncChargeInvoiceDetail(detailData: ChargeInvoiceDetailData, rsp: ChargeCalculateRspData): void {
  const { promotions, giftRulePromotions, couponPromotions, patientPointsInfo } = rsp;
  const { patientCardPromotions, patientPointDeductProductPromotions, deliveryFee } = rsp;
  Object.assign(detailData, {
    chargeSheetSummary: assignPresent(new ChargeSheetSummary(), rsp.chargeSheetSummary, {
      expectedTotalPrice__: detailData.chargeSheetSummary?.expectedTotalPrice__,
    }),
    promotions,
    giftRulePromotions,
    couponPromotions,
    patientPointsInfo,
    patientCardPromotions,
    patientPointDeductProductPromotions,
    deliveryFee,
  });

  const priced = rsp.chargeForms ?? [];
  const forms = detailData.chargeForms ?? [];
  for (const form of forms) {
    const prices = priced.find(({ keyId }) => keyId === form.keyId);
    if (prices) takePrices(form, prices);
    // the form wasn't sent, because nothing of it is charged
    else if (isLeftOut(form, forms)) Object.assign(form, { totalPrice: 0, totalDiscountPrice: 0 });
  }
  // The service adds and removes the form that charges the delivery.
  const isStillCharged = (form: ChargeForm) => priced.some(({ keyId }) => keyId === form.keyId);
  const isNew = ({ keyId, isDelivery }: ChargeForm) => isDelivery && !forms.some((form) => form.keyId === keyId);
  detailData.chargeForms = [
    ...forms.filter((form) => !form.isDelivery || isStillCharged(form)),
    ...priced.filter(isNew),
  ];
  fillSums(detailData);
}

function takePrices(form: ChargeForm, { chargeFormItems = [], ...prices }: ChargeForm): void {
  assignPresent(form, prices);
  // a requested total doesn't apply to other prices
  form.expectedTotalPrice = prices.expectedTotalPrice;
  form.expectedPriceFlag = prices.expectedPriceFlag;
  for (const item of form.chargeFormItems ?? []) {
    const { unitCount, ...itemPrices } = chargeFormItems.find(({ keyId }) => keyId === item.keyId) ?? {};
    assignPresent(item, itemPrices);
    // keep the typed amount, which may be newer, except for granules whose amount is calculated from the herbs
    if (item.eqUnitCount) item.unitCount = unitCount ?? item.unitCount;
  }
  if (form.vendorId) form.chargeFormItems = withOrderFees(form.chargeFormItems, chargeFormItems);
}

/** Adds and removes an outside pharmacy's fees, as the service has calculated them. */
function withOrderFees(items: readonly ChargeFormItem[] = [], priced: readonly ChargeFormItem[]): ChargeFormItem[] {
  const isFee = (item: ChargeFormItem) => item.isDecoction || item.isDelivery;
  const isIn = (list: readonly ChargeFormItem[]) => (item: ChargeFormItem) =>
    list.some(({ keyId }) => keyId === item.keyId);
  const isNew = (item: ChargeFormItem) => isFee(item) && !isIn(items)(item);
  return [...items.filter((item) => !isFee(item) || isIn(priced)(item)), ...priced.filter(isNew)];
}
