import { NumberUtils } from "@/common-base-module/number-utils";
import { antibioticNames, IngredientEnum, ingredientNames } from "./goods-codes";
import type { GoodsInfo } from "./goods-info";
import type { GoodsKind } from "./goods-kind";
import { GoodsType, goodsTypeIds } from "./goods-types";

export function displayName(goods: GoodsInfo): string {
  const { _displayName, medicineCadn, name } = goods;
  if (_displayName) return _displayName.trim();
  if (goods.isChineseMedicine) return (medicineCadn || name || "").trim();
  return medicineCadn && name ? `${medicineCadn}(${name})` : medicineCadn || name || "";
}

type Kind = Extract<keyof GoodsKind, `is${string}`>;

/** The names by kind of goods. No goods belongs to two of these kinds. */
const typeNames: readonly [kind: Kind, name: string, shortName?: string][] = [
  ["isWesternMedicine", "西药"],
  ["isChineseWesternMedicine", "中成药", "中成"],
  ["isMedicineChinesePiece", "中药饮片"],
  ["isMedicineChineseNonFormula", "非配方饮片"],
  ["isMedicineChineseGranule", "中药颗粒"],
  ["isMedicalMaterial", "医疗器械", "物资"],
  ["isMaterialLogistics", "后勤材料"],
  ["isMaterialFixedAssets", "固定资产"],
  ["isGoodsHomemade", "自制成品"],
  ["isHealthMedicine", "保健药品"],
  ["isHealthGood", "保健食品"],
  ["isOtherGood", "其他商品"],
  ["isTreatment", "治疗"],
  ["isPhysiotherapy", "理疗"],
  ["isTreatmentOther", "治疗理疗其他", "其他"],
  ["isExamination", "检验"],
  ["isExaminationTest", "检查"],
  ["isPackage", "套餐"],
  ["isNurseFee", "护理"],
  ["isSurgery", "手术"],
];

/** The name from the table of type ids, for the kinds missing above, which some clinics' settings use. */
function tableLabel(goods: GoodsInfo): string {
  const typeId = goods.typeId ?? GoodsType.GoodsTypeAndSubType2TypeId(goods);
  return goodsTypeIds.find(({ id }) => id === typeId)?.label ?? (goods.isGoods ? "商品" : "");
}

export function displayTypeName(goods: GoodsInfo): string {
  if (goods.isMedicineChinesePiece && goods.isDrumelo) return "配方饮片";
  return typeNames.find(([kind]) => goods[kind])?.[1] ?? tableLabel(goods);
}

export function displayTypeShortName(goods: GoodsInfo): string {
  const [, name, shortName = name] = typeNames.find(([kind]) => goods[kind]) ?? [];
  return shortName ?? tableLabel(goods);
}

export function displayTypeShortNameV2(goods: GoodsInfo): string {
  if (goods.isTreatment) return "治疗";
  if (goods.isPhysiotherapy) return "理疗";
  if (goods.type === GoodsType.medicine) return "药品";
  if (goods.isOtherFee) return "其他";
  return goods.isMaterial ? "物资" : "商品";
}

/** The form of herbal medicine without "中药", such as "饮片". */
export function displayCMSpec(goods: GoodsInfo): string {
  return (goods.cMSpec ?? goods.materialSpec ?? "").replace(/^中药/, "");
}

/** Such as "0.25g*24片/盒". */
export function packageSpec(goods: GoodsInfo): string {
  const { displaySpec, pieceNum, pieceUnit, packageUnit, medicineDosageNum, medicineDosageUnit, materialSpec } = goods;
  if (displaySpec) return displaySpec;
  if (goods.isChineseMedicine) return goods.extendSpec || pieceUnit || "";
  const contents = `${NumberUtils.formatMaxFixed(pieceNum ?? 0)}${pieceUnit ?? ""}/${packageUnit ?? ""}`;
  if (goods.isMedicineWestAndChinesePatent) {
    if (!pieceNum || !pieceUnit || !packageUnit) return "";
    const hasDose = medicineDosageNum != null && medicineDosageUnit;
    return (hasDose ? `${medicineDosageNum}${medicineDosageUnit}*` : "") + contents;
  }
  if (goods.isGoods || goods.isMedicalMaterial) return (materialSpec ? `${materialSpec}*` : "") + contents;
  return "";
}

