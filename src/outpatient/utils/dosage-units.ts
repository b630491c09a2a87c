import { WesternMedicineConfigProvider } from "@/data/medicine/usage-config";
import type { PrescriptionFormItem } from "@/outpatient/data/prescription/prescription-forms";
import { OutpatientConst } from "../data/outpatient-constants";

const applied = 3;
const dropped = ["滴眼", "滴鼻", "滴耳"];

/** The units in which a dose of a medicine can be given. Medicines applied to the body may need none. */
export function computedDosageUnit({ goodsInfo, usage = "" }: PrescriptionFormItem): string[] {
  const config = WesternMedicineConfigProvider.getConfig();
  const units = [...(goodsInfo?.usageUnits ?? [])];
  const isApplied = config.usage.some(({ type, name }) => type === applied && name === usage);
  if (isApplied && dropped.includes(usage)) units.push("滴");
  if (isApplied) units.push(OutpatientConst.dosageUsageProperty);
  return units.length > 0 ? [...new Set(units)] : config.dosageUnitStringList;
}

/** The same for infusions. */
export function computedUsageUnitList({ goodsInfo }: PrescriptionFormItem): string[] {
  const units = goodsInfo?.usageUnits ?? [];
  return units.length > 0 ? units : WesternMedicineConfigProvider.getConfig().dosageFormUnit.map(({ name }) => name);
}
