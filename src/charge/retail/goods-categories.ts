import type { GoodsInfo } from "@/data/goods/goods-info";
import type { GoodsTypeFilter } from "@/data/goods/goods-search-agent";
import { GoodsSubType, GoodsType } from "@/data/goods/goods-types";

/** A part of what the clinic sells. */
export interface DirectChargeMedicineAddPageCategoryItem {
  id: string;
  title: string;
  /** what the service is to search for */
  kinds?: readonly GoodsTypeFilter[];
  /** id of a type of treatments that the clinic has defined itself */
  customTypeId?: string;
}

const { medicine, treatment, examination, material, goods, glasses } = GoodsType;
const { medicineWestern, medicineChinese, medicineChinesePatent, medicineChineseNonFormula } = GoodsSubType;

const herbs = (title: string, cMSpec: string): DirectChargeMedicineAddPageCategoryItem => ({
  id: cMSpec,
  title,
  kinds: [{ type: medicine, subType: [medicineChinese], cMSpec }],
});

const hospitalKinds: readonly DirectChargeMedicineAddPageCategoryItem[] = [
  { id: "surgery", title: "手术", kinds: [{ type: GoodsType.surgery }] },
  { id: "nurse", title: "护理", kinds: [{ type: GoodsType.nurseProduct }] },
];

const categories: readonly DirectChargeMedicineAddPageCategoryItem[] = [
  { id: "western", title: "西药", kinds: [{ type: medicine, subType: [medicineWestern] }] },
  {
    id: "patent",
    title: "中成药",
    kinds: [{ type: medicine, subType: [medicineChinesePatent, medicineChineseNonFormula] }],
  },
  herbs("饮片", "中药饮片"),
  herbs("颗粒", "中药颗粒"),
  { id: "treatment", title: "治疗理疗", kinds: [{ type: treatment }] },
  { id: "examination", title: "检验", kinds: [{ type: examination, subType: [GoodsSubType.examination] }] },
  { id: "test", title: "检查", kinds: [{ type: examination, subType: [GoodsSubType.examinationTest] }] },
  ...hospitalKinds,
  { id: "package", title: "套餐", kinds: [{ type: GoodsType.package }] },
  { id: "material", title: "器械", kinds: [{ type: material, subType: [GoodsSubType.materialMedical] }] },
  { id: "goods", title: "商品", kinds: [{ type: goods }, { type: glasses }] },
  { id: "others", title: "其他", kinds: [{ type: GoodsType.otherGoods49 }] },
];

export const allGoods = "all";

interface CategoryOptions {
  /** limits the categories to these kinds */
  goodsTypes?: readonly GoodsType[] | undefined;
  isHospital?: boolean | undefined;
  /** the clinic's own treatments */
  treatments?: readonly GoodsInfo[];
}

/** The categories to choose from. The first one contains all others. */
export function categoriesOf(options: CategoryOptions): DirectChargeMedicineAddPageCategoryItem[] {
  const { goodsTypes = [], isHospital = false, treatments = [] } = options;
  const isOffered = ({ type }: GoodsTypeFilter) => goodsTypes.length === 0 || goodsTypes.includes(type);
  const offered = categories
    .filter((category) => isHospital || !hospitalKinds.includes(category))
    .map((category) => ({ ...category, kinds: category.kinds!.filter(isOffered) }))
    .filter(({ kinds }) => kinds.length > 0);
  const all = { id: allGoods, title: "全部", kinds: offered.flatMap(({ kinds }) => kinds) };
  return [all, ...offered.flatMap((one) => (one.id === "treatment" ? [one, ...customCategories(treatments)] : one))];
}

/** One category for each type that the clinic has defined. If a type has several names, the first is used. */
function customCategories(treatments: readonly GoodsInfo[]): DirectChargeMedicineAddPageCategoryItem[] {
  const titles = new Map<string, string>();
  for (const { customTypeId, customTypeName } of treatments) {
    if (customTypeId && customTypeName && !titles.has(customTypeId)) titles.set(customTypeId, customTypeName);
  }
  return [...titles].map(([customTypeId, title]) => ({ id: `custom-${customTypeId}`, title, customTypeId }));
}
