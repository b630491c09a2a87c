import { GoodsInfo } from "@/data/goods/goods-info";
import { GoodsSubType, type GoodsTypeEntry, goodsTypeIds } from "@/data/goods/goods-types";
import type { CreateDirectoryTypeEnum } from "../data/inventory-goods-bean";
import { type GoodsChanges, isForSale } from "../form/archive-rules";

/** The types of goods that can be created for a kind, the most usual first. */
export const typesOf = (kind: CreateDirectoryTypeEnum | undefined): GoodsTypeEntry[] =>
  goodsTypeIds.filter(({ type, subType }) => type === Number(kind) && subType !== 0);

const membersOf = ({ id, type, subType, cMSpec }: GoodsTypeEntry): GoodsChanges => ({
  typeId: id,
  type,
  subType: subType || undefined,
  cMSpec,
});

const blankGoods = (entry: GoodsTypeEntry): GoodsInfo => Object.assign(new GoodsInfo(), membersOf(entry));

/** the name that this clinic uses */
export const typeName = (entry: GoodsTypeEntry): string => blankGoods(entry).displayTypeName;

const cleared = (...members: (keyof GoodsInfo)[]): GoodsChanges =>
  Object.fromEntries(members.map((member) => [member, undefined]));

/**
 * The changes when another type is chosen. Members that only the old type has are cleared, because they would be saved
 * without being visible.
 */
export function changesOfType(goods: GoodsInfo, entry: GoodsTypeEntry): GoodsChanges {
  const isHerb = entry.subType === GoodsSubType.medicineChinese;
  const isSold = isForSale(blankGoods(entry));
  return {
    ...membersOf(entry),
    ...cleared("customTypeId", "customTypeName", "pharmacologicId", "pharmacologicsName", "shebao", "shebaoPayMode"),
    ...cleared("antibiotic", "dddOfAntibiotic", "deviceType", "certificateName", "eqCoefficient"),
    // herbs have no packages, and their price is per gram
    ...(isHerb !== goods.isChineseMedicine && {
      ...cleared("name", "specType", "medicineDosageNum", "medicineDosageUnit", "componentContentNum"),
      ...cleared("componentContentUnit", "medicineDosageForm", "otcType", "baseMedicineType", "extendSpec"),
      ...cleared("pieceNum", "packageUnit", "packagePrice", "piecePrice", "multiPriceList", "smartDispense"),
      pieceUnit: isHerb ? "g" : undefined,
      dismounting: 0,
    }),
    ...(isSold !== isForSale(goods) && { isSell: Number(isSold) }),
  };
}
