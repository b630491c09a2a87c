import { showOptionsBottomSheet } from "@/base-ui/sheet/options-sheet";
import { MedicineUsagePicker } from "@/base-ui/widgets/medicine/medicine-usage-picker";
import { userCenter } from "@/user-center/user-center";
import type { ChargeForm, ChargeFormItem, ChargeInvoiceDetailData } from "../data/charge-records";

// What whoever adds a line to a sheet can say about it. Each question answers whether the line has changed.

const formOf = (sheet: ChargeInvoiceDetailData, item: ChargeFormItem): ChargeForm | undefined =>
  sheet.chargeForms?.find(({ chargeFormItems }) => chargeFormItems?.includes(item));

/** Prescriptions have a field of their own for it. */
export function remarkFieldOf(sheet: ChargeInvoiceDetailData, item: ChargeFormItem): "remark" | "specialRequirement" {
  const form = formOf(sheet, item);
  return form?.isWesternPrescription || form?.isInfusionPrescription ? "specialRequirement" : "remark";
}

export async function askLineRemark(sheet: ChargeInvoiceDetailData, item: ChargeFormItem): Promise<boolean> {
  const field = remarkFieldOf(sheet, item);
  const answer = await MedicineUsagePicker.showCustomUsageDialog({
    title: "备注",
    value: item[field],
    enableDefaultToolBar: false,
    maxLength: 200,
  });
  if (answer) item[field] = answer.name;
  return !!answer;
}

/** From which of the clinic's pharmacies the line comes. A herb takes its whole formula along. */
export async function askLinePharmacy(sheet: ChargeInvoiceDetailData, item: ChargeFormItem): Promise<boolean> {
  const pharmacies = userCenter.inventoryClinicConfig?.filterNormalPharmacyList ?? [];
  const initialSelectIndexes = [pharmacies.findIndex(({ no }) => no === item.pharmacyNo)];
  const options = pharmacies.map(({ name = "" }) => name);
  const chosen = await showOptionsBottomSheet({ title: "药品来源", options, initialSelectIndexes });
  const pharmacy = chosen && pharmacies[chosen[0]!];
  if (!pharmacy) return false;
  const form = formOf(sheet, item);
  if (form?.isChinesePrescription) form.handleChangePharmacy(pharmacy);
  else {
    const { no: pharmacyNo, name: pharmacyName, type: pharmacyType } = pharmacy;
    Object.assign(item, { pharmacyNo, pharmacyName, pharmacyType });
    item.resetStockByPharmacyNo();
  }
  return true;
}
