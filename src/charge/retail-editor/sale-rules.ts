import { multiply } from "@/data/goods/quantities";
import type { InventoryClinicConfig } from "@/inventory/data/inventory-clinic-config";
import type { ChargeForm, ChargeFormItem, ChargeInvoiceDetailData } from "../data/charge-records";

/** Puts every line on the pharmacy that the clinic's rules give it. Lines without a rule stay where they are. */
export function resetGoodsPharmacyAndStock(
  { chargeForms = [], departmentId }: ChargeInvoiceDetailData,
  config: InventoryClinicConfig | undefined,
): void {
  for (const form of chargeForms) {
    // outside pharmacies follow no rule of the clinic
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

/** Without its herbs there is nothing to process. */
export function dropOrphanedProcessing(sheet: ChargeInvoiceDetailData): void {
  const { chargeForms = [] } = sheet;
  const formulas = chargeForms.filter((form) => form.isChinesePrescription);
  const isOrphan = ({ isDecoction, processInfo: { chargeFormId } = {} }: ChargeForm) =>
    isDecoction && !formulas.some(({ id, keyId }) => !chargeFormId || chargeFormId === id || chargeFormId === keyId);
  sheet.chargeForms = chargeForms.filter((form) => !isOrphan(form));
}

/** Sales on hold may keep lines whose amount nobody has entered yet. */
export function firstUnfilled({ chargeForms = [] }: ChargeInvoiceDetailData): ChargeFormItem | undefined {
  return chargeForms
    .filter((form) => !form.isDelivery && !form.isDecoction)
    .flatMap(({ chargeFormItems = [] }) => chargeFormItems)
    .find(({ unitCount, doseCount = 1, eqUnitCount }) => !(multiply(eqUnitCount ?? unitCount, doseCount) > 0));
}
