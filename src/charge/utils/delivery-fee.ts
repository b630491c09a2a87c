import { UUIDGen } from "@/common-base-module/uuid";
import { GoodsType } from "@/data/goods/goods-types";
import { wishForItem } from "../bargain/bargain-wishes";
import { ChargeSourceFormType } from "../data/charge-codes";
import { ChargeForm, ChargeFormItem, type ChargeInvoiceDetailData } from "../data/charge-records";

// A fee that the cashier has set is a bargain on the line that charges the delivery: of the sheet, or of one `order` from
// an outside pharmacy.

const feeLine = (sheet: ChargeInvoiceDetailData, order?: ChargeForm): ChargeFormItem | undefined =>
  (order ?? sheet.chargeForms?.find((form) => form.isDelivery))?.getFormItem(GoodsType.deliveryFee);

/** Nothing while the service's own fee holds. */
export function expectedDeliveryFee(sheet: ChargeInvoiceDetailData, order?: ChargeForm): number | undefined {
  const { expectedTotalPrice, expectedUnitPrice, expectedTotalPriceRatio, totalPrice } = feeLine(sheet, order) ?? {};
  return expectedTotalPrice ?? expectedUnitPrice ?? (expectedTotalPriceRatio == null ? undefined : totalPrice);
}

/** Without a fee the service's own holds again. */
export function expectDeliveryFee(sheet: ChargeInvoiceDetailData, fee: number | undefined, order?: ChargeForm): void {
  if (fee === expectedDeliveryFee(sheet, order)) return;
  wishForItem(sheet, feeLine(sheet, order) ?? addFeeLine(sheet, order), { totalPrice: fee });
}

/** The service would add it with the next calculation, too late for the wish. */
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
