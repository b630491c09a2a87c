import type { Patient } from "@/data/patient/patient";
import type { ChargeInvoiceDetailData } from "./charge-records";
import { SelectMemberInfo } from "./select-member-info";

/**
 * Changes the patient of a bill, a sale or a registration. What was chosen for the former one goes with him: cards,
 * points, coupons, the address and the phone number. The next calculation lists what the new one has.
 */
export function changeSheetPatient(sheet: ChargeInvoiceDetailData, patient: Patient | undefined): void {
  const former = sheet.patientId ?? sheet.patient?.id;
  Object.assign(sheet, { patient, patientId: patient?.id });
  SelectMemberInfo.updateChargeDetail(sheet, {});
  // what was entered before there was a patient is for this one
  if (!former) return;
  sheet.patientCardPromotions = undefined;
  sheet.couponPromotions = undefined;
  sheet.giftRulePromotions = undefined;
  sheet.contactMobile = undefined;
  sheet.deliveryInfo = undefined;
  for (const form of sheet.chargeForms ?? []) {
    form.deliveryInfo = undefined;
    if (form.processInfo) form.processInfo.contactMobile = undefined;
  }
}
