/*
 * Sends the form's specification, usage, dose count and herbs to the charge service, then writes
 * the checked vendor's offer into the same form. Callers get no result: the form is changed in
 * place.
 */
import { ChargeAgent } from "@/charge/data/charge-agent";
import type { PrescriptionChineseForm } from "@/outpatient/data/prescription/prescription-forms";
import { AirPharmacyUtils } from "../air-pharmacy/air-pharmacy-utils";
import { refreshUsageDays } from "../air-pharmacy/usage-days";
import { takeOffered } from "../prescription-editor/pharmacy/supplied-lines";

/** Chooses the outside pharmacy that the service suggests. Without a suggestion, the order keeps its pharmacy. */
export async function chooseVendor(form: PrescriptionChineseForm): Promise<void> {
  const { specification, vendorId, medicineStateScopeId, usageScopeId, doseCount, pharmacyNo } = form;
  // A failed request rejects here, before anything on the form has changed.
  const vendors = await ChargeAgent.getVendors({
    vendorId,
    medicineStateScopeId,
    usageScopeId,
    doseCount,
    pharmacyNo,
    goodsTypeId: AirPharmacyUtils.specificationToType(specification),
    airPharmacyFormItems: form.prescriptionFormItems,
  });
  const vendor = vendors.find(({ checked }) => checked);
  if (!vendor) return;
  const { totalPrice, processPrice, ingredientPrice, vendorName, vendorUsageScopeId } = vendor;
  const prices = { totalPrice, processPrice, ingredientPrice };
  // Object.assign also copies undefined, so a price that this vendor doesn't state clears the one
  // from the previous vendor.
  Object.assign(form, prices, { vendor, vendorName, vendorUsageScopeId, vendorId: vendor.vendorId });
  takeOffered(form, vendor);
  refreshUsageDays(form);
}
