import { GoodsType, GoodsTypeId } from "../../../src/data/goods/goods-types";
import { registrationFee } from "../statistics/book-entries";

/** The bits that tell where a fee type can be used. */
const scopes = [
  [1, "商品档案"],
  [2, "费用项目"],
  [4, "挂号费"],
  [8, "加工快递费"],
] as const;

const feeType = (feeTypeId: string | number, name: string, scopeId: number) => ({
  feeTypeId: String(feeTypeId),
  name,
  scopeId,
});

/**
 * The fee types by which prices are grouped on bills. They have the ids of the matching goods types, where there is
 * one.
 */
export const feeTypes = [
  feeType(GoodsTypeId.medicineWest, "西药费", 1),
  feeType(GoodsTypeId.medicineChinesePatent, "中成药费", 1),
  feeType(GoodsTypeId.medicineChinesePiece, "中药饮片费", 1),
  feeType(GoodsTypeId.medicineChineseGranule, "中药颗粒费", 1),
  feeType(1006, "中药费", 1),
  feeType(GoodsTypeId.materialMedical, "卫生材料费", 1),
  feeType(GoodsTypeId.goods, "商品费", 1),
  feeType(GoodsTypeId.examination, "检验费", 2),
  feeType(GoodsTypeId.examinationTest, "检查费", 2),
  feeType(GoodsTypeId.treatment, "治疗费", 2),
  feeType(GoodsTypeId.nurseProduct, "护理费", 2),
  feeType(GoodsTypeId.surgery, "手术费", 2),
  feeType(1001, "挂号费", 4),
  feeType(1002, "诊察费", 4),
  feeType(1003, "加工费", 8),
  feeType(1004, "快递费", 8),
  feeType(1005, "其他费用", 15),
].map((type, index) => ({
  ...type,
  scopeName: scopes
    .filter(([bit]) => type.scopeId & bit)
    .map(([, name]) => name)
    .join("、"),
  disable: 0,
  innerFlag: true,
  sort: index,
}));

const feesOfTypes: Partial<Record<GoodsType, string>> = {
  [GoodsType.registration]: registrationFee,
  [GoodsType.material]: "卫生材料费",
  [GoodsType.goods]: "商品费",
  [GoodsType.treatment]: "治疗费",
  [GoodsType.deliveryFee]: "快递费",
  [GoodsType.decoctionFee]: "加工费",
  [GoodsType.ingredient]: "加工费",
};

/** The fee type of a goods, or of a fee that isn't in the catalogue. */
export const feeTypeOf = ({ typeId, type }: { typeId?: GoodsTypeId; type: GoodsType }): string =>
  feeTypes.find(({ feeTypeId }) => feeTypeId === String(typeId))?.name ?? feesOfTypes[type] ?? "其他费用";
