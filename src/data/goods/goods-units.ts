import type { GoodsInfo } from "./goods-info";

const present = (...units: (string | undefined)[]): string[] => units.filter((unit): unit is string => !!unit);
const distinct = (...units: (string | undefined)[]): string[] => [...new Set(present(...units))];

/** The units in which a line can be sold, the most common first. */
export function sellUnits(goods: GoodsInfo): string[] {
  const { packageUnit, pieceUnit } = goods;
  if (goods.isChineseMedicine) return [pieceUnit ?? ""];
  const units = distinct(pieceUnit, packageUnit);
  if (goods.canDismounting && units.length > 0) return units;
  const isDoneByTimes =
    goods.isTreatment || goods.isPhysiotherapy || goods.isExamination || goods.isExaminationTest || goods.isPackage;
  return present(packageUnit || pieceUnit || (isDoneByTimes ? "次" : ""));
}

/** The units in which a dose can be given. */
export function usageUnits({ medicineDosageUnit, pieceUnit, componentContentUnit }: GoodsInfo): string[] {
  return distinct(medicineDosageUnit, pieceUnit, componentContentUnit);
}

/** The units in which goods can be received. */
export function stockInUnits(goods: GoodsInfo): string[] {
  const { packageUnit, pieceUnit } = goods;
  if (goods.isChineseMedicine) return present(pieceUnit, pieceUnit === "g" ? "Kg" : undefined);
  if (goods.canDismounting) return distinct(packageUnit, pieceUnit);
  return [packageUnit || pieceUnit || "次"];
}

export function canUseUnits(goods: GoodsInfo): string[] {
  return goods.isChineseMedicine ? present(goods.pieceUnit) : distinct(goods.packageUnit, goods.pieceUnit);
}
