/*
 * Adds and removes the lines of a group, keeping its list of goods and its usages in step. The
 * usage is stored under the copied record, so callers must go on with the record that `addLine`
 * returns, not the one they passed in.
 */
import { JsonMapper } from "@/common-base-module/json-mapper";
import { UUIDGen } from "@/common-base-module/uuid";
import type { GoodsInfo } from "@/data/goods/goods-info";
import type { MedicineAddGroup } from "@/outpatient/data/medicine/medicine-add-group";
import type { MedicineUsage } from "@/outpatient/data/medicine/medicine-usage";

// Puts lines into groups. Every line has its own goods record and usage.

export function addLine(group: MedicineAddGroup, medicine: GoodsInfo, usage: MedicineUsage, keyId?: string): GoodsInfo {
  const goods = JsonMapper.copy(medicine);
  // A given `keyId` is kept; otherwise a new one sets this line apart from others with the same
  // medicine.
  goods.keyId = keyId ?? UUIDGen.generate();
  group.selectedMedicines.push(goods);
  group.inputUsages.set(goods, usage);
  return goods;
}

export function removeLine(group: MedicineAddGroup, medicine: GoodsInfo): void {
  // Builds a new array, so a loop over the former one isn't disturbed.
  group.selectedMedicines = group.selectedMedicines.filter((goods) => !goods.equals(medicine));
  group.inputUsages.delete(medicine);
}
