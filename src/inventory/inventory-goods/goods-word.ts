import { GoodsTypeId } from "@/data/goods/goods-types";
import { userCenter } from "@/user-center/user-center";

/** The clinic's word for goods. */
export const goodsWord = (): string => (userCenter.clinic?.isDrumelo ? "商品" : "药品/物资");

/** The types of herbal pieces, for filters. Only drugstores tell those apart that need no prescription. */
export const herbalPieces = (): [title: string, typeIds: GoodsTypeId[]][] => {
  const { medicineChinesePiece: formula, medicineChineseNonFormula: others } = GoodsTypeId;
  if (!userCenter.clinic?.isDrumelo) return [["中药饮片", [formula, others]]];
  return [
    ["配方饮片", [formula]],
    ["非配方饮片", [others]],
  ];
};
