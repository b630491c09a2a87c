import type { InventoryClinicConfig } from "@/data/goods/inventory-clinic-config";
import { multiply } from "@/data/goods/quantities";
import type { ChargeFormItem, ChargeInvoiceDetailData } from "../data/charge-records";

/** Sets the pharmacy of every line according to the clinic's rules. Lines without a rule keep their pharmacy. */
export function resetGoodsPharmacyAndStock(
  { chargeForms = [], departmentId }: ChargeInvoiceDetailData,
  config: InventoryClinicConfig | undefined,
): void {
  for (const form of chargeForms) {
    // the clinic's rules don't apply to outside pharmacies
    if (!form.isLocalPharmacy || form.isAirPharmacy) continue;
    for (const item of form.chargeFormItems ?? []) {
      const { typeId, customTypeId } = item.goodsInfo ?? {};
      const pharmacy = typeId && config?.getDefaultPharmacy({ departmentId, goodsInfo: { typeId, customTypeId } });
      if (!pharmacy) continue;
      if (form.isChinesePrescription) form.handleChangePharmacy(pharmacy);
      else {
        Object.assign(item, { pharmacyNo: pharmacy.no, pharmacyName: pharmacy.name });
        item.resetStockByPharmacyNo();
      }
    }
  }
}

/** The first line without an amount. Sales on hold may have such lines. */
export function firstUnfilled({ chargeForms = [] }: ChargeInvoiceDetailData): ChargeFormItem | undefined {
  return chargeForms
    .filter((form) => !form.isDelivery && !form.isDecoction)
    .flatMap(({ chargeFormItems = [] }) => chargeFormItems)
    .find(({ unitCount, doseCount = 1, eqUnitCount }) => !(multiply(eqUnitCount ?? unitCount, doseCount) > 0));
}
