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
import { fillSums } from "../data/sheet-sums";

// Every price on a sheet is the service's.

/** Asks what the sheet costs as it stands. */
export async function calculatingPrice(detailData: ChargeInvoiceDetailData): Promise<ChargeCalculateRspData> {
  // by which the answer names forms and lines
  detailData.fillKeyIds();
  const request = sheetToCalculate(detailData);
  const target = detailData.chargeSheetSummary?.expectedTotalPrice__;
  const rsp = await ChargeAgent.postChargeInvoiceCalculate(request);
  const { afterRoundingDiscountedTotalFee: total } = rsp.chargeSheetSummary ?? {};
  if (target === undefined || total === undefined) return rsp;
  // the regular total may have changed since it was last known, and what is taken off has missed the price agreed on
  const expectedAdjustmentFee = subtract(target, total);
  if (request.expectedAdjustmentFee === expectedAdjustmentFee) return rsp;
  return ChargeAgent.postChargeInvoiceCalculate({ ...request, expectedAdjustmentFee });
}

/** Takes the answer over. What was asked for before the last change of the sheet is out of date: callers drop it. */
export function syncChargeInvoiceDetail(detailData: ChargeInvoiceDetailData, rsp: ChargeCalculateRspData): void {
  const { promotions, giftRulePromotions, couponPromotions, patientPointsInfo } = rsp;
  const { patientCardPromotions, patientPointDeductProductPromotions, deliveryFee } = rsp;
  Object.assign(detailData, {
    chargeSheetSummary: assignPresent(new ChargeSheetSummary(), rsp.chargeSheetSummary, {
      expectedTotalPrice__: detailData.chargeSheetSummary?.expectedTotalPrice__,
    }),
    ...{ promotions, giftRulePromotions, couponPromotions, patientPointsInfo },
    ...{ patientCardPromotions, patientPointDeductProductPromotions, deliveryFee },
  });

  const priced = rsp.chargeForms ?? [];
  const forms = detailData.chargeForms ?? [];
  for (const form of forms) {
    const prices = priced.find(({ keyId }) => keyId === form.keyId);
    if (prices) takePrices(form, prices);
    // nothing of it was sent
    else if (form.chargeFormItems?.every(({ checked }) => checked === false))
      Object.assign(form, { totalPrice: 0, totalDiscountPrice: 0 });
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
  // a total that was asked for ends with the prices for which it was
  form.expectedTotalPrice = prices.expectedTotalPrice;
  form.expectedPriceFlag = prices.expectedPriceFlag;
  for (const item of form.chargeFormItems ?? []) {
    const { unitCount, ...itemPrices } = chargeFormItems.find(({ keyId }) => keyId === item.keyId) ?? {};
    assignPresent(item, itemPrices);
    // the cashier may have typed on, except where he enters the amount of herbs and the service works out the granules
    if (item.eqUnitCount) item.unitCount = unitCount ?? item.unitCount;
  }
  if (form.vendorId) form.chargeFormItems = withOrderFees(form.chargeFormItems, chargeFormItems);
}

/** What an outside pharmacy asks for its work comes and goes with the work. */
function withOrderFees(items: readonly ChargeFormItem[] = [], priced: readonly ChargeFormItem[]): ChargeFormItem[] {
  const isFee = (item: ChargeFormItem) => item.isDecoction || item.isDelivery;
  const isIn = (list: readonly ChargeFormItem[]) => (item: ChargeFormItem) =>
    list.some(({ keyId }) => keyId === item.keyId);
  const isNew = (item: ChargeFormItem) => isFee(item) && !isIn(items)(item);
  return [...items.filter((item) => !isFee(item) || isIn(priced)(item)), ...priced.filter(isNew)];
}
