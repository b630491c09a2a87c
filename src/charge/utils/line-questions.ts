import { showOptionsBottomSheet } from "@/base-ui/sheet/options-sheet";
import { openLate } from "@/base-ui/toast/load-to-open";
import { MedicineUsagePicker } from "@/base-ui/widgets/medicine/medicine-usage-picker";
import type { Executor } from "@/outpatient/product-add-page/executors/product-add-executor-dialog";
import { userCenter } from "@/user-center/user-center";
import type { ChargeForm, ChargeFormItem, ChargeInvoiceDetailData } from "../data/charge-records";

// Ask for details of a line that was added to a sheet. Each function answers whether the line has changed.

const formOf = (sheet: ChargeInvoiceDetailData, item: ChargeFormItem): ChargeForm | undefined =>
  sheet.chargeForms?.find(({ chargeFormItems }) => chargeFormItems?.includes(item));

/** The member for the remark, which is another one for prescriptions. */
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

/** Asks which doctor and nurse carry out each of the treatments. */
export async function askLineExecutors(treatments: readonly ChargeFormItem[]): Promise<boolean> {
  const items = treatments.filter(({ goodsInfo }) => goodsInfo);
  const keyOf = ({ goodsInfo }: ChargeFormItem) => goodsInfo!.scrollKey;
  const peopleOf = (personOf: (item: ChargeFormItem) => Executor) =>
    new Map(items.map((item) => [keyOf(item), personOf(item)]));
  const chosen = await openLate(
    () => import("@/outpatient/product-add-page/executors/product-add-executor-dialog"),
    ({ ProductAddExecutorDialog }) =>
      ProductAddExecutorDialog.show({
        goodsInfoList: items.map(({ goodsInfo }) => goodsInfo!),
        doctorList: peopleOf(({ doctorId: id, doctorName: name, departmentId, departmentName }) => {
          return { id, name, departmentId, departmentName };
        }),
        nurseList: peopleOf(({ nurseId: id, nurseName: name }) => ({ id, name })),
      }),
  );
  if (!chosen) return false;
  for (const item of items) {
    const { id: doctorId, name: doctorName, departmentId, departmentName } = chosen.doctorList.get(keyOf(item)) ?? {};
    const { id: nurseId, name: nurseName } = chosen.nurseList.get(keyOf(item)) ?? {};
    Object.assign(item, { doctorId, doctorName, departmentId, departmentName, nurseId, nurseName });
  }
  return true;
}

/** Whether the pharmacy of a line can be chosen. For new lines, that is the case if the goods come from a pharmacy. */
export const hasPharmacies = ({ pharmacyNo, isCanSpecifyPharmacy, localAdd }: ChargeFormItem): boolean =>
  !!userCenter.inventoryClinicConfig?.isOpenMultiplePharmacy &&
  (!!isCanSpecifyPharmacy || (!!localAdd && pharmacyNo !== undefined));

/** Asks which of the clinic's pharmacies a line comes from. For a herb, this changes the whole formula. */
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
