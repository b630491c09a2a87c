/*
 * Determines which categories the product search offers a clinic, which one it begins with, and
 * which goods types the service is asked for. The clinic selects one of two category lists, and a
 * chosen category is then translated into filters. A category without filters of its own stands
 * for the whole list, so the clinic matters there too.
 */
import type { GoodsTypeFilter } from "@/data/goods/goods-search-agent";
import { GoodsSubType, GoodsType } from "@/data/goods/goods-types";
import { MedicineUsageParams } from "@/outpatient/data/medicine/medicine-usage-params";
import type { Clinic } from "@/user-center/clinic";
import { MedicineAddType } from "../../data/outpatient-constants";
import type { ProductEditorOptions } from "../../invoice/bloc/sheet-pages";

/** A part of the catalogue in which products are searched. */
export interface MedicineAddPageCategoryItem {
  id: MedicineAddType;
  title: string;
}

/**
 * The order has meaning: firstCategory picks entries 0 and 1, and the hospital list is split after
 * the fourth.
 */
const kCategoryItems: readonly MedicineAddPageCategoryItem[] = [
  { id: MedicineAddType.mixProduct, title: "全部" },
  { id: MedicineAddType.treatment, title: "治疗理疗" },
  { id: MedicineAddType.examination, title: "检验" },
  { id: MedicineAddType.examinationTest, title: "检查" },
  { id: MedicineAddType.package, title: "套餐" },
  { id: MedicineAddType.medicalMaterial, title: "器械" },
  { id: MedicineAddType.goods, title: "商品" },
  { id: MedicineAddType.others, title: "其他" },
];

/**
 * Inserts surgery and nursing after 检查, which makes ten categories instead of eight.
 */
const kHospitalCategoryItems: readonly MedicineAddPageCategoryItem[] = [
  ...kCategoryItems.slice(0, 4),
  { id: MedicineAddType.surgery, title: "手术" },
  { id: MedicineAddType.nurse, title: "护理" },
  ...kCategoryItems.slice(4),
];

/**
 * An unknown clinic gets the general list.
 */
export const categoriesOf = (clinic: Clinic | undefined): readonly MedicineAddPageCategoryItem[] =>
  clinic?.isNormalHospital ? kHospitalCategoryItems : kCategoryItems;

/** Dentists begin with treatments. */
export function firstCategory(clinic: Clinic | undefined, type: MedicineAddType | undefined): MedicineAddType {
  const categories = categoriesOf(clinic);
  // A type that the clinic doesn't offer, such as surgery outside a hospital, is not found and
  // gives way to the default.
  const asked = categories.find(({ id }) => id === type);
  return (asked ?? categories[clinic?.isDentistryClinic ? 1 : 0]!).id;
}

/**
 * mixProduct has no entry on purpose of the lookup below, which then combines the others.
 */
const kinds: Partial<Record<MedicineAddType, GoodsTypeFilter[]>> = {
  [MedicineAddType.treatment]: [{ type: GoodsType.treatment }],
  [MedicineAddType.examination]: [{ type: GoodsType.examination, subType: [GoodsSubType.examination] }],
  [MedicineAddType.examinationTest]: [{ type: GoodsType.examination, subType: [GoodsSubType.examinationTest] }],
  [MedicineAddType.surgery]: [{ type: GoodsType.surgery }],
  [MedicineAddType.nurse]: [{ type: GoodsType.nurseProduct }],
  [MedicineAddType.package]: [{ type: GoodsType.package }],
  [MedicineAddType.medicalMaterial]: [{ type: GoodsType.material, subType: [GoodsSubType.materialMedical] }],
  [MedicineAddType.goods]: [{ type: GoodsType.goods }, { type: GoodsType.glasses }],
  [MedicineAddType.others]: [{ type: GoodsType.otherGoods49 }],
};

/** The types of goods that the service has to search for. */
export function goodsTypesOf(clinic: Clinic | undefined, category: MedicineAddType): GoodsTypeFilter[] {
  // For mixProduct the filters of all the clinic's categories are joined: eight in the general
  // list, as goods contributes two, and ten in a hospital.
  return kinds[category] ?? categoriesOf(clinic).flatMap(({ id }) => kinds[id] ?? []);
}

/** Lets an editor begin with the whole catalogue, even in a dental clinic, unless the options name a category. */
export const acrossAllTypes = <Options extends ProductEditorOptions>(options: Options): Options => ({
  ...options,
  params: new MedicineUsageParams({ ...options.params, type: options.params.type ?? MedicineAddType.mixProduct }),
});
