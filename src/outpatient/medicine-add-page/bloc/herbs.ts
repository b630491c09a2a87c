import { KivMap } from "@/base-ui/utils/collections";
import { calcUsageDays } from "@/charge/data/usage-days";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { UUIDGen } from "@/common-base-module/uuid";
import { GoodsAgent } from "@/data/goods/goods-agent";
import { GoodsInfo } from "@/data/goods/goods-info";
import { ChineseMedicineSpecType, GoodsSubType, GoodsType, PharmacyType } from "@/data/goods/goods-types";
import { add, multiply } from "@/data/goods/quantities";
import { ChineseMedicineUsageInfo } from "@/data/medicine/usage-config";
import { ChineseUsageItemInfo, type PrescriptionDefaultUsage } from "@/data/medicine/usage-records";
import { type MedicineAddGroup, MedicineUsage } from "../../data/medicine-usage-params";
import type { ChinesePrescriptionUsage, PrescriptionFormItem } from "../../data/prescription-forms";
import { weightAs } from "../../utils/herb-counts";

// What follows from one another in a herbal prescription.

export const option = (name: string): ChineseUsageItemInfo => Object.assign(new ChineseUsageItemInfo(), { name });

/** Every field that the defaults know; the empty text takes away what was there. */
export function _fillChineseUsage(usage: ChinesePrescriptionUsage, defaults: PrescriptionDefaultUsage = {}): void {
  const fields = ["usage", "dailyDosage", "freq", "usageLevel"] as const;
  for (const field of fields) if (defaults[field] !== undefined) usage[field] = option(defaults[field]);
}

/** How long medicine lasts that an outside pharmacy makes of the herbs and that is taken by the gram. */
export function computedAirPharmacyUSagDays(group: MedicineAddGroup): void {
  const { chinesePrescriptionUsage: usage, selectedMedicines, inputUsages, vendor } = group;
  if (usage?.pharmacyType !== PharmacyType.air) return;
  const { medicineStateScopeId, usageScopeId, count } = usage;
  const isTakenByWeight =
    ChineseMedicineUsageInfo.GetChineseUsageParam(medicineStateScopeId) ??
    ChineseMedicineUsageInfo.GetChineseUsageParam(usageScopeId);
  if (!isTakenByWeight) return;
  const weighed = selectedMedicines.map((goods) => inputUsages.get(goods)).filter((herb) => herb?.unit === "g");
  const days = calcUsageDays({
    totalDoseWeight: multiply(add(...weighed.map((herb) => herb?.unitCount)), count || 1),
    ...(vendor?.finishedRate !== undefined && { finishedRate: vendor.finishedRate }),
    ...(medicineStateScopeId && { medicineStateScopeId }),
    ...(usageScopeId && { usageScopeId }),
    isAirPharmacy: true,
    usageInfo: { freq: usage.freq?.name ?? "", usageLevel: usage.usageLevel?.name ?? "" },
  });
  usage.usageDays = option(days ?? "");
}

/**
 * The herbs as another pharmacy supplies them. What the doctor wrote goes along: by name and, where the pharmacy has
 * another name for a herb, by its place.
 */
export function takeSupplied(group: MedicineAddGroup, lines: readonly PrescriptionFormItem[]): void {
  const written = group.selectedMedicines.map((goods) => ({
    name: goods.displayName,
    usage: group.inputUsages.get(goods),
  }));
  const supplied = lines.map((line) => {
    const goods = line.goodsInfo ? JsonMapper.copy(line.goodsInfo) : herbNamed(line.displayName ?? "");
    goods.keyId = line.keyId || UUIDGen.generate();
    return goods;
  });
  const names = new Set(supplied.map(({ displayName }) => displayName));
  const usages = new KivMap<GoodsInfo, MedicineUsage>();
  supplied.forEach((goods, index) => {
    const inPlace = written[index];
    const same =
      written.find(({ name, usage }) => usage && name === goods.displayName) ??
      (inPlace && !names.has(inPlace.name) ? inPlace : undefined);
    const usage = same?.usage ?? MedicineUsage.fromPrescriptionFormItem(lines[index]!);
    // a herb that comes as two lines is not taken twice
    if (same) same.usage = undefined;
    usage.unit = goods.pieceUnit;
    usages.set(goods, usage);
  });
  group.selectedMedicines = supplied;
  group.inputUsages = usages;
}

/**
 * Pieces in place of granules, or the reverse. What the clinic doesn't have so stays on the prescription as a name. Answers
 * whether it is done.
 */
export async function _trans(group: MedicineAddGroup, type: ChineseMedicineSpecType): Promise<boolean> {
  const cMSpec = ChineseMedicineSpecType.fullNames()[type]!;
  const list = group.selectedMedicines.map(({ keyId, displayName, manufacturer, pieceUnit, extendSpec }) => {
    return { keyId: keyId!, medicineCadn: displayName, cMSpec, manufacturer, pieceUnit, extendSpec };
  });
  const pharmacyNo = group.chinesePrescriptionUsage?.pharmacyNo;
  const request = { list, ...(pharmacyNo !== undefined && { pharmacyNo }) };
  const answer = list.length > 0 ? await GoodsAgent.postGoodsFindMedicinesByNameInfo(request) : undefined;
  const found = new Map(answer?.list?.map(({ keyId, goods }) => [keyId, goods]));
  // herbs may have come and gone meanwhile
  group.selectedMedicines = group.selectedMedicines.map((before) => {
    const { keyId, displayName } = before;
    if (!keyId || !found.has(keyId)) return before;
    const goods = Object.assign(found.get(keyId) ?? herbNamed(displayName, type), { keyId });
    const usage = group.inputUsages.get(before);
    if (usage) {
      const { unitCount: weight } = usage;
      const unitCount = weight && weightAs(weight, before.eqCoefficient, goods.eqCoefficient);
      group.inputUsages.set(goods, Object.assign(usage, { unit: goods.pieceUnit, unitCount }));
    }
    return goods;
  });
  return true;
}

function herbNamed(medicineCadn: string, spec = ChineseMedicineSpecType.chinesePiece): GoodsInfo {
  return Object.assign(new GoodsInfo(), {
    ...{ type: GoodsType.medicine, subType: GoodsSubType.medicineChinese },
    ...{ medicineCadn, cMSpec: ChineseMedicineSpecType.fullNames()[spec], pieceUnit: "g", noStocks: true },
  });
}
