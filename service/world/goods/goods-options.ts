/*
 * Provides the choices for describing goods: categories of medicine, business scopes and tags.
 * Each is written as group names with their entries, which `nodesOf` numbers and links; categories
 * and tags are then reshaped from these nodes. Since ids come from positions, inserting or
 * reordering names gives existing ids another meaning, while appending doesn't.
 */
import {
  type GoodsTagTypesItemListItem,
  type MedicineCategoryItem,
  PharmacologicSourceTypeEnum,
} from "../../../src/inventory/data/goods-options";

type Tree = Record<string, string[]>;

/** Converts names to groups with entries, whose ids come from their positions. */
const nodesOf = (prefix: string, tree: Tree) =>
  Object.entries(tree).map(([name, names], sort) => {
    // Ids count from 1 but `sort` from 0: the second group of "western" is western-2 with `sort`
    // 1, and its first entry is western-2-1 with `sort` 0.
    const id = `${prefix}-${sort + 1}`;
    const children = names.map((name, sort) => ({ id: `${id}-${sort + 1}`, parentId: id, name, sort }));
    return { id, name, sort, children };
  });

/**
 * Groups are never leaves, even without entries. `parentId` is dropped, as the nesting already
 * shows it.
 */
const categoriesOf = (prefix: string, tree: Tree): MedicineCategoryItem[] =>
  nodesOf(prefix, tree).map(({ id, name, sort, children }) => ({
    id,
    category: name,
    sort,
    isLeaf: false,
    children: children.map(({ id, name, sort }) => ({ id, category: name, sort, isLeaf: true })),
  }));

/**
 * Each source has its own prefix, or their ids would coincide. A lookup with another number gives
 * undefined.
 */
export const medicineCategories: Record<number, MedicineCategoryItem[] | undefined> = {
  [PharmacologicSourceTypeEnum.medicineWestern]: categoriesOf("western", {
    抗感染药: ["青霉素类", "头孢菌素类", "大环内酯类", "喹诺酮类", "抗病毒药"],
    解热镇痛药: ["非甾体抗炎药", "抗痛风药"],
    心血管系统药: ["抗高血压药", "调血脂药", "抗心绞痛药"],
    呼吸系统药: ["镇咳药", "祛痰药", "平喘药"],
    消化系统药: ["抑酸药", "止泻药", "促胃动力药"],
    神经系统药: ["镇静催眠药", "抗癫痫药"],
    内分泌系统药: ["降血糖药", "糖皮质激素"],
  }),
  [PharmacologicSourceTypeEnum.medicineChinesePatent]: categoriesOf("patent", {
    内科用药: ["解表剂", "清热剂", "扶正剂", "祛瘀剂"],
    外科用药: ["清热剂", "活血剂"],
    妇科用药: ["理血剂", "扶正剂"],
    儿科用药: ["解表剂", "消导剂"],
    骨伤科用药: ["活血化瘀剂", "祛风活络剂"],
  }),
  [PharmacologicSourceTypeEnum.medicineChinese]: categoriesOf("herbal", {
    解表药: ["发散风寒药", "发散风热药"],
    清热药: ["清热泻火药", "清热燥湿药", "清热解毒药"],
    补虚药: ["补气药", "补血药", "补阴药", "补阳药"],
    活血化瘀药: ["活血止痛药", "活血调经药"],
  }),
};

export const goodsBusinessScopes = nodesOf("scope", {
  处方药: ["化学药制剂", "抗生素制剂", "生化药品", "中成药"],
  非处方药: ["甲类非处方药", "乙类非处方药"],
  中药饮片: ["普通中药饮片", "毒性中药饮片"],
  医疗器械: ["一类医疗器械", "二类医疗器械", "三类医疗器械"],
  保健食品: [],
  消毒产品: [],
});

/** The first group belongs to the head office. */
export const goodsTagTypes: GoodsTagTypesItemListItem[] = nodesOf("goods-tag", {
  经营策略: ["主推", "新品", "集采", "清仓"],
  适用人群: ["儿童", "老人", "孕妇慎用"],
  时令: ["春季过敏", "夏季防暑", "冬季感冒"],
}).map((group) => ({
  ...group,
  children: group.children.map((tag) => ({ ...tag, isChainAdminClinicTag: group.sort === 0 })),
}));
