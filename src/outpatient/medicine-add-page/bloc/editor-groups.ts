import { KivMap } from "@/base-ui/utils/collections";
import { maxGroupId } from "@/charge/data/charge-codes";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { UUIDGen } from "@/common-base-module/uuid";
import type { GoodsInfo } from "@/data/goods/goods-info";
import { MedicineAddGroup, MedicineUsage } from "../../data/medicine-usage-params";

// How lines come into groups. Every line has a goods record and a usage of its own.

export function newGroup(groupId?: number): MedicineAddGroup {
  return Object.assign(new MedicineAddGroup(), groupId !== undefined && { groupId });
}

export function addLine(group: MedicineAddGroup, medicine: GoodsInfo, usage: MedicineUsage, keyId?: string): GoodsInfo {
  const goods = JsonMapper.copy(medicine);
  goods.keyId = keyId ?? UUIDGen.generate();
  group.selectedMedicines.push(goods);
  group.inputUsages.set(goods, usage);
  return goods;
}

export function removeLine(group: MedicineAddGroup, medicine: GoodsInfo): void {
  group.selectedMedicines = group.selectedMedicines.filter((goods) => !goods.equals(medicine));
  group.inputUsages.delete(medicine);
}

export function moveLine(medicine: GoodsInfo, from: MedicineAddGroup, to: MedicineAddGroup): void {
  const usage = from.inputUsages.get(medicine) ?? new MedicineUsage();
  removeLine(from, medicine);
  to.selectedMedicines.push(medicine);
  to.inputUsages.set(medicine, usage);
}

/** What an opener hands over stays its own. */
export function copyOf(group: MedicineAddGroup): MedicineAddGroup {
  const { selectedMedicines, inputUsages, infusionPrescriptionUsage, chinesePrescriptionUsage, vendor } = group;
  const copy = Object.assign(new MedicineAddGroup(), group, {
    selectedMedicines: [],
    inputUsages: new KivMap<GoodsInfo, MedicineUsage>(),
    infusionPrescriptionUsage: infusionPrescriptionUsage && JsonMapper.copy(infusionPrescriptionUsage),
    chinesePrescriptionUsage: chinesePrescriptionUsage && JsonMapper.copy(chinesePrescriptionUsage),
    vendor: vendor && JsonMapper.copy(vendor),
  });
  for (const goods of selectedMedicines) {
    addLine(copy, goods, JsonMapper.copy(inputUsages.get(goods) ?? new MedicineUsage()), goods.keyId);
  }
  return copy;
}

/** The goods that stands for the same medicine. One that the clinic doesn't have is known by its name. */
export function sameMedicine(group: MedicineAddGroup, { id, displayName }: GoodsInfo): GoodsInfo | undefined {
  return group.selectedMedicines.find(
    (goods) => (!id || !goods.id || goods.id === id) && goods.displayName === displayName,
  );
}

/** Numbered groups come in order, the lines without a group last. */
export function ordered(groups: readonly MedicineAddGroup[]): MedicineAddGroup[] {
  return groups.toSorted((one, other) => (one.groupId ?? maxGroupId) - (other.groupId ?? maxGroupId));
}

/** Of a new group. */
export function nextGroupId(groups: readonly MedicineAddGroup[]): number {
  return 1 + Math.max(0, ...groups.map(({ groupId = 0 }) => (groupId === maxGroupId ? 0 : groupId)));
}
