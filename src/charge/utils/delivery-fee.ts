import { UUIDGen } from "@/common-base-module/uuid";
import { GoodsType } from "@/data/goods/goods-types";
import { wishForItem } from "../bargain/bargain-wishes";
import { ChargeSourceFormType } from "../data/charge-codes";
import { ChargeForm, ChargeFormItem, type ChargeInvoiceDetailData } from "../data/charge-records";

// A delivery fee that the cashier sets is a requested price on the line for the delivery. That line belongs to the
// sheet, or to one outside pharmacy's `order`.

const feeLine = (sheet: ChargeInvoiceDetailData, order?: ChargeForm): ChargeFormItem | undefined =>
  (order ?? sheet.chargeForms?.find((form) => form.isDelivery))?.getFormItem(GoodsType.deliveryFee);

/** The fee that the cashier has set; undefined if the service's own fee applies. */
export function expectedDeliveryFee(sheet: ChargeInvoiceDetailData, order?: ChargeForm): number | undefined {
  const { expectedTotalPrice, expectedUnitPrice, expectedTotalPriceRatio, totalPrice } = feeLine(sheet, order) ?? {};
  return expectedTotalPrice ?? expectedUnitPrice ?? (expectedTotalPriceRatio == null ? undefined : totalPrice);
}

/** Sets a fee. Without `fee`, the service's own applies again. */
export function expectDeliveryFee(sheet: ChargeInvoiceDetailData, fee: number | undefined, order?: ChargeForm): void {
  if (fee === expectedDeliveryFee(sheet, order)) return;
  wishForItem(sheet, feeLine(sheet, order) ?? addFeeLine(sheet, order), { totalPrice: fee });
}

/**
 * Adds the line for the delivery. The service would only add it with the next calculation, which is too late for the
 * requested price.
 */
function addFeeLine(sheet: ChargeInvoiceDetailData, order?: ChargeForm): ChargeFormItem {
  const line = Object.assign(new ChargeFormItem(), {
    keyId: UUIDGen.generate(),
    productType: GoodsType.deliveryFee,
    name: "快递费",
    unitCount: 1,
  });
  const form =
    order ??
    Object.assign(new ChargeForm(), { keyId: UUIDGen.generate(), sourceFormType: ChargeSourceFormType.delivery });
  form.chargeFormItems = [...(form.chargeFormItems ?? []), line];
  if (!order) sheet.chargeForms = [...(sheet.chargeForms ?? []), form];
  return line;
}