/** Such as "0.25g×24片", for rows that show the package unit beside the quantity. */
export function shortSpec(goods: GoodsInfo): string {
  return goods.packageSpec.replace(/\/[^/]*$/, "").replaceAll("*", "×");
}

/** What tells goods with the same name apart: of herbs the type and the grade, such as "中药饮片，统货". */
export const kindText = (goods: GoodsInfo): string =>
  goods.isChineseMedicine ? [displayTypeName(goods), goods.extendSpec].filter(Boolean).join("，") : shortSpec(goods);

/** "颗粒" or "饮片" for a herb of another kind than its prescription, which is named after most of its herbs. */
export function oddKind(goods: GoodsInfo | undefined, specification: string | undefined): string {
  const kind = goods?.isMedicineChineseGranule ? "颗粒" : goods?.isMedicineChinesePiece ? "饮片" : "";
  return specification && !specification.includes(kind) ? kind : "";
}

/** The contents of a package deal, such as "血常规(1次)、棉签(2包)". */
export function packageChildrenDisplay(goods: GoodsInfo): string {
  const parts = (goods.children ?? []).map((child) => {
    const [count, unit] = child.composeUseDismounting
      ? [child.composePieceCount, child.pieceUnit]
      : [child.composePackageCount, child.packageUnit];
    return `${child.displayName}(${count ?? ""}${unit ?? ""})`;
  });
  return parts.join("、");
}

/** The name of the category tree to which a medicine belongs, and the service's number for that tree. */
export function displayPharmacologicSource(goods: GoodsInfo): {
  pharmacologicName: string;
  pharmacologicSourceType: number;
} {
  if (goods.isWesternMedicine) return { pharmacologicName: "药理分类", pharmacologicSourceType: 1 };
  if (goods.isChineseWesternMedicine) return { pharmacologicName: "科室分类", pharmacologicSourceType: 2 };
  if (goods.isChineseMedicine) return { pharmacologicName: "功效分类", pharmacologicSourceType: 3 };
  return { pharmacologicName: "", pharmacologicSourceType: 1 };
}

export interface PharmacologicOptions {
  medicineCategory?: { category?: string; children?: { id?: string; category?: string }[] }[];
  pharmacologicId?: string;
}

/**
 * The main category and the sub-category, separated by a slash. If several main categories contain the id, the last one
 * is shown.
 */
export function pharmacologicDisplay({ medicineCategory = [], pharmacologicId }: PharmacologicOptions): string {
  const matches = medicineCategory.flatMap(({ category = "", children = [] }) =>
    children.filter(({ id }) => id === pharmacologicId).map((child) => [category, child.category ?? ""]),
  );
  const names = matches.at(-1) ?? [];
  return names.some(Boolean) ? names.join("/") : "";
}

/** The antibiotic levels; those of its contents for a package deal. */
export function antibioticLevels(goods: GoodsInfo): number[] {
  const levels = (goods.isPackage ? (goods.children ?? []) : [goods]).map(({ antibiotic }) => antibiotic);
  return [...new Set(levels)].filter((level) => level !== undefined);
}

const ingredientBits = Object.values(IngredientEnum).filter((bit) => typeof bit === "number");

export function ingredients(goods: GoodsInfo): IngredientEnum[] {
  const all = (goods.isPackage ? (goods.children ?? []) : [goods]).flatMap(({ dangerIngredient = 0 }) =>
    ingredientBits.filter((bit) => dangerIngredient & bit),
  );
  return [...new Set(all)];
}

const joinNames = (codes: number[], names: Readonly<Record<number, string | undefined>>): string =>
  codes
    .map((code) => names[code])
    .filter(Boolean)
    .join("、");

export const antibioticListDisplay = (goods: GoodsInfo): string => joinNames(antibioticLevels(goods), antibioticNames);
export const ingredientDisplay = (goods: GoodsInfo): string => joinNames(ingredients(goods), ingredientNames);
